import { angleBetween, normalizeAngle360 } from '../../../common/angles';
import type { Text } from '../../core/i18n/texts';
import { leadsOverLand } from '../../geo/land/landNearby';
import { WATCH_NM } from '../ais/aisBoxes';
import { AIS_FADED_AGE_MS, type AisTarget, deadReckoned, distressBeacon } from '../ais/aisTarget';
import { CPA_DANGER_NM, CPA_WARNING_NM, type CpaResult, computeCpaTcpa, type Moving } from './collision';
import {
  adviceFor,
  type ColregAssessment,
  isManoeuvre,
  type Judgement,
  judgeEncounter,
  judgeStillShip,
  NEXT_MIN,
  NO_SIDE_NM,
  PAST_KN,
} from './colregs';
import { passing } from './colregsTexts';
import { isAtRest, STILL_DANGER_NM, stillDangerNm, TARGET_MIN_KN } from './lyingStill';
import { type SmoothedMovement, smoothMovement } from './smoothMovement';

/** A ship that will be closest to the boat within the hour, or is near it now. */
export interface Encounter extends AisTarget, CpaResult, ColregAssessment {
  cog: number;
  sog: number;
  /** On which side it will pass: "0.30 NM to starboard". */
  passing: Text;
  /** Its last report is too old to raise a new alarm. */
  isFaded: boolean;
  /** The collision rule that applies; null if none does. */
  judgement: Judgement | null;
  /** Course and speed, averaged so that yawing cancels out. */
  smoothed: SmoothedMovement;
  /** Until this time no manoeuvre is advised. */
  unsureUntil: number;
  /** Interval between its last two reports. */
  reportsEveryMs: number;
  /**
   * Start of the period in which it has been beside the boat on the same course; null if it isn't. The boat's own transponder
   * appears as such a ship.
   */
  besideSince: number | null;
  /** It was on a dangerous course and hasn't passed since. It stays listed even when it stops or sends no course any more. */
  isThreat: boolean;
  /** It lies still: at anchor, adrift, hove to or hauling its nets. */
  isStill: boolean;
  /** CPA in miles below which it is a danger. */
  dangerNm: number;
}

const CPA_MAX_TCPA_MIN = 60;
/**
 * After an advised manoeuvre has stopped helping, none is advised for this time: the figures aren't certain enough to tell
 * on which side the ship passes.
 */
const UNSURE_MS = 10 * 60_000;
/** "Stand on" is advised only after a ship has kept its course for this time: a yaw looks like a course for some seconds. */
const STAND_ON_AFTER_MS = 20_000;
/**
 * Other advice is given only after this time, unless the closest approach is less than `SOON_MIN` minutes away: for a distant
 * ship a small error of the course changes the CPA by miles.
 */
const GIVE_WAY_AFTER_MS = 60_000;
const SOON_MIN = 15;

/** Whether a ship is closest within the hour. For a ship that sails alongside, the TCPA is meaningless, so its range counts. */
export const isSoon = ({ tcpa, rangeNm }: Pick<CpaResult, 'tcpa' | 'rangeNm'>) =>
  tcpa <= CPA_MAX_TCPA_MIN || rangeNm <= CPA_DANGER_NM;

/**
 * The course and speed to calculate a ship's approach with; null if it sends none, unless it was a threat before.
 */
function movementOf(target: AisTarget, last: Encounter | undefined) {
  const { cog, sog } = target;
  if (isAtRest(target)) return { cog: cog ?? last?.cog ?? 0, sog: 0 };
  if (cog !== null && sog !== null) return { cog, sog };
  return last?.isThreat ? { cog: cog ?? last.cog, sog: sog ?? last.sog } : null;
}

/** Every ship that the boat could meet within the next minutes on any course, also moored ones. */
const shipsNearby = (ownShip: Moving, targets: readonly AisTarget[], now: number) =>
  targets
    .map((target) => {
      const isMoving = target.cog !== null && !target.liesStill;
      return deadReckoned({ ...target, cog: target.cog ?? 0, sog: isMoving ? (target.sog ?? 0) : 0 }, now);
    })
    .filter((ship) => {
      const reachNm = CPA_DANGER_NM + ((ownShip.sog + ship.sog) * NEXT_MIN) / 60;
      return computeCpaTcpa(ownShip, ship).rangeNm < reachNm;
    });

const SIDES = [passing.ahead, passing.toStarboard, passing.astern, passing.toPort];
const passingSide = (ownShip: Moving, { cpa, cpaBearing }: CpaResult): Text =>
  (cpa >= NO_SIDE_NM && SIDES[Math.round(normalizeAngle360(cpaBearing - ownShip.cog) / 90) % 4]) ||
  passing.near;

/** Maximum distance of the boat's own transponder from the boat: errors of the receivers set them apart. */
const BESIDE_NM = 0.05;
const isBeside = (ownShip: Moving, { cog, sog }: Moving, rangeNm: number) =>
  rangeNm < BESIDE_NM && Math.abs(sog - ownShip.sog) < 1 && angleBetween(cog, ownShip.cog) < 20;

interface Circumstances {
  isUnderWay?: boolean;
  /** The boat's own movement is uncertain: no new dangers are found. */
  isOwnUncertain?: boolean;
  /** The watch lacks data, also those of AIS: standing on is never advised. */
  isBlind?: boolean;
  /** A man overboard is being rescued. */
  isRescuing?: boolean;
}

/**
 * The ships that will come near the boat, and what to do about them while the boat is under way. `ownShip` is the boat's
 * smoothed movement, `before` the result of the last check: advice depends on what was advised before.
 */
