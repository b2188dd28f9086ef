/*
 * Checks the back-off through its two injected parts, a short pause list and a fake alarm that
 * records or ends its ringing, so no test waits for a real pause of seconds.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { restartPacer } from './restartPacer.mjs';

afterEach(() => vi.useRealTimers());

test('the pause grows with each crash, and starts from zero again after a minute of uptime', async () => {
  // Only the uptime clock stands still; the pauses of 1 to 3 ms run on real timers.
  vi.useFakeTimers({ toFake: ['performance'] });
  const alertedForMs: number[] = [];
  const pacer = restartPacer([0, 1, 2, 3], (pauseMs: number) => {
    alertedForMs.push(pauseMs);
    return () => {};
  });
  for (let crashes = 0; crashes < 5; crashes++) await pacer.wait();
  expect(alertedForMs).toEqual([1, 2, 3, 3]); // no alarm sounds for the first pause, which is 0
  // Exceeds the 60 s of stable uptime, so the count falls to 0 and the sixth wait has no pause.
  vi.advanceTimersByTime(61_000);
  await pacer.wait();
  expect(alertedForMs).toHaveLength(4);
});

test('an abort ends the pause and the alarm sound', async () => {
  const stopRinging = vi.fn();
  const skipPause = new AbortController();
  const waiting = restartPacer([600_000], () => stopRinging).wait(skipPause.signal);
  skipPause.abort();
  await waiting;
  expect(stopRinging).toHaveBeenCalledOnce();
});
