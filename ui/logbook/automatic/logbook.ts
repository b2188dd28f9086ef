import * as v from 'valibot';
import { changeLogs, openLogs, readableRecords } from '../../core/store/logStore';
import type { SailedEntry } from '../../routing/polar/learning/polarSamples';

/** Where the boat was and how it went there. Null is unknown. */
export interface LogEntry extends SailedEntry {
  id: string;
  /** UTC, with milliseconds. */
  timestamp: string;
  lat: number;
  lng: number;
  /** Hectopascals. */
  pressure: number | null;
  note: string;
  /** The crossing during which it was recorded. */
  sessionId?: string;
  source?: 'gps' | 'signalk' | 'ship-detection';
  /** Metres. */
  depth?: number | null;
  /** Without it the wind is the true one, as measured on board. Another one says nothing about boat or forecast. */
  windFrom?: 'apparent' | 'forecast';
  /** Without it the boat measured the pressure. */
  pressureFrom?: 'forecast';
}

const figure = v.fallback(v.nullable(v.number()), null);

/** What an entry doesn't tell is unknown. Without a place and a time it is none. */
const Stored: v.GenericSchema<unknown, LogEntry> = v.looseObject({
  id: v.string(),
  timestamp: v.pipe(v.string(), v.isoTimestamp()),
  lat: v.number(),
  lng: v.number(),
  heading: figure,
  speedKts: figure,
  windSpeed: figure,
  windDir: figure,
  pressure: figure,
  note: v.fallback(v.string(), ''),
  depth: v.optional(figure),
  speedThroughWater: v.optional(figure),
  currentSpeed: v.optional(figure),
  currentDir: v.optional(figure),
  waveHeight: v.optional(figure),
  wavePeriod: v.optional(figure),
  waveDirection: v.optional(figure),
  isUnderEngine: v.fallback(v.optional(v.boolean()), undefined),
  windFrom: v.fallback(v.optional(v.picklist(['apparent', 'forecast'])), undefined),
  pressureFrom: v.fallback(v.optional(v.picklist(['forecast'])), undefined),
});

const inOrder = (entries: LogEntry[]) =>
  entries.sort((a, b) => (a.timestamp < b.timestamp ? -1 : Number(a.timestamp > b.timestamp)));

const PORTION = 1000;

/** The newest first, in portions: the first is there at once, and no later one makes the window wait. */
export async function* readLogbookBackwards(): AsyncGenerator<LogEntry[]> {
  const db = await openLogs();
  let end = '\uffff';
  while (end) {
    const index = db.transaction('logbook').store.index('timestamp');
    const newest = await index.openKeyCursor(IDBKeyRange.upperBound(end, true), 'prev');
    const begin = (await newest?.advance(PORTION - 1))?.key ?? '';
    const portion = await index.getAll(IDBKeyRange.bound(begin, end, false, true));
    yield readableRecords(Stored, portion).reverse();
    end = begin;
  }
}

/** The oldest first. A year of them takes seconds. */
export async function readLogbook(): Promise<LogEntry[]> {
  const portions: LogEntry[][] = [];
  for await (const portion of readLogbookBackwards()) portions.push(portion);
  return portions.flat().reverse();
}

export const logEntriesForSession = async (sessionId: string): Promise<LogEntry[]> =>
  inOrder(
    readableRecords(Stored, await (await openLogs()).getAllFromIndex('logbook', 'sessionId', sessionId)),
  );

/** Ids begin with the time, and the index follows them. */
export async function lastLogEntry(sessionId: string): Promise<LogEntry | null> {
  const { store } = (await openLogs()).transaction('logbook');
  const last = await store.index('sessionId').openCursor(sessionId, 'prev');
  return readableRecords(Stored, last ? [last.value] : [])[0] ?? null;
}

type Listener = (added: LogEntry | null) => void;
const listeners = new Set<Listener>();

/**
 * Subscribes to the logbook: the listener gets an added entry, or null when more has changed, in this window or in
 * another one.
 */
export function onLogbookChange(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

const hear = (added: LogEntry | null) => {
  for (const listener of listeners) listener(added);
};

const otherWindows = new BroadcastChannel('brivanta-logbook');
otherWindows.onmessage = ({ data }: MessageEvent<LogEntry | null>) => hear(data);

function tell(added: LogEntry | null) {
  hear(added);
  otherWindows.postMessage(added);
}

const written = (entries: readonly LogEntry[]) =>
  changeLogs(entries.map((entry) => ({ log: 'logbook', id: entry.id, record: entry })));

/** Entries that a full disk has refused, until there is room again. */
let refused: LogEntry[] = [];
let nextTry: ReturnType<typeof setTimeout> | undefined;
const TRY_AGAIN_MS = 10_000;

async function append(entries: LogEntry[]): Promise<boolean> {
  refused = entries;
  clearTimeout(nextTry);
  const isKept = await written(entries);
  if (isKept) refused = refused.filter((entry) => !entries.includes(entry));
  else nextTry = setTimeout(() => void append(refused), TRY_AGAIN_MS);
  return isKept;
}

/** False when it can't be kept; the sailor has then been told. */
export async function appendLogEntry(entry: LogEntry): Promise<boolean> {
  const isKept = await append([...refused, entry]);
  tell(entry);
  return isKept;
}

/** Returns what was removed, so that it can be put back; null when nothing was. */
export async function clearLogbook(): Promise<LogEntry[] | null> {
  const entries = await readLogbook();
  const isCleared = await changeLogs(entries.map(({ id }) => ({ log: 'logbook', id, record: null })));
  if (!isCleared) return null;
  refused = [];
  clearTimeout(nextTry);
  tell(null);
  return entries;
}

/** False when nothing came back. */
export async function restoreLogbook(entries: readonly LogEntry[]): Promise<boolean> {
  const isRestored = await written(entries);
  tell(null);
  return isRestored;
}
