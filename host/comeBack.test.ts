/*
 * Checks the pacer's growing pauses, its reset after a long run, and its early end through an
 * abort signal.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { restartPacer } from './comeBack.mjs';

afterEach(() => vi.useRealTimers());

test('what keeps dying is started at once, then ever later, and at once again after it has run well', async () => {
  // Only the clock is faked; the pauses of 1 to 3 ms really elapse.
  vi.useFakeTimers({ toFake: ['performance'] });
  const woken: number[] = [];
  const pacer = restartPacer([0, 1, 2, 3], (pauseMs: number) => {
    woken.push(pauseMs);
    return () => {};
  });
  for (let deaths = 0; deaths < 5; deaths++) await pacer.wait();
  // Five waits take pauses 0, 1, 2, 3, 3; the zero wakes nobody.
  expect(woken).toEqual([1, 2, 3, 3]);
  // 601 s exceeds the 600 s that count as sound.
  vi.advanceTimersByTime(601_000);
  await pacer.wait();
  expect(woken).toHaveLength(4);
});

test('somebody who wants it now ends the pause and the ringing', async () => {
  const stopRinging = vi.fn();
  const wish = new AbortController();
  const waiting = restartPacer([600_000], () => stopRinging).wait(wish.signal);
  wish.abort();
  await waiting;
  expect(stopRinging).toHaveBeenCalledOnce();
});
