import * as v from 'valibot';
import { desktopBridge } from '../net/desktopBridge';
import { cachedValue, transientKey } from '../store/storedValue';

/** Smaller corrections of the clock are ignored until they add up to this. */
const TOLERANCE_MS = 2000;
const INTERVAL_MS = 5000;
/** A reading that took longer is discarded: the computer may have slept in between. */
const LONGEST_READING_MS = 500;

/** A reading of the clock. `startedAt` is the boot time according to the clock: it changes only when the clock is set. */
const Reading = v.object({ startedAt: v.number(), upMs: v.number(), seenAt: v.number() });
type Reading = v.InferOutput<typeof Reading>;
const storedReading = cachedValue<Reading | null>(
  transientKey('brivanta-computer-start'),
  v.nullable(Reading),
  null,
);

const listeners = new Set<(byMs: number) => void>();
/** All listeners share one timer. */
let stopChecking: (() => void) | null = null;

/**
 * Subscribes to adjustments of the computer's clock, also those made while the program was closed. The listener gets the
 * adjustment in milliseconds, negative if the clock was set back. Code that measures from a stored time to now must correct for
 * it. Only the host can distinguish a clock that is set forward from a computer that has slept: in a plain browser such time
 * counts as passed. Returns the unsubscribe function.
 */
export function whenClockIsSet(listener: (byMs: number) => void): () => void {
  listeners.add(listener);
  stopChecking ??= startChecking();
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    stopChecking?.();
    stopChecking = null;
  };
}

/**
 * Converts a time noted before the clock was set to the new clock. A time of the last seconds is returned as it is, because
 * it was noted after the change.
 */
export const byNewClock = (timeMs: number, byMs: number, now: number): number =>
  Math.abs(now - timeMs) <= 2 * INTERVAL_MS ? timeMs : timeMs + byMs;

/** Periodically compares the clock with its last reading. Returns the function that stops this. */
function startChecking(): () => void {
  let last = storedReading.read();
  let isFromEarlierPage = true;
  let isStopped = false;

  async function check() {
    const host = desktopBridge();
    const reading = await readClock();
    if (!reading || isStopped) return;
    const byMs = last ? changeBetween(last, reading, { isFromEarlierPage, hasHost: host !== null }) : 0;
    const isSmall = Math.abs(byMs) < TOLERANCE_MS;
    last = isSmall ? { ...reading, startedAt: reading.startedAt - byMs } : reading; // small ones add up
    isFromEarlierPage = false;
    storedReading.write(last);
    if (!isSmall && (host || byMs < 0)) for (const listener of listeners) listener(byMs);
  }

  const timer = setInterval(check, INTERVAL_MS);
  void check();
  return () => {
    isStopped = true;
    clearInterval(timer);
  };
}

/** Reads the clock. Null when the host responds late or not at all. */
async function readClock(): Promise<Reading | null> {
  const host = desktopBridge();
  const askedAt = Date.now();
  const upMs = host ? await host.app.getUptimeMs().catch(() => null) : performance.now();
  const seenAt = Date.now();
  if (upMs === null || Math.abs(seenAt - askedAt) > LONGEST_READING_MS) return null;
  return { startedAt: seenAt - upMs, upMs, seenAt };
}

/** The clock adjustment between two readings, in milliseconds; negative if set back. */
function changeBetween(
  last: Reading,
  now: Reading,
  { isFromEarlierPage, hasHost }: { isFromEarlierPage: boolean; hasHost: boolean },
): number {
  // Without a host, uptime is counted from the page's start. After a reload only a clock set back can be noticed.
  if (isFromEarlierPage && !hasHost) return Math.min(0, now.seenAt - last.seenAt);
  // After a restart of the computer the uptime is shorter, or it has booted since the last reading.
  const isSameBoot = now.upMs >= last.upMs && (!isFromEarlierPage || now.startedAt <= last.seenAt);
  return isSameBoot ? now.startedAt - last.startedAt : 0;
}
