/*
 * Checks the scales that `meteogramLayout` derives from a few made-up hours: positions along the
 * time axis, and the ranges of wind and pressure with and without values.
 */
import { expect, test } from 'vitest';
import type { WeatherHour } from '../at/weatherAt';
import { meteogramLayout } from './meteogramLayout';

const fromForecast = <T>(value: T) => ({ value, source: 'forecast', fetchedAt: 0 }) as const;

/**
 * Without `hPa` the hour has no pressure at all, which is what leads to the default range.
 */
const hour = (time: string, gust = 12, hPa?: number): WeatherHour => ({
  timeMs: Date.parse(`2026-06-12T${time}Z`),
  wind: fromForecast({ speed: 10, direction: 0, gust }),
  sea: null,
  current: null,
  seaLevel: null,
  pressure: hPa === undefined ? null : fromForecast(hPa),
  rain: null,
});

test('hours are placed by their time, also after a gap', () => {
  const hours = ['00:00', '01:00', '04:00'].map((time) => hour(time));
  const { x } = meteogramLayout(hours).wind;
  expect(hours.map(({ timeMs }) => x(timeMs))).toEqual([44, 202, 676]); // 158 px an hour
});

test('the axes include the gusts, and have a default range without any pressure', () => {
  const { wind, pressure } = meteogramLayout([hour('00:00')]);
  expect(wind.y.domain()[1]).toBeCloseTo(22); // at least 20 kn, and a tenth more as a margin
  expect(pressure.y.domain()).toEqual([1000, 1025]);
  // The gust of 40 kn exceeds the minimum of 20, and a single pressure gets 2 hPa on either side.
  const gusty = meteogramLayout([hour('00:00', 40, 990)]);
  expect(gusty.wind.y.domain()[1]).toBeCloseTo(44);
  expect(gusty.pressure.y.domain()).toEqual([988, 992]);
});
