import { RAD } from '../../../common/angles';

/**
 * The distribution of a month's hourly winds, as vectors: a two-dimensional normal distribution around the mean vector, with the
 * same standard deviation in every direction.
 */
export interface MeanWind {
  /** The mean vector, in the direction that the wind blows to. */
  eastKn: number;
  northKn: number;
  /** Standard deviation along any axis. */
  spreadKn: number;
}

export interface WindRoseSector {
  /** Where the wind comes from: "NE". */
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

/** Up to Beaufort 1. */
const CALM_BELOW_KN = 4;
/** From Beaufort 7. */
const GALE_FROM_KN = 28;

const ROOT_2PI = Math.sqrt(2 * Math.PI);
/** Directions evaluated in each sector of the rose. */
const STEPS = 5;

/** Cumulative distribution function of the standard normal distribution (Abramowitz and Stegun 26.2.17, accurate to 1e-7). */
function normalCdf(x: number): number {
  const t = 1 / (1 + 0.2316419 * Math.abs(x));
  const poly =
    t * (0.31938153 + t * (-0.356563782 + t * (1.781477937 + t * (-1.821255978 + t * 1.330274429))));
  const tail = (Math.exp((-x * x) / 2) / ROOT_2PI) * poly;
  return x > 0 ? 1 - tail : tail;
}

/**
 * Calculates the wind rose and the shares of calms and gales, by integrating the distribution over all directions. Inside the
 * function, speeds are in units of the spread.
 *
 * In one direction, the speed r has the density r · exp(-((r - along)² + across²) / 2), apart from a constant factor that cancels
 * out. Its integral from 0 to R, with Φ for `normalCdf`, is
 * exp(-(along² + across²) / 2) - exp(-((R - along)² + across²) / 2) + along · √2π · exp(-across² / 2) · (Φ(R - along) - Φ(-along)).
 */
export function windStatistics({ eastKn, northKn, spreadKn }: MeanWind): WindStatistics {
  const mean = Math.hypot(eastKn, northKn) / spreadKn;
  const meanFromRad = Math.atan2(-eastKn, -northKn);
  const calmBelow = CALM_BELOW_KN / spreadKn;
  const galeFrom = GALE_FROM_KN / spreadKn;
  // The integral's first term, as along² + across² = mean², and the parts of its second that are the same in all directions.
  const atZero = Math.exp((-mean * mean) / 2);
  const calmFactor = Math.exp((-calmBelow * calmBelow - mean * mean) / 2);
  const galeFactor = Math.exp((-galeFrom * galeFrom - mean * mean) / 2);
  const shares: number[] = [];
  const speeds: number[] = [];
  let calms = 0;
  let noGales = 0;
  for (let sector = 0; sector < ROSE_SECTORS.length; sector++) {
    let share = 0;
    let speed = 0;
    for (let step = 0; step < STEPS; step++) {
      const angleToMean = (45 * sector - 22.5 + (45 / STEPS) * (step + 0.5)) * RAD - meanFromRad;
      // The mean vector's components along this direction and across it.
      const along = mean * Math.cos(angleToMean);
      const across = mean * Math.sin(angleToMean);
      // The normal distribution along the line through this direction: its integral, and the share at negative speeds.
      const wholeLine = ROOT_2PI * Math.exp((-across * across) / 2);
      const belowZero = normalCdf(-along);
      share += atZero + along * wholeLine * (1 - belowZero);
      speed += along * atZero + (1 + along * along) * wholeLine * (1 - belowZero);
      const zeroToCalm = normalCdf(calmBelow - along) - belowZero;
      const zeroToGale = normalCdf(galeFrom - along) - belowZero;
      calms += atZero - calmFactor * Math.exp(calmBelow * along) + along * wholeLine * zeroToCalm;
      noGales += atZero - galeFactor * Math.exp(galeFrom * along) + along * wholeLine * zeroToGale;
    }
    shares.push(share);
    speeds.push(speed);
  }
  const total = sum(shares);
  return {
    meanKn: (sum(speeds) / total) * spreadKn,
    calmsPercent: (100 * calms) / total,
    galesPercent: 100 * (1 - noGales / total),
    windRose: ROSE_SECTORS.map((direction, i) => {
      const share = shares[i] ?? 0;
      return { direction, percent: (100 * share) / total, avgSpeed: ((speeds[i] ?? 0) / share) * spreadKn };
    }),
  };
}

function sum(values: readonly number[]): number {
  return values.reduce((a, b) => a + b, 0);
}
