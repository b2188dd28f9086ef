// Plain JavaScript, because the launcher needs it too.
import { setTimeout as pause } from 'node:timers/promises';
import { wakeCrew } from './wakeCrew.mjs';

/** Pauses before the first restart, the second and so on; the last value repeats. */
const PAUSES_MS = [0, 10_000, 60_000, 600_000];
/** After this uptime the next crash counts as the first again. */
const STABLE_MS = 60_000;

/**
 * Back-off for restarting the window or the program: the pause grows with each crash, and the tries never end, since an
 * alarm may depend on them. During a pause `wake` alerts the crew.
 */
export function restartPacer(pausesMs = PAUSES_MS, wake = wakeCrew) {
  let crashes = 0;
  let startedAtMs = performance.now();
  return {
    /**
     * Waits until the next start is due.
     * @param {AbortSignal} [signal] ends the pause
     * @param {boolean} [isWatching] whether a watch is on; without one no alarm sounds
     */
    async wait(signal, isWatching = true) {
      if (performance.now() - startedAtMs > STABLE_MS) crashes = 0;
      const pauseMs = pausesMs[Math.min(crashes, pausesMs.length - 1)];
      crashes++;
      if (pauseMs > 0) {
        const stopRinging = isWatching ? wake(pauseMs) : () => {};
        await pause(pauseMs, undefined, { signal }).catch(() => {});
        stopRinging();
      }
      startedAtMs = performance.now();
    },
  };
}
