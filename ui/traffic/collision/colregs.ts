import { angleBetween, normalizeAngle180, normalizeAngle360 } from '../../../common/angles';
import type { Text } from '../../core/i18n/texts';
import type { AisTarget } from '../ais/aisTarget';
import { colregs } from '../texts';
import { CPA_DANGER_NM, CPA_WARNING_NM, type CpaResult, computeCpaTcpa, type Moving } from './collision';

type OtherShip = Moving & Pick<AisTarget, 'state' | 'vesselType'>;

export interface ColregAssessment {
  encounterType:
    | 'head-on'
    | 'overtaking'
    | 'being-overtaken'
    | 'crossing-give-way'
    | 'crossing-stand-on'
    | 'act-yourself'
    | 'safe';
  rule: Text;
  /** Null where the boat had better go on as it does. */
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
  /** Whoever should have given way didn't, and it is late. */
  actYourself: {
    encounterType: 'act-yourself',
    rule: colregs.rule17,
    ownAction: colregs.keepClear,
    description: colregs.actYourself,
    isGiveWay: true,
  },
  /** From whichever side it comes. */
  lessAble: {
    encounterType: 'crossing-give-way',
    rule: colregs.rule18,
    ownAction: colregs.keepClear,
    description: colregs.lessAble,
    isGiveWay: true,
  },
  /** Nobody has told yet what it is. */
  perhapsLessAble: {
    encounterType: 'crossing-give-way',
    rule: colregs.rule18,
    ownAction: colregs.keepClear,
    description: colregs.perhapsLessAble,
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

const LESS_ABLE_STATES = [
  'fishing',
  'sailing',
  'not under command',
  'restricted manouverability',
  'constrained by draft',
  'aground',
];
/** Fishing, towing, dredging, diving, sailing and pleasure craft. */
const LESS_ABLE_TYPES = [30, 31, 32, 33, 34, 36, 37];

/** A vessel under engine keeps clear of these. */
const isLessAble = ({ state, vesselType }: Pick<AisTarget, 'state' | 'vesselType'>) =>
  LESS_ABLE_STATES.includes(state ?? '') || LESS_ABLE_TYPES.includes(vesselType);

const isOfUnknownKind = ({ state, vesselType }: Pick<AisTarget, 'state' | 'vesselType'>) =>
  vesselType === 0 && (state === null || state === 'default');

/** Only to a vessel that is surely under engine the rules between two of them apply. */
export const isPerhapsLessAble = (ship: Pick<AisTarget, 'state' | 'vesselType'>) =>
  isLessAble(ship) || isOfUnknownKind(ship);

/** 22.5° abaft the beam. */
const ABAFT = 112.5;
const isFromAstern = (bearing: number) => bearing > ABAFT && bearing < 360 - ABAFT;
/** So near to dead ahead or to opposite courses nobody is sure who stands on: then it is head-on. */
const DOUBT_DEG = 15;

/** Who gives way to whom when two vessels under engine, in sight of one another, come closer. */
export function classifyColregEncounter(own: Moving, target: OtherShip): ColregAssessment {
  const { bearing, cpa } = computeCpaTcpa(own, target);
  const relativeBearing = normalizeAngle360(bearing - own.cog);
  const isAhead = Math.abs(normalizeAngle180(relativeBearing)) <= DOUBT_DEG;
  const headOn = isLessAble(target) ? ENCOUNTERS.lessAble : ENCOUNTERS.headOn;
  // On opposite courses nobody crosses: they meet, or pass each other.
  if (angleBetween(own.cog, target.cog) >= 180 - DOUBT_DEG)
    return isAhead || cpa < CPA_DANGER_NM ? headOn : ENCOUNTERS.safe;
  if (isFromAstern(normalizeAngle360(bearing + 180 - target.cog))) return ENCOUNTERS.overtaking;
  if (isFromAstern(relativeBearing)) return ENCOUNTERS.beingOvertaken;
  if (relativeBearing <= ABAFT) return ENCOUNTERS.giveWay;
  if (isAhead) return headOn;
  if (isLessAble(target)) return ENCOUNTERS.lessAble;
  return isOfUnknownKind(target) ? ENCOUNTERS.perhapsLessAble : ENCOUNTERS.standOn;
}

/** What an encounter is, and the courses when it became that. */
export interface Judgement {
  encounter: ColregAssessment;
  ownCog: number;
  cog: number;
}

/** A ship that keeps company comes and goes by so much, as its receiver and the boat's err. */
export const PAST_KN = 0.5;
/** Change of course from which an encounter counts as another one. */
const ALTERED_DEG = 45;
/** Once so near, nothing takes a duty to give way from the boat. */
const NEAR_NM = 3;

const isAltered = (from: number, to: number) => angleBetween(from, to) > ALTERED_DEG;

/** Later than that, whoever stands on has to act as well. */
const LATE_MIN = 4;
const LATE_NM = 1;
/** Minutes to the closest approach below which a near ship is late: one that comes up slowly has time to keep clear. */
const LATE_NEAR_MIN = 10;

/**
 * A duty stays until the ship is past and clear: judged anew each second, an overtaken ship that comes abeam would be one
 * that crosses. The right to stand on ends with the first doubt.
 */
export function judgeEncounter(
  before: Judgement | null,
  own: Moving,
  target: OtherShip,
  { cpa, tcpa, rangeNm, openingKn }: CpaResult,
): Judgement | null {
  if (openingKn >= 0 && rangeNm >= CPA_WARNING_NM) return null;
  if (openingKn > -2 * PAST_KN || cpa >= CPA_WARNING_NM) return before;
  const judge = (encounter: ColregAssessment) => ({ encounter, ownCog: own.cog, cog: target.cog });
  const anew = classifyColregEncounter(own, target);
  if (before?.encounter.isGiveWay) {
    const isSame = !isAltered(before.ownCog, own.cog) && !isAltered(before.cog, target.cog);
    return isSame || rangeNm < NEAR_NM || !anew.isGiveWay ? before : judge(anew);
  }
  // Who overtakes still does when it draws abeam.
  const isOvertaken = before?.encounter === ENCOUNTERS.beingOvertaken && !isAltered(own.cog, target.cog);
  const encounter = isOvertaken ? ENCOUNTERS.beingOvertaken : anew;
  const isLate = cpa < CPA_DANGER_NM && (tcpa < LATE_MIN || (rangeNm < LATE_NM && tcpa < LATE_NEAR_MIN));
  return judge(isLate && !encounter.isGiveWay ? ENCOUNTERS.actYourself : encounter);
}

/** Turns to starboard that another ship notices, and speeds. */
const TURNS_DEG = [30, 45, 60, 75, 90];
const SLOWER = [0.5, 0.25];
/** Less than that is what a helmsman makes of it at first. */
const SMALL_TURNS_DEG = [5, 10, 20];
const SLIGHTLY_SLOWER = [0.9, 0.75];
/** Nearer than that nobody knows on which side a ship will pass. */
export const NO_SIDE_NM = 0.1;

/** Hysteresis: figures that tremble would change what is said each second. */
const SAID = 1.2;

/** Said with the side on which the other one is. */
function actYourself(relativeBearing: number, said: Text | null) {
  const off = Math.abs(relativeBearing);
  const isWithin = (text: Text, degrees: number) => degrees <= (said === text ? SAID : 1) * DOUBT_DEG;
  if (isWithin(colregs.actAhead, off)) return colregs.actAhead;
  if (isWithin(colregs.actAstern, 180 - off)) return colregs.actAstern;
  return relativeBearing > 0 ? colregs.actToStarboard : colregs.actToPort;
}

/** Minutes within which another ship counts that the boat would meet by what it does about the first. */
export const NEXT_MIN = 15;
const NEARER_NM = 0.05;

const bringsNearer = (own: Moving, changed: Moving, other: Moving) => {
  const { cpa, tcpa } = computeCpaTcpa(changed, other);
  return cpa < CPA_DANGER_NM && tcpa < NEXT_MIN && cpa < computeCpaTcpa(own, other).cpa - NEARER_NM;
};

const MANOEUVRES: readonly (Text | null)[] = [colregs.toStarboard, colregs.giveWay, colregs.slower];
export const isManoeuvre = (action: Text | null) => MANOEUVRES.includes(action);

interface Circumstances {
  /** It stays while it helps. */
  said: Text | null;
  nearby: readonly Moving[];
  /** The other one turns, or a manoeuvre that was named has stopped helping: none is named. */
  isUnsure: boolean;
}

/** What the boat should do about a ship: nothing that would bring it, or one of those nearby, nearer. */
export function adviceFor(
  judgement: Judgement | null,
  own: Moving,
  target: OtherShip,
  { cpa, openingKn, bearing }: CpaResult,
  { said, nearby, isUnsure }: Circumstances,
): ColregAssessment {
  if (!judgement || openingKn > PAST_KN || cpa >= CPA_WARNING_NM) return ENCOUNTERS.safe;
  const { encounter } = judgement;
  const mayManoeuvre = !isUnsure && openingKn < -PAST_KN;
  const isFarther = (changed: Moving) =>
    computeCpaTcpa(changed, target).cpa >= cpa && !nearby.some((other) => bringsNearer(own, changed, other));
  const saidTurn = said === colregs.toStarboard || said === colregs.giveWay;
  const saidSlower = said === colregs.slower || said === colregs.giveWay;
  const turns = saidTurn || cpa < NO_SIDE_NM ? TURNS_DEG : [...SMALL_TURNS_DEG, ...TURNS_DEG];
  const speeds = saidSlower ? SLOWER : [...SLIGHTLY_SLOWER, ...SLOWER];
  const mayTurn = () =>
    mayManoeuvre && turns.every((degrees) => isFarther({ ...own, cog: own.cog + degrees }));
  // Towards a ship that lies still it only takes longer.
  const maySlow = () =>
    mayManoeuvre &&
    target.sog > PAST_KN &&
    speeds.every((part) => isFarther({ ...own, sog: own.sog * part }));
  const isNear = cpa < (said === colregs.keepClear ? 2 : 1) * NO_SIDE_NM;
  const other = isNear || isUnsure || isManoeuvre(said) ? colregs.keepClear : null;
  if (encounter === ENCOUNTERS.headOn) return mayTurn() ? encounter : { ...encounter, ownAction: other };
  if (encounter === ENCOUNTERS.actYourself) {
    const isDanger = cpa < (said ? SAID : 1) * CPA_DANGER_NM;
    const relativeBearing = normalizeAngle180(bearing - own.cog);
    return { ...encounter, ownAction: isDanger ? actYourself(relativeBearing, said) : null };
  }
  if (encounter !== ENCOUNTERS.giveWay) return encounter;
  const [turn, slow] = [mayTurn(), maySlow()];
  const helpful = [
    turn && slow && colregs.giveWay,
    turn && colregs.toStarboard,
    slow && colregs.slower,
  ].filter((action) => action !== false);
  return { ...encounter, ownAction: helpful.find((action) => action === said) ?? helpful[0] ?? other };
}
