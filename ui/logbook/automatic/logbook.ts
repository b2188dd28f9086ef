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

/** The oldest first. */
export const readLogbook = async (): Promise<LogEntry[]> =>
  (await openLogs()).getAllFromIndex('logbook', 'timestamp') as Promise<unknown> as Promise<LogEntry[]>;

export const logEntriesForSession = async (sessionId: string): Promise<LogEntry[]> => {
  const entries = (await (await openLogs()).getAllFromIndex('logbook', 'sessionId', sessionId)) as unknown;
  return (entries as LogEntry[]).sort((a, b) => a.timestamp.localeCompare(b.timestamp));
};

/** False when it can't be kept; the sailor has then been told. */
export const appendLogEntry = (entry: LogEntry): Promise<boolean> =>
  changeLogs([{ log: 'logbook', id: entry.id, record: entry }]);

/** Answers what was removed, so that it can be put back; null when nothing was. */
export async function clearLogbook(): Promise<LogEntry[] | null> {
  const entries = await readLogbook();
  const isCleared = await changeLogs(entries.map(({ id }) => ({ log: 'logbook', id, record: null })));
  return isCleared ? entries : null;
}

export const restoreLogbook = (entries: readonly LogEntry[]): Promise<boolean> =>
  changeLogs(entries.map((entry) => ({ log: 'logbook', id: entry.id, record: entry })));
