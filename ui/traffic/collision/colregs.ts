import { angleBetween, normalizeAngle180, normalizeAngle360 } from '../../../common/angles';
import type { Text } from '../../core/i18n/texts';
import type { AisTarget } from '../ais/aisTarget';
import { CPA_DANGER_NM, CPA_WARNING_NM, type CpaResult, computeCpaTcpa, type Moving } from './collision';
import { colregs } from './colregsTexts';

type OtherShip = Moving & Pick<AisTarget, 'state' | 'vesselType'>;

/** Which rule of the collision regulations applies to an encounter, and what the boat should do. */
export interface ColregAssessment {
  encounterType:
    | 'head-on'
    | 'overtaking'
    | 'being-overtaken'
    | 'crossing-give-way'
    | 'crossing-stand-on'
    | 'act-yourself'
    | 'lying-still'
    | 'safe';
  rule: Text;
  /** Null when nothing is advised. */
  ownAction: Text | null;
  description: Text;
  isGiveWay: boolean;
}

const ENCOUNTERS = {
  headOn: {
    encounterType: 'head-on',
    rule: colregs.rule14,
    ownAction: colregs.toStarboard,
    description: colregs.headOn,
    isGiveWay: true,
  },
  overtaking: {
    encounterType: 'overtaking',
    rule: colregs.rule13,
    ownAction: colregs.keepClearOfOvertaken,
    description: colregs.overtaking,
    isGiveWay: true,
  },
  beingOvertaken: {
    encounterType: 'being-overtaken',
    rule: colregs.rule13,
    ownAction: colregs.maintain,
    description: colregs.beingOvertaken,
    isGiveWay: false,
  },
  giveWay: {
    encounterType: 'crossing-give-way',
    rule: colregs.rule15,
    ownAction: colregs.giveWay,
    description: colregs.crossingGiveWay,
    isGiveWay: true,
  },
  standOn: {
    encounterType: 'crossing-stand-on',
    rule: colregs.rule17,
    ownAction: colregs.standOn,
    description: colregs.crossingStandOn,
    isGiveWay: false,
  },
  /** The other ship should have given way and didn't, and there is little time left. */
  actYourself: {
    encounterType: 'act-yourself',
    rule: colregs.rule17,
    ownAction: colregs.keepClear,
    description: colregs.actYourself,
    isGiveWay: true,
  },
  /** Sailing, fishing and hampered vessels have the right of way from either side. */
  lessAble: {
    encounterType: 'crossing-give-way',
    rule: colregs.rule18,
    ownAction: colregs.keepClear,
    description: colregs.lessAble,
    isGiveWay: true,
  },
  /** The type of ship isn't known yet: it may be a sailing, fishing or hampered vessel. */
  perhapsLessAble: {
    encounterType: 'crossing-give-way',
    rule: colregs.rule18,
    ownAction: colregs.keepClear,
    description: colregs.perhapsLessAble,
    isGiveWay: true,
  },
  /** The steering rules between vessels under way don't apply: the boat must keep clear. */
  lyingStill: {
    encounterType: 'lying-still',
    rule: ['-', '-'],
    ownAction: colregs.lyingStill,
    description: ['-', '-'],
    isGiveWay: true,
  },
  safe: {
    encounterType: 'safe',
    rule: ['-', '-'],
    ownAction: null,
    description: ['-', '-'],
    isGiveWay: false,
  },
} as const satisfies Record<string, ColregAssessment>;

/** States in which a ship is less able to manoeuvre, so that a vessel under engine must keep clear of it. */
const LESS_ABLE_STATES = [
  'fishing',
  'sailing',
  'not under command',
  'restricted manouverability',
  'constrained by draft',
  'aground',
];
/** AIS codes of fishing, towing, dredging, diving, sailing and pleasure craft. */
const LESS_ABLE_TYPES = [30, 31, 32, 33, 34, 36, 37];

/** Whether a vessel under engine must keep clear of this ship (rule 18). */
const isLessAble = ({ state, vesselType }: Pick<AisTarget, 'state' | 'vesselType'>) =>
  LESS_ABLE_STATES.includes(state ?? '') || LESS_ABLE_TYPES.includes(vesselType);

const isOfUnknownKind = ({ state, vesselType }: Pick<AisTarget, 'state' | 'vesselType'>) =>
  vesselType === 0 && (state === null || state === 'default');

/** Whether a ship is, or may be, one that a vessel under engine must keep clear of (rule 18). */
export const isPerhapsLessAble = (ship: Pick<AisTarget, 'state' | 'vesselType'>) =>
  isLessAble(ship) || isOfUnknownKind(ship);

/** 22.5° abaft the beam: a ship that comes from farther aft overtakes. */
const ABAFT_DEG = 112.5;
const isFromAstern = (relativeBearing: number) =>
  relativeBearing > ABAFT_DEG && relativeBearing < 360 - ABAFT_DEG;
/**
 * Up to this angle from dead ahead or from opposite courses, ships count as meeting head-on, as rule 14c asks in case of doubt.
 */
const DOUBT_DEG = 15;

