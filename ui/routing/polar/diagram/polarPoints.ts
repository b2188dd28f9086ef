import { RAD } from '../../../../common/angles';
import { MIN_SAILING_WIND_KTS } from '../../isochroneConfig';
import { type Polar, polarSpeed } from '../polar';

/** Best speed and best VMG upwind and downwind in one wind speed: angles in degrees, speeds in knots. */
export interface TwsPerformance {
  tws: number;
  bestSpeed: number;
  bestAngle: number;
  beatVmg: number;
  beatAngle: number;
  runVmg: number;
  runAngle: number;
  /** Best speed divided by the wind speed. */
  efficiency: number;
}

/** Finds the best speed and the best VMG in one wind speed. Tries every degree, like the router. */
export function bestPointsAtTws(polar: Polar, tws: number): TwsPerformance {
  const best = { bestSpeed: 0, bestAngle: 0, beatVmg: 0, beatAngle: 0, runVmg: 0, runAngle: 180 };
  for (let twa = 0; twa <= 180; twa++) {
    const speed = polarSpeed(polar, twa, tws);
    const vmg = speed * Math.cos(twa * RAD);
    if (speed > best.bestSpeed) Object.assign(best, { bestSpeed: speed, bestAngle: twa });
    if (vmg > best.beatVmg) Object.assign(best, { beatVmg: vmg, beatAngle: twa });
    if (-vmg > best.runVmg) Object.assign(best, { runVmg: -vmg, runAngle: twa });
  }
  return { tws, ...best, efficiency: tws > 0 ? best.bestSpeed / tws : 0 };
}

/** A point of the drawn curve: wind angle in degrees, boat speed in knots. */
export interface CurvePoint {
  twa: number;
  spd: number;
}

/**
 * Smooth curve through the points of the table, for drawing only; figures come from `polarSpeed`. It is a monotone
 * cubic spline, which doesn't overshoot between unevenly spaced points.
 */
export function resamplePolarCurve(twa: readonly number[], speeds: readonly number[]): CurvePoint[] {
  const slopes = twa.slice(1).map((angle, i) => {
    const step = angle - (twa[i] as number);
    return ((speeds[i + 1] ?? 0) - (speeds[i] ?? 0)) / step;
  });
  const tangents = twa.map((_, i) => {
    // An end point has a slope on one side only.
    const before = slopes[i - 1] ?? slopes[i] ?? 0;
    const after = slopes[i] ?? slopes[i - 1] ?? 0;
    // The harmonic mean of both slopes, and level at a peak or a trough: so the curve doesn't overshoot.
    return before * after > 0 ? (2 * before * after) / (before + after) : 0;
  });
  return twa.flatMap((to, i) => {
    if (i === 0) return [{ twa: to, spd: speeds[0] ?? 0 }];
    const from = twa[i - 1] as number;
    const step = to - from;
    const count = Math.max(1, Math.round(step));
    return Array.from({ length: count }, (_, n) => {
      const t = (n + 1) / count;
      const [s0, s1] = [speeds[i - 1] ?? 0, speeds[i] ?? 0];
      const [m0, m1] = [(tangents[i - 1] ?? 0) * step, (tangents[i] ?? 0) * step];
      const bend = t ** 2 * (3 - 2 * t);
      const spd = s0 + (s1 - s0) * bend + m0 * t * (1 - t) ** 2 - m1 * t ** 2 * (1 - t);
      return { twa: from + t * step, spd };
    });
  });
}

/** Colour scale for wind speeds, from light to strong. */
const POLAR_TWS_COLORS = [
  '#38bdf8',
  '#22d3ee',
  '#2dd4bf',
  '#4ade80',
  '#eab308',
  '#f59e0b',
  '#f97316',
  '#ef4444',
  '#dc2626',
];

/** Colour for one of `count` wind speeds, by its index. */
export function polarTwsColor(index: number, count: number): string {
  const fraction = count <= 1 ? 0.5 : index / (count - 1);
  return POLAR_TWS_COLORS[Math.round(fraction * (POLAR_TWS_COLORS.length - 1))] as string;
}

/** Index of the wind speed with the highest ratio of boat speed to wind speed. The diagram highlights it first. */
export function mostEfficientWind(polar: Polar): number {
  const ratios = polar.tws.map((tws, j) =>
    tws >= MIN_SAILING_WIND_KTS ? Math.max(...polar.speeds.map((row) => row[j] ?? 0)) / tws : 0,
  );
  return ratios.indexOf(Math.max(...ratios));
}

/** Speed at the outer ring of the diagram, and the step from ring to ring. */
export function speedRings(fastestKn: number): { outerKn: number; stepKn: number } {
  const outerKn = Math.max(2, Math.ceil(fastestKn + 0.8));
  return { outerKn, stepKn: outerKn <= 10 ? 2 : outerKn <= 20 ? 4 : 5 };
}
