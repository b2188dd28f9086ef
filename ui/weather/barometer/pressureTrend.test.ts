/*
 * Checks the pressure tendency against a short hourly forecast with gaps, and how a change in hPa
 * maps to a trend name, an arrow and a signal.
 */
import { expect, test } from 'vitest';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import type { HourlyPoint } from '../../core/net/forecastPoint';
import {
  computePressureTendency,
  pressureChangeSignal,
  pressureTrendArrow,
  pressureTrendClass,
} from './pressureTrend';

const START = Date.parse('2026-06-12T00:00Z');
const hour = (i: number, pressure: number | null) =>
  ({ time: utcText(START + i * HOUR_MS), pressure }) as HourlyPoint;

test('changes are taken between times, and are unknown before the forecast begins', () => {
  // Hour 1 is absent and hour 3 has no pressure. At 6.5 h the current value is that of hour 6.
  // Three hours earlier falls on the null of hour 3, so that trend is unknown, while six hours
  // earlier gives 1005 − 1012 = −7.
  const hours = [1012, 1011, 1010, null, 1008, 1007, 1005].flatMap((p, i) => (i === 1 ? [] : hour(i, p)));
  expect(computePressureTendency(hours, START + 6.5 * HOUR_MS)).toEqual({
    currentPressure: 1005,
    trend3h: null,
    trend6h: -7,
    trend12h: null,
    sparklineValues: [1012, 1010, 1008, 1007, 1005],
  });
  // Without a pressure at the asked time the whole result is null.
  expect(computePressureTendency(hours, START + 3 * HOUR_MS)).toBeNull();
});

test.each([
  [-6, 'fallingVeryRapidly', '↓', 'danger'],
  [-3, 'fallingRapidly', '↓', 'danger'],
  [-1, 'fallingSlowly', '↘', 'warn'],
  [0.9, 'steady', '→', 'good'],
  [4, 'risingSlowly', '↑', 'danger'],
  [6, 'risingRapidly', '↑', 'danger'],
] as const)('a change of %d hPa is %s', (change, trend, arrow, signal) => {
  expect(pressureTrendClass(change)).toBe(trend);
  expect(pressureTrendArrow(change)).toBe(arrow);
  expect(pressureChangeSignal(change)).toBe(signal);
});
