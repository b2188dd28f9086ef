/*
 * Runs Retry on a fake clock, with a callback that schedules the next try itself, like a
 * connection that keeps failing.
 */
import { expect, test, vi } from 'vitest';
import { setActiveWatch } from '../../core/session/activeWatches';
import { Retry } from './retry';

test('the delays between attempts to connect grow, but stay short while a watch such as the anchor alarm is on', () => {
  vi.useFakeTimers({ now: 0 });
  const triedAtS: number[] = [];
  const retry = new Retry(() => {
    triedAtS.push(Date.now() / 1000);
    retry.schedule();
  });
  retry.schedule();
  vi.advanceTimersByTime(85_000);
  expect(triedAtS).toEqual([5, 15, 35, 75]);
  // The wait begun at 75 has run two steps; its third ends at 90 and finds the watch on.
  setActiveWatch('anchor', ['Anchor Watch', 'Veille au mouillage']);
  vi.advanceTimersByTime(15_000);
  expect(triedAtS.slice(4)).toEqual([90, 95, 100]);
  retry.cancel();
  vi.useRealTimers();
});
