import type { Lattice } from '../passage/lattice';
import type { WeatherGrid } from '../passage/weatherGrid';
import { seriesAt } from '../view/moment';

/** The pressure at sea level at one time. Rows are from south to north, NaN is unknown. */
export interface PressureGrid extends Lattice {
  /** Hectopascals. */
  values: Float32Array;
}

/** Reads the pressure of an hour and fills small gaps; null if there is none. */
export function pressureGridOf(weather: WeatherGrid, timeMs: number): PressureGrid | null {
  const values = seriesAt(weather, 'pressure', timeMs);
  if (!values?.some((hPa) => !Number.isNaN(hPa))) return null;
  const { bounds, latStep, lngStep, rows, columns } = weather;
  return fillPressureGaps({ bounds, latStep, lngStep, rows, columns, values });
}

/** Pairs of opposite neighbours of a node: first those in its row and column, then the diagonal ones. */
const ACROSS = [
  [
    [0, 1],
    [1, 0],
  ],
  [
    [1, 1],
    [1, -1],
  ],
] as const;

/** Gives missing nodes the mean of two opposite neighbours. Wider gaps and missing edges stay unknown. */
export function fillPressureGaps(grid: PressureGrid): PressureGrid {
  const { rows, columns, values } = grid;
  const valueAt = (row: number, column: number) =>
    row < 0 || row >= rows || column < 0 || column >= columns
      ? Number.NaN
      : (values[row * columns + column] as number);
  const filled = values.map((hPa, node) => {
    if (!Number.isNaN(hPa)) return hPa;
    const row = Math.floor(node / columns);
    const column = node % columns;
    for (const pairs of ACROSS) {
      const means = pairs
        .map(([up, right]) => (valueAt(row + up, column + right) + valueAt(row - up, column - right)) / 2)
        .filter((mean) => !Number.isNaN(mean));
      if (means.length > 0) return means.reduce((sum, mean) => sum + mean, 0) / means.length;
    }
    return Number.NaN;
  });
  return { ...grid, values: filled };
}

/** Cubic interpolation between b and c. An unknown outer value is extrapolated. */
function interpolateCubic(a: number, b: number, c: number, d: number, part: number): number {
  const before = Number.isNaN(a) ? 2 * b - c : a;
  const after = Number.isNaN(d) ? 2 * c - b : d;
  const fromB = (c - before) / 2;
  const toC = (after - b) / 2;
  // Slopes are limited, or the curve would overshoot beside a deep low and show a ring of high pressure that doesn't exist.
  // A high or low between b and c is allowed only if the pressure rises or falls towards it from both.
  const onBoth = fromB * toC < 0 ? Math.min(Math.abs(fromB), Math.abs(toC)) : 0;
  const steepest = Math.max(3 * Math.abs(c - b), onBoth);
  const slopeB = Math.max(-steepest, Math.min(steepest, fromB));
  const slopeC = Math.max(-steepest, Math.min(steepest, toC));
  const p2 = part ** 2;
  const p3 = part ** 3;
  return (
    (2 * p3 - 3 * p2 + 1) * b + (p3 - 2 * p2 + part) * slopeB + (3 * p2 - 2 * p3) * c + (p3 - p2) * slopeC
  );
}

/** Number of nodes along the longer side of a field with which isobars look smooth. */
const FINE_NODES = 160;

/** Interpolates a field to more nodes, so that isobars are smooth. */
export function finerPressureGrid(grid: PressureGrid): PressureGrid {
  const { rows, columns, bounds } = grid;
  const parts = Math.min(12, Math.floor(FINE_NODES / Math.max(rows, columns)));
  if (parts < 2) return grid;
  const fineCount = (count: number) => (count - 1) * parts + 1;
  /** Interpolates along each line of a table. */
  const refine = (lines: number, length: number, valueAt: (line: number, place: number) => number) => {
    const refined = new Float32Array(lines * fineCount(length));
    const read = (line: number, place: number) =>
      place < 0 || place >= length ? Number.NaN : valueAt(line, place);
    for (let line = 0, i = 0; line < lines; line++) {
      for (let fineAt = 0; fineAt < fineCount(length); fineAt++, i++) {
        const place = Math.floor(fineAt / parts);
        const part = (fineAt % parts) / parts;
        const b = read(line, place);
        const c = read(line, place + 1);
        refined[i] =
          part === 0 ? b : interpolateCubic(read(line, place - 1), b, c, read(line, place + 2), part);
      }
    }
    return refined;
  };
  const fineColumns = refine(rows, columns, (row, column) => grid.values[row * columns + column] as number);
  const transposed = refine(
    fineCount(columns),
    rows,
    (column, row) => fineColumns[row * fineCount(columns) + column] as number,
  );
  const values = new Float32Array(transposed.length);
  for (let row = 0, i = 0; row < fineCount(rows); row++)
    for (let column = 0; column < fineCount(columns); column++, i++)
      values[i] = transposed[column * fineCount(rows) + row] as number;
  return {
    bounds,
    latStep: grid.latStep / parts,
    lngStep: grid.lngStep / parts,
    rows: fineCount(rows),
    columns: fineCount(columns),
    values,
  };
}
