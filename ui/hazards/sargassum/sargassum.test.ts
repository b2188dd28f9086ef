import * as v from 'valibot';
import { expect, test } from 'vitest';
import {
  forecastImagePath,
  meetsSargassumWaters,
  monthBefore,
  NewestSargassumDay,
  shiftSargassumDay,
} from './sargassum';
import { chooseForecast, recordImageLoad, shownForecast, useSargassum } from './useSargassum';

test.each([
  ['2026-12-22', 7, '2026-12-22'],
  ['2016-06-20', -7, '2016-06-18'],
  ['2024-03-05', -7, '2024-02-27'],
])('%s shifted by %i days is %s, within the days that have images', (day, days, shifted) => {
  expect(shiftSargassumDay(day, days, '2026-12-22')).toBe(shifted);
});

test('the month before 31 March is February, and the one before January is in the last year', () => {
  expect(monthBefore(Date.UTC(2026, 2, 31), 1)).toBe('202602');
  expect(monthBefore(Date.UTC(2026, 0, 5), 1)).toBe('202512');
});

test('a forecast’s address contains its month of issue and how many months it looks ahead', () => {
  expect(forecastImagePath('202605', 3)).toBe('/FORESEA_sargassum_forecastv1_20260501_LT03.png');
});

test('the newest day is read from the service’s table', () => {
  const table = { columnNames: ['time'], rows: [['2026-12-22T12:00:00Z']] };
  expect(v.parse(NewestSargassumDay, { table })).toBe('2026-12-22');
  expect(v.is(NewestSargassumDay, { table: { rows: [] } })).toBe(false);
});

test('a missing forecast of this month is replaced by last month’s; if that is missing too, this is reported', () => {
  const now = Date.UTC(2026, 11, 24);
  const shown = () => shownForecast(useSargassum.getState(), now);
  recordImageLoad(shown().path, false, now);
  expect(shown()).toMatchObject({ month: '202611', state: 'loading' });
  recordImageLoad(shown().path, false, now);
  expect(shown()).toMatchObject({ month: '202611', state: 'missing' });
  chooseForecast({ issue: '202610' });
  recordImageLoad(shown().path, true, now);
  chooseForecast({ issue: '202610' }); // the same one again
  expect(shown().state).toBe('loaded');
});

test.each([
  { why: 'of the Antilles', view: { south: 10, west: -70, north: 20, east: -55 }, isCovered: true },
  { why: 'of Biscay', view: { south: 43, west: -10, north: 48, east: 0 }, isCovered: false },
  { why: 'of the Gulf of Guinea', view: { south: 0, west: -10, north: 10, east: 5 }, isCovered: false },
  {
    why: 'across 180°, with the Antilles',
    view: { south: -10, west: 170, north: 20, east: 310 },
    isCovered: true,
  },
])('a chart $why has satellite images: $isCovered', ({ view, isCovered }) => {
  expect(meetsSargassumWaters(view)).toBe(isCovered);
});
