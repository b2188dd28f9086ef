import { copyFile, mkdir, readdir, readFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { Fault, type Words } from '../../../common/fault';

/** Thrown when a chart cell (ENC) can't be shown in its latest state, for instance because an update is missing. */
export class CellFault extends Fault {
  /** The cell's name, "US5MIACB", or the file name of an update, "US5MIACB.002". */
  readonly file: string;

  constructor(file: string, [english, french]: Words) {
    super([`${file}: ${english}`, `${file} : ${french}`]);
    this.file = file;
  }
}

export const NOT_A_CELL: Words = ['no chart cell that can be read', 'aucune cellule lisible'];

/** The header of a cell's file or of an update. */
interface ExchangeFile {
  edition: number;
  /** The update's number. In a cell's own file: the last update that it includes. */
  update: number;
  /** Date of the edition or update, "2024-04-16"; empty if the file has none. */
  date: string;
  /** Whether the file is complete. */
  isWhole: boolean;
}

/** Length of a record's leader in ISO 8211, the file format of S-57. */
const LEADER_BYTES = 24;

/**
 * The beginning of an S-57 file. Other files must not reach GDAL: it would detect one of its many formats, some of which make
 * it open further files or addresses.
 */
const BEGINNING = /^.{5}[1-3]L.[1 ]/s;

/**
 * Purpose code of a cell's own file. Only such a file is checked for the declared number of objects: an update may declare the
 * number in the whole cell.
 */
const NEW_DATA = 1;

/** Position of a field's data in the file. */
interface Field {
  from: number;
  to: number;
}

/** Reads the records of a file in ISO 8211: their fields by tag, and their ends. Stops at the first damaged record. */
function* recordsOf(bytes: Buffer): Generator<{ fields: ReadonlyMap<string, Field>; end: number }> {
  /** Parses a number. NaN if there is anything but digits, which makes the comparisons below false. */
  const numberAt = (from: number, to: number) => {
    const text = bytes.toString('latin1', from, to);
    return /^\d+$/.test(text) ? Number(text) : Number.NaN;
  };
  let start = 0;
  while (start < bytes.length) {
    const dataStart = start + numberAt(start + 12, start + 17);
    const lengthSize = numberAt(start + 20, start + 21);
    const positionSize = numberAt(start + 21, start + 22);
    const tagSize = numberAt(start + 23, start + 24);
    const entrySize = tagSize + lengthSize + positionSize;
    if (!(dataStart > start + LEADER_BYTES && dataStart <= bytes.length && entrySize > 0)) return;
    const fields = new Map<string, Field>();
    let end = dataStart;
    for (let entry = start + LEADER_BYTES; entry + entrySize < dataStart; entry += entrySize) {
      const length = entry + tagSize;
      const position = length + lengthSize;
      const from = dataStart + numberAt(position, position + positionSize);
      const to = from + numberAt(length, position);
      fields.set(bytes.toString('latin1', entry, length), { from, to });
      end = Math.max(end, to);
    }
    if (!(end > dataStart && end <= bytes.length)) return;
    yield { fields, end };
    start = end;
  }
}

/** Parses the file of a cell or of an update. Null when it is neither. */
export function readExchangeFile(bytes: Buffer): ExchangeFile | null {
  if (!BEGINNING.test(bytes.toString('latin1', 0, LEADER_BYTES))) return null;
  let header: Omit<ExchangeFile, 'isWhole'> | null = null;
  let declaredObjects = 0;
  let objects = 0;
  let readBytes = 0;
  for (const { fields, end } of recordsOf(bytes)) {
    const isDescription = readBytes === 0; // the first record only describes the fields
    readBytes = end;
    if (isDescription) continue;
    const identification = fields.get('DSID');
    if (identification) {
      const [, edition, update, dates = ''] = bytes
        .toString('latin1', identification.from + 7, identification.to)
        .split('\x1f');
      header = { edition: Number(edition), update: Number(update), date: newestDate(dates) };
      const counts = bytes[identification.from + 5] === NEW_DATA ? fields.get('DSSI') : undefined;
      declaredObjects = counts ? declaredObjectCount(bytes, counts) : 0;
    } else if (fields.has('FRID')) objects++;
  }
  if (!header || !Number.isInteger(header.edition) || !Number.isInteger(header.update)) return null;
  // If the number of objects is known, bytes after the last one are harmless padding.
  return {
    ...header,
    isWhole: declaredObjects > 0 ? objects >= declaredObjects : readBytes === bytes.length,
  };
}

/** The later of two dates: that of the last included update, and that of the issue. Each has eight digits or is missing. */
const newestDate = (dates: string) =>
  [dates.slice(0, 8), dates.slice(8, 16)]
    .filter((day) => /^\d{8}$/.test(day))
    .map((day) => `${day.slice(0, 4)}-${day.slice(4, 6)}-${day.slice(6)}`)
    .sort()
    .at(-1) ?? '';

/** The sum of two counts in the field DSSI: meta objects and geographic objects. */
const declaredObjectCount = (bytes: Buffer, { from }: Field) =>
  bytes.readUInt32LE(from + 3) + bytes.readUInt32LE(from + 11);

/** The names of the cells in a folder whose latest date, updates included, is before their date in `dates`. */
export async function olderCells(folder: string, dates: ReadonlyMap<string, string>): Promise<string[]> {
  const newestDates = new Map<string, string>();
  for (const file of await readdir(folder)) {
    const name = file.replace(/\.\d{3}$/, '');
    if (!dates.has(name)) continue;
    const { date = '' } = readExchangeFile(await readFile(join(folder, file))) ?? {};
    if (date > (newestDates.get(name) ?? '')) newestDates.set(name, date);
  }
  return [...newestDates].flatMap(([name, date]) => (date < (dates.get(name) ?? '') ? name : []));
}

/**
 * Copies a cell, and those updates beside it that it doesn't include, to a folder for GDAL. Returns the copy's path. GDAL looks
 * for updates from .001 on, also for a reissued cell that includes the first ones, so they are renumbered. Throws if an update
 * is missing or damaged, because outdated data must not be taken for current.
 */
export async function copyWithUpdates(path: string, folder: string): Promise<string> {
  const file = basename(path);
  const name = file.replace(/\.000$/i, '');
  const cell = readExchangeFile(await readFile(path));
  if (!cell) throw new CellFault(name, NOT_A_CELL);
  if (!cell.isWhole)
    throw new CellFault(name, ['parts of the file are missing', 'il manque une partie du fichier']);

  const updates = new Map<number, string>();
  for (const updateFile of await readdir(dirname(path))) {
    const isUpdate = updateFile.startsWith(`${name}.`) && /\.\d{3}$/.test(updateFile);
    if (!isUpdate || updateFile === file) continue;
    const update = readExchangeFile(await readFile(join(dirname(path), updateFile)));
    if (!update?.isWhole)
      throw new CellFault(updateFile, ['the update can’t be read', 'la mise à jour est illisible']);
    if (update.edition === 0)
      throw new CellFault(updateFile, ['the cell was withdrawn', 'la cellule a été retirée']);
    if (update.edition > cell.edition) {
      throw new CellFault(updateFile, [
        `the update belongs to edition ${update.edition}, the cell is older`,
        `la mise à jour est celle de l’édition ${update.edition}, la cellule est plus ancienne`,
      ]);
    }
    if (update.edition === cell.edition && update.update > cell.update)
      updates.set(update.update, updateFile);
  }

  const cellFolder = join(folder, name);
  await mkdir(cellFolder, { recursive: true });
  const numbered = (number: number) => `${name}.${String(number).padStart(3, '0')}`;
  await copyFile(path, join(cellFolder, numbered(0)));
  const newest = Math.max(cell.update, ...updates.keys());
  for (let number = cell.update + 1; number <= newest; number++) {
    const update = updates.get(number);
    if (!update) throw new CellFault(numbered(number), ['the update is missing', 'la mise à jour manque']);
    await copyFile(join(dirname(path), update), join(cellFolder, numbered(number - cell.update)));
  }
  return join(cellFolder, numbered(0));
}
