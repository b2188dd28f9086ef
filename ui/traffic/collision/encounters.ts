import { angleBetween, normalizeAngle360 } from '../../../common/angles';
import type { Text } from '../../core/i18n/texts';
import { WATCH_NM } from '../ais/aisBoxes';
import { AIS_FADED_AGE_MS, type AisTarget, distressBeacon, reckonedOn } from '../ais/aisTarget';
import { passing } from '../texts';
import { CPA_DANGER_NM, CPA_WARNING_NM, type CpaResult, computeCpaTcpa, type Moving } from './collision';
import {
  adviceFor,
  type ColregAssessment,
  isManoeuvre,
  type Judgement,
  judgeEncounter,
  NEXT_MIN,
  NO_SIDE_NM,
  PAST_KN,
} from './colregs';
import { type Steadied, steadied } from './steadied';

/** A ship that comes closest within the hour, or is still near. */
export interface Encounter extends AisTarget, CpaResult, ColregAssessment {
  cog: number;
  sog: number;
  /** "0.30 NM to starboard": on which side it will pass. */
  passing: Text;
  /** Its last report is so old that it alarms no more. */
  isFaded: boolean;
  judgement: Judgement | null;
  steady: Steadied;
  /** No manoeuvre is named before this time. */
  unsureUntil: number;
  /** Between its last two reports. */
  reportsEveryMs: number;
  /** Since when it has gone beside the boat at no distance, as the own transponder does. */
  besideSince: number | null;
  /** It has come too near by reckoning, and hasn't passed since: it stays, also when it stops or tells no course any more. */
  isDreaded: boolean;
}

const CPA_MAX_TCPA_MIN = 60;
const TARGET_MIN_KN = 0.3;
/**
 * How long no manoeuvre is named after one that has stopped helping: the figures don't tell yet on which side it
 * passes.
 */
const UNSURE_MS = 10 * 60_000;
/**
 * How long an encounter must last before anybody is told to stand on: a yaw may look like a course for some seconds.
 */
const PLAIN_MS = 20_000;
/**
 * Minutes to the closest approach above which a ship is watched for a minute before any advice: far off, a small
 * error makes miles.
 */
const SOON_MIN = 15;
const SURE_MS = 60_000;

/** In company the minutes jump up and down, and the other one stays as near as it is. */
export const isSoon = ({ tcpa, rangeNm }: CpaResult) => tcpa <= CPA_MAX_TCPA_MIN || rangeNm <= CPA_DANGER_NM;

/** How a ship moves; null for one at its berth, or of which nobody knows. */
function movementOf({ cog, sog, liesStill }: AisTarget, last: Encounter | undefined) {
  const isStill = liesStill || (sog !== null && sog < TARGET_MIN_KN);
  if (cog !== null && sog !== null && !isStill) return { cog, sog };
  // One that has just stopped is looked at until its steadied speed shows it, too.
  const isStopping = isStill && last && last.steady.sog >= TARGET_MIN_KN;
  if (!last?.isDreaded && !isStopping) return null;
  return { cog: cog ?? last.cog, sog: isStill ? 0 : (sog ?? last.sog) };
}

/** All that the boat could soon run into, also what lies still or doesn't tell how it moves. */
const shipsNearby = (own: Moving, targets: readonly AisTarget[], now: number) =>
  targets
    .map((one) => {
      const isMoving = one.cog !== null && !one.liesStill;
      return reckonedOn({ ...one, cog: one.cog ?? 0, sog: isMoving ? (one.sog ?? 0) : 0 }, now);
    })
    .filter((one) => {
      const reachNm = CPA_DANGER_NM + ((own.sog + one.sog) * NEXT_MIN) / 60;
      return computeCpaTcpa(own, one).rangeNm < reachNm;
    });

const SIDES = [passing.ahead, passing.toStarboard, passing.astern, passing.toPort];
const sideOf = (own: Moving, { cpa, cpaBearing }: CpaResult): Text =>
  (cpa >= NO_SIDE_NM && SIDES[Math.round(normalizeAngle360(cpaBearing - own.cog) / 90) % 4]) || passing.near;

