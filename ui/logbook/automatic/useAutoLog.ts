import * as v from 'valibot';
import { create } from 'zustand';
import { isInTerritorialWaters } from '../../../common/land/territorialWaters';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { localTime } from '../../core/i18n/clock';
import { inBothLanguages } from '../../core/i18n/texts';
import { useRecordings } from '../../core/session/activeWatches';
import { reportProblem, useProblems } from '../../core/store/problems';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { type SavedCrossing, saveCrossing } from '../crossings/saveCrossing';
import { logbook as texts } from '../texts';
import { type LogEntry, lastLogEntry, onLogbookChange } from './logbook';
import { loggedPosition, reckonedPosition } from './loggedPosition';
import { recordLogEntry } from './recordLogEntry';

const MINUTE_MS = 60_000;
/** How often the recorder checks whether an entry is due and whether the position is known. */
const POLL_MS = 2000;
/** Shorter than usual, because the sailor waits for the last entry after pressing "Stop". */
const LAST_FORECAST_TIMEOUT_MS = 1500;
/** A fix that is missing for less time is awaited, for example after the program's start. Then dead reckoning replaces it. */
const FIX_TIMEOUT_MS = 2 * MINUTE_MS;
/** Id of the question whether an interrupted crossing goes on. */
const QUESTION_ID = 'auto-log-ended';

const Recording = v.object({
  sessionId: v.string(),
  intervalMinutes: v.number(),
  startedAt: v.number(),
  /** When the sailor last continued the crossing after an interruption. */
  continuedAt: v.optional(v.number()),
});
type Recording = v.InferOutput<typeof Recording>;

const KEY = transientKey('brivanta-auto-log');
const stored = storedValue(KEY, v.nullable(Recording), null);

interface AutoLog {
  /** Null while nothing is recorded. */
  recording: Recording | null;
  /** "fix": entries have the position by dead reckoning. "position": that is unknown too, and nothing is logged. */
  lacking: 'fix' | 'position' | null;
  /** The newest log entry of the current recording. */
  last: LogEntry | null;
}

const IDLE: AutoLog = { recording: null, lacking: null, last: null };

/** The automatic recorder. There is one for all tabs and windows, and it resumes after a restart. */
export const useAutoLog = create<AutoLog>()(() => IDLE);

export const getAutoLogSessionId = () => useAutoLog.getState().recording?.sessionId ?? null;

/** Starts recording a new crossing, and ends the current one. */
export function startAutoLog(intervalMinutes: number) {
  const startedAt = Date.now();
  const previousRecording = stored.read();
  setRecording({ sessionId: `session-${startedAt}`, intervalMinutes, startedAt });
  if (previousRecording) void saveCrossing(previousRecording.sessionId).catch(logError);
}

/** Stops recording. Logs a last entry, adds the crossing to the history and returns it; null if it has too few entries. */
export async function stopAutoLog(): Promise<SavedCrossing | null> {
  const { recording } = useAutoLog.getState();
  setRecording(null);
  if (!recording) return null;
  // Saved twice: the window may close before the last entry is written.
  await saveCrossing(recording.sessionId).catch(logError);
  await pendingEntry;
  const last = await lastLogEntry(recording.sessionId).catch(() => null);
  const isLogged = last && Math.abs(Date.now() - Date.parse(last.timestamp)) < MINUTE_MS;
  if (!isLogged) await recordLogEntry(recording.sessionId, LAST_FORECAST_TIMEOUT_MS).catch(logError);
  return saveCrossing(recording.sessionId);
}

/** Stores the recording, or removes it with null, and updates the views. */
function setRecording(recording: Recording | null) {
  if (recording) stored.write(recording);
  else stored.remove();
  showRecording(recording);
}

function showRecording(recording: Recording | null) {
  useAutoLog.setState({ ...IDLE, recording });
  useProblems.getState().putAway(QUESTION_ID);
  reportRecording(recording);
}

const reportRecording = (recording: Recording | null) =>
  useRecordings.setState({ log: recording && texts.title });

/** The entry being written, which may wait for its forecast. `stopAutoLog` waits for it. */
let pendingEntry: Promise<unknown> | null = null;

/** When the fix was lost; null while there is one. */
let fixLostAt: number | null = null;

/**
 * Whether the next entry is due. The intervals are counted from the start: a late entry, after a wait for a fix, doesn't delay all
 * others, so that an hourly log has one for each hour of an ocean.
 */
