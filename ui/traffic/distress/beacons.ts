import { haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { type Alarm, setAlarm, silenceAlarm } from '../../core/alarm/alarms';
import { formatBearing3, formatNumber, formatPosition } from '../../core/i18n/format';
import { contentLanguage, useLanguage } from '../../core/i18n/language';
import { type Text, type TextLookup, textsIn } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setActiveWatch } from '../../core/session/activeWatches';
import { showWay } from '../../core/session/useFlyTo';
import { realPosition } from '../../onboard/ship/openBoat';
import { WATCH_NM } from '../ais/aisBoxes';
import { AIS_FADED_AGE_MS, type AisTarget, distressBeacon, isBeaconTest } from '../ais/aisTarget';
import { useAisVessels } from '../ais/useAisVessels';
import { ais, collision, distress, vesselTypes } from '../texts';

export interface Beacon extends AisTarget {
  /** A person in the water, a life raft, a ship that sinks. */
  kind: Text;
  isTest: boolean;
  /** From the boat; null while nobody knows where that is. */
  rangeNm: number | null;
}

/** All that call for help, and those that are only tried out, the nearest first. */
export function beaconsOf(targets: readonly AisTarget[], boat: LatLng | null): Beacon[] {
  const beacons = targets.flatMap((target) => {
    const isTest = isBeaconTest(target);
    const kind = isTest ? vesselTypes.beaconTest : distressBeacon(target.mmsi);
    const rangeNm = boat && haversineNm(boat.lat, boat.lng, target.lat, target.lng);
    return kind ? [{ ...target, kind, isTest, rangeNm }] : [];
  });
  return beacons.sort((a, b) => (a.rangeNm ?? 0) - (b.rangeNm ?? 0));
}

/** "1.4 NM off, bearing 045°", and how old that is. */
export function tellPlace({ lat, lng, rangeNm, timestamp }: Beacon, t: TextLookup, now: number): string {
  const position = realPosition();
  const bearing = position && formatBearing3(initialBearingDeg(position.lat, position.lng, lat, lng));
  const place =
    rangeNm === null || !bearing
      ? formatPosition(lat, lng)
      : t(distress.place, { range: formatNumber(rangeNm, rangeNm < 1 ? 2 : 1), bearing });
  const ageMs = now - timestamp;
  if (ageMs <= AIS_FADED_AGE_MS) return place;
  return `${place} (${t(ais.minutesAgo, { count: Math.round(ageMs / 60_000) })})`;
}

/** The one that began to call last comes first. */
let told: readonly Beacon[] = [];

/** The one that the strip names. */
const callingNow = (now: number) =>
  told.find(({ timestamp }) => now - timestamp <= AIS_FADED_AGE_MS) ?? told[0];

const DISTRESS: Alarm = {
  id: 'distress-beacon',
  urgency: 90,
  sound: {
    gain: 0.4,
    tones: [
      [1300, 250],
      [2200, 250],
    ],
  },
  vibrates: true,
  notification: { title: distress.notification, body: distress.told, tag: 'distress-beacon' },
  strip: {
    text: distress.heard,
    answer: { label: collision.silence, press: () => silenceAlarm(DISTRESS.id) },
    help: [{ label: collision.show, press: showBeacon }],
  },
};

function showBeacon() {
  const position = realPosition();
  const beacon = callingNow(Date.now());
  if (beacon) showWay(position ? [position, beacon] : [beacon]);
}

function look() {
  const now = Date.now();
  const all = beaconsOf(useAisVessels.getState().beacons, realPosition());
  // While nobody knows where the boat is, every one may be near.
  const near = all.filter(({ isTest, rangeNm }) => !isTest && (rangeNm ?? 0) <= WATCH_NM);
  const fresh = near.filter(({ mmsi }) => told.every((one) => one.mmsi !== mmsi));
  const known = told.flatMap(({ mmsi }) => near.find((one) => one.mmsi === mmsi) ?? []);
  told = [...fresh, ...known];
  setActiveWatch('distress', told.length > 0 ? distress.layer : null); // which ends a demonstration
  // Another one sounds also when the first was silenced.
  if (fresh.length > 0) setAlarm(DISTRESS, false);
  const calling = callingNow(now);
  if (!calling) return setAlarm(DISTRESS, false);
  const t = textsIn(contentLanguage());
  const more = told.length > 1 ? ` (${t(collision.others, { count: told.length - 1 })})` : '';
  setAlarm(DISTRESS, true, { what: t(calling.kind) + more, place: tellPlace(calling, t, now) });
}

/** Watches for distress beacons, whatever layers are on. Returns the clean-up. */
export function openBeaconWatch(): () => void {
  const stops = [onChangeOf(useAisVessels, look), onChangeOf(useLanguage, look)];
  return () => {
    for (const stop of stops) stop();
    told = [];
    setAlarm(DISTRESS, false);
    setActiveWatch('distress', null);
  };
}
