import type { Polar } from './polar';

const IMPORTED = 'Imported Polars';

const isNumber = (cell: string) => cell.trim() !== '' && Number.isFinite(Number(cell));

function trimmedLines(text: string): string[] {
  return text
    .split('\n')
    .map((line) => withDecimalPoints(line.trim()))
    .filter((line) => line !== '');
}

/** Where something else parts the cells, a comma inside a number is a decimal one, as French programs write it. */
function withDecimalPoints(line: string): string {
  return /[;\t]|\d +[\d-]/.test(line) ? line.replace(/(?<=\d),(?=\d)/g, '.') : line;
}

function cellsOf(line: string): string[] {
  return line.split(/[\s,;]+/).filter((cell) => cell !== '');
}

/** A grid's corner label may hold blanks ("TWA \ TWS"), so they part its cells only when nothing else does. */
function gridCells(line: string): string[] {
  const cells = line.split(/[,;\t]+/).map((cell) => cell.trim());
  if (cells.length === 1) return cellsOf(line);
  // A separator at the end of a line opens no column: read as one, it would stop the boat in strong wind.
  return cells.at(-1) === '' ? cells.slice(0, -1) : cells;
}

/** The polar with both axes rising and every row as long as the wind axis; null when nothing is left. */
function wellFormed(name: string, tws: number[], rows: { twa: number; speeds: number[] }[]): Polar | null {
  const columns = tws.map((_, column) => column).sort((a, b) => (tws[a] ?? 0) - (tws[b] ?? 0));
  const distinct = columns.filter((column, i) => i === 0 || tws[column] !== tws[columns[i - 1] ?? 0]);
  const sorted = rows.filter(({ twa }) => Number.isFinite(twa)).sort((a, b) => a.twa - b.twa);
  const angles = sorted.filter(({ twa }, i) => i === 0 || twa !== sorted[i - 1]?.twa);
  if (distinct.length === 0 || angles.length === 0) return null;
  return {
    name,
    tws: distinct.map((column) => tws[column] ?? 0),
    twa: angles.map(({ twa }) => twa),
    speeds: angles.map(({ speeds }) => distinct.map((column) => speeds[column] ?? 0)),
  };
}

/** A first line of wind speeds after a corner cell, then one line for each angle with its boat speeds. */
export function parseGridPolar(text: string, name = IMPORTED): Polar | null {
  const [header, ...lines] = trimmedLines(text);
  if (header === undefined || lines.length < 2) return null;
  const tws = gridCells(header).slice(1).filter(isNumber).map(Number);
  const rows = lines
    .map(gridCells)
    .filter((cells) => cells.length >= 2)
    .map(([angle = '', ...speeds]) => ({
      twa: isNumber(angle) ? Number(angle) : Number.NaN,
      speeds: speeds.map((cell) => (isNumber(cell) ? Number(cell) : 0)),
    }));
  return wellFormed(name, tws, rows);
}

type Pair = [twa: number, speed: number];

/** The speed at an angle from the pairs of one line: its own, between its neighbours, or the nearest one's. */
function speedAt(pairs: readonly Pair[], twa: number): number {
  const exact = pairs.find(([angle]) => angle === twa);
  if (exact) return exact[1];
  const sorted = [...pairs].sort((a, b) => a[0] - b[0]);
  const lower = sorted.findLast(([angle]) => angle < twa);
  const higher = sorted.find(([angle]) => angle > twa);
  if (!lower || !higher) return (lower ?? higher)?.[1] ?? 0;
  return lower[1] + ((higher[1] - lower[1]) * (twa - lower[0])) / (higher[0] - lower[0]);
}

/** One line for each wind speed, followed by pairs of angle and boat speed; lines with "!" are comments. */
export function parsePairListPolar(lines: readonly string[], name: string): Polar | null {
  const winds = lines
    .filter((line) => !line.startsWith('!'))
    .map((line) => cellsOf(line).filter(isNumber).map(Number))
    .filter((numbers) => numbers.length >= 3)
    .map(([tws = 0, ...rest]) => {
      const pairs: Pair[] = [];
      for (let i = 0; i + 1 < rest.length; i += 2) pairs.push([rest[i] ?? 0, rest[i + 1] ?? 0]);
      return { tws, pairs };
    });
  if (winds.length < 2) return null;
  const angles = [...new Set(winds.flatMap(({ pairs }) => pairs.map(([angle]) => angle)))];
  const rows = angles.map((twa) => ({ twa, speeds: winds.map(({ pairs }) => speedAt(pairs, twa)) }));
  return wellFormed(
    name,
    winds.map(({ tws }) => tws),
    rows,
  );
}

/** Tells the pair list from the grid by the first line: a wind speed and pairs, or wind speeds that rise. */
export function isPairListPolarText(lines: readonly string[]): boolean {
  const [first, second] = lines.filter((line) => !line.startsWith('!'));
  if (first === undefined || second === undefined) return false;
  const cells = cellsOf(first);
  if (!isNumber(cells[0] ?? '')) return false;
  const numbers = cells.filter(isNumber).map(Number);
  const rises = numbers.every((value, i) => i === 0 || value > (numbers[i - 1] ?? 0));
  return numbers.length >= 5 && numbers.length % 2 === 1 && !rises;
}

/** Reads a polar file of either layout. */
export function importPolarText(text: string, name = IMPORTED): Polar | null {
  const lines = trimmedLines(text);
  if (lines.length < 3) return null;
  return isPairListPolarText(lines) ? parsePairListPolar(lines, name) : parseGridPolar(text, name);
}
