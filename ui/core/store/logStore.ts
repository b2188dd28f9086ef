import type { IDBPDatabase } from 'idb';
import * as v from 'valibot';
import type { SavedCopy, SavedTexts } from '../../../common/savedTexts';
import { serialQueue } from '../../../common/serialQueue';
import { desktopBridge } from '../net/desktopBridge';
import { type OfflineStoreSchema, openOfflineDb } from './offlineDb';
import { reportProblem, useProblems } from './problems';
import { refusalOf } from './smallStore';
import { storage } from './storedValue';

/**
 * The boat's logs, and what the navigation agent wrote. Each record is kept twice: in the browser's database, and in an append-only
 * file of the host. Write only with `changeLogs`; read with `readLogs`, or from the database that `openLogs` returns.
 */
export const LOGS = ['logbook', 'officialLogs', 'officialLogEntries', 'conversations', 'analyses'] as const;
export type LogName = (typeof LOGS)[number];

/** The records that match the schema. A restored backup may hold others, which stay in the database. */
export const readableRecords = <T>(schema: v.GenericSchema<unknown, T>, records: readonly unknown[]): T[] =>
  records.flatMap((record) => {
    const parsed = v.safeParse(schema, record);
    return parsed.success ? [parsed.output] : [];
  });

/** A record to be written or, where `record` is null, removed. */
export interface LogChange {
  log: LogName;
  id: string;
  record: { id: string } | null;
}

/** The changes that turn the records `before` into `after`. Records are compared by identity. */
export const changesBetween = (
  log: LogName,
  before: readonly { id: string }[],
  after: readonly { id: string }[],
): LogChange[] => [
  ...after.filter((record) => !before.includes(record)).map((record) => ({ log, id: record.id, record })),
  ...before
    .filter(({ id }) => after.every((record) => record.id !== id))
    .map(({ id }) => ({ log, id, record: null })),
];

type Database = IDBPDatabase<OfflineStoreSchema>;

// State of the two copies, shared by the whole page.
/** The open database, and the host's copy once both have been compared; null if that copy is missing or unreadable. */
let opened: { db: Database; copy: Promise<SavedCopy | null> } | undefined;
/** Changes that the host has refused; the next write includes them. */
let unsavedTexts: SavedTexts = {};
/** The host's copy lacks more than `unsavedTexts`: the next write replaces all of it. */
let isAllUnsaved = false;

/**
 * Opens the database, and first restores what only the host's copy has: the browser may have evicted its own data. An
 * unreadable or full host copy doesn't prevent opening.
 */
export async function openLogs(): Promise<Database> {
  const db = await openOfflineDb();
  // After a full disk the browser may open a new, empty database.
  if (opened?.db !== db) opened = { db, copy: syncCopies(db) };
  await opened.copy.catch((error) => {
    opened = undefined;
    throw error;
  });
  return db;
}

/** All records of some logs. While the browser can't open its database, as on a full disk, they come from the host's copy. */
export async function readLogs<Names extends readonly LogName[]>(
  ...logs: Names
): Promise<{ [Index in keyof Names]: unknown[] }> {
  const db = await openLogs().catch(async (error) => {
    const copy = hostCopy();
    if (!copy) throw error;
    const { texts = {} } = await copy.read(-1);
    const changes = Object.entries(texts).flatMap(changeOf);
    return {
      getAll: (log: LogName) =>
        changes.flatMap((change) => (change.log === log ? (change.record ?? []) : [])),
    };
  });
  return (await Promise.all(logs.map((log) => db.getAll(log)))) as { [Index in keyof Names]: unknown[] };
}

/**
 * Writes several changes at once: all of them or none. Resolves when they are on the disk, to false if neither copy could be
 * written. Notifies the sailor when the host's copy, or the only one, could not be written.
 */
export const changeLogs = (changes: readonly LogChange[]): Promise<boolean> =>
  queueWrite(() => writeToBothCopies(changes));

/**
 * Like `changeLogs`, for the records of a backup. If neither copy could be written, they aren't retried with the next change: all of
 * them would take the room of a single new entry.
 */
export const restoreLogs = (changes: readonly LogChange[]): Promise<boolean> =>
  queueWrite(async () => {
    const earlierTexts = unsavedTexts;
    const isWritten = await writeToBothCopies(changes);
    if (!isWritten) unsavedTexts = earlierTexts;
    return isWritten;
  });

const queueWrite = serialQueue();

