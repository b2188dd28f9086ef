import type { IDBPDatabase } from 'idb';
import * as v from 'valibot';
import type { SavedCopy, SavedTexts } from '../../../common/savedTexts';
import { serialQueue } from '../../../common/serialQueue';
import { desktopBridge } from '../net/desktopBridge';
import { type OfflineStoreSchema, openOfflineDb } from './offlineDb';
import { reportProblem, useProblems } from './problems';
import { refusalIn } from './smallStore';
import { storage } from './storedValue';

/**
 * The boat's logs: a record for each entry in the object database, and again in a file of the host, which grows by the
 * entry. They are written here alone, and may be read straight from the database that `openLogs` gives.
 */
export const LOGS = ['logbook', 'officialLogs', 'officialLogEntries'] as const;
export type LogName = (typeof LOGS)[number];

/** The records that can be read: a backup may have brought others, which stay where they are. */
export const readable = <T>(schema: v.GenericSchema<unknown, T>, records: readonly unknown[]): T[] =>
  records.flatMap((record) => {
    const read = v.safeParse(schema, record);
    return read.success ? [read.output] : [];
  });

/** A record that was written or, where it is null, removed. */
export interface LogChange {
  log: LogName;
  id: string;
  record: { id: string } | null;
}

type Database = IDBPDatabase<OfflineStoreSchema>;

let opened: { db: Database; copy: Promise<SavedCopy | null> } | undefined;
/** What the second copy has refused; the next write takes it along. */
let unsaved: SavedTexts = {};
/** The second copy lacks more than that: the next write replaces all of it. */
let lacksAll = false;

/**
 * After it the database holds all that either copy knows: the browser may have thrown its own away. A second copy that can't
 * be read or written doesn't stand in the way.
 */
export async function openLogs(): Promise<Database> {
  const db = await openOfflineDb();
  // After a full disk the browser may open an empty one.
  if (opened?.db !== db) opened = { db, copy: compareCopies(db) };
  await opened.copy.catch((error) => {
    opened = undefined;
    throw error;
  });
  return db;
}

/**
 * All of it or nothing, and on the disk when this answers. The host's file comes first: a full disk may cost the browser its
 * database, which is then filled from there. False when nothing was changed. The sailor is told then, and also when only the
 * second copy is refused: that follows later.
 */
export const changeLogs = (changes: readonly LogChange[]): Promise<boolean> =>
  oneByOne(() => change(changes));

const oneByOne = serialQueue();

async function change(changes: readonly LogChange[]): Promise<boolean> {
  const shut = { db: null, copy: hostCopy(), last: null };
  const { db, copy, last } = await openedLogs().catch((error) => noted(error) ?? shut);
  let isCopied = false;
  let isStored = false;
  let refusal: unknown;
  try {
    const number = 1 + (last ?? (await lastChangeIn(copy)));
    try {
      if (copy) await copyToHost(copy, db, number, changes);
      isCopied = copy !== null;
    } finally {
      if (db) await put(db, changes, number);
      isStored = db !== null;
    }
  } catch (error) {
    noted(error);
    refusal = error;
  }
  if (!isStored) opened = undefined; // the next opening brings over what the host has more
  if (copy ? isCopied : isStored) useProblems.getState().putAway('logs');
  else tellRefused(refusal);
  return isCopied || isStored;
}

async function openedLogs() {
  const db = await openLogs();
  return { db, copy: (await opened?.copy) ?? null, last: await lastChange(db) };
}

function noted(error: unknown): null {
  console.error('[logs]', error);
  return null;
}

const tellRefused = (error: unknown) => reportProblem({ id: 'logs', text: storage[refusalIn(error)] });

async function copyToHost(
  copy: SavedCopy,
  db: Database | null,
  number: number,
  changes: readonly LogChange[],
) {
  const isAll = lacksAll && db !== null;
  const changed = Object.fromEntries(changes.map(textOf));
  const texts = isAll ? { ...(await allTexts(db)), ...changed } : { ...unsaved, ...changed };
  if (isAll) lacksAll = false;
  unsaved = {};
  try {
    await copy.write(number, texts, isAll);
  } catch (error) {
    if (isAll) lacksAll = true;
    else unsaved = { ...texts, ...unsaved };
    throw error;
  }
}

async function allTexts(db: Database): Promise<SavedTexts> {
  const all = await Promise.all(
    LOGS.map(async (log) => (await db.getAll(log)).map((record) => textOf({ log, id: record.id, record }))),
  );
  return Object.fromEntries(all.flat());
}

const textOf = ({ log, id, record }: LogChange) =>
  [`${log}/${id}`, record && JSON.stringify(record)] as const;

function changeOf([key, text]: [string, string | null]): LogChange[] {
  const [name = '', id = ''] = key.split(/\/(.*)/s);
  const log = LOGS.find((one) => one === name);
  return log ? [{ log, id, record: text === null ? null : JSON.parse(text) }] : [];
}

async function put(db: Database, changes: readonly LogChange[], number: number): Promise<void> {
  const write = db.transaction([...LOGS, 'changes'] as const, 'readwrite', { durability: 'strict' });
  const records = changes.map(({ log, id, record }) =>
    record ? write.objectStore(log).put({ ...record }) : write.objectStore(log).delete(id),
  );
  await Promise.all([...records, write.objectStore('changes').put(number, 'logs'), write.done]);
}

const lastChange = async (db: Database) => (await db.get('changes', 'logs')) ?? 0;

const lastChangeIn = async (copy: SavedCopy | null) =>
  copy ? (await copy.read(Number.MAX_SAFE_INTEGER)).change : 0;

/** In a plain browser there is none. */
const hostCopy = (): SavedCopy | null => desktopBridge()?.savedLogs ?? null;

/** The newer of the two copies fills the other. */
async function compareCopies(db: Database): Promise<SavedCopy | null> {
  const copy = hostCopy();
  if (!copy) {
    // Else the browser may throw the only copy away when the disk is nearly full.
    void globalThis.navigator?.storage?.persist?.().catch(() => {});
    return null;
  }
  const own = await lastChange(db);
  const found = await copy.read(own).catch((error) => {
    console.error('[logs]', error);
    reportProblem({ id: 'logs-copy', text: storage.logsUnreadable });
    return null;
  });
  if (!found) return null;
  const { change, texts } = found;
  if (texts) await put(db, Object.entries(texts).flatMap(changeOf), change);
  if (change < own) {
    lacksAll = true;
    await copyToHost(copy, db, own, []).catch((error) => {
      noted(error);
      tellRefused(error);
    });
  }
  return copy;
}
