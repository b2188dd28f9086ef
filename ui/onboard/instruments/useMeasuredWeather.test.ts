import { expect, test, vi } from 'vitest';
import { useBoat } from '../../core/session/useBoat';
import { useBarometer } from './useBarometer';
import { fallOfPressure, openMeasuredWeather, tenMinuteMean, useMeasuredWeather } from './useMeasuredWeather';

const samples = (minutes: number, knots: (minute: number) => number) =>
  Array.from({ length: 2 * minutes + 1 }, (_, i) => ({ atMs: i * 30_000, knots: knots(i / 2) }));

test.each([
  ['a steady wind', 15, () => 40, 40],
  ['a squall of two minutes', 10, (minute: number) => (minute > 8 ? 50 : 15), 22],
  ['a wind measured for five minutes', 5, () => 40, null],
])('%s has the right mean of ten minutes', (_, minutes, knots, mean) => {
  const result = tenMinuteMean(samples(minutes, knots), minutes * 60_000);
  expect(result && Math.round(result)).toBe(mean);
});

test.each([
  ['falls by 7.5 hPa in three hours', Array.from({ length: 31 }, (_, i) => 1018 - i / 4), 7],
  ['has one false reading', [1018, 1018, 1010, 1018], 0],
  ['has just read a false value', [1018, 1018, 1018, 1010], 0],
  ['rises', [1010, 1012, 1014], 0],
])('a barometer that %s', (_, hpa, fall) => {
  const samples = hpa.map((value, i) => ({ timeMs: i * 360_000, pascal: 100 * value }));
  expect(fallOfPressure(samples, hpa.length * 360_000)).toBe(fall);
});

test('bad weather that stays the same goes on being measured where the boat is', () => {
  vi.useFakeTimers();
  const close = openMeasuredWeather();
  const sailTo = (lat: number) => {
    const at = Date.now();
    useBoat.setState({ position: { lat, lng: -6, at, source: 'instruments', accuracyM: null } });
    const falling = [1018, 1018, 1010, 1010].map((hpa) => ({ timeMs: at, pascal: 100 * hpa }));
    useBarometer.setState(falling, true);
    vi.advanceTimersByTime(60_000);
    return useMeasuredWeather.getState().measured;
  };
  expect(sailTo(46)).toMatchObject({ lat: 46, fallHpa: 8 });
  expect(sailTo(48)).toMatchObject({ lat: 48, fallHpa: 8 });
  close();
  vi.useRealTimers();
});