export function encountersOf(
  ownShip: Moving,
  targets: readonly AisTarget[],
  now: number,
  before: readonly Encounter[] = [],
  { isRescuing = false, ...circumstances }: Circumstances = {},
): Encounter[] {
  const lastByMmsi = new Map(before.map((encounter) => [encounter.mmsi, encounter]));
  const nearby = shipsNearby(ownShip, targets, now);
  const encounters = targets.flatMap((target) => {
    const last = lastByMmsi.get(target.mmsi);
    return encounterWith(target, last, ownShip, { targets, nearby }, now, circumstances) ?? [];
  });
  return withoutStandingOn(encounters, isRescuing);
}

/** Whether no manoeuvre is advised yet. A time that is too far off shows that the clock was set back. */
const isUnsureAt = (now: number, last?: Encounter) =>
  last !== undefined && now < last.unsureUntil && last.unsureUntil - now <= UNSURE_MS;

/** The encounter with one ship; null when it won't come near. `last` is the result of the last check. */
function encounterWith(
  reported: AisTarget,
  last: Encounter | undefined,
  ownShip: Moving,
  { targets, nearby }: { targets: readonly AisTarget[]; nearby: readonly (Moving & AisTarget)[] },
  now: number,
  { isUnderWay = true, isOwnUncertain = false, isBlind = false }: Circumstances,
): Encounter | null {
  const movement = movementOf(reported, last);
  if (!movement || distressBeacon(reported.mmsi) || (movement.sog === 0 && !isUnderWay)) return null;
  const target = deadReckoned({ ...reported, ...movement }, now);
  const sinceLastReportMs = last ? reported.timestamp - last.timestamp : 0;
  const reportsEveryMs = sinceLastReportMs > 0 ? sinceLastReportMs : (last?.reportsEveryMs ?? 0);
  const smoothed = smoothMovement(last?.smoothed ?? null, movement, now, reportsEveryMs);
  const moving = { ...target, cog: smoothed.cog, sog: smoothed.sog };

  const closest = computeCpaTcpa(ownShip, moving);
  const { rangeNm, cpa, openingKn } = closest;
  const isStill = movement.sog === 0 && smoothed.sog < TARGET_MIN_KN;
  const lastStill = last?.isStill ? last : undefined;
  if (rangeNm > WATCH_NM || (isStill && !last && cpa >= STILL_DANGER_NM)) return null;
  const dangerNm = isStill
    ? stillDangerNm(reported, closest, ownShip, targets, lastStill?.dangerNm)
    : CPA_DANGER_NM;
  if (dangerNm === null) return null;
  const hasPassed = openingKn > PAST_KN && rangeNm > CPA_WARNING_NM;
  const isDangerous = !isOwnUncertain && cpa < dangerNm && isSoon(closest);
  const isThreat = !hasPassed && (last?.isThreat || isDangerous);
  if (!isThreat && (isStill || !isSoon(closest))) return null;
  const isFaded = now - target.timestamp > AIS_FADED_AGE_MS;
  if (isFaded && leadsOverLand(reported, target)) return null; // it has turned, or moored

  const lastJudgement = lastStill ? null : (last?.judgement ?? null);
  const stillJudgement = cpa < dangerNm ? judgeStillShip(ownShip, moving) : null;
  const judgement = isStill ? stillJudgement : judgeEncounter(lastJudgement, ownShip, moving, closest);
  const steadyMs = now - smoothed.since;
  const isCertain = judgement?.encounter.isGiveWay
    ? closest.tcpa <= SOON_MIN || steadyMs >= GIVE_WAY_AFTER_MS
    : !isBlind && steadyMs >= STAND_ON_AFTER_MS;
  const isAdvised = isUnderWay && isCertain;
  const lastAction = last?.ownAction ?? null;
  const isTurning = smoothed.next !== null;
  const advice = adviceFor(isAdvised ? judgement : null, ownShip, moving, closest, {
    lastAction,
    nearby: nearby.filter(({ mmsi }) => mmsi !== reported.mmsi),
    isUnsure: isTurning || isUnsureAt(now, last),
  });
  const hasManoeuvreFailed =
    !isTurning &&
    advice.encounterType !== 'safe' &&
    isManoeuvre(lastAction) &&
    !isManoeuvre(advice.ownAction);
  return {
    ...target,
    ...closest,
    ...advice,
    judgement,
    smoothed,
    reportsEveryMs,
    isThreat,
    isStill,
    dangerNm,
    unsureUntil: hasManoeuvreFailed ? now + UNSURE_MS : (last?.unsureUntil ?? 0),
    passing: passingSide(ownShip, closest),
    isFaded,
    besideSince: isBeside(ownShip, moving, rangeNm) ? (last?.besideSince ?? now) : null,
  };
}

/**
 * Removes the advice to stand on while the boat can't hold course and speed: it soon has to give way to another ship, or
 * turns back for a person overboard.
 */
function withoutStandingOn(encounters: Encounter[], isRescuing: boolean): Encounter[] {
  const mustGiveWaySoon = encounters.some(
    ({ isGiveWay, cpa, tcpa, isFaded }) => isGiveWay && cpa < CPA_DANGER_NM && tcpa < NEXT_MIN && !isFaded,
  );
  return mustGiveWaySoon || isRescuing
    ? encounters.map((encounter) => (encounter.isGiveWay ? encounter : { ...encounter, ownAction: null }))
    : encounters;
}
