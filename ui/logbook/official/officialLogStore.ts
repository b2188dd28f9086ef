import * as v from 'valibot';
import { changeLogs, type LogChange, readableRecords, readLogs } from '../../core/store/logStore';
import { type VesselInfo, vesselOf } from '../../onboard/ship/vesselInfo';
import { newId } from '../newId';
import {
  type DavivuFacts,
  inLogOrder,
  OfficialLogEntry,
  OfficialLogHead,
  type OfficialLogSession,
  type WrittenEntry,
} from './officialLog';

/** An entry in the database. `place` is its number in the order of writing. */
const StoredEntry = v.object({ ...OfficialLogEntry.entries, sessionId: v.string(), place: v.number() });

/**
 * Returns all voyages of the official logbook with their entries, newest first. The code calls a voyage a "davivu" or a session.
 */
export async function loadOfficialLogSessions(): Promise<OfficialLogSession[]> {
  const [heads, records] = await readLogs('officialLogs', 'officialLogEntries');
  const entries = readableRecords(StoredEntry, records);
  return readableRecords(OfficialLogHead, heads)
    .sort((a, b) => (a.createdAt < b.createdAt ? 1 : -1))
    .map((head) => ({
      ...head,
      entries: inLogOrder(entries.filter(({ sessionId }) => sessionId === head.id)),
    }));
}

const findSession = async (sessionId: string) =>
  (await loadOfficialLogSessions()).find(({ id }) => id === sessionId) ?? null;

const headChange = ({ entries: _, ...head }: OfficialLogSession): LogChange => ({
  log: 'officialLogs',
  id: head.id,
  record: head,
});

const entryChange = (sessionId: string, entry: WrittenEntry): LogChange => ({
  log: 'officialLogEntries',
  id: entry.id,
  record: { ...entry, sessionId } as WrittenEntry,
});

// The functions below return null or false on failure. `changeLogs` warns the sailor if it can't write.

export async function createOfficialLogSession(
  vesselInfo: VesselInfo,
  departurePort: string,
  departureDate: string,
): Promise<OfficialLogSession | null> {
  const now = Date.now();
  const session: OfficialLogSession = {
    id: newId('olog', now),
    vesselInfo,
    departurePort,
    departureDate,
    arrivalPort: '',
    arrivalDate: '',
    entries: [],
    earlier: [],
    createdAt: new Date(now).toISOString(),
  };
  return (await changeLogs([headChange(session)])) ? session : null;
}

/** Adds what is known only later, such as the arrival. Unlike a correction, it keeps no record of the earlier values. */
export async function updateOfficialLogSession(
  sessionId: string,
  changes: Partial<Omit<OfficialLogSession, 'id' | 'entries'>>,
): Promise<OfficialLogSession | null> {
  const session = await findSession(sessionId);
  const changed = session && { ...session, ...changes };
  return changed && (await changeLogs([headChange(changed)])) ? changed : null;
}

/** Returns the changed record, with the replaced values and the time added to `earlier`; `before` itself if nothing changed. */
function withCorrection<Stored extends { earlier: readonly object[] }>(
  before: Stored,
  changes: Partial<Stored>,
): Stored {
  const { earlier, ...replaced } = before;
  const after = { ...before, ...changes, earlier };
  if (JSON.stringify(before) === JSON.stringify(after)) return before;
  return { ...after, earlier: [...earlier, { ...replaced, correctedAt: new Date().toISOString() }] };
}

/** Corrects a voyage. The changes are compared with the stored version, which another window may have corrected. */
export async function correctOfficialLogSession(sessionId: string, changes: DavivuFacts): Promise<boolean> {
  const session = await findSession(sessionId);
  if (!session) return false;
  const { entries: _, ...before } = { ...session, vesselInfo: vesselOf(session) };
  const head = withCorrection(before, changes);
  return head === before || changeLogs([{ log: 'officialLogs', id: head.id, record: head }]);
}

/** Corrects an entry. Here too the changes are compared with the stored version. */
export async function correctOfficialLogEntry(
  sessionId: string,
  changes: OfficialLogEntry,
): Promise<boolean> {
  const storedEntry = (await findSession(sessionId))?.entries.find(({ id }) => id === changes.id);
  if (!storedEntry) return false;
  const entry = withCorrection(storedEntry, changes);
  return entry === storedEntry || changeLogs([entryChange(sessionId, entry)]);
}

export async function deleteOfficialLogSession({ id, entries }: OfficialLogSession): Promise<boolean> {
  return changeLogs([
    { log: 'officialLogs', id, record: null },
    ...entries.map((entry) => ({ log: 'officialLogEntries', id: entry.id, record: null }) as const),
  ]);
}

export const restoreOfficialLogSession = (session: OfficialLogSession): Promise<boolean> =>
  changeLogs([headChange(session), ...session.entries.map((entry) => entryChange(session.id, entry))]);

const nextPlace = ({ entries }: OfficialLogSession) => 1 + Math.max(-1, ...entries.map(({ place }) => place));

export async function appendOfficialLogEntry(
  sessionId: string,
  entry: OfficialLogEntry,
): Promise<OfficialLogSession | null> {
  const session = await findSession(sessionId);
  if (!session) return null;
  const written = { ...entry, place: nextPlace(session) };
  const isWritten = await changeLogs([entryChange(sessionId, written)]);
  return isWritten ? { ...session, entries: inLogOrder([...session.entries, written]) } : null;
}

/**
 * Replaces the planned watches by a new plan. Keeps those that have begun or that the crew has corrected. Returns the number of
 * planned watches in the log afterwards; null if nothing was saved.
 */
export async function replacePlannedWatches(
  sessionId: string,
  planned: readonly OfficialLogEntry[],
  nowMs: number,
): Promise<number | null> {
  const session = await findSession(sessionId);
  if (!session) return null;
  const plannedBefore = session.entries.filter(({ isPlanned }) => isPlanned !== undefined);
  const hasBegun = ({ timestamp }: OfficialLogEntry) => Date.parse(timestamp) <= nowMs;
  const isRetained = (entry: OfficialLogEntry) => !entry.isPlanned || hasBegun(entry);
  const retained = plannedBefore.filter(isRetained);
  // Compared by the time that was planned first, because a correction may have changed it.
  const retainedTimes = new Set(retained.map(({ timestamp, earlier }) => earlier[0]?.timestamp ?? timestamp));
  // If there was an earlier plan, the watches that have begun are taken from it, not from the new one.
  const added = planned.filter(
    (entry) => !retainedTimes.has(entry.timestamp) && !(plannedBefore.length > 0 && hasBegun(entry)),
  );
  const place = nextPlace(session);
  const isWritten = await changeLogs([
    ...plannedBefore
      .filter((entry) => !isRetained(entry))
      .map(({ id }) => ({ log: 'officialLogEntries', id, record: null }) as const),
    ...added.map((entry, i) => entryChange(sessionId, { ...entry, place: place + i })),
  ]);
  return isWritten ? retained.length + added.length : null;
}

/** Deletes an entry and returns the undo function; null if nothing was deleted. */
export async function removeOfficialLogEntry(
  sessionId: string,
  entryId: string,
): Promise<(() => Promise<boolean>) | null> {
  const entry = (await findSession(sessionId))?.entries.find(({ id }) => id === entryId);
  if (!entry || !(await changeLogs([{ log: 'officialLogEntries', id: entryId, record: null }]))) return null;
  return () => changeLogs([entryChange(sessionId, entry)]);
}