/** The host's file is written first: a full disk can cost the browser its database, which is then restored from the file. */
async function writeToBothCopies(changes: readonly LogChange[]): Promise<boolean> {
  const { db, copy, revision } = await openCopies();
  let isCopied = false;
  let isStored = false;
  let failure: unknown;
  try {
    const nextRevision = 1 + (revision ?? (await revisionOfCopy(copy)));
    try {
      if (copy) await writeToHost(copy, db, nextRevision, changes);
      isCopied = copy !== null;
    } finally {
      if (db) await writeToDatabase(db, changes, nextRevision);
      isStored = db !== null;
    }
  } catch (error) {
    console.error('[logs]', error);
    failure = error;
  }
  if (!isStored) opened = undefined; // the next opening restores from the host what the database lacks
  if (copy ? isCopied : isStored) useProblems.getState().putAway('logs');
  else reportFailedWrite(failure);
  return isCopied || isStored;
}

/** Both copies and the database's revision. Database and revision are null while the browser can't open it. */
async function openCopies() {
  try {
    const db = await openLogs();
    return { db, copy: (await opened?.copy) ?? null, revision: await revisionOf(db) };
  } catch (error) {
    console.error('[logs]', error);
    return { db: null, copy: hostCopy(), revision: null };
  }
}

const reportFailedWrite = (error: unknown) => reportProblem({ id: 'logs', text: storage[refusalOf(error)] });

/** Writes the changes to the host's copy, with all that it has refused or missed before. */
async function writeToHost(
  copy: SavedCopy,
  db: Database | null,
  revision: number,
  changes: readonly LogChange[],
) {
  const isAll = isAllUnsaved && db !== null;
  const changedTexts = Object.fromEntries(changes.map(textOf));
  const earlierTexts = isAll ? await allTexts(db) : unsavedTexts;
  const texts = { ...earlierTexts, ...changedTexts };
  if (isAll) isAllUnsaved = false;
  unsavedTexts = {};
  try {
    await copy.write(revision, texts, isAll);
  } catch (error) {
    if (isAll) isAllUnsaved = true;
    else unsavedTexts = { ...texts, ...unsavedTexts };
    throw error;
  }
}

async function allTexts(db: Database): Promise<SavedTexts> {
  const textsByLog = await Promise.all(
    LOGS.map(async (log) => (await db.getAll(log)).map((record) => textOf({ log, id: record.id, record }))),
  );
  return Object.fromEntries(textsByLog.flat());
}

/** A change as the host keeps it: the key "logbook/ID", and the record as JSON or null. */
const textOf = ({ log, id, record }: LogChange) =>
  [`${log}/${id}`, record && JSON.stringify(record)] as const;

/** The reverse of `textOf`; empty for a log that this version doesn't know. */
function changeOf([key, text]: [string, string | null]): LogChange[] {
  const [name = '', id = ''] = key.split(/\/(.*)/s);
  const log = LOGS.find((logName) => logName === name);
  return log ? [{ log, id, record: text === null ? null : JSON.parse(text) }] : [];
}

async function writeToDatabase(db: Database, changes: readonly LogChange[], revision: number): Promise<void> {
  const write = db.transaction([...LOGS, 'changes'] as const, 'readwrite', { durability: 'strict' });
  const records = changes.map(({ log, id, record }) =>
    record ? write.objectStore(log).put({ ...record }) : write.objectStore(log).delete(id),
  );
  await Promise.all([...records, write.objectStore('changes').put(revision, 'logs'), write.done]);
}

const revisionOf = async (db: Database) => (await db.get('changes', 'logs')) ?? 0;

/** Asks for texts newer than any revision, so that the host returns only its revision. */
const revisionOfCopy = async (copy: SavedCopy | null) =>
  copy ? (await copy.read(Number.MAX_SAFE_INTEGER)).change : 0;

/** Null in a plain browser. */
const hostCopy = (): SavedCopy | null => desktopBridge()?.savedLogs ?? null;

/** Updates the older of the two copies from the newer. Returns the host's copy; null when there is none or it is unreadable. */
async function syncCopies(db: Database): Promise<SavedCopy | null> {
  const copy = hostCopy();
  if (!copy) {
    // Asks the browser not to evict the only copy when the disk is nearly full.
    void globalThis.navigator?.storage?.persist?.().catch(() => {});
    return null;
  }
  const revision = await revisionOf(db);
  const hostState = await copy.read(revision).catch((error) => {
    console.error('[logs]', error);
    reportProblem({ id: 'logs-copy', text: storage.logsUnreadable });
    return null;
  });
  if (!hostState) return null;
  const { change: hostRevision, texts } = hostState;
  if (texts) await writeToDatabase(db, Object.entries(texts).flatMap(changeOf), hostRevision);
  if (hostRevision < revision) {
    isAllUnsaved = true;
    await writeToHost(copy, db, revision, []).catch((error) => {
      console.error('[logs]', error);
      reportFailedWrite(error);
    });
  }
  return copy;
}
