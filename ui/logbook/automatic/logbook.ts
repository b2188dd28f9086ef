import { changeLogs, openLogs } from '../../core/store/logStore';

/** Where the boat was and how it went there. Null is unknown. */
export interface LogEntry {
  id: string;
  /** UTC, with milliseconds. */
  timestamp: string;
  lat: number;
  lng: number;
  /** Degrees true. */
  heading: number | null;
  /** Knots over ground. */
  speedKts: number | null;
  /** Knots, and degrees that it comes from. */
  windSpeed: number | null;
  windDir: number | null;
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
}

const inOrder = (records: unknown) =>
  (records as LogEntry[]).sort((a, b) =>
    a.timestamp < b.timestamp ? -1 : Number(a.timestamp > b.timestamp),
  );

/** The oldest first. Sorting takes a tenth of the time that reading by an index does. */
export const readLogbook = async (): Promise<LogEntry[]> =>
  inOrder(await (await openLogs()).getAll('logbook'));

export const logEntriesForSession = async (sessionId: string): Promise<LogEntry[]> =>
  inOrder(await (await openLogs()).getAllFromIndex('logbook', 'sessionId', sessionId));

type Listener = (added: LogEntry | null) => void;
const listeners = new Set<Listener>();

/** Calls back with an entry that was added, or with null when more has changed. */
export const onLogbookChange = (listener: Listener) => void listeners.add(listener);

const tell = (added: LogEntry | null) => {
  for (const listener of listeners) listener(added);
};

/** False when it can't be kept; the sailor has then been told. */
export async function appendLogEntry(entry: LogEntry): Promise<boolean> {
  const isKept = await changeLogs([{ log: 'logbook', id: entry.id, record: entry }]);
  tell(entry);
  return isKept;
}

/** Answers what was removed, so that it can be put back; null when nothing was. */
export async function clearLogbook(): Promise<LogEntry[] | null> {
  const entries = await readLogbook();
  const isCleared = await changeLogs(entries.map(({ id }) => ({ log: 'logbook', id, record: null })));
  tell(null);
  return isCleared ? entries : null;
}

export async function restoreLogbook(entries: readonly LogEntry[]): Promise<void> {
  await changeLogs(entries.map((entry) => ({ log: 'logbook', id: entry.id, record: entry })));
  tell(null);
}
