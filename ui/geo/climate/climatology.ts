import { foldLongitude } from '../../../common/sphere';
import type { MeanWind } from './windClimate';
import { type ZoneMonth, zoneMonthOf } from './zoneMonth';

/** The mean winds of the year in squares of 2°. A plain record, so that it can be handed to a worker. */
export interface Climatology {
  /**
   * In half knots: first all towards east, then all towards north, then all spreads, each by month, row and
   * column. Rows begin at the south pole, columns at 180° W. The spread is 0 where no ship reported.
   */
  winds: Int8Array | Float32Array;
}

export const SQUARE_DEG = 2;
export const ROWS = 180 / SQUARE_DEG;
export const COLUMNS = 360 / SQUARE_DEG;
export const WIND_UNIT_KN = 0.5;

const SQUARES = 12 * ROWS * COLUMNS;

/** Where the values of a square stand. Columns go round the Earth. */
export function squareIndex(month: number, row: number, column: number) {
  const east = ((month - 1) * ROWS + row) * COLUMNS + ((column + COLUMNS) % COLUMNS);
  return { east, north: east + SQUARES, spread: east + 2 * SQUARES };
}

let loading: Promise<Climatology> | undefined;

export function loadClimatology(): Promise<Climatology> {
  loading ??= import('../../../data/winds.json').then(({ default: file }) => {
    const letters = atob(file.winds);
    const winds = new Int8Array(letters.length);
    // A hundred times as fast as `from` with a function.
    for (let i = 0; i < letters.length; i++) winds[i] = letters.charCodeAt(i);
    return { winds };
  });
  return loading;
}

/** The mean wind between the centres of the four squares around a position; null far from any report. */
export function meanWindAt({ winds }: Climatology, lat: number, lng: number, month: number): MeanWind | null {
  const y = Math.min(ROWS - 1, Math.max(0, (lat + 90) / SQUARE_DEG - 0.5));
  const x = (foldLongitude(lng) + 180) / SQUARE_DEG - 0.5;
  const [row, column] = [Math.floor(y), Math.floor(x)];
  const sum = { east: 0, north: 0, spread: 0, weight: 0 };
  for (const up of [0, 1]) {
    for (const right of [0, 1]) {
      const weight = (up ? y - row : 1 - y + row) * (right ? x - column : 1 - x + column);
      if (weight === 0) continue;
      const at = squareIndex(month, row + up, column + right);
      const spread = winds[at.spread] ?? 0;
      if (spread === 0) continue;
      sum.east += weight * (winds[at.east] ?? 0);
      sum.north += weight * (winds[at.north] ?? 0);
      sum.spread += weight * spread;
      sum.weight += weight;
    }
  }
  if (sum.weight === 0) return null;
  const unit = WIND_UNIT_KN / sum.weight;
  return { eastKn: sum.east * unit, northKn: sum.north * unit, spreadKn: sum.spread * unit };
}

/** The climate of a month (1 to 12) at any position; null where ships never reported. */
export function climateAt(
  climatology: Climatology,
  lat: number,
  lng: number,
  month: number,
): ZoneMonth | null {
  const wind = meanWindAt(climatology, lat, lng, month);
  return wind && zoneMonthOf(lat, lng, month, wind);
}
