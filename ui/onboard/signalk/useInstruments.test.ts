import { expect, test, vi } from 'vitest';
import { slowRedraws } from '../../core/session/redrawPace';
import { emptySignalKSnapshot } from './instrumentSnapshot';
import { openInstruments, useInstruments } from './useInstruments';
import { useSignalK } from './useSignalK';

test('readings are published five times a second, and once a second at anchor or at night', () => {
  vi.useFakeTimers();
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('removeEventListener', () => {});
  const close = openInstruments();
  let updates = 0;
  const unsubscribe = useInstruments.subscribe(() => updates++);
  const updatesInTenSeconds = () => {
    const before = updates;
    for (let i = 0; i < 200; i++) {
      useSignalK.setState({ data: { ...emptySignalKSnapshot(), connected: true } });
      vi.advanceTimersByTime(50);
    }
    return updates - before;
  };
  expect(updatesInTenSeconds()).toBeCloseTo(50, -1);
  slowRedraws('night', true);
  slowRedraws('anchor', true);
  slowRedraws('night', false);
  expect(updatesInTenSeconds()).toBeCloseTo(10, -1);
  slowRedraws('anchor', false);
  vi.advanceTimersByTime(1000);
  expect(updatesInTenSeconds()).toBeCloseTo(50, -1);
  unsubscribe();
  close();
});
