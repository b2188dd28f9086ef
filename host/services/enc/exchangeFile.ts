import { copyFile, mkdir, readdir, readFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';

/** Thrown when one of a cell's files is missing or unreadable, so that the cell can't be shown in its latest state. */
export class CellFault extends Error {
  /** The cell's name, "US5MIACB", or the file name of an update, "US5MIACB.002". */
  readonly file: string;

  constructor(file: string, reason: string) {
    super(`${file}: ${reason}`);
    this.file = file;
  }
}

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

/** Purpose code of a cell's own file. The number of objects isn't checked in updates, which may give that of the whole cell. */
const NEW_DATA = 1;

/** Parses the file of a cell or of an update. Null when it is neither. */
export function readExchangeFile(bytes: Buffer): ExchangeFile | null {
  if (!BEGINNING.test(bytes.toString('latin1', 0, LEADER_BYTES))) return null;
  const numberAt = (from: number, to: number) => {
    const text = bytes.toString('latin1', from, to);
    return /^\d+$/.test(text) ? Number(text) : Number.NaN;
  };
  let header: (Omit<ExchangeFile, 'isWhole'> & { declaredObjects: number }) | null = null;
  let objects = 0;
  let recordStart = 0;
  while (recordStart < bytes.length) {
    const dataStart = recordStart + numberAt(recordStart + 12, recordStart + 17);
    const digitAt = (offset: number) => numberAt(recordStart + offset, recordStart + offset + 1);
    const lengthSize = digitAt(20);
    const positionSize = digitAt(21);
    const tagSize = digitAt(23);
    const fields = new Map<string, { from: number; to: number }>();
    let recordEnd = dataStart;
    const entrySize = tagSize + lengthSize + positionSize;
    // These comparisons are false for NaN, which stands for anything but digits.
    if (!(dataStart > recordStart + LEADER_BYTES && dataStart <= bytes.length && entrySize > 0)) break;
    for (let entry = recordStart + LEADER_BYTES; entry + entrySize < dataStart; entry += entrySize) {
      const length = entry + tagSize;
      const position = length + lengthSize;
      const from = dataStart + numberAt(position, position + positionSize);
      const to = from + numberAt(length, position);
      fields.set(bytes.toString('latin1', entry, length), { from, to });
      recordEnd = Math.max(recordEnd, to);
    }
    if (!(recordEnd > dataStart && recordEnd <= bytes.length)) break;
    const isDescription = recordStart === 0; // the first record only describes the fields
    const identification = fields.get('DSID');
    if (!isDescription && identification) {
      const [, edition, update, rest = ''] = bytes
        .toString('latin1', identification.from + 7, identification.to)
        .split('\x1f');
      const counts = bytes[identification.from + 5] === NEW_DATA ? fields.get('DSSI') : undefined;
      header = {
        edition: Number(edition),
        update: Number(update),
        date: newestDate(rest),
        declaredObjects: counts ? declaredObjectCount(bytes, counts) : 0,
      };
    } else if (!isDescription && fields.has('FRID')) objects++;
    recordStart = recordEnd;
  }
  if (!header || !Number.isInteger(header.edition) || !Number.isInteger(header.update)) return null;
  const { declaredObjects, ...facts } = header;
  // If the number of objects is known, bytes after the last one are harmless padding.
  const isWhole = declaredObjects > 0 ? objects >= declaredObjects : recordStart === bytes.length;
  return { ...facts, isWhole };
}

/** The later one of two dates of eight digits, either of which may be missing: of the last included update, and of the issue. */
const newestDate = (dates: string) =>
  [dates.slice(0, 8), dates.slice(8, 16)]
    .filter((day) => /^\d{8}$/.test(day))
    .map((day) => `${day.slice(0, 4)}-${day.slice(4, 6)}-${day.slice(6)}`)
    .sort()
    .at(-1) ?? '';

/** The sum of two counts in the field DSSI: meta objects and geographic objects. */
const declaredObjectCount = (bytes: Buffer, { from }: { from: number }) =>
  bytes.readUInt32LE(from + 3) + bytes.readUInt32LE(from + 11);

/** The cells in a folder that are older, including their updates, than the given dates, by cell name. */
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
 * for updates from .001 on, also for a reissued cell that includes the first ones, so they are renumbered. Throws if an update is
 * missing or damaged, because old data must not pass for current.
 */
export async function withMissingUpdates(path: string, folder: string): Promise<string> {
  const file = basename(path);
  const name = file.replace(/\.000$/i, '');
  const cell = readExchangeFile(await readFile(path));
  if (!cell) throw new CellFault(name, 'no chart cell that can be read');
  if (!cell.isWhole) throw new CellFault(name, 'parts of the file are missing');

  const updates = new Map<number, string>();
  for (const updateFile of await readdir(dirname(path))) {
    const isUpdate = updateFile.startsWith(`${name}.`) && /\.\d{3}$/.test(updateFile);
    if (!isUpdate || updateFile === file) continue;
    const update = readExchangeFile(await readFile(join(dirname(path), updateFile)));
    if (!update?.isWhole) throw new CellFault(updateFile, 'the update can’t be read');
    if (update.edition === 0) throw new CellFault(updateFile, 'the cell was withdrawn');
    if (update.edition > cell.edition) {
      throw new CellFault(updateFile, `the update belongs to edition ${update.edition}, the cell is older`);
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
    if (!update) throw new CellFault(numbered(number), 'the update is missing');
    await copyFile(join(dirname(path), update), join(cellFolder, numbered(number - cell.update)));
  }
  return join(cellFolder, numbered(0));
}
