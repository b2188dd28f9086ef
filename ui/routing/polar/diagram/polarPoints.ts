import { RAD } from '../../../../common/angles';
import { type Polar, polarSpeed } from '../polar';

/** How the boat does best in one wind: angles in degrees, speeds in knots. */
export interface TwsPerformance {
  tws: number;
  bestSpeed: number;
  bestAngle: number;
  beatVmg: number;
  beatAngle: number;
  runVmg: number;
  runAngle: number;
  /** Best speed for each knot of wind. */
  efficiency: number;
}

/** Looked for at every degree, as the router does. */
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

export interface CurvePoint {
  twa: number;
  spd: number;
}

/** A curve through the table's points for the eye, at each degree. What is read off comes from `polarSpeed`. */
export function resamplePolarCurve(twa: readonly number[], speeds: readonly number[]): CurvePoint[] {
  const [first = 0, last = 0] = [twa[0], twa.at(-1)];
  if (twa.length < 2) return twa.map((angle, i) => ({ twa: angle, spd: speeds[i] ?? 0 }));
  return Array.from({ length: Math.floor(last - first + 0.001) + 1 }, (_, degree) => {
    const angle = first + degree;
    const i = Math.max(
      1,
      twa.findIndex((known) => known >= angle),
    );
    const [from, to] = [twa[i - 1] as number, twa[i] as number];
    const t = (angle - from) / (to - from);
    const at = (row: number) => speeds[Math.min(speeds.length - 1, Math.max(0, row))] ?? 0;
    const [p0, p1, p2, p3] = [at(i - 2), at(i - 1), at(i), at(i + 1)];
    // Uniform Catmull-Rom.
    const spd =
      0.5 *
      (2 * p1 +
        (p2 - p0) * t +
        (2 * p0 - 5 * p1 + 4 * p2 - p3) * t ** 2 +
        (3 * p1 - p0 - 3 * p2 + p3) * t ** 3);
    return { twa: angle, spd: Math.max(0, spd) };
  });
}

/** The scale of the wind speeds, from light to strong. */
const POLAR_TWS_COLORS = [
  ...['#38bdf8', '#22d3ee', '#2dd4bf', '#4ade80', '#eab308'],
  ...['#f59e0b', '#f97316', '#ef4444', '#dc2626'],
];

export function polarTwsColor(index: number, count: number): string {
  const place = count <= 1 ? 0.5 : index / (count - 1);
  return POLAR_TWS_COLORS[Math.round(place * (POLAR_TWS_COLORS.length - 1))] as string;
}

/** Where the boat gets most out of the wind: the column that shows her best. */
export function mostEfficientWind(polar: Polar): number {
  const ratios = polar.tws.map((tws, j) =>
    tws > 0 ? Math.max(...polar.speeds.map((row) => row[j] ?? 0)) / tws : 0,
  );
  return ratios.indexOf(Math.max(...ratios));
}

/** Knots at the outer ring, and from ring to ring. */
export function speedRings(fastestKn: number): { outerKn: number; stepKn: number } {
  const outerKn = Math.max(2, Math.ceil(fastestKn + 0.8));
  return { outerKn, stepKn: outerKn <= 10 ? 2 : outerKn <= 20 ? 4 : 5 };
}
