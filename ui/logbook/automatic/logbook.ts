import * as v from 'valibot';
import { changeLogs, openLogs, readableRecords } from '../../core/store/logStore';
import type { SailedEntry } from '../../routing/polar/learning/polarSamples';

/** An entry of the automatic logbook. Null means unknown. */
export interface LogEntry extends SailedEntry {
  id: string;
  /** ISO 8601, UTC, with milliseconds. */
  timestamp: string;
  lat: number;
  lng: number;
  /** Hectopascals. */
  pressure: number | null;
  note: string;
  /** The crossing during which it was recorded. */
  sessionId?: string;
  /** Where the position is from. With "reckoning" there was no fix. */
  source?: 'gps' | 'signalk' | 'reckoning' | 'ship-detection';
  /** Uncertainty of a position by dead reckoning, in miles. */
  positionErrorNm?: number;
  /** Metres. */
  depth?: number | null;
  /**
   * Set if the wind isn't the true wind measured on board. Such wind isn't compared with the boat's polar or a
   * forecast.
   */
  windFrom?: 'apparent' | 'forecast';
  /** Set if the pressure wasn't measured on board. */
  pressureFrom?: 'forecast';
}

const nullableNumber = v.fallback(v.nullable(v.number()), null);

/** A stored entry. Invalid readings count as unknown; id, time and position are required. */
const StoredEntry: v.GenericSchema<unknown, LogEntry> = v.looseObject({
  id: v.string(),
  timestamp: v.pipe(v.string(), v.isoTimestamp()),
  lat: v.number(),
  lng: v.number(),
  heading: nullableNumber,
  speedKts: nullableNumber,
  windSpeed: nullableNumber,
  windDir: nullableNumber,
  pressure: nullableNumber,
  note: v.fallback(v.string(), ''),
  depth: v.optional(nullableNumber),
  speedThroughWater: v.optional(nullableNumber),
  currentSpeed: v.optional(nullableNumber),
  currentDir: v.optional(nullableNumber),
  waveHeight: v.optional(nullableNumber),
  wavePeriod: v.optional(nullableNumber),
  waveDirection: v.optional(nullableNumber),
  isUnderEngine: v.fallback(v.optional(v.boolean()), undefined),
  positionErrorNm: v.fallback(v.optional(v.number()), undefined),
  windFrom: v.fallback(v.optional(v.picklist(['apparent', 'forecast'])), undefined),
  pressureFrom: v.fallback(v.optional(v.picklist(['forecast'])), undefined),
});

const sortByTime = (entries: LogEntry[]) =>
  entries.sort((a, b) => (a.timestamp < b.timestamp ? -1 : Number(a.timestamp > b.timestamp)));

const CHUNK_SIZE = 1000;

/**
 * Yields all entries in chunks, newest first. The first chunk arrives quickly, and no chunk is so large that it blocks
 * the window.
 */
export async function* readLogbookBackwards(): AsyncGenerator<LogEntry[]> {
  const db = await openLogs();
  let end = '\uffff'; // sorted after every timestamp
  while (end) {
    const index = db.transaction('logbook').store.index('timestamp');
    const newest = await index.openKeyCursor(IDBKeyRange.upperBound(end, true), 'prev');
    const begin = (await newest?.advance(CHUNK_SIZE - 1))?.key ?? '';
    const chunk = await index.getAll(IDBKeyRange.bound(begin, end, false, true));
    yield readableRecords(StoredEntry, chunk).reverse();
    end = begin;
  }
}

/** Returns all entries, oldest first. Takes seconds for a year of them. */
export async function readLogbook(): Promise<LogEntry[]> {
  const chunks: LogEntry[][] = [];
  for await (const chunk of readLogbookBackwards()) chunks.push(chunk);
  return chunks.flat().reverse();
}

export const logEntriesForSession = async (sessionId: string): Promise<LogEntry[]> =>
  sortByTime(
    readableRecords(StoredEntry, await (await openLogs()).getAllFromIndex('logbook', 'sessionId', sessionId)),
  );

/** Returns the newest entry of a crossing. The index sorts its entries by id, and so by time. */
export async function lastLogEntry(sessionId: string): Promise<LogEntry | null> {
  const { store } = (await openLogs()).transaction('logbook');
  const last = await store.index('sessionId').openCursor(sessionId, 'prev');
  return readableRecords(StoredEntry, last ? [last.value] : [])[0] ?? null;
}

type Listener = (added: LogEntry | null) => void;
const listeners = new Set<Listener>();

/**
 * Subscribes to the logbook: the listener receives an added entry, or null after any other change. Changes in other
 * windows are reported too.
 */
export function onLogbookChange(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

const notifyListeners = (added: LogEntry | null) => {
  for (const listener of listeners) listener(added);
};

const otherWindows = new BroadcastChannel('brivanta-logbook');
otherWindows.onmessage = ({ data }: MessageEvent<LogEntry | null>) => notifyListeners(data);

function notifyAll(added: LogEntry | null) {
  notifyListeners(added);
  otherWindows.postMessage(added);
}

const writeEntries = (entries: readonly LogEntry[]) =>
  changeLogs(entries.map((entry) => ({ log: 'logbook', id: entry.id, record: entry })));

/** Entries that a full disk has refused. Retried every ten seconds and with each new entry, one queue for the program. */
let refusedEntries: LogEntry[] = [];
let retryTimer: ReturnType<typeof setTimeout> | undefined;
const RETRY_MS = 10_000;

/** Saves entries. If that fails, they stay in `refusedEntries` and are retried. */
async function append(entries: LogEntry[]): Promise<boolean> {
  refusedEntries = entries;
  clearTimeout(retryTimer);
  const isSaved = await writeEntries(entries);
  if (isSaved) refusedEntries = refusedEntries.filter((entry) => !entries.includes(entry));
  else retryTimer = setTimeout(() => void append(refusedEntries), RETRY_MS);
  return isSaved;
}

/** Adds an entry. Returns false if it can't be saved yet; the sailor has been warned. */
export async function appendLogEntry(entry: LogEntry): Promise<boolean> {
  const isSaved = await append([...refusedEntries, entry]);
  notifyAll(entry);
  return isSaved;
}

/** Deletes all entries and returns them for an undo; null if that failed. */
export async function clearLogbook(): Promise<LogEntry[] | null> {
  const entries = await readLogbook();
  const isCleared = await changeLogs(entries.map(({ id }) => ({ log: 'logbook', id, record: null })));
  if (!isCleared) return null;
  refusedEntries = [];
  clearTimeout(retryTimer);
  notifyAll(null);
  return entries;
}

/** Undoes `clearLogbook`. Returns false if that failed. */
export async function restoreLogbook(entries: readonly LogEntry[]): Promise<boolean> {
  const isRestored = await writeEntries(entries);
  notifyAll(null);
  return isRestored;
}
