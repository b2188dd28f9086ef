import type { Lattice } from '../passage/lattice';
import type { WeatherGrid } from '../passage/weatherGrid';
import { type Moment, seriesAt } from '../view/moment';

/** The pressure at sea level of one moment: nodes in rows from south to north, NaN where it is unknown. */
export interface PressureGrid extends Lattice {
  /** Hectopascals. */
  values: Float32Array;
}

/** What weather says of the pressure, with its small gaps filled; null where it says nothing. */
export function pressureGridOf(weather: WeatherGrid, moment: Moment): PressureGrid | null {
  const values = seriesAt(weather, 'pressure', moment);
  if (!values?.some((hPa) => !Number.isNaN(hPa))) return null;
  const { bounds, latStep, lngStep, rows, columns } = weather;
  return fillPressureGaps({ bounds, latStep, lngStep, rows, columns, values });
}

/** Pairs of neighbours that lie across a node from each other: those on its row and column count first. */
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

/** Missing nodes between two known ones take their mean. Wider gaps and missing edges stay unknown. */
export function fillPressureGaps(grid: PressureGrid): PressureGrid {
  const { rows, columns, values } = grid;
  const at = (row: number, column: number) =>
    row < 0 || row >= rows || column < 0 || column >= columns
      ? Number.NaN
      : (values[row * columns + column] as number);
  const filled = values.map((hPa, node) => {
    if (!Number.isNaN(hPa)) return hPa;
    const row = Math.floor(node / columns);
    const column = node % columns;
    for (const pairs of ACROSS) {
      const means = pairs
        .map(([up, right]) => (at(row + up, column + right) + at(row - up, column - right)) / 2)
        .filter((mean) => !Number.isNaN(mean));
      if (means.length > 0) return means.reduce((sum, mean) => sum + mean, 0) / means.length;
    }
    return Number.NaN;
  });
  return { ...grid, values: filled };
}

/** The value between b and c of a curve through all four. Where an outer one is unknown, the curve runs on straight. */
function curve(a: number, b: number, c: number, d: number, part: number): number {
  const before = Number.isNaN(a) ? 2 * b - c : a;
  const after = Number.isNaN(d) ? 2 * c - b : d;
  const fromB = (c - before) / 2;
  const toC = (after - b) / 2;
  // A low between b and c falls from both. Steep on one side alone the curve would swing, and beside a deep low there
  // would be a ring of a pressure that is nowhere.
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

/** Nodes a side at which the lines look round. */
const FINE_NODES = 160;

/** The same field with more nodes, so that the lines drawn from it are as round as the weather is. */
export function finerPressureGrid(grid: PressureGrid): PressureGrid {
  const { rows, columns, bounds } = grid;
  const parts = Math.min(12, Math.floor(FINE_NODES / Math.max(rows, columns)));
  if (parts < 2) return grid;
  const fine = (count: number) => (count - 1) * parts + 1;
  /** The lines of a table, each of them made finer. */
  const refine = (lines: number, length: number, at: (line: number, place: number) => number) => {
    const found = new Float32Array(lines * fine(length));
    const read = (line: number, place: number) =>
      place < 0 || place >= length ? Number.NaN : at(line, place);
    for (let line = 0, i = 0; line < lines; line++) {
      for (let fineAt = 0; fineAt < fine(length); fineAt++, i++) {
        const place = Math.floor(fineAt / parts);
        const part = (fineAt % parts) / parts;
        const b = read(line, place);
        const c = read(line, place + 1);
        found[i] = part === 0 ? b : curve(read(line, place - 1), b, c, read(line, place + 2), part);
      }
    }
    return found;
  };
  const wide = refine(rows, columns, (row, column) => grid.values[row * columns + column] as number);
  const turned = refine(fine(columns), rows, (column, row) => wide[row * fine(columns) + column] as number);
  const values = new Float32Array(turned.length);
  for (let row = 0, i = 0; row < fine(rows); row++)
    for (let column = 0; column < fine(columns); column++, i++)
      values[i] = turned[column * fine(rows) + row] as number;
  return {
    bounds,
    latStep: grid.latStep / parts,
    lngStep: grid.lngStep / parts,
    rows: fine(rows),
    columns: fine(columns),
    values,
  };
}
