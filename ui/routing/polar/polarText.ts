import { polarSpeed } from './polar';
import { type PolarDraft, withZerosAsGaps } from './polarDraft';

const IMPORTED = 'Imported Polars';

/** Whether a table has more rows or columns than any polar: then the file is something else. */
const isOversized = (winds: readonly unknown[], angles: readonly unknown[]) =>
  winds.length > 100 || angles.length > 400;

const isNumber = (cell: string) => cell.trim() !== '' && Number.isFinite(Number(cell));

/**
 * The lines without comments and blank lines. Quoted cells lose their quotes: a spreadsheet writes "6,2" if commas
 * separate the cells.
 */
function trimmedLines(text: string): string[] {
  return text
    .split(/\r\n?|\n/)
    .filter((line) => /^\s*[^\s!#]/.test(line))
    .map((line) => line.replace(/"([^"]*)"/g, (_, cell: string) => cell.replace(',', '.')))
    .map((line) => withDecimalPoints(line.trimEnd().replace(/^ +/, ''))); // a leading tab stays: the corner cell is empty
}

/** Replaces decimal commas, as French programs write them, if the cells are separated by something else. */
function withDecimalPoints(line: string): string {
  return /[;\t]|\d +[\d-]/.test(line) ? line.replace(/(?<=\d),(?=\d)/g, '.') : line;
}

function cellsOf(line: string): string[] {
  return line.split(/[\s,;]+/).filter((cell) => cell !== '');
}

/** Splits a line at the separator, or at blanks if it has none. The corner cell may contain blanks ("TWA \ TWS"). */
function gridCells(line: string, separator: RegExp): string[] {
  const cells = line.split(separator).map((cell) => cell.trim());
  if (cells.length === 1) return cellsOf(line);
  // A separator at the end of a line doesn't begin another column.
  return cells.at(-1) === '' ? cells.slice(0, -1) : cells;
}

interface Row {
  twa: number;
  speeds: (number | null)[];
}

/** Builds a draft with ascending axes and complete rows; null if the table can't be a polar. */
function toDraft(name: string, winds: readonly (number | null)[], rows: readonly Row[]): PolarDraft | null {
  const columns = winds
    .flatMap((tws, column) => (tws === null ? [] : [{ tws, column }]))
    .sort((a, b) => a.tws - b.tws)
    .filter(({ tws }, i, sorted) => i === 0 || tws !== sorted[i - 1]?.tws);
  const angles = [...new Set(rows.map(({ twa }) => twa).filter(Number.isFinite))].sort((a, b) => a - b);
  if (columns.length === 0 || angles.length === 0) return null;
  if (isOversized(columns, angles)) return null;
  /** Rows with the same angle are merged: in some files two winds share a best angle, and each has its own row. */
  const speedTable = angles.map((angle) => {
    const rowsAtAngle = rows.filter(({ twa }) => twa === angle);
    return columns.map(({ column }) => {
      const speeds = rowsAtAngle.map((row) => row.speeds[column] ?? null);
      return speeds.find(Boolean) ?? speeds[0] ?? null;
    });
  });
  return withZerosAsGaps({ name, tws: columns.map(({ tws }) => tws), twa: angles, speeds: speedTable });
}

const numberIn = (cell: string) => (isNumber(cell) ? Number(cell) : null);

/** Reads a table: a header of wind speeds after a corner cell, then a line of boat speeds for each angle. */
export function parseGridPolar(text: string, name = IMPORTED): PolarDraft | null {
  const [header, ...lines] = trimmedLines(text);
  if (header === undefined || lines.length < 2) return null;
  const [character = ','] = /[;\t]/.exec(header) ?? [];
  // Some programs align their columns with several tabs. In other files two separators in a row enclose a missing
  // speed.
  const isAligned = header.slice(1).includes('\t\t') || !header.includes(character);
  const separator = new RegExp(isAligned ? `${character}+` : character);
  const tws = gridCells(header, separator).slice(1).map(numberIn);
  const rows = lines
    .map((line) => gridCells(line, separator))
    .filter((cells) => cells.length >= 2)
    .map(([angle = '', ...speeds]) => ({
      twa: numberIn(angle) ?? Number.NaN,
      // In aligned columns it is unknown which speed of a short row is missing, so all of them are dropped.
      speeds: isAligned && speeds.length !== tws.length ? [] : speeds.map(numberIn),
    }));
  return toDraft(name, tws, rows);
}

type Pair = [twa: number, speed: number];

/** Interpolates the speed at an angle from the pairs of one wind speed, in the same way as `polarSpeed`. */
function speedAt(pairs: readonly Pair[], twa: number): number {
  const sorted = pairs.toSorted((a, b) => a[0] - b[0]);
  const polarForOneWind = {
    name: '',
    tws: [0],
    twa: sorted.map(([angle]) => angle),
    speeds: sorted.map(([, kn]) => [kn]),
  };
  return polarSpeed(polarForOneWind, twa, 0);
}

/** Reads a pair list: each line has a wind speed, then pairs of angle and boat speed. Lines with "!" are comments. */
export function parsePairListPolar(lines: readonly string[], name: string): PolarDraft | null {
  const winds = lines
    .filter((line) => !line.startsWith('!'))
    .map((line) => cellsOf(line).filter(isNumber).map(Number))
    .filter((numbers) => numbers.length >= 3)
    .map(([tws = 0, ...anglesAndSpeeds]) => {
      const pairs: Pair[] = [];
      for (let i = 0; i + 1 < anglesAndSpeeds.length; i += 2)
        pairs.push([anglesAndSpeeds[i] ?? 0, anglesAndSpeeds[i + 1] ?? 0]);
      return { tws, pairs };
    });
  if (winds.length < 2) return null;
  const angles = [...new Set(winds.flatMap(({ pairs }) => pairs.map(([angle]) => angle)))];
  if (isOversized(winds, angles)) return null;
  const rows = angles.map((twa) => ({ twa, speeds: winds.map(({ pairs }) => speedAt(pairs, twa)) }));
  return toDraft(
    name,
    winds.map(({ tws }) => tws),
    rows,
  );
}

/** Whether a file is a pair list and not a grid. In a grid the numbers of the first line, the wind speeds, ascend. */
export function isPairListPolarText(lines: readonly string[]): boolean {
  const [first, second] = lines.filter((line) => !line.startsWith('!'));
  if (first === undefined || second === undefined) return false;
  const cells = cellsOf(first);
  if (!isNumber(cells[0] ?? '')) return false;
  const numbers = cells.filter(isNumber).map(Number);
  const rises = numbers.every((value, i) => i === 0 || value > (numbers[i - 1] ?? 0));
  return numbers.length >= 5 && numbers.length % 2 === 1 && !rises;
}

/** Reads a polar file, a grid or a pair list; null if it is neither. */
export function importPolarText(text: string, name = IMPORTED): PolarDraft | null {
  const lines = trimmedLines(text);
  return isPairListPolarText(lines) ? parsePairListPolar(lines, name) : parseGridPolar(text, name);
}
