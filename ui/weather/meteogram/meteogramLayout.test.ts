import { expect, test } from 'vitest';
import type { HourlyPoint } from '../../core/net/forecastPoint';
import { linePath, meteogramLayout } from './meteogramLayout';

const hour = (time: string, values: Partial<HourlyPoint> = {}): HourlyPoint => ({
  time: `2026-06-12T${time}`,
  windSpeed: 10,
  windDir: 0,
  windGust: 12,
  pressure: null,
  pressureTendency3h: null,
  cloudCover: null,
  precipitation: null,
  ...values,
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
  expect(meteogramLayout([hour('00:00', { windGust: 40, pressure: 990 })])).toMatchObject({
    minPressure: 988,
  });
});

test('a line breaks where a value is missing', () => {
  expect(
    linePath([
      [0, 1],
      [1, null],
      [2, 3],
      [3, 4],
    ]),
  ).toBe('M0.0 1.0M2.0 3.0L3.0 4.0');
});
