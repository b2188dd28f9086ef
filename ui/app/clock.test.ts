/*
 * Checks how the clock limits a chosen moment to the forecast, follows the steps of a forecast
 * file and behaves when the day or year changes. All times are fixed and in UTC, so the results
 * depend neither on the machine's date nor on its time zone.
 */
import { expect, test } from 'vitest';
import type { GribFile } from '../weather/grib/decode/gribFile';
import {
  clockAfterMidnight,
  clockAt,
  clockNow,
  forecastTimeOf,
  monthAfterMidnight,
  shownTimeOf,
} from './clock';

const at = (time: string) => Date.parse(`2026-06-${time}:00Z`);
/**
 * Reverses `at`: characters 8 to 15 of the ISO text are day, hour and minute, such as "15T06:00".
 * Null passes through.
 */
const told = (time: number | null) => time && new Date(time).toISOString().slice(8, 16);

test.each([
  { why: 'three days ahead', chosen: '15T06:00', shown: '15T06:00' },
  { why: 'beyond the forecast', chosen: '25T18:00', shown: '18T18:00' },
  { why: 'yesterday', chosen: '11T05:00', shown: '12T05:00' },
])('a moment $why is shown as $shown', ({ chosen, shown }) => {
  // Today is the 12th. The 25th is pulled back to the 18th, six days ahead, and the 11th forward
  // to today; the hour is kept in both cases.
  expect(told(forecastTimeOf(clockAt(at(chosen), at('12T09:30'))))).toBe(shown);
});

test('with a forecast file in use, the chart shows the time of its step', () => {
  const steps = [0, 3].map((forecastHour) => ({ referenceTime: at('10T06:00'), forecastHour }));
  const file = { timeSteps: steps } as GribFile;
  const clock = clockNow(at('12T09:30'));
  expect(told(shownTimeOf({ ...clock, gribTimeStep: 1 }, file))).toBe('10T09:00');
  // Index 7 lies beyond the two steps, so the last one counts: 06:00 plus 3 hours.
  expect(told(shownTimeOf({ ...clock, gribTimeStep: 7 }, file))).toBe('10T09:00');
  expect(told(shownTimeOf({ ...clock, gribTimeStep: 1 }, null))).toBe('12T09:00');
});

test('the chosen moment stays when the day changes, until it lies in the past', () => {
  const tomorrow = clockAt(at('13T06:00'), at('12T23:59'));
  const afterMidnight = clockAfterMidnight(tomorrow, at('13T00:01'));
  // The day is counted from today, so the same moment goes from day 1 to day 0 at midnight.
  expect(afterMidnight.forecastDay).toBe(0);
  expect(told(forecastTimeOf(afterMidnight))).toBe('13T06:00');
  expect(clockAfterMidnight(afterMidnight, at('14T07:30'))).toEqual(clockNow(at('14T07:30')));
});

test.each([
  { month: 12, next: 1 },
  { month: 7, next: 7 },
])(
  'a window left open over New Year with the climate of month $month shows month $next',
  ({ month, next }) => {
    const today = Date.UTC(2026, 11, 30);
    // December was the current month, so it moves on to January. July was chosen by the user and
    // stays.
    expect(monthAfterMidnight({ month, today }, Date.UTC(2027, 0, 2))).toBe(next);
  },
);