function isEntryDue({ startedAt, intervalMinutes }: Recording, lastMs: number, now: number): boolean {
  const intervalAt = (timeMs: number) => Math.floor((timeMs - startedAt) / (intervalMinutes * MINUTE_MS));
  return intervalAt(now) > intervalAt(lastMs) || now < lastMs; // the clock was set back
}

/** Writes an entry if it is due. All windows show what is missing, but only one, the leader, writes. */
async function recordIfDue(isLeader: boolean) {
  const { recording, last } = useAutoLog.getState();
  if (!recording || pendingEntry) return;
  const now = Date.now();
  const isDue = !last || isEntryDue(recording, Date.parse(last.timestamp), now);
  const hasFix = loggedPosition(now) !== null;
  const lacking = hasFix ? null : reckonedPosition(now) ? 'fix' : 'position';
  if (lacking !== useAutoLog.getState().lacking) useAutoLog.setState({ lacking });
  fixLostAt = hasFix ? null : Math.min(fixLostAt ?? now, now);
  const isFixAwaited = fixLostAt !== null && now - fixLostAt < FIX_TIMEOUT_MS;
  if (!isLeader || !isDue || isFixAwaited || lacking === 'position') return;
  pendingEntry = recordLogEntry(recording.sessionId)
    .catch(logError)
    .finally(() => {
      pendingEntry = null;
    });
  await pendingEntry;
}

/** Whether a position is on the high seas, where no crossing ends. Also true if that can't be found out. */
const isOffshore = (position: LatLng) =>
  ensureLandLoaded().then(
    () => !isInTerritorialWaters(position),
    (error) => {
      logError(error);
      return true; // a crossing that is too long is better than a lost one
    },
  );

/**
 * Resumes the recording that the last session left open. If nothing was logged for more than a day and the boat was near a coast, it
 * may have been forgotten in harbour: then the sailor is asked, again after each start until he answers.
 */
async function resume() {
  const recording = stored.read();
  if (!recording) return;
  const last = await lastLogEntry(recording.sessionId).catch((error) => {
    logError(error);
    return undefined; // unknown age: resumes
  });
  const begunAt = recording.continuedAt ?? recording.startedAt;
  const lastTimeMs = Math.max(begunAt, last ? Date.parse(last.timestamp) : 0);
  const goesOn =
    last === undefined || Date.now() - lastTimeMs <= DAY_MS || (last !== null && (await isOffshore(last)));
  if (stored.read()?.sessionId !== recording.sessionId) return; // started or stopped meanwhile
  if (goesOn) {
    useAutoLog.setState({ recording, last: last ?? null });
    return;
  }
  reportRecording(null);
  await saveCrossing(recording.sessionId);
  const parts = { day: 'numeric', month: 'long', hour: '2-digit', minute: '2-digit' } as const;
  reportProblem({
    id: QUESTION_ID,
    text: texts.interrupted,
    values: { date: inBothLanguages((language) => localTime(lastTimeMs, parts, language)) },
    action: {
      label: texts.continue,
      run: () => setRecording({ ...recording, continuedAt: Date.now() }),
    },
    onClose: () => setRecording(null),
  });
}

const logError = (error: unknown) => console.error('[logbook]', error);

/** Starts the recorder. Of several windows the first becomes the leader and records; when it closes, another takes over. */
export function openAutoLog(): () => void {
  const closing = new AbortController();
  const { signal } = closing;
  let timer: ReturnType<typeof setInterval> | undefined;
  let isLeader = false;
  reportRecording(stored.read());
  void resume()
    .catch(logError)
    .then(() => {
      if (!signal.aborted) timer = setInterval(() => void recordIfDue(isLeader).catch(logError), POLL_MS);
    });
  async function recordAsLeader() {
    isLeader = true;
    await new Promise((end) => (signal.aborted ? end(null) : signal.addEventListener('abort', end)));
    isLeader = false;
  }
  const { locks } = navigator;
  // Rejects if this window closes before it has become the leader.
  void (locks ? locks.request(KEY, { signal }, recordAsLeader) : recordAsLeader()).catch(() => {});
  const stopListening = onLogbookChange((added) => {
    if (added?.sessionId && added.sessionId === getAutoLogSessionId()) useAutoLog.setState({ last: added });
  });
  const stopFollowing = followOtherWindows(KEY, () => showRecording(stored.read()));
  return () => {
    closing.abort();
    clearInterval(timer);
    stopListening();
    stopFollowing();
  };
}
