import { expect, test, vi } from 'vitest';
import { lookUp } from '../../core/i18n/texts';
import { useBoat } from '../../core/session/useBoat';
import { useProblems } from '../../core/store/problems';
import { emptySignalKSnapshot } from '../signalk/instrumentSnapshot';
import { useInstruments } from '../signalk/useInstruments';
import { openBoat } from './openBoat';

/** The instruments speak now. */
function hear(latitude: number) {
  const empty = emptySignalKSnapshot();
  const navigation = { ...empty.navigation, position: { latitude, longitude: 5 } };
  const seenAt = { 'navigation.position': Date.now() };
  useInstruments.setState({ data: { ...empty, navigation, seenAt, connected: true } });
}

test('this computer is asked only while the instruments don’t know, and a boat at rest keeps its record', () => {
  vi.useFakeTimers();
  const watches = new Map<number, PositionCallback>();
  const coords = { latitude: 44, longitude: 6, accuracy: 20, heading: Number.NaN, speed: null };
  const here = { coords } as unknown as GeolocationPosition;
  const geolocation = {
    watchPosition: (tell: PositionCallback) => watches.set(1, tell).size,
    getCurrentPosition: (tell: PositionCallback) => tell(here),
    clearWatch: (id: number) => watches.delete(id),
  };
  vi.stubGlobal('navigator', { geolocation });
  const close = openBoat();
  expect(watches.size).toBe(1);

  hear(43);
  expect(watches.size).toBe(0);
  const { position } = useBoat.getState();
  expect(position).toMatchObject({ lat: 43, source: 'instruments' });
  const changes = vi.fn();
  const stop = useBoat.subscribe(changes);
  vi.advanceTimersByTime(200);
  hear(43);
  expect(changes).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5000);
  hear(43);
  expect(useBoat.getState().position?.at).toBe(Date.now());

  vi.advanceTimersByTime(32_000);
  watches.get(1)?.(here);
  vi.advanceTimersByTime(1000);
  expect(useBoat.getState()).toMatchObject({ position: { lat: 44, source: 'device' }, course: null });
  vi.advanceTimersByTime(60_000); // the watch is silent while the computer lies still
  expect(Date.now() - (useBoat.getState().position?.at ?? 0)).toBeLessThan(20_000);
  stop();
  close();
  expect(watches.size).toBe(0);
  vi.useRealTimers();
});

test('a position that has leapt by miles is told until it is put away; one after a night without a receiver is not', () => {
  vi.useFakeTimers();
  vi.stubGlobal('navigator', {});
  useInstruments.setState({ data: null });
  const close = openBoat();
  const told = () =>
    useProblems.getState().problems.map(({ id, values }) => [id, lookUp(['{{miles}}', ''], 'en', values)]);
  const hearAfter = (seconds: number, latitude: number) => {
    vi.advanceTimersByTime(1000 * seconds);
    hear(latitude);
    return told();
  };
  hear(43);
  expect(hearAfter(1, 43.01)).toEqual([]);
  expect(hearAfter(8 * 3600, 43.5)).toEqual([]);
  expect(hearAfter(1, 43.6)).toEqual([['position-leapt', '6.0']]);
  expect(hearAfter(600, 43.61)).toEqual([['position-leapt', '6.0']]);
  close();
  vi.useRealTimers();
});
