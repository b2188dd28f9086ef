// Plain JavaScript, because the launcher needs it too.
import { setTimeout as pause } from 'node:timers/promises';
import { wakeCrew } from './wakeCrew.mjs';

/** Pauses before the first restart, the second and so on; the last one goes for all that follow. */
const PAUSES_MS = [0, 10_000, 60_000, 600_000];
/** What has run for this long counts as sound again. */
const SOUND_MS = 600_000;

/** Paces the restarts of something that watches over the boat: it never gives up, and what dies at each start makes no loop. */
export function restartPacer(pausesMs = PAUSES_MS, wake = wakeCrew) {
  let deaths = 0;
  let startedAt = performance.now();
  return {
    /**
     * Waits until the next start is due. Whoever sleeps is woken when it isn't due at once.
     * @param {AbortSignal} [signal] makes it due now
     * @param {boolean} [isWatching] whether somebody relies on it
     */
    async wait(signal, isWatching = true) {
      if (performance.now() - startedAt > SOUND_MS) deaths = 0;
      const pauseMs = pausesMs[Math.min(deaths, pausesMs.length - 1)];
      deaths++;
      if (pauseMs > 0) {
        const stopRinging = isWatching ? wake(pauseMs) : () => {};
        await pause(pauseMs, undefined, { signal }).catch(() => {});
        stopRinging();
      }
      startedAt = performance.now();
    },
  };
}
