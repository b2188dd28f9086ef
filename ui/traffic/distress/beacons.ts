import { create } from 'zustand';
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

/** A distress beacon received by AIS. */
export interface Beacon extends AisTarget {
  /** Search transmitter, person in the water or emergency beacon; "test" for one that is only being tested. */
  kind: Text;
  isTest: boolean;
  /** Distance from the boat; null while the boat's position is unknown. */
  rangeNm: number | null;
}

/** The distress beacons among the AIS targets, the nearest first. */
export function beaconsOf(targets: readonly AisTarget[], boat: LatLng | null): Beacon[] {
  const beacons = targets.flatMap((target) => {
    const isTest = isBeaconTest(target);
    const kind = isTest ? vesselTypes.beaconTest : distressBeacon(target.mmsi);
    const rangeNm = boat && haversineNm(boat.lat, boat.lng, target.lat, target.lng);
    return kind ? [{ ...target, kind, isTest, rangeNm }] : [];
  });
  return beacons.sort((a, b) => (a.rangeNm ?? 0) - (b.rangeNm ?? 0));
}

/** Where a beacon is: "1.4 NM off, bearing 045°", with the age of its last report if that is old. */
export function placeText({ lat, lng, rangeNm, timestamp }: Beacon, t: TextLookup, now: number): string {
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

/** The beacons that the alarm is about, the newest first. */
const useAlarmedBeacons = create<{ beacons: readonly Beacon[] }>()(() => ({ beacons: [] }));

/** The beacon that the alarm names: the newest one with a recent report. */
function namedBeacon(now: number): Beacon | undefined {
  const { beacons } = useAlarmedBeacons.getState();
  return beacons.find(({ timestamp }) => now - timestamp <= AIS_FADED_AGE_MS) ?? beacons[0];
}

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
    mainButton: { label: collision.silence, press: () => silenceAlarm(DISTRESS.id) },
    furtherButtons: [{ label: collision.show, press: showBeacon }],
  },
};

function showBeacon() {
  const position = realPosition();
  const beacon = namedBeacon(Date.now());
  if (beacon) showWay(position ? [position, beacon] : [beacon]);
}

function updateAlarm() {
  const now = Date.now();
  const { beacons: before } = useAlarmedBeacons.getState();
  // While the boat's position is unknown, every beacon may be near.
  const near = beaconsOf(useAisVessels.getState().beacons, realPosition()).filter(
    ({ isTest, rangeNm }) => !isTest && (rangeNm ?? 0) <= WATCH_NM,
  );
  const added = near.filter(({ mmsi }) => before.every((beacon) => beacon.mmsi !== mmsi));
  const remaining = before.flatMap(({ mmsi }) => near.find((beacon) => beacon.mmsi === mmsi) ?? []);
  const beacons = [...added, ...remaining];
  useAlarmedBeacons.setState({ beacons });
  setActiveWatch('distress', beacons.length > 0 ? distress.layer : null); // an active watch ends a demonstration
  if (added.length > 0) setAlarm(DISTRESS, false); // so that a new beacon sounds even if the last one was silenced
  const named = namedBeacon(now);
  if (!named) return setAlarm(DISTRESS, false);
  const t = textsIn(contentLanguage());
  const more = beacons.length > 1 ? ` (${t(collision.others, { count: beacons.length - 1 })})` : '';
  setAlarm(DISTRESS, true, { what: t(named.kind) + more, place: placeText(named, t, now) });
}

/** Sounds the alarm for distress beacons near the boat, whatever layers are on. Returns the clean-up. */
export function openBeaconWatch(): () => void {
  const unsubscribe = [onChangeOf(useAisVessels, updateAlarm), onChangeOf(useLanguage, updateAlarm)];
  return () => {
    for (const stop of unsubscribe) stop();
    useAlarmedBeacons.setState({ beacons: [] });
    setAlarm(DISTRESS, false);
    setActiveWatch('distress', null);
  };
}