/** Which rule applies when two vessels under engine, in sight of one another, come closer. */
export function classifyColregEncounter(ownShip: Moving, target: OtherShip): ColregAssessment {
  const { bearing, cpa } = computeCpaTcpa(ownShip, target);
  const relativeBearing = normalizeAngle360(bearing - ownShip.cog);
  const isAhead = Math.abs(normalizeAngle180(relativeBearing)) <= DOUBT_DEG;
  const headOn = isLessAble(target) ? ENCOUNTERS.lessAble : ENCOUNTERS.headOn;
  // On opposite courses ships meet or pass each other, and never cross.
  if (angleBetween(ownShip.cog, target.cog) >= 180 - DOUBT_DEG)
    return isAhead || cpa < CPA_DANGER_NM ? headOn : ENCOUNTERS.safe;
  if (isFromAstern(normalizeAngle360(bearing + 180 - target.cog))) return ENCOUNTERS.overtaking;
  if (isFromAstern(relativeBearing)) return ENCOUNTERS.beingOvertaken;
  if (relativeBearing <= ABAFT_DEG) return ENCOUNTERS.giveWay;
  if (isAhead) return headOn;
  if (isLessAble(target)) return ENCOUNTERS.lessAble;
  return isOfUnknownKind(target) ? ENCOUNTERS.perhapsLessAble : ENCOUNTERS.standOn;
}

/** The rule that applies to an encounter, and both courses when it was classified. */
export interface Judgement {
  encounter: ColregAssessment;
  ownCog: number;
  cog: number;
}

/** Range rate above which a ship counts as past. Smaller rates can come from the errors of both GPS receivers. */
export const PAST_KN = 0.5;
/** Courses count as different if they differ by more. After such a change another rule may apply. */
const OTHER_COURSE_DEG = 45;
/** Within this range a rule that makes the boat give way isn't replaced by another, even after a change of course. */
const NEAR_NM = 3;

const isOtherCourse = (a: number, b: number) => angleBetween(a, b) > OTHER_COURSE_DEG;

/** The stand-on vessel must act itself when the closest approach is less than these minutes away. */
const LATE_MIN = 4;
/**
 * Within this range the stand-on vessel must act earlier, unless the other ship approaches so slowly that it still has time to
 * keep clear.
 */
const LATE_NM = 1;
/** Like `LATE_MIN`, for ships within `LATE_NM`. */
const LATE_NEAR_MIN = 10;

/**
 * The rule that applies to an encounter now; null once the ship is past and clear. The duty to give way lasts until then (rule
 * 13d): classified again at each check, an overtaken ship would become a crossing one when it is abeam. The right to stand on
 * doesn't last like that: it is judged anew at each check.
 */
export function judgeEncounter(
  before: Judgement | null,
  ownShip: Moving,
  target: OtherShip,
  { cpa, tcpa, rangeNm, openingKn }: CpaResult,
): Judgement | null {
  if (openingKn >= 0 && rangeNm >= CPA_WARNING_NM) return null;
  // The other ship hardly comes closer, or will pass clear: no new rule begins to apply.
  if (openingKn > -2 * PAST_KN || cpa >= CPA_WARNING_NM) return before;
  const judge = (encounter: ColregAssessment) => ({ encounter, ownCog: ownShip.cog, cog: target.cog });
  const present = classifyColregEncounter(ownShip, target);
  if (before?.encounter.isGiveWay) {
    const isSame = !isOtherCourse(before.ownCog, ownShip.cog) && !isOtherCourse(before.cog, target.cog);
    return isSame || rangeNm < NEAR_NM || !present.isGiveWay ? before : judge(present);
  }
  // An overtaking ship on a similar course is still overtaking when it is abeam.
  const isOvertaken =
    before?.encounter === ENCOUNTERS.beingOvertaken && !isOtherCourse(ownShip.cog, target.cog);
  const encounter = isOvertaken ? ENCOUNTERS.beingOvertaken : present;
  const isLate = cpa < CPA_DANGER_NM && (tcpa < LATE_MIN || (rangeNm < LATE_NM && tcpa < LATE_NEAR_MIN));
  return judge(isLate && !encounter.isGiveWay ? ENCOUNTERS.actYourself : encounter);
}

/** The judgement of a ship that lies still in the boat's way. */
export const judgeStillShip = (ownShip: Moving, target: Moving): Judgement => ({
  encounter: ENCOUNTERS.lyingStill,
  ownCog: ownShip.cog,
  cog: target.cog,
});

/** A turn to starboard is advised only if all of these help. The other ship notices such large turns (rule 8b). */
const TURNS_DEG = [30, 45, 60, 75, 90];
/** Slowing down is advised only if all of these speeds help, as fractions of the present one. */
const SPEED_FACTORS = [0.5, 0.25];
/**
 * Smaller turns that usually must help too before the first advice: the boat passes through them, and a helmsman may stop at one.
 */
const SMALL_TURNS_DEG = [5, 10, 20];
/** Smaller reductions of speed that must help too before the first advice to slow down. */
const HIGH_SPEED_FACTORS = [0.9, 0.75];
/** Below this CPA it is uncertain on which side a ship will pass. */
export const NO_SIDE_NM = 0.1;

