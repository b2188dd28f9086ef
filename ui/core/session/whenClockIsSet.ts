import * as v from 'valibot';
import { desktopBridge } from '../net/desktopBridge';
import { cachedValue, transientKey } from '../store/storedValue';

/** Tolerance: corrected little by little, a clock does no harm. */
const SET_MS = 2000;
const LOOK_MS = 5000;
/** An answer that took longer tells nothing: the computer may have slept meanwhile. */
const PROMPT_MS = 500;

/** Boot time by the clock: it moves when the clock is set, and only then. */
const Start = v.object({ startedAt: v.number(), upMs: v.number(), seenAt: v.number() });
type Start = v.InferOutput<typeof Start>;
const stored = cachedValue<Start | null>(transientKey('brivanta-computer-start'), v.nullable(Start), null);

const listeners = new Set<(byMs: number) => void>();
let timer: ReturnType<typeof setInterval> | undefined;
let known: Start | null = null;
/** By an earlier page, or before the computer was started anew. */
let isKnownFromBefore = false;

/**
 * Subscribes to changes of the computer's clock: by how much it was set, forward or back (negative), also while the
 * program was closed. Whoever measures from a stored time to now takes that into account. Only the host can tell a
 * clock that is set forward from a computer that has slept: in a plain browser such time counts as passed.
 */
export function whenClockIsSet(listener: (byMs: number) => void): () => void {
  listeners.add(listener);
  if (!timer) {
    known = stored.read();
    isKnownFromBefore = true;
    timer = setInterval(look, LOOK_MS);
    void look();
  }
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  };
}

async function look() {
  const before = Date.now();
  const host = desktopBridge();
  const upMs = host ? await host.app.getUptimeMs().catch(() => null) : performance.now();
  const seenAt = Date.now();
  if (upMs === null || Math.abs(seenAt - before) > PROMPT_MS) return;
  const now = { startedAt: seenAt - upMs, upMs, seenAt };
  const byMs = known ? setBy(known, now, host !== null) : 0;
  const isSmall = Math.abs(byMs) < SET_MS; // and adds up until it isn't
  known = isSmall ? { ...now, startedAt: now.startedAt - byMs } : now;
  isKnownFromBefore = false;
  stored.write(known);
  if (!isSmall && (host || byMs < 0)) for (const tell of listeners) tell(byMs);
}

function setBy(known: Start, now: Start, byHost: boolean): number {
  // A page that was loaded anew knows only that time doesn't go back.
  if (isKnownFromBefore && !byHost) return Math.min(0, now.seenAt - known.seenAt);
  // A computer that was started anew has been up for a shorter time, or since after it was last seen.
  const isSameStart = now.upMs >= known.upMs && (!isKnownFromBefore || now.startedAt <= known.seenAt);
  return isSameStart ? now.startedAt - known.startedAt : 0;
}
