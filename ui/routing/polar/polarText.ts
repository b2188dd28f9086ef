import { polarSpeed } from './polar';
import { type PolarDraft, withoutStops } from './polarDraft';

const IMPORTED = 'Imported Polars';

/** Finer tables than one for each degree and knot are other files. */
const isOversized = (winds: readonly unknown[], angles: readonly unknown[]) =>
  winds.length > 100 || angles.length > 400;

const isNumber = (cell: string) => cell.trim() !== '' && Number.isFinite(Number(cell));

/** Without comments, and with quoted cells bare: spreadsheets put "6,2" in quotes where commas part the cells. */
function trimmedLines(text: string): string[] {
  return text
    .split(/\r\n?|\n/)
    .filter((line) => /^\s*[^\s!#]/.test(line))
    .map((line) => line.replace(/"([^"]*)"/g, (_, cell: string) => cell.replace(',', '.')))
    .map((line) => withDecimalPoints(line.replace(/^ +|\s+$/g, ''))); // a tab at the beginning is an empty corner
}

/** Where something else parts the cells, a comma inside a number is a decimal one, as French programs write it. */
function withDecimalPoints(line: string): string {
  return /[;\t]|\d +[\d-]/.test(line) ? line.replace(/(?<=\d),(?=\d)/g, '.') : line;
}

function cellsOf(line: string): string[] {
  return line.split(/[\s,;]+/).filter((cell) => cell !== '');
}

/** Blanks part the cells only when nothing else does: a grid's corner label may hold some ("TWA \ TWS"). */
function gridCells(line: string, separator: RegExp): string[] {
  const cells = line.split(separator).map((cell) => cell.trim());
  if (cells.length === 1) return cellsOf(line);
  // A separator at the end of a line opens no column: read as one, it would stop the boat in strong wind.
  return cells.at(-1) === '' ? cells.slice(0, -1) : cells;
}

interface Row {
  twa: number;
  speeds: (number | null)[];
}

/** The polar with both axes rising and every row as long as the wind axis; null when nothing is left. */
function wellFormed(
  name: string,
  winds: readonly (number | null)[],
  rows: readonly Row[],
): PolarDraft | null {
  const columns = winds
    .flatMap((tws, column) => (tws === null ? [] : [{ tws, column }]))
    .sort((a, b) => a.tws - b.tws)
    .filter(({ tws }, i, all) => i === 0 || tws !== all[i - 1]?.tws);
  const angles = [...new Set(rows.map(({ twa }) => twa).filter(Number.isFinite))].sort((a, b) => a - b);
  if (columns.length === 0 || angles.length === 0) return null;
  if (isOversized(columns, angles)) return null;
  /** Of an angle that stands twice the rows complete each other, as when two winds share a best angle. */
  const written = angles.map((angle) => {
    const same = rows.filter(({ twa }) => twa === angle);
    return columns.map(({ column }) => {
      const speeds = same.map((row) => row.speeds[column] ?? null);
      return speeds.find(Boolean) ?? speeds[0] ?? null;
    });
  });
  return withoutStops({ name, tws: columns.map(({ tws }) => tws), twa: angles, speeds: written });
}

const numberIn = (cell: string) => (isNumber(cell) ? Number(cell) : null);

/** A first line of wind speeds after a corner cell, then one line for each angle with its boat speeds. */
export function parseGridPolar(text: string, name = IMPORTED): PolarDraft | null {
  const [header, ...lines] = trimmedLines(text);
  if (header === undefined || lines.length < 2) return null;
  const [mark = ','] = /[;\t]/.exec(header) ?? [];
  // Some programs align their columns with several tabs; else two marks in a row enclose a gap.
  const isAligned = header.slice(1).includes('\t\t') || !header.includes(mark);
  const separator = new RegExp(isAligned ? `${mark}+` : mark);
  const tws = gridCells(header, separator).slice(1).map(numberIn);
  const rows = lines
    .map((line) => gridCells(line, separator))
    .filter((cells) => cells.length >= 2)
    .map(([angle = '', ...speeds]) => ({
      twa: numberIn(angle) ?? Number.NaN,
      // Nobody knows which speed is missing among aligned ones.
      speeds: isAligned && speeds.length !== tws.length ? [] : speeds.map(numberIn),
    }));
  return wellFormed(name, tws, rows);
}

type Pair = [twa: number, speed: number];

/** The speed at an angle from the pairs of one line, which often begins and ends with the best angles of its wind. */
function speedAt(pairs: readonly Pair[], twa: number): number {
  const sorted = pairs.toSorted((a, b) => a[0] - b[0]);
  const line = {
    name: '',
    tws: [0],
    twa: sorted.map(([angle]) => angle),
    speeds: sorted.map(([, kn]) => [kn]),
  };
  return polarSpeed(line, twa, 0);
}

/** One line for each wind speed, followed by pairs of angle and boat speed; lines with "!" are comments. */
export function parsePairListPolar(lines: readonly string[], name: string): PolarDraft | null {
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
  if (isOversized(winds, angles)) return null;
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
export function importPolarText(text: string, name = IMPORTED): PolarDraft | null {
  const lines = trimmedLines(text);
  if (lines.length < 3) return null;
  return isPairListPolarText(lines) ? parsePairListPolar(lines, name) : parseGridPolar(text, name);
}
