import * as v from 'valibot';
import { create } from 'zustand';
import { DAY_MS } from '../../../common/utcTime';
import { localTime } from '../../core/i18n/clock';
import { inBothLanguages } from '../../core/i18n/texts';
import { useRecordings } from '../../core/session/activeWatches';
import { reportProblem, useProblems } from '../../core/store/problems';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { type KeptCrossing, keepCrossing } from '../crossings/keepCrossing';
import { logbook as texts } from '../texts';
import { type LogEntry, lastLogEntry, onLogbookChange } from './logbook';
import { loggedPosition } from './loggedPosition';
import { recordLogEntry } from './recordLogEntry';

const MINUTE_MS = 60_000;
/** Poll interval: whether an entry is due, and whether the position has come back. */
const LOOK_MS = 2000;
/** The sailor waits for the last entry, and for its forecast no longer than this. */
const END_PATIENCE_MS = 1500;
/** The problem that the recording has ended by itself. */
const ENDED = 'auto-log-ended';

const Recording = v.object({ sessionId: v.string(), intervalMinutes: v.number(), startedAt: v.number() });
type Recording = v.InferOutput<typeof Recording>;

const KEY = transientKey('brivanta-auto-log');
const stored = storedValue(KEY, v.nullable(Recording), null);

interface AutoLog {
  /** Null while nothing is recorded. */
  recording: Recording | null;
  /** The boat's position is unknown. */
  lacksPosition: boolean;
  /** The newest entry of this recording. */
  last: LogEntry | null;
}

const IDLE: AutoLog = { recording: null, lacksPosition: false, last: null };

/** The recorder, a singleton whatever tab is open. It resumes after a restart. */
export const useAutoLog = create<AutoLog>()(() => IDLE);

export const getAutoLogSessionId = () => useAutoLog.getState().recording?.sessionId ?? null;

/** Begins a new crossing; one that was being recorded ends. */
export function startAutoLog(intervalMinutes: number) {
  const startedAt = Date.now();
  const before = stored.read();
  take({ sessionId: `session-${startedAt}`, intervalMinutes, startedAt });
  useProblems.getState().putAway(ENDED);
  if (before) void keepCrossing(before.sessionId).catch(tell);
}

/** Logs where the crossing ends, and returns what the history keeps of it. */
export async function stopAutoLog(): Promise<KeptCrossing | null> {
  const { recording, last } = useAutoLog.getState();
  take(null);
  if (!recording) return null;
  // The window may close before the last entry is written.
  await keepCrossing(recording.sessionId).catch(tell);
  await writing;
  const isLogged = last && Math.abs(Date.now() - Date.parse(last.timestamp)) < MINUTE_MS;
  if (!isLogged) await recordLogEntry(recording.sessionId, END_PATIENCE_MS).catch(tell);
  return keepCrossing(recording.sessionId);
}

function take(recording: Recording | null) {
  if (recording) stored.write(recording);
  else stored.remove();
  follow(recording);
}

function follow(recording: Recording | null) {
  useAutoLog.setState({ ...IDLE, recording });
  tellRecording(recording);
}

const tellRecording = (recording: Recording | null) =>
  useRecordings.setState({ log: recording && texts.title });

/** Whether this is the window that records. */
let records = false;
/** The entry that is being written: it may wait for a forecast. */
let writing: Promise<unknown> | null = null;

/** Every window tells what is missing, and one of them writes. */
async function look() {
  const { recording, last } = useAutoLog.getState();
  if (!recording || writing) return;
  const now = Date.now();
  const sinceLast = last ? now - Date.parse(last.timestamp) : Number.POSITIVE_INFINITY;
  // After the clock was set back the next entry doesn't wait for it.
  const isDue = sinceLast >= recording.intervalMinutes * MINUTE_MS || sinceLast < 0;
  const lacksPosition = loggedPosition(now) === null;
  if (lacksPosition !== useAutoLog.getState().lacksPosition) useAutoLog.setState({ lacksPosition });
  if (!records || !isDue || lacksPosition) return;
  writing = recordLogEntry(recording.sessionId)
    .catch(tell)
    .finally(() => {
      writing = null;
    });
  await writing;
}

/** Within a day an interrupted crossing goes on. Later the boat has long been somewhere else. */
async function resume() {
  const recording = stored.read();
  if (!recording) return;
  const last = await lastLogEntry(recording.sessionId).catch((error) => {
    tell(error);
    return undefined; // nobody knows how old it is: better too long a crossing than none
  });
  if (stored.read()?.sessionId !== recording.sessionId) return; // started or stopped meanwhile
  const heardAt = last ? Date.parse(last.timestamp) : recording.startedAt;
  if (last === undefined || Date.now() - heardAt <= DAY_MS) {
    useAutoLog.setState({ recording, last: last ?? null });
    return;
  }
  await keepCrossing(recording.sessionId);
  take(null);
  const parts = { day: 'numeric', month: 'long', hour: '2-digit', minute: '2-digit' } as const;
  const date = inBothLanguages((language) => localTime(heardAt, parts, language));
  reportProblem({ id: ENDED, text: texts.ended, values: { date } });
}

const tell = (error: unknown) => console.error('[logbook]', error);

/** Leader election: of several windows the first one records; when it closes, another takes over. */
export function openAutoLog(): () => void {
  const ended = new AbortController();
  const { signal } = ended;
  let timer: ReturnType<typeof setInterval> | undefined;
  tellRecording(stored.read());
  void resume()
    .catch(tell)
    .then(() => {
      if (!signal.aborted) timer = setInterval(() => void look().catch(tell), LOOK_MS);
    });
  async function record() {
    records = true;
    await new Promise((end) => (signal.aborted ? end(null) : signal.addEventListener('abort', end)));
    records = false;
  }
  const { locks } = navigator;
  // Rejects when the window closes while another one records.
  void (locks ? locks.request(KEY, { signal }, record) : record()).catch(() => {});
  const stopListening = onLogbookChange((added) => {
    if (added?.sessionId && added.sessionId === getAutoLogSessionId()) useAutoLog.setState({ last: added });
  });
  const stopFollowing = followOtherWindows(KEY, () => follow(stored.read()));
  return () => {
    ended.abort();
    clearInterval(timer);
    stopListening();
    stopFollowing();
  };
}
