import { expect, test } from 'vitest';
import { HOUR_MS } from '../../common/utcTime';
import { heightText } from '../ocean/tides/tideRange';
import { tideAtEnd } from './tideAtEnd';

const START = Date.parse('2026-06-12T00:00Z');
const DATUM = { name: 'Southampton', distance_km: 28, datum: 'LAT', attribution: '' };

/** A tide by the hour, from `firstHour` on, with high water `highM` at noon and low water `lowM` six hours before and after. */
const tideOf = (highM: number, lowM: number, highHour = 12, firstHour = 0) =>
  Array.from({ length: 25 - 2 * firstHour }, (_, i) => {
    const hour = firstHour + i;
    const height_m = (highM + lowM) / 2 + ((highM - lowM) / 2) * Math.cos((Math.PI * (hour - highHour)) / 6);
    return {
      time: new Date(START + hour * HOUR_MS).toISOString(),
      height_m: Math.round(1000 * height_m) / 1000,
    };
  });

const NEAREST = { station: DATUM, predictions: tideOf(4.6, 0.8) };
const at = (other: ReturnType<typeof tideOf>, keelM: number, fields = {}) =>
  tideAtEnd(
    { ...NEAREST, other_stations: [{ name: 'Bournemouth', predictions: other }], ...fields },
    START,
    keelM,
  );

test('each high water has the range of the gauges’ own heights, also when they have it hours apart', () => {
  const { turns } = at(tideOf(2.4, 1, 10, -5), 2);
  expect(turns.map((turn) => heightText(turn))).toEqual(['0.8 m', '2.4–4.6 m', '0.8 m']);
  expect(at(tideOf(4.4, 0.2, 12, -5), 2).turns.map((turn) => heightText(turn))).toEqual([
    '0.2–0.8 m',
    '4.6 m',
    '0.2–0.8 m',
  ]);
});

test.each([
  ['the time when it can count on the lowest tide', 0.5, [2, 0], [[0, 3], [8, 16], [21, 24]]],
  ['unsure, if only the highest tide ever is high enough', 2, [2, 0], 'unsure'],
  ['unsure, if the lowest is hardly too low, but is told beside the highest', 1.6, [2, 0], 'unsure'],
  ['that of the nearest gauge, where the others agree with it', 3.95, [4.4, 0.8], [[11, 13]]],
  ['none, if no tide ever is high enough', 5, [2, 0], []],
  ['none, where there is no tide to speak of', 2, [0.3, 0.1], 'tideless', { predictions: tideOf(0.3, 0.1) }],
  ['unknown, where the heights can be lower than at all gauges', 0.5, [2, 0], 'unknown', { is_out_of_range: true }],
  ['unknown, if heights don’t count from chart datum', 0.5, [2, 0], 'unknown', { station: { ...DATUM, datum: 'MSL' } }],
] as const)('the window for the keel is %s', (_, keelM, [highM, lowM], expected, fields?: object) => {
  const { windows } = at(tideOf(highM, lowM, 12, -5), keelM, fields);
  const hours = (ms: number) => Math.round((ms - START) / HOUR_MS);
  expect(
    Array.isArray(windows) ? windows.map(({ fromMs, toMs }) => [hours(fromMs), hours(toMs)]) : windows,
  ).toEqual(expected);
}); // biome-ignore format: a table
