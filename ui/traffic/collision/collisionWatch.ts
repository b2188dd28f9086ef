import { create } from 'zustand';
import { haversineNm } from '../../../common/sphere';
import { type Alarm, setAlarm, useAlarms } from '../../core/alarm/alarms';
import { formatNumber } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { type Text, textsIn } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setInEarnest } from '../../core/session/inEarnest';
import { useOverlays } from '../../core/session/overlays';
import { type Boat, useBoat } from '../../core/session/useBoat';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { finePosition } from '../../safety/anchor/anchorWatch';
import { WATCH_NM } from '../ais/aisBoxes';
import { AIS_FADED_AGE_MS, type AisTarget, distressBeacon, reckonedOn } from '../ais/aisTarget';
import { lackOfAis } from '../ais/lackOfShips';
import { useAisVessels } from '../ais/useAisVessels';
import { ais, collision, colregs } from '../texts';
import {
  type ColregAssessment,
  CPA_DANGER_NM,
  type CpaResult,
  classifyColregEncounter,
  computeCpaTcpa,
  type Moving,
} from './collision';

/** A ship that comes closest within the hour. */
export interface Encounter extends AisTarget, CpaResult, ColregAssessment {
  cog: number;
  sog: number;
  /** Its last report is so old that it alarms no more. */
  isFaded: boolean;
}

interface Collisions {
  encounters: readonly Encounter[];
  /** Why nobody watches. Without ships and without a watch the chart looks the same. */
  lack: Text | null;
}

export const useCollisions = create<Collisions>()(() => ({ encounters: [], lack: null }));

const CPA_MAX_TCPA_MIN = 60;
const OWN_MIN_KN = 0.5;
const TARGET_MIN_KN = 0.3;
const CPA_ALARM_INTERVAL_MS = 120_000;

/** The bow's, unless only a compass tells it whose variation nobody knows. */
function trueHeading({ heading }: Boat): number | null {
  const { headingTrue, magneticVariation } = useInstruments.getState().data?.navigation ?? {};
  return headingTrue != null || magneticVariation != null ? heading : null;
}

/** The own movement, or why it can't be reckoned with. */
export function ownMovement(boat: Boat, now: number): Moving | Text {
  const position = finePosition(boat, now);
  const cog = boat.course ?? trueHeading(boat);
  if (!position) return collision.noPosition;
  if (boat.speed === null) return collision.noSpeed;
  if (boat.speed < OWN_MIN_KN) return collision.tooSlow;
  return cog === null ? collision.noCourse : { lat: position.lat, lng: position.lng, cog, sog: boat.speed };
}

export function encountersOf(own: Moving, targets: readonly AisTarget[], now: number): Encounter[] {
  return targets.flatMap((reported) => {
    const target = reckonedOn(reported, now);
    const { cog, sog } = target;
    if (cog === null || sog === null || sog < TARGET_MIN_KN || distressBeacon(target.mmsi)) return [];
    if (haversineNm(own.lat, own.lng, target.lat, target.lng) > WATCH_NM) return [];
    const moving = { ...target, cog, sog };
    const closest = computeCpaTcpa(own, moving);
    if (closest.tcpa > CPA_MAX_TCPA_MIN) return [];
    const isFaded = now - target.timestamp > AIS_FADED_AGE_MS;
    return [{ ...moving, ...closest, ...classifyColregEncounter(own, moving), isFaded }];
  });
}

export const isDanger = ({ cpa, isDrawingAway, isFaded }: Encounter, limitNm = CPA_DANGER_NM) =>
  cpa < limitNm && !isDrawingAway && !isFaded;

/** A ship that rings goes on until it passes clearly farther off, so that the alarm doesn't stutter. */
const OVER_NM = 1.2 * CPA_DANGER_NM;

/** The ships that ring, and when the sailor last silenced each, by the clock that nobody sets. */
let ringing = new Set<number>();
const silencedAt = new Map<number, number>();

const COLLISION: Alarm = {
  id: 'collision',
  urgency: 80,
  sound: {
    gain: 0.25,
    tones: [
      [660, 180],
      [0, 20],
      [880, 180],
      [0, 20],
      [660, 180],
      [0, 20],
      [880, 180],
      [0, 620],
    ],
  },
  vibrates: true,
  notification: {
    title: 'Brivanta — Collision Alarm',
    body: '{{name}}: {{cpa}} NM in {{tcpa}} min',
    tag: 'collision-alarm',
  },
  strip: { text: collision.danger, answer: { label: collision.silence, press: silenceShips } },
};

/** Those that ring now. One that stays in danger rings again two minutes later. */
function silenceShips() {
  for (const mmsi of ringing) silencedAt.set(mmsi, performance.now());
  ringing = new Set();
  setAlarm(COLLISION, false);
}

const isSilenced = (mmsi: number) =>
  performance.now() - (silencedAt.get(mmsi) ?? Number.NEGATIVE_INFINITY) < CPA_ALARM_INTERVAL_MS;

function ring(encounters: readonly Encounter[]) {
  const dangers = encounters
    .filter((one) => isDanger(one, ringing.has(one.mmsi) ? OVER_NM : CPA_DANGER_NM) && !isSilenced(one.mmsi))
    .sort((a, b) => a.tcpa - b.tcpa);
  ringing = new Set(dangers.map(({ mmsi }) => mmsi));
  const [first] = dangers;
  if (!first) return setAlarm(COLLISION, false);
  const t = textsIn(contentLanguage());
  const more = dangers.length > 1 ? ` (${t(collision.others, { count: dangers.length - 1 })})` : '';
  setAlarm(COLLISION, true, {
    name: (first.name || `${t(ais.unknown)} ${first.mmsi}`) + more,
    cpa: formatNumber(first.cpa, 2),
    tcpa: Math.round(first.tcpa),
    advice: first.encounterType === 'safe' ? '' : t(colregs.engineAdvice, { action: t(first.ownAction) }),
  });
}

function look() {
  const now = Date.now();
  const boat = useBoat.getState();
  const own = ownMovement(boat, now);
  const isMoving = 'cog' in own;
  const lack = isMoving ? (boat.isSimulated ? null : lackOfAis(now)) : own;
  setInEarnest('collision', lack || boat.isSimulated ? null : collision.watch);
  const encounters = isMoving && !lack ? encountersOf(own, useAisVessels.getState().targets, now) : [];
  useCollisions.setState({ encounters, lack });
  // A watch that goes blind, or a boat that stops, ends no alarm: the other ship still comes.
  if (!lack || !useAlarms.getState().raised.some(({ alarm }) => alarm.id === COLLISION.id)) ring(encounters);
}

const LOOK_MS = 1000;

/** Watches while the sailor has it switched on, until the answer is called. */
export function openCollisionWatch(): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  const end = () => {
    clearInterval(timer);
    timer = undefined;
    silencedAt.clear();
    ring([]);
    setInEarnest('collision', null);
    useCollisions.setState({ encounters: [], lack: null });
  };
  const follow = () => {
    const isOn = useOverlays.getState().showCPATCPA;
    if (isOn && !timer) {
      timer = setInterval(look, LOOK_MS);
      look();
    } else if (!isOn && timer) end();
  };
  follow();
  const unsubscribe = [
    onChangeOf(useOverlays, follow),
    // What rang for the one boat has nothing to do with the other.
    onChangeOf(useBoat, ({ isSimulated }, before) => isSimulated !== before.isSimulated && timer && ring([])),
  ];
  return () => {
    for (const stop of unsubscribe) stop();
    end();
  };
}
