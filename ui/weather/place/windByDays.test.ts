/*
 * Checks how windByDays picks the wind of a cell, where it leaves a cell empty, and when its first
 * day changes. The hours are built by hand around one midnight in UTC.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { WEATHER_THRESHOLDS } from '../alertThresholds';
import type { WeatherHour } from '../at/weatherAt';
import { windByDays } from './windByDays';

const midnight = Date.UTC(2026, 11, 26);
/**
 * The direction is ten times the hour of the day, so a cell's fromDeg tells which hour its wind
 * was taken from.
 */
const hour = (h: number, speed: number, gust: number | null = null) =>
  ({
    timeMs: midnight + h * HOUR_MS,
    wind: { value: { speed, direction: 10 * (h % 24), gust }, source: 'forecast', fetchedAt: 0 },
  }) as unknown as WeatherHour;

test('a cell has the strongest wind and gust of its three hours, and none once they have passed', () => {
  // At 9:30 the cell from 3 to 6 has passed, so its 30 knots don't show. The cell from 9 to 12
  // takes 18 knots from hour 10, but the gust of 25 from hour 11.
  const hours = [hour(3, 30), hour(9, 12, 15), hour(10, 18, 20), hour(11, 14, 25), hour(12, 9)];
  const [today, tomorrow] = windByDays(hours, midnight + 9.5 * HOUR_MS, 0, WEATHER_THRESHOLDS);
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

test.each([
  { zone: 'UTC', offsetH: 0 },
  { zone: 'UTC-8', offsetH: -8 },
  { zone: 'UTC+5:30', offsetH: 5.5 },
])(
  'on a clock of $zone the day begins at its own midnight, and gives way to the next one after 21:00',
  ({ offsetH }) => {
    // The hour is meant by the table's clock, so the offset is subtracted to get UTC.
    const firstDay = (h: number) =>
      windByDays([], midnight + (h - offsetH) * HOUR_MS, offsetH * HOUR_MS, WEATHER_THRESHOLDS)[0]?.timeMs;
    expect(firstDay(20.9)).toBe(midnight - offsetH * HOUR_MS);
    expect(firstDay(21)).toBe(midnight + (24 - offsetH) * HOUR_MS);
  },
);

test('three hours that are partly unknown have no cell, unless the others are beyond the limits', () => {
  const unknown = { timeMs: midnight + HOUR_MS, wind: null } as unknown as WeatherHour;
  const firstCell = (speed: number) =>
    windByDays([hour(0, speed), unknown, hour(2, speed)], midnight, 0, WEATHER_THRESHOLDS)[0]?.cells[0];
  // Hour 1 is unknown: 8 knots around it could hide more, while 35 is already worth showing.
  expect(firstCell(8)).toBeNull();
  expect(firstCell(35)?.speedKn).toBe(35);
});
