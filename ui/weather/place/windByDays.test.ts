import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherHour } from '../at/weatherAt';
import { windByDays } from './windByDays';

const midnight = Date.UTC(2026, 11, 26);
const hour = (h: number, speed: number, gust: number | null = null) =>
  ({
    timeMs: midnight + h * HOUR_MS,
    wind: { value: { speed, direction: 10 * (h % 24), gust }, source: 'forecast', fetchedAt: 0 },
  }) as unknown as WeatherHour;

test('a cell has the strongest wind and gust of its three hours, and none once they have passed', () => {
  const hours = [hour(3, 30), hour(9, 12, 15), hour(10, 18, 20), hour(11, 14, 25), hour(12, 9)];
  const [today, tomorrow] = windByDays(hours, midnight + 9.5 * HOUR_MS);
  expect(today?.cells).toEqual([
    null,
    null,
    null,
    { speedKn: 18, fromDeg: 100, gustKn: 25 },
    { speedKn: 9, fromDeg: 120, gustKn: null },
    null,
    null,
    null,
  ]);
  expect(tomorrow).toMatchObject({ timeMs: midnight + 24 * HOUR_MS, cells: expect.arrayContaining([null]) });
});

test('after the last hours of a day have begun, the next one comes first', () => {
  const firstDay = (h: number) => windByDays([], midnight + h * HOUR_MS)[0]?.timeMs;
  expect(firstDay(20.9)).toBe(midnight);
  expect(firstDay(21)).toBe(midnight + 24 * HOUR_MS);
});
