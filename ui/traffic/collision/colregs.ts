import type { Text } from '../../core/i18n/texts';
import { normalizeAngle180, normalizeAngle360 } from '../../onboard/signalk/units';
import type { AisTarget } from '../ais/aisTarget';
import { colregs } from '../texts';
import { CPA_WARNING_NM, type CpaResult, computeCpaTcpa, type Moving } from './collision';

type OtherShip = Moving & Pick<AisTarget, 'state' | 'vesselType'>;

export interface ColregAssessment {
  encounterType:
    | 'head-on'
    | 'overtaking'
    | 'being-overtaken'
    | 'crossing-give-way'
    | 'crossing-stand-on'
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
  /** From whichever side it comes. */
  lessAble: {
    encounterType: 'crossing-give-way',
    rule: colregs.rule18,
    ownAction: colregs.keepClear,
    description: colregs.lessAble,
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
export const isLessAble = ({ state, vesselType }: Pick<AisTarget, 'state' | 'vesselType'>) =>
  LESS_ABLE_STATES.includes(state ?? '') || LESS_ABLE_TYPES.includes(vesselType);

/** 22.5° abaft the beam. */
const ABAFT = 112.5;
const isFromAstern = (bearing: number) => bearing > ABAFT && bearing < 360 - ABAFT;
const HEAD_ON_DEG = 10;

/** Who gives way to whom when two vessels under engine, in sight of one another, come closer. */
export function classifyColregEncounter(own: Moving, target: OtherShip): ColregAssessment {
  const { bearing } = computeCpaTcpa(own, target);
  const relativeBearing = normalizeAngle360(bearing - own.cog);
  const isAhead = Math.abs(normalizeAngle180(relativeBearing)) < HEAD_ON_DEG;
  if (Math.abs(normalizeAngle180(own.cog - target.cog)) > 180 - HEAD_ON_DEG) {
    // On opposite courses nobody crosses: they meet, or pass each other.
    if (!isAhead) return ENCOUNTERS.safe;
    return isLessAble(target) ? ENCOUNTERS.lessAble : ENCOUNTERS.headOn;
  }
  if (isFromAstern(normalizeAngle360(bearing + 180 - target.cog))) return ENCOUNTERS.overtaking;
  if (isFromAstern(relativeBearing)) return ENCOUNTERS.beingOvertaken;
  if (relativeBearing <= ABAFT) return ENCOUNTERS.giveWay;
  return isLessAble(target) ? ENCOUNTERS.lessAble : ENCOUNTERS.standOn;
}

/** What an encounter was when it first mattered, and the courses of then. */
export interface Judgement {
  encounter: ColregAssessment;
  ownCog: number;
  cog: number;
}

/** A ship that keeps company comes and goes by so much, as its receiver and the boat's err. */
export const PAST_KN = 0.5;
/** Who so alters course begins another encounter. */
const ALTERED_DEG = 45;
/** Once so near, nothing takes a duty to give way from the boat. */
const NEAR_NM = 3;

const isAltered = (from: number, to: number) => Math.abs(normalizeAngle180(from - to)) > ALTERED_DEG;

/**
 * An encounter stays what it was until the ship is past and clear. Judged anew each second, an overtaken ship that comes
 * abeam would be one that crosses.
 */
export function judgeEncounter(
  before: Judgement | null,
  own: Moving,
  target: OtherShip,
  { cpa, rangeNm, openingKn }: CpaResult,
): Judgement | null {
  if (openingKn >= 0 && rangeNm >= CPA_WARNING_NM) return null;
  const isSame = before && !isAltered(before.ownCog, own.cog) && !isAltered(before.cog, target.cog);
  if (isSame || (before?.encounter.isGiveWay && rangeNm < NEAR_NM)) return before;
  if (openingKn > -2 * PAST_KN || cpa >= CPA_WARNING_NM) return before;
  return { encounter: classifyColregEncounter(own, target), ownCog: own.cog, cog: target.cog };
}

/** Turns to starboard that another ship notices. */
const TURNS_DEG = [30, 45, 60, 75, 90];
/** Less than that is what a helmsman makes of it at first. */
const SMALL_TURNS_DEG = [5, 10, 20];
const SLOWER = [0.9, 0.75, 0.5, 0.25];
/** Nearer than that nobody knows on which side a ship will pass. */
export const NO_SIDE_NM = 0.1;

/** What the boat should do about a ship: nothing that would bring it nearer. */
export function adviceFor(
  judgement: Judgement | null,
  own: Moving,
  target: OtherShip,
  { cpa, openingKn }: CpaResult,
): ColregAssessment {
  if (!judgement || openingKn > PAST_KN || cpa >= CPA_WARNING_NM) return ENCOUNTERS.safe;
  const { encounter } = judgement;
  const isClosing = openingKn < -PAST_KN;
  const isFarther = (changed: Moving) => computeCpaTcpa(changed, target).cpa >= cpa;
  const turns = cpa < NO_SIDE_NM ? TURNS_DEG : [...SMALL_TURNS_DEG, ...TURNS_DEG];
  const mayTurn = () => isClosing && turns.every((degrees) => isFarther({ ...own, cog: own.cog + degrees }));
  const maySlow = () => isClosing && SLOWER.every((part) => isFarther({ ...own, sog: own.sog * part }));
  const other = cpa < NO_SIDE_NM ? colregs.keepClear : null;
  if (encounter === ENCOUNTERS.headOn) return mayTurn() ? encounter : { ...encounter, ownAction: other };
  if (encounter !== ENCOUNTERS.giveWay) return encounter;
  const [turn, slow] = [mayTurn(), maySlow()];
  if (turn && slow) return encounter;
  return { ...encounter, ownAction: (turn && colregs.toStarboard) || (slow && colregs.slower) || other };
}
