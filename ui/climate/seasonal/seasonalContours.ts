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
  /** Below 0 where less than usual is expected. */
  level: number;
  /** Its outline and the holes in it. Longitudes go on beyond 180°. */
  rings: readonly (readonly (readonly [lat: number, lng: number])[])[];
}

/** The grid is cut open here, where the cut runs through the least sea. */
const CUT_LNG = 20;

/** The contours of a month, the outermost first. They end where nothing is known. */
export function seasonalAnomalyContours(forecast: SeasonalForecast, month: number): SeasonalContour[] {
  const { stepDeg, places, variable } = forecast;
  const known = places.flatMap(({ lat, lng, anomalies }) => {
    const anomaly = anomalies[month] ?? null;
    return anomaly === null ? [] : [{ lat, lng: unwrapLongitude(lng, CUT_LNG + 180), anomaly }];
  });
  if (known.length === 0) return [];
  const steps = (degrees: number) => Math.round(degrees / stepDeg);
  const least = (values: number[]) => values.reduce((a, b) => Math.min(a, b));
  const south = least(known.map(({ lat }) => lat));
  const west = least(known.map(({ lng }) => lng));
  const width = Math.max(2, 1 - steps(least(known.map(({ lng }) => west - lng))));
  const height = Math.max(2, 1 - steps(least(known.map(({ lat }) => south - lat))));
  const values = new Array<number>(width * height).fill(Number.NaN);
  for (const { lat, lng, anomaly } of known) values[steps(lat - south) * width + steps(lng - west)] = anomaly;

  const trace = contours()
    .size([width, height])
    .thresholds([...SEASONAL_CONTOUR_LEVELS[variable]]);
  const areas = (sign: 1 | -1) =>
    trace(values.map((value) => sign * value)).flatMap(({ value, coordinates }) =>
      coordinates.map((polygon) => ({
        level: sign * value,
        // A sample lies in the middle of its cell.
        rings: polygon.map((ring) =>
          ring.map(([x = 0, y = 0]) => [south + (y - 0.5) * stepDeg, west + (x - 0.5) * stepDeg] as const),
        ),
      })),
    );
  return [...areas(1), ...areas(-1)];
}
