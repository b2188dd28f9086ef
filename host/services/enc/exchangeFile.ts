import { copyFile, mkdir, readdir, readFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';

/** A file of a cell that keeps its waters from being shown as they are today. */
export class CellFault extends Error {
  /** "US5MIACB", or "US5MIACB.002" for an update. */
  readonly file: string;

  constructor(file: string, reason: string) {
    super(`${file}: ${reason}`);
    this.file = file;
  }
}

interface ExchangeFile {
  edition: number;
  /** 0 for a new cell; one that is issued again holds its updates up to this. */
  update: number;
  /** Of its edition or update, "2024-04-16"; empty where the file doesn't tell. */
  date: string;
  /** Whether all objects are there that the file tells of. */
  isWhole: boolean;
}

const LEADER = 24;

/**
 * How a file of S-57 begins, behind its length. GDAL takes anything else for one of its many formats, some of which name
 * addresses and files that it then opens.
 */
const BEGINNING = /^.{5}[1-3]L.[1 ]/s;

/** The purpose of a cell's own file. An update may count the records of the whole cell. */
const NEW_DATA = 1;

/** What a cell's file, or an update's, says of itself. Null when it is none. */
export function readExchangeFile(bytes: Buffer): ExchangeFile | null {
  if (!BEGINNING.test(bytes.toString('latin1', 0, LEADER))) return null;
  const digits = (from: number, to: number) => {
    const text = bytes.toString('latin1', from, to);
    return /^\d+$/.test(text) ? Number(text) : Number.NaN;
  };
  let found: (Omit<ExchangeFile, 'isWhole'> & { promised: number }) | null = null;
  let objects = 0;
  let at = 0;
  while (at < bytes.length) {
    const data = at + digits(at + 12, at + 17);
    const [lengthSize, placeSize, tagSize] = [20, 21, 23].map((i) => digits(at + i, at + i + 1));
    const fields = new Map<string, { from: number; to: number }>();
    let end = data;
    const step = Number(tagSize) + Number(lengthSize) + Number(placeSize);
    if (!(data > at + LEADER && data <= bytes.length && step > 0)) break;
    for (let entry = at + LEADER; entry + step < data; entry += step) {
      const length = entry + Number(tagSize);
      const place = length + Number(lengthSize);
      const from = data + digits(place, place + Number(placeSize));
      const to = from + digits(length, place);
      fields.set(bytes.toString('latin1', entry, length), { from, to });
      end = Math.max(end, to);
    }
    if (!(end > data && end <= bytes.length)) break;
    const isDescription = at === 0; // of the fields, before all records
    const identity = fields.get('DSID');
    if (!isDescription && identity) {
      const [, edition, update, rest = ''] = bytes
        .toString('latin1', identity.from + 7, identity.to)
        .split('\x1f');
      const counts = bytes[identity.from + 5] === NEW_DATA ? fields.get('DSSI') : undefined;
      const promised = counts ? promisedObjects(bytes, counts) : 0;
      found = { edition: Number(edition), update: Number(update), date: newestDay(rest), promised };
    } else if (!isDescription && fields.has('FRID')) objects++;
    at = end;
  }
  if (!found || !Number.isInteger(found.edition) || !Number.isInteger(found.update)) return null;
  const { promised, ...identity } = found;
  // Objects come last in a file. Where their number is known, padding behind them does no harm.
  return { ...identity, isWhole: promised > 0 ? objects >= promised : at === bytes.length };
}

/** Two days of eight digits, each of which may be missing: up to which updates are applied, and the issue. */
const newestDay = (days: string) =>
  [days.slice(0, 8), days.slice(8, 16)]
    .filter((day) => /^\d{8}$/.test(day))
    .map((day) => `${day.slice(0, 4)}-${day.slice(4, 6)}-${day.slice(6)}`)
    .sort()
    .at(-1) ?? '';

/** The numbers of meta and geographic objects, behind three codes and among others. */
const promisedObjects = (bytes: Buffer, { from }: { from: number }) =>
  bytes.readUInt32LE(from + 3) + bytes.readUInt32LE(from + 11);

/** The cells in a folder that are older there, with all their updates, than on the days given by their names. */
export async function olderCells(folder: string, days: ReadonlyMap<string, string>): Promise<string[]> {
  const newest = new Map<string, string>();
  for (const file of await readdir(folder)) {
    const name = file.replace(/\.\d{3}$/, '');
    if (!days.has(name)) continue;
    const { date = '' } = readExchangeFile(await readFile(join(folder, file))) ?? {};
    if (date > (newest.get(name) ?? '')) newest.set(name, date);
  }
  return [...newest].flatMap(([name, date]) => (date < (days.get(name) ?? '') ? name : []));
}

/**
 * Lays a cell and the updates that it lacks into a folder, where GDAL applies them: it looks from .001 on, also for a cell
 * that was issued again and holds the first ones. Gives the cell's new place. Old data must not pass for current: a gap in
 * the updates is a fault.
 */
export async function withMissingUpdates(path: string, folder: string): Promise<string> {
  const file = basename(path);
  const name = file.replace(/\.000$/i, '');
  const cell = readExchangeFile(await readFile(path));
  if (!cell) throw new CellFault(name, 'no chart cell that can be read');
  if (!cell.isWhole) throw new CellFault(name, 'parts of the file are missing');

  const updates = new Map<number, string>();
  for (const other of await readdir(dirname(path))) {
    if (other === file || !other.startsWith(`${name}.`) || !/\.\d{3}$/.test(other)) continue;
    const update = readExchangeFile(await readFile(join(dirname(path), other)));
    if (!update?.isWhole) throw new CellFault(other, 'the update can’t be read');
    if (update.edition === 0) throw new CellFault(other, 'the cell was withdrawn');
    if (update.edition > cell.edition) {
      throw new CellFault(other, `the update belongs to edition ${update.edition}, the cell is older`);
    }
    if (update.edition === cell.edition && update.update > cell.update) updates.set(update.update, other);
  }

  const own = join(folder, name);
  await mkdir(own, { recursive: true });
  const numbered = (number: number) => `${name}.${String(number).padStart(3, '0')}`;
  await copyFile(path, join(own, numbered(0)));
  const newest = Math.max(cell.update, ...updates.keys());
  for (let number = cell.update + 1; number <= newest; number++) {
    const update = updates.get(number);
    if (!update) throw new CellFault(numbered(number), 'the update is missing');
    await copyFile(join(dirname(path), update), join(own, numbered(number - cell.update)));
  }
  return join(own, numbered(0));
}
