import { expect, test, vi } from 'vitest';
import { setActiveWatch } from '../../core/session/activeWatches';
import { Retry } from './retry';

test('the pauses grow, but not while something watches over the boat', () => {
  vi.useFakeTimers({ now: 0 });
  const tries: number[] = [];
  const retry = new Retry(() => {
    tries.push(Date.now() / 1000);
    retry.schedule();
  });
  retry.schedule();
  vi.advanceTimersByTime(85_000);
  expect(tries).toEqual([5, 15, 35, 75]);
  setActiveWatch('anchor', ['Anchor Watch', 'Veille au mouillage']);
  vi.advanceTimersByTime(15_000);
  expect(tries.slice(4)).toEqual([90, 95, 100]);
  retry.cancel();
  vi.useRealTimers();
});
