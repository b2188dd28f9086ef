import * as v from 'valibot';
import { create } from 'zustand';
import { DAY_MS } from '../../../common/utcTime';
import { positionNow } from '../../core/session/useBoat';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, whatPasses } from '../../core/store/storedValue';
import { realBoat } from '../../onboard/ship/openBoat';
import { type LogEntry, lastLogEntry, onLogbookChange } from './logbook';
import { recordLogEntry } from './recordLogEntry';

const MINUTE_MS = 60_000;
/** How often the recorder looks whether an entry is due, and whether the position has come back. */
const LOOK_MS = 2000;

const Recording = v.object({ sessionId: v.string(), intervalMinutes: v.number(), startedAt: v.number() });
type Recording = v.InferOutput<typeof Recording>;

const KEY = whatPasses('brivanta-auto-log');
const stored = storedValue(KEY, v.nullable(Recording), null);

interface AutoLog {
  /** Null while nothing is recorded. */
  recording: Recording | null;
  /** An entry is due, and nobody knows where the boat is. */
  lacksPosition: boolean;
  /** The newest entry of this recording. */
  last: LogEntry | null;
}

const IDLE: AutoLog = { recording: null, lacksPosition: false, last: null };

/** The one recorder, whatever tab is open. It goes on after a restart. */
export const useAutoLog = create<AutoLog>()(() => IDLE);

export const getAutoLogSessionId = () => useAutoLog.getState().recording?.sessionId ?? null;

/** Begins a new crossing; one that was being recorded ends. */
export function startAutoLog(intervalMinutes: number) {
  const startedAt = Date.now();
  take({ sessionId: `session-${startedAt}`, intervalMinutes, startedAt });
}

export function stopAutoLog() {
  take(null);
}

function take(recording: Recording | null) {
  if (recording) stored.write(recording);
  else stored.remove();
  follow(recording);
}

const follow = (recording: Recording | null) => useAutoLog.setState({ ...IDLE, recording });

/** Whether this is the window that records. */
let records = false;
/** Whether an entry is being written: it may wait for a forecast. */
let isWriting = false;

/** Every window tells what is missing, and one of them writes. */
async function look() {
  const { recording, last } = useAutoLog.getState();
  if (!recording || isWriting) return;
  const now = Date.now();
  const sinceLast = last ? now - Date.parse(last.timestamp) : Number.POSITIVE_INFINITY;
  // After the clock was set back the next entry doesn't wait for it.
  const isDue = sinceLast >= recording.intervalMinutes * MINUTE_MS || sinceLast < 0;
  const boat = realBoat();
  const lacksPosition = isDue && (!boat || !positionNow(boat, now));
  if (lacksPosition !== useAutoLog.getState().lacksPosition) useAutoLog.setState({ lacksPosition });
  if (!records || !isDue || lacksPosition) return;
  isWriting = true;
  await recordLogEntry(recording.sessionId).finally(() => {
    isWriting = false;
  });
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
  if (last !== undefined && Date.now() - heardAt > DAY_MS) stopAutoLog();
  else useAutoLog.setState({ recording, last: last ?? null });
}

const tell = (error: unknown) => console.error('[logbook]', error);

/** Of several windows the first one records; when it closes, another goes on. */
export function openAutoLog(): () => void {
  const ended = new AbortController();
  const { signal } = ended;
  let timer: ReturnType<typeof setInterval> | undefined;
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