const BESIDE_NM = 0.05;
const isBeside = (own: Moving, { cog, sog }: Moving, rangeNm: number) =>
  rangeNm < BESIDE_NM && Math.abs(sog - own.sog) < 1 && angleBetween(cog, own.cog) < 20;

/** Whoever soon has to keep clear of one ship, or goes back for somebody, can't hold course and speed for another. */
function standingOnYields(encounters: Encounter[], isRescuing: boolean): Encounter[] {
  const hasDuty = encounters.some(
    (one) => one.isGiveWay && one.cpa < CPA_DANGER_NM && one.tcpa < NEXT_MIN && !one.isFaded,
  );
  return hasDuty || isRescuing
    ? encounters.map((one) => (one.isGiveWay ? one : { ...one, ownAction: null }))
    : encounters;
}

interface Circumstances {
  isUnderWay?: boolean;
  /** Who watches blindly finds no new dangers, and is never told to stand on. */
  isBlind?: boolean;
  /** Somebody is overboard. */
  isRescuing?: boolean;
}

/**
 * The ships that matter to the boat, and who gives way while it is under way. `before` is what the last look found: an
 * encounter remembers what it was, and how the ship has moved. The own movement comes steadied.
 */
export function encountersOf(
  own: Moving,
  targets: readonly AisTarget[],
  now: number,
  before: readonly Encounter[] = [],
  { isUnderWay = true, isBlind = false, isRescuing = false }: Circumstances = {},
): Encounter[] {
  const known = new Map(before.map((one) => [one.mmsi, one]));
  const nearby = shipsNearby(own, targets, now);
  const encounters = targets.flatMap((reported) => {
    const last = known.get(reported.mmsi);
    const movement = movementOf(reported, last);
    if (!movement || distressBeacon(reported.mmsi) || (movement.sog === 0 && !isUnderWay)) return [];
    const target = reckonedOn({ ...reported, ...movement }, now);
    const sinceLast = last ? reported.timestamp - last.timestamp : 0;
    const reportsEveryMs = sinceLast > 0 ? sinceLast : (last?.reportsEveryMs ?? 0);
    const steady = steadied(last?.steady ?? null, movement, now, reportsEveryMs);
    const moving = { ...target, cog: steady.cog, sog: steady.sog };
    const closest = computeCpaTcpa(own, moving);
    const { rangeNm, cpa, openingKn } = closest;
    const isPast = openingKn > PAST_KN && rangeNm > CPA_WARNING_NM;
    const isDreaded = !isPast && (last?.isDreaded || (!isBlind && cpa < CPA_DANGER_NM && isSoon(closest)));
    if (rangeNm > WATCH_NM || !(isDreaded || isSoon(closest))) return [];
    const judgement = judgeEncounter(last?.judgement ?? null, own, moving, closest);
    const plainMs = now - steady.since;
    const isPlain = judgement?.encounter.isGiveWay
      ? closest.tcpa <= SOON_MIN || plainMs >= SURE_MS
      : !isBlind && plainMs >= PLAIN_MS;
    const told = isUnderWay && isPlain ? judgement : null;
    const others = told ? nearby.filter(({ mmsi }) => mmsi !== reported.mmsi) : [];
    const said = last?.ownAction ?? null;
    const isTurning = steady.next !== null;
    const isUnsure = isTurning || now < (last?.unsureUntil ?? 0);
    const advice = adviceFor(told, own, moving, closest, { said, nearby: others, isUnsure });
    const isAdvised = !isTurning && advice.encounterType !== 'safe';
    const hasFailed = isAdvised && isManoeuvre(said) && !isManoeuvre(advice.ownAction);
    const unsureUntil = hasFailed ? now + UNSURE_MS : (last?.unsureUntil ?? 0);
    return [
      {
        ...target,
        ...closest,
        ...advice,
        judgement,
        steady,
        reportsEveryMs,
        isDreaded,
        unsureUntil,
        passing: sideOf(own, closest),
        isFaded: now - target.timestamp > AIS_FADED_AGE_MS,
        besideSince: isBeside(own, moving, rangeNm) ? (last?.besideSince ?? now) : null,
      },
    ];
  });
  return standingOnYields(encounters, isRescuing);
}
