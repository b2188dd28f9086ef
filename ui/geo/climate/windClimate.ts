import { RAD } from '../../../common/angles';

/**
 * What a month's mean wind tells about its single hours. Hourly winds lie around the mean vector like shots
 * around a mark: equally wide in every direction (a round normal distribution).
 */
export interface MeanWind {
  /** The mean vector, towards east and north. */
  eastKn: number;
  northKn: number;
  /** How far single winds lie from it: the standard deviation along any axis. */
  spreadKn: number;
}

export interface WindRoseSector {
  /** The wind comes from there. */
  direction: string;
  percent: number;
  avgSpeed: number;
}

export interface WindStatistics {
  meanKn: number;
  calmsPercent: number;
  galesPercent: number;
  windRose: WindRoseSector[];
}

export const ROSE_SECTORS = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'] as const;

/** Below this no rose counts a direction (Beaufort 1 and less). */
const CALM_BELOW_KN = 4;
/** Beaufort 7 and more. */
const GALE_FROM_KN = 28;

const ROOT_2PI = Math.sqrt(2 * Math.PI);
/** Directions looked at in each sector of the rose. */
const STEPS = 5;

/** The share of a normal distribution below x (Abramowitz and Stegun 26.2.17, good to seven places). */
function normalBelow(x: number): number {
  const t = 1 / (1 + 0.2316419 * Math.abs(x));
  const poly =
    t * (0.31938153 + t * (-0.356563782 + t * (1.781477937 + t * (-1.821255978 + t * 1.330274429))));
  const tail = (Math.exp((-x * x) / 2) / ROOT_2PI) * poly;
  return x > 0 ? 1 - tail : tail;
}

/**
 * Adds up the winds of all directions. In one direction, the speeds of a round normal distribution have a
 * closed form; all speeds here are in units of the spread.
 */
export function windStatistics({ eastKn, northKn, spreadKn }: MeanWind): WindStatistics {
  const mean = Math.hypot(eastKn, northKn) / spreadKn;
  const from = Math.atan2(-eastKn, -northKn);
  const calmBelow = CALM_BELOW_KN / spreadKn;
  const galeFrom = GALE_FROM_KN / spreadKn;
  const centre = Math.exp((-mean * mean) / 2);
  const centreToCalm = Math.exp((-calmBelow * calmBelow - mean * mean) / 2);
  const centreToGale = Math.exp((-galeFrom * galeFrom - mean * mean) / 2);
  const shares: number[] = [];
  const speeds: number[] = [];
  let calms = 0;
  let noGales = 0;
  for (let sector = 0; sector < ROSE_SECTORS.length; sector++) {
    let share = 0;
    let speed = 0;
    for (let step = 0; step < STEPS; step++) {
      const off = (45 * sector - 22.5 + (45 / STEPS) * (step + 0.5)) * RAD - from;
      const along = mean * Math.cos(off);
      const across = mean * Math.sin(off);
      const ridge = ROOT_2PI * Math.exp((-across * across) / 2);
      const behind = normalBelow(-along);
      share += centre + along * ridge * (1 - behind);
      speed += along * centre + (1 + along * along) * ridge * (1 - behind);
      const toCalm = normalBelow(calmBelow - along) - behind;
      const toGale = normalBelow(galeFrom - along) - behind;
      calms += centre - centreToCalm * Math.exp(calmBelow * along) + along * ridge * toCalm;
      noGales += centre - centreToGale * Math.exp(galeFrom * along) + along * ridge * toGale;
    }
    shares.push(share);
    speeds.push(speed);
  }
  const all = sum(shares);
  return {
    meanKn: (sum(speeds) / all) * spreadKn,
    calmsPercent: (100 * calms) / all,
    galesPercent: 100 * (1 - noGales / all),
    windRose: ROSE_SECTORS.map((direction, i) => {
      const share = shares[i] ?? 0;
      return { direction, percent: (100 * share) / all, avgSpeed: ((speeds[i] ?? 0) / share) * spreadKn };
    }),
  };
}

function sum(values: readonly number[]): number {
  return values.reduce((a, b) => a + b, 0);
}
