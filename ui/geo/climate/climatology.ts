import { directionOf } from '../../../common/angles';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { loadOnce } from '../../core/loadOnce';
import { currentAt } from './oceanCurrents';
import type { MeanWind } from './windClimate';
import { type ZoneMonth, zoneMonthOf } from './zoneMonth';

/** The mean winds of each month in squares of 2°. A plain record, so that it can be sent to a worker. */
export interface Climatology {
  /**
   * The fields of `MeanWind` in half knots: first all eastward components, then all northward ones, then all spreads, each by month,
   * row and column. Rows begin at the south pole, columns at 180° W. The spread is 0 where no ship reported.
   */
  winds: Int8Array | Float32Array;
}

export const SQUARE_DEG = 2;
export const ROWS = 180 / SQUARE_DEG;
export const COLUMNS = 360 / SQUARE_DEG;
/** The unit of the values in `winds`. */
export const WIND_UNIT_KN = 0.5;

const SQUARES = 12 * ROWS * COLUMNS;

/** Returns the indices of a square's three values in `winds`. Columns wrap around at 180°. */
export function squareIndex(month: number, row: number, column: number) {
  const east = ((month - 1) * ROWS + row) * COLUMNS + ((column + COLUMNS) % COLUMNS);
  return { east, north: east + SQUARES, spread: east + 2 * SQUARES };
}

export const loadClimatology = loadOnce(async (): Promise<Climatology> => {
  const { default: file } = await import('../../../data/winds.json');
  const letters = atob(file.winds);
  const winds = new Int8Array(letters.length);
  // A hundred times as fast as `Int8Array.from` with a function.
  for (let i = 0; i < letters.length; i++) winds[i] = letters.charCodeAt(i);
  return { winds };
});

/** Interpolates the mean wind at a position from the four squares around it. Null far from any ship's report. */
export function meanWindAt({ winds }: Climatology, lat: number, lng: number, month: number): MeanWind | null {
  const y = Math.min(ROWS - 1, Math.max(0, (lat + 90) / SQUARE_DEG - 0.5));
  const x = (foldLongitude(lng) + 180) / SQUARE_DEG - 0.5;
  const [row, column] = [Math.floor(y), Math.floor(x)];
  const sum = { east: 0, north: 0, spread: 0, weight: 0 };
  for (const up of [0, 1]) {
    for (const right of [0, 1]) {
      const weight = (up ? y - row : 1 - y + row) * (right ? x - column : 1 - x + column);
      if (weight === 0) continue;
      const index = squareIndex(month, row + up, column + right);
      const spread = winds[index.spread] ?? 0;
      if (spread === 0) continue;
      sum.east += weight * (winds[index.east] ?? 0);
      sum.north += weight * (winds[index.north] ?? 0);
      sum.spread += weight * spread;
      sum.weight += weight;
    }
  }
  if (sum.weight === 0) return null;
  const unit = WIND_UNIT_KN / sum.weight;
  return { eastKn: sum.east * unit, northKn: sum.north * unit, spreadKn: sum.spread * unit };
}

/** Returns the climate of a month (1 to 12) at a position. Null far from any ship's report. */
export function climateAt(
  climatology: Climatology,
  lat: number,
  lng: number,
  month: number,
): ZoneMonth | null {
  const wind = meanWindAt(climatology, lat, lng, month);
  return wind && zoneMonthOf(lat, lng, month, wind);
}

/**
 * Returns the typical current of a time's month: knots, and degrees that the water flows to. It isn't rounded as in `climateAt`: on a
 * passage of days the rounding would add up. Null far from any ship's report.
 */
export function usualCurrentAt(
  climatology: Climatology,
  { lat, lng }: LatLng,
  timeMs: number,
): { velocity: number; direction: number } | null {
  const month = new Date(timeMs).getUTCMonth() + 1;
  const wind = meanWindAt(climatology, lat, lng, month);
  if (!wind) return null;
  const { eastKn, northKn } = currentAt(lat, lng, month, wind);
  return { velocity: Math.hypot(eastKn, northKn), direction: directionOf(eastKn, northKn) };
}
