import { expect, test, vi } from 'vitest';
import { slowRedraws } from '../../core/session/redrawPace';
import { emptySignalKSnapshot } from './instrumentSnapshot';
import { openInstruments, useInstruments } from './useInstruments';
import { useSignalK } from './useSignalK';

test('views hear the instruments five times a second, and once at anchor or at night', () => {
  vi.useFakeTimers();
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('removeEventListener', () => {});
  const close = openInstruments();
  let told = 0;
  const unsubscribe = useInstruments.subscribe(() => told++);
  const toldInTenSeconds = () => {
    const before = told;
    for (let i = 0; i < 200; i++) {
      useSignalK.setState({ data: { ...emptySignalKSnapshot(), connected: true } });
      vi.advanceTimersByTime(50);
    }
    return told - before;
  };
  expect(toldInTenSeconds()).toBeCloseTo(50, -1);
  slowRedraws('night', true);
  slowRedraws('anchor', true);
  slowRedraws('night', false);
  expect(toldInTenSeconds()).toBeCloseTo(10, -1);
  slowRedraws('anchor', false);
  vi.advanceTimersByTime(1000);
  expect(toldInTenSeconds()).toBeCloseTo(50, -1);
  unsubscribe();
  close();
});
