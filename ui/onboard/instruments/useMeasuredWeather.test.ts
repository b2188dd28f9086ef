import { expect, test, vi } from 'vitest';
import { useBoat } from '../../core/session/useBoat';
import { emptySignalKSnapshot } from '../signalk/instrumentSnapshot';
import { knotsToMs } from '../signalk/units';
import { useSignalK } from '../signalk/useSignalK';
import { useBarometer } from './useBarometer';
import { fallOfPressure, openMeasuredWeather, tenMinuteMean, useMeasuredWeather } from './useMeasuredWeather';

const samples = (minutes: number, knotsAt: (minute: number) => number | null) =>
  Array.from({ length: 2 * minutes + 1 }, (_, i) => ({ atMs: i * 30_000, knots: knotsAt(i / 2) })).flatMap(
    ({ atMs, knots }) => (knots === null ? [] : [{ atMs, knots }]),
  );

test.each([
  ['a steady wind', 15, () => 40, 40],
  ['a squall of two minutes', 10, (minute: number) => (minute > 8 ? 50 : 15), 22],
  ['a wind measured for five minutes', 5, () => 40, null],
  [
    'a gust after eight minutes of silence',
    10,
    (minute: number) => (minute < 1 || minute === 10 ? 40 : null),
    null,
  ],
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

/** Lets twelve minutes pass with this wind, and returns the weather that was measured. */
function weatherAfter(
  knots: number,
  { lat, isSilentAt = () => false }: { lat?: number; isSilentAt?: (minute: number) => boolean },
) {
  vi.useFakeTimers();
  const close = openMeasuredWeather();
  for (let minute = 0; minute < 12; minute += 0.5) {
    const at = Date.now();
    const position =
      lat === undefined ? null : { lat, lng: -6, at, source: 'instruments' as const, accuracyM: null };
    useBoat.setState({ position });
    const data = { ...emptySignalKSnapshot(), connected: !isSilentAt(minute) };
    Object.assign(data.environment.wind, { speedApparent: knotsToMs(knots), angleApparent: 0 });
    data.seenAt = { 'environment.wind.speedApparent': at, 'environment.wind.angleApparent': at };
    useSignalK.setState({ data });
    vi.advanceTimersByTime(30_000);
  }
  close();
  vi.useRealTimers();
  return useMeasuredWeather.getState().measured;
}

test.each([
  { when: 'at a berth', boat: { lat: 47 }, measured: { lat: 47, lng: -6, windKn: 45, fallHpa: 0 } },
  { when: 'where no receiver works', boat: {}, measured: { windKn: 45, fallHpa: 0 } },
  {
    when: 'although the network failed for three minutes',
    boat: { isSilentAt: (minute: number) => minute > 5 && minute < 8 },
    measured: { windKn: 45, fallHpa: 0 },
  },
])('a gale at the masthead is measured $when', ({ boat, measured }) => {
  useBarometer.setState([], true);
  expect(weatherAfter(45, boat)).toEqual(measured);
});

test('the wind is told to the knot, because the sailor’s limits are: 21.4 kn aren’t above a limit of 22', () => {
  expect(weatherAfter(21.4, { lat: 46 })?.windKn).toBe(22);
});
