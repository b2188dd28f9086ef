import { estimateHeelAngle } from '../../onboard/ship/heel';
import type { PassageLeg } from '../passage/simulatePassage';
import { type Polar, polarSpeed } from '../polar/polar';

/** Mean figures of a leg or passage, over the time that it is sailed in known wind. */
export interface UnderSail {
  /** Speed through the water that the polar gives for the steered course, corrected for the waves. */
  targetSpeed: number;
  tws: number;
  twa: number;
  heelDeg: number;
  /** Boat speed in percent of the target. */
  efficiency: number;
}

export interface LegPerformance {
  legIndex: number;
  distanceNm: number;
  /** Null if all of the leg is motored or in unknown wind. */
  underSail: UnderSail | null;
  sailingHours: number;
  motoringHours: number;
  /** Hours in unknown wind. */
  unknownHours: number;
}

export interface SailingPerformance {
  legs: LegPerformance[];
  /** Mean over all miles under sail; its efficiency is the mean of the legs' shares. */
  overall: UnderSail | null;
  /** Null if fewer than two legs can be compared. */
  bestLeg: LegPerformance | null;
  /** Null if fewer than two legs can be compared. */
  worstLeg: LegPerformance | null;
}

const EFFICIENCY_CAP_PCT = 200;

type Weighted = [weight: number, sailing: Omit<UnderSail, 'efficiency'>];

function meanOf(weighted: readonly Weighted[], boatSpeedKts: number): UnderSail | null {
  const total = weighted.reduce((sum, [weight]) => sum + weight, 0);
  if (total <= 0) return null;
  const mean = (key: keyof Weighted[1]) =>
    weighted.reduce((sum, [weight, sailing]) => sum + weight * sailing[key], 0) / total;
  const targetSpeed = mean('targetSpeed');
  return {
    targetSpeed,
    tws: mean('tws'),
    twa: mean('twa'),
    heelDeg: mean('heelDeg'),
    efficiency: Math.min(EFFICIENCY_CAP_PCT, (100 * boatSpeedKts) / targetSpeed),
  };
}

/** Compares the speed that the sailor has entered with the polar's, on each leg of a passage. */
export function computeSailingPerformance(
  polar: Polar,
  passageLegs: readonly Pick<PassageLeg, 'distanceNm' | 'sailed'>[],
  boatSpeedKts: number,
): SailingPerformance {
  const legs = passageLegs.map(({ distanceNm, sailed }, legIndex): LegPerformance => {
    const hoursOf = (holds: (point: (typeof sailed)[0]) => boolean) =>
      sailed.reduce((sum, point) => sum + (holds(point) ? point.hours : 0), 0);
    const weighted = sailed.flatMap(({ conditions, hours, motoring, twa, waveSpeedFactor }): Weighted[] => {
      if (!conditions || motoring || hours === 0) return [];
      const tws = conditions.wind.speed;
      // The speed on the steered course. When tacking, it is higher than the progress along the leg.
      const targetSpeed = polarSpeed(polar, twa, tws) * waveSpeedFactor;
      return [[hours, { targetSpeed, tws, twa, heelDeg: estimateHeelAngle(tws, twa, polar.boatSpecs) }]];
    });
    return {
      legIndex,
      distanceNm,
      underSail: meanOf(weighted, boatSpeedKts),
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
  const overall = meanOf(
    sailedLegs.map((leg): Weighted => [milesSailed(leg), leg.underSail]),
    boatSpeedKts,
  );
  const miles = sailedLegs.reduce((sum, leg) => sum + milesSailed(leg), 0);
  const efficiency = sailedLegs.reduce(
    (sum, leg) => sum + (milesSailed(leg) / miles) * leg.underSail.efficiency,
    0,
  );
  return {
    legs,
    overall: overall && { ...overall, efficiency },
    bestLeg: (isComparable && best[0]) || null,
    worstLeg: (isComparable && best.at(-1)) || null,
  };
}
