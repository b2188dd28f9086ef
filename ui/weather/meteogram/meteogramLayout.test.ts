import { expect, test } from 'vitest';
import type { WeatherHour } from '../at/weatherAt';
import { linePath, meteogramLayout } from './meteogramLayout';

const known = <T>(value: T) => ({ value, source: 'forecast', fetchedAt: 0 }) as const;

const hour = (time: string, gust = 12, hPa?: number): WeatherHour => ({
  timeMs: Date.parse(`2026-06-12T${time}Z`),
  wind: known({ speed: 10, direction: 0, gust }),
  sea: null,
  current: null,
  seaLevel: null,
  pressure: hPa === undefined ? null : known(hPa),
  rain: null,
});

test('hours stand at their time, also after a gap, and the pointer finds the nearest', () => {
  const hours = ['00:00', '01:00', '04:00'].map((time) => hour(time));
  const layout = meteogramLayout(hours);
  expect(hours.map(layout.x)).toEqual([44, 202, 676]);
  expect([0, 120, 400, 2000].map(layout.hourAt)).toEqual([0, 0, 1, 2]);
});

test('the axes leave room for the gusts, and have a range without any pressure', () => {
  expect(meteogramLayout([hour('00:00')])).toMatchObject({ minPressure: 1000, maxPressure: 1025 });
  expect(meteogramLayout([hour('00:00')]).maxWind).toBeCloseTo(22);
  expect(meteogramLayout([hour('00:00', 40, 990)])).toMatchObject({
    minPressure: 988,
  });
});

test('a line breaks where a value is missing, and so does the area below it', () => {
  const points = [
    [0, 1],
    [1, null],
    [2, 3],
    [3, 4],
  ] as const;
  expect(linePath(points)).toBe('M0.0 1.0M2.0 3.0L3.0 4.0');
  expect(linePath(points, 9)).toBe('M0.0 1.0V9H0.0ZM2.0 3.0L3.0 4.0V9H2.0Z');
});
