import { contours } from 'd3-contour';
import { unwrapLongitude } from '../../../common/sphere';
import type { SeasonalForecast, SeasonalVariable } from './seasonal';

/** The same for more and for less than usual. */
export const SEASONAL_CONTOUR_LEVELS: Readonly<Record<SeasonalVariable, readonly number[]>> = {
  wind: [1.5, 3, 4.5, 6],
  sst: [0.5, 1, 1.5, 2, 3],
  mslp: [1, 2, 3, 4, 6],
};

/** An area in which the anomaly reaches a level. */
export interface SeasonalContour {
  /** Below 0 where less than usual is expected; 0 for all that is known. */
  level: number;
  /** Its outline and the holes in it. Longitudes go on beyond 180°. */
  rings: readonly (readonly (readonly [lat: number, lng: number])[])[];
}

/** A grid round the Earth is cut open here, where the cut runs through the least sea. */
const CUT_LNG = 20;

/** Where a grid begins in the west: behind its widest gap. */
function westOf(lngs: readonly number[], stepDeg: number): { west: number; isRound: boolean } {
  const sorted = [...new Set(lngs.map((lng) => unwrapLongitude(lng, CUT_LNG + 180)))].sort((a, b) => a - b);
  const gapBefore = (i: number) => (sorted[i] ?? 0) - (sorted[i - 1] ?? (sorted.at(-1) ?? 0) - 360);
  const widest = [...sorted.keys()].reduce((best, i) => (gapBefore(i) > gapBefore(best) ? i : best), 0);
  return { west: sorted[widest] ?? 0, isRound: gapBefore(widest) < 1.5 * stepDeg };
}

/** The contours of a month, the outermost first. They end where nothing is known. */
export function seasonalAnomalyContours(forecast: SeasonalForecast, month: number): SeasonalContour[] {
  const { stepDeg, places, variable } = forecast;
  const known = places.flatMap(({ lat, lng, anomalies }) => {
    const anomaly = anomalies[month] ?? null;
    return anomaly === null ? [] : [{ lat, lng, anomaly }];
  });
  if (known.length === 0) return [];
  const lngs = known.map(({ lng }) => lng);
  const { west, isRound } = westOf(lngs, stepDeg);
  const lats = known.map(({ lat }) => lat).sort((a, b) => a - b);
  const [south = 0, north = 0] = [lats[0], lats.at(-1)];
  const rowOf = (lat: number) => 1 + Math.round((lat - south) / stepDeg);
  const columnOf = (lng: number) => 1 + Math.round(((((lng - west) % 360) + 360) % 360) / stepDeg);
  // An unknown border ends the contours at the last place, and round the Earth they meet at the first one again.
  const last = isRound
    ? Math.round(360 / stepDeg) + 1
    : lngs.reduce((most, lng) => Math.max(most, columnOf(lng)), 0);
  const [width, height] = [last + 2, rowOf(north) + 2];
  const values = new Array<number>(width * height).fill(Number.NaN);
  for (const { lat, lng, anomaly } of known) {
    const row = rowOf(lat) * width;
    values[row + columnOf(lng)] = anomaly;
    if (isRound && columnOf(lng) === 1) values[row + last] = anomaly;
  }

  const areas = (levels: readonly number[], of: (value: number) => number, sign: 1 | -1 = 1) =>
    contours()
      .size([width, height])
      .thresholds([...levels])(values.map(of))
      .flatMap(({ value, coordinates }) =>
        coordinates.map((polygon) => ({
          level: value === 0 ? 0 : sign * value,
          // A sample lies in the middle of its cell.
          rings: polygon.map((ring) =>
            ring.map(([x = 0, y = 0]) => [south + (y - 1.5) * stepDeg, west + (x - 1.5) * stepDeg] as const),
          ),
        })),
      );
  const levels = SEASONAL_CONTOUR_LEVELS[variable];
  return [
    // Without it what is as usual would look like what nobody knows.
    ...areas([0], (value) => (Number.isNaN(value) ? value : 1)),
    ...areas(levels, (value) => value),
    ...areas(levels, (value) => -value, -1),
  ];
}