/** Hysteresis: the last advice stays until a limit is passed by this factor. Otherwise it could change at each check. */
const LAST_ACTION_FACTOR = 1.2;

/** The text of "act yourself", which names the side on which the other ship is. */
function actYourselfText(relativeBearing: number, lastAction: Text | null) {
  const offBowDeg = Math.abs(relativeBearing);
  const isWithinLimit = (text: Text, degrees: number) =>
    degrees <= (lastAction === text ? LAST_ACTION_FACTOR : 1) * DOUBT_DEG;
  if (isWithinLimit(colregs.actAhead, offBowDeg)) return colregs.actAhead;
  if (isWithinLimit(colregs.actAstern, 180 - offBowDeg)) return colregs.actAstern;
  return relativeBearing > 0 ? colregs.actToStarboard : colregs.actToPort;
}

/** A manoeuvre must not bring the boat near another ship within these minutes. */
export const NEXT_MIN = 15;
/** A changed course endangers a third ship only if it brings the boat nearer to it by this much. */
const NEARER_NM = 0.05;

/** Whether a changed course or speed brings the boat dangerously near a third ship. */
const endangers = (ownShip: Moving, changed: Moving, ship: Moving) => {
  const { cpa, tcpa } = computeCpaTcpa(changed, ship);
  return cpa < CPA_DANGER_NM && tcpa < NEXT_MIN && cpa < computeCpaTcpa(ownShip, ship).cpa - NEARER_NM;
};

const MANOEUVRES: readonly (Text | null)[] = [colregs.toStarboard, colregs.giveWay, colregs.slower];
/** Whether the advice is to turn or to slow down, rather than to keep clear or to stand on. */
export const isManoeuvre = (action: Text | null) => MANOEUVRES.includes(action);

interface Circumstances {
  /** The last advice. It stays while it helps. */
  lastAction: Text | null;
  /** Third ships, which a manoeuvre must not endanger. */
  nearby: readonly Moving[];
  /** The other ship is turning, or an advised manoeuvre has stopped helping: no manoeuvre is advised. */
  isUnsure: boolean;
}

/** What the boat should do about a ship. No manoeuvre is advised that brings it, or a third ship, nearer. */
export function adviceFor(
  judgement: Judgement | null,
  ownShip: Moving,
  target: OtherShip,
  { cpa, openingKn, bearing }: CpaResult,
  { lastAction, nearby, isUnsure }: Circumstances,
): ColregAssessment {
  if (!judgement || openingKn > PAST_KN || cpa >= CPA_WARNING_NM) return ENCOUNTERS.safe;
  const { encounter } = judgement;
  if (encounter === ENCOUNTERS.actYourself) {
    const isDanger = cpa < (lastAction ? LAST_ACTION_FACTOR : 1) * CPA_DANGER_NM;
    const relativeBearing = normalizeAngle180(bearing - ownShip.cog);
    return { ...encounter, ownAction: isDanger ? actYourselfText(relativeBearing, lastAction) : null };
  }
  if (encounter !== ENCOUNTERS.headOn && encounter !== ENCOUNTERS.giveWay) return encounter;

  const mayManoeuvre = !isUnsure && openingKn < -PAST_KN;
  const helps = (changed: Moving) =>
    computeCpaTcpa(changed, target).cpa >= cpa && !nearby.some((ship) => endangers(ownShip, changed, ship));
  const wasTurnAdvised = lastAction === colregs.toStarboard || lastAction === colregs.giveWay;
  const turns = wasTurnAdvised || cpa < NO_SIDE_NM ? TURNS_DEG : [...SMALL_TURNS_DEG, ...TURNS_DEG];
  const turnHelps =
    mayManoeuvre && turns.every((degrees) => helps({ ...ownShip, cog: ownShip.cog + degrees }));
  // The advice if no manoeuvre helps: "keep clear" in an uncertain situation or after an advised manoeuvre, otherwise none.
  const isNear = cpa < (lastAction === colregs.keepClear ? 2 : 1) * NO_SIDE_NM;
  const fallback = isNear || isUnsure || isManoeuvre(lastAction) ? colregs.keepClear : null;
  if (encounter === ENCOUNTERS.headOn) return turnHelps ? encounter : { ...encounter, ownAction: fallback };

  const wasSlowingAdvised = lastAction === colregs.slower || lastAction === colregs.giveWay;
  const speedFactors = wasSlowingAdvised ? SPEED_FACTORS : [...HIGH_SPEED_FACTORS, ...SPEED_FACTORS];
  const slowingHelps =
    mayManoeuvre &&
    target.sog > PAST_KN && // slowing down for a ship that lies still only delays the meeting
    speedFactors.every((factor) => helps({ ...ownShip, sog: ownShip.sog * factor }));
  const helpfulActions = [
    turnHelps && slowingHelps && colregs.giveWay,
    turnHelps && colregs.toStarboard,
    slowingHelps && colregs.slower,
  ].filter((action) => action !== false);
  const ownAction = helpfulActions.find((action) => action === lastAction) ?? helpfulActions[0] ?? fallback;
  return { ...encounter, ownAction };
}
