import { estimateHeelAngle } from '../../onboard/ship/heel';
import type { PassageLeg } from '../passage/reckonPassage';
import { type Polar, polarSpeed } from '../polar/polar';

/** A leg, or the whole passage, as far as it is sailed in known wind. */
export interface UnderSail {
  /** Knots through the water, on the course that she steers there. */
  targetSpeed: number;
  tws: number;
  twa: number;
  heelDeg: number;
  /** Percent of the target that the boat makes. */
  efficiency: number;
}

export interface LegPerformance {
  legIndex: number;
  distanceNm: number;
  /** Null where nothing of it is sailed, or nobody knows. */
  underSail: UnderSail | null;
  sailingHours: number;
  motoringHours: number;
  /** In unknown wind. */
  unknownHours: number;
}

export interface SailingPerformance {
  legs: LegPerformance[];
  /** Of all miles under sail. */
  overall: UnderSail | null;
  /** Null while there is only one to compare. */
  bestLeg: LegPerformance | null;
  worstLeg: LegPerformance | null;
}

const EFFICIENCY_CAP_PCT = 200;

type Weighed = [weight: number, sailing: Omit<UnderSail, 'efficiency'>];

function meanOf(weighed: readonly Weighed[], boatSpeedKts: number): UnderSail | null {
  const total = weighed.reduce((sum, [weight]) => sum + weight, 0);
  if (total <= 0) return null;
  const mean = (key: keyof Weighed[1]) =>
    weighed.reduce((sum, [weight, sailing]) => sum + weight * sailing[key], 0) / total;
  const targetSpeed = mean('targetSpeed');
  return {
    targetSpeed,
    tws: mean('tws'),
    twa: mean('twa'),
    heelDeg: mean('heelDeg'),
    efficiency: Math.min(EFFICIENCY_CAP_PCT, (100 * boatSpeedKts) / targetSpeed),
  };
}

/** A boat's speed through the water against what her polar promises on the reckoned passage, leg by leg. */
export function computeSailingPerformance(
  polar: Polar,
  passageLegs: readonly Pick<PassageLeg, 'distanceNm' | 'sailed'>[],
  boatSpeedKts: number,
): SailingPerformance {
  const legs = passageLegs.map(({ distanceNm, sailed }, legIndex): LegPerformance => {
    const hoursOf = (holds: (point: (typeof sailed)[0]) => boolean) =>
      sailed.reduce((sum, point) => sum + (holds(point) ? point.hours : 0), 0);
    const weighed = sailed.flatMap(({ conditions, hours, motoring, twa, waveSpeedFactor }): Weighed[] => {
      if (!conditions || motoring || hours === 0) return [];
      const tws = conditions.wind.speed;
      // Beating, she steers faster than she gets on along the leg.
      const targetSpeed = polarSpeed(polar, twa, tws) * waveSpeedFactor;
      return [[hours, { targetSpeed, tws, twa, heelDeg: estimateHeelAngle(tws, twa, polar.boatSpecs) }]];
    });
    return {
      legIndex,
      distanceNm,
      underSail: meanOf(weighed, boatSpeedKts),
      sailingHours: hoursOf(({ conditions, motoring }) => conditions !== null && !motoring),
      motoringHours: hoursOf(({ conditions, motoring }) => conditions !== null && motoring),
      unknownHours: hoursOf(({ conditions }) => conditions === null),
    };
  });
  const sailedLegs = legs.flatMap((leg) => (leg.underSail ? [{ ...leg, underSail: leg.underSail }] : []));
  const milesSailed = ({ distanceNm, sailingHours, motoringHours, unknownHours }: LegPerformance) =>
    (distanceNm * sailingHours) / (sailingHours + motoringHours + unknownHours);
  const best = sailedLegs.toSorted((a, b) => b.underSail.efficiency - a.underSail.efficiency);
  const isComparable = best.length > 1;
  return {
    legs,
    overall: meanOf(
      sailedLegs.map((leg): Weighed => [milesSailed(leg), leg.underSail]),
      boatSpeedKts,
    ),
    bestLeg: (isComparable && best[0]) || null,
    worstLeg: (isComparable && best.at(-1)) || null,
  };
}
