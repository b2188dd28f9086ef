import { foldLongitude, type LatLng, longitudeDifference } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import { degToRad, normalizeAngle180, normalizeAngle360, radToDeg } from '../../onboard/signalk/units';
import type { AisTarget } from '../ais/aisTarget';
import { colregs } from '../texts';

/** A vessel under way: degrees true and knots. */
export interface Moving extends LatLng {
  cog: number;
  sog: number;
}

export interface CpaResult {
  /** Miles between the two when they are closest. */
  cpa: number;
  /** Minutes until then; 0 when that is past. */
  tcpa: number;
  /** Where the other one will be then. */
  cpaLat: number;
  cpaLng: number;
  /** They have been closer already. */
  isDrawingAway: boolean;
}

export const CPA_DANGER_NM = 0.5;
const CPA_WARNING_NM = 1;

export const cpaColor = (cpaNm: number) =>
  cpaNm < CPA_DANGER_NM ? '#ef4444' : cpaNm < CPA_WARNING_NM ? '#f59e0b' : '#22c55e';

/** Miles east and north from one to the other, on a flat chart around the first. */
function offsetNm(from: LatLng, to: LatLng): [east: number, north: number] {
  const milesADegree = 60 * Math.cos(degToRad(from.lat));
  return [longitudeDifference(from.lng, to.lng) * milesADegree, (to.lat - from.lat) * 60];
}

/** Miles a minute, east and north. */
const velocity = ({ cog, sog }: Moving): [number, number] => [
  (sog / 60) * Math.sin(degToRad(cog)),
  (sog / 60) * Math.cos(degToRad(cog)),
];

/** How close two vessels come when both hold course and speed. */
export function computeCpaTcpa(own: Moving, target: Moving): CpaResult {
  const [dx, dy] = offsetNm(own, target);
  const [[ownEast, ownNorth], [east, north]] = [velocity(own), velocity(target)];
  const [vx, vy] = [east - ownEast, north - ownNorth];
  const squared = vx * vx + vy * vy;
  const closestIn = squared < 1e-10 ? 0 : -(dx * vx + dy * vy) / squared;
  const tcpa = Math.max(0, closestIn);
  return {
    cpa: Math.hypot(dx + vx * tcpa, dy + vy * tcpa),
    tcpa,
    cpaLat: target.lat + (north * tcpa) / 60,
    cpaLng: foldLongitude(target.lng + (east * tcpa) / (60 * Math.cos(degToRad(own.lat)))),
    isDrawingAway: closestIn < 0,
  };
}

function planarBearing(from: LatLng, to: LatLng): number {
  const [east, north] = offsetNm(from, to);
  return normalizeAngle360(radToDeg(Math.atan2(east, north)));
}

export interface ColregAssessment {
  encounterType:
    | 'head-on'
    | 'overtaking'
    | 'being-overtaken'
    | 'crossing-give-way'
    | 'crossing-stand-on'
    | 'safe';
  rule: Text;
  ownAction: Text;
  description: Text;
  /** From the own bow, clockwise. */
  relativeBearing: number;
  isGiveWay: boolean;
}

type Encounter = Omit<ColregAssessment, 'relativeBearing'>;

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
    ownAction: colregs.noAction,
    description: colregs.noRisk,
    isGiveWay: false,
  },
} as const satisfies Record<string, Encounter>;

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

/** 22.5° abaft the beam. */
const ABAFT = 112.5;
const isFromAstern = (bearing: number) => bearing > ABAFT && bearing < 360 - ABAFT;

/** Who gives way to whom, between vessels under engine in sight of one another. */
export function classifyColregEncounter(
  own: Moving,
  target: Moving & Pick<AisTarget, 'state' | 'vesselType'>,
): ColregAssessment {
  const relativeBearing = normalizeAngle360(planarBearing(own, target) - own.cog);
  const courseDifference = Math.abs(normalizeAngle180(own.cog - target.cog));
  const ownAspect = normalizeAngle360(planarBearing(target, own) - target.cog);
  const encounter = (): Encounter => {
    if (courseDifference > 170 && (relativeBearing < 10 || relativeBearing > 350))
      return isLessAble(target) ? ENCOUNTERS.lessAble : ENCOUNTERS.headOn;
    if (isFromAstern(ownAspect) && own.sog > target.sog) return ENCOUNTERS.overtaking;
    if (isFromAstern(relativeBearing) && target.sog > own.sog) return ENCOUNTERS.beingOvertaken;
    if (relativeBearing > 0 && relativeBearing <= ABAFT) return ENCOUNTERS.giveWay;
    if (relativeBearing >= 360 - ABAFT) return isLessAble(target) ? ENCOUNTERS.lessAble : ENCOUNTERS.standOn;
    return ENCOUNTERS.safe;
  };
  return { ...encounter(), relativeBearing };
}
