import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherSource } from '../../weather/at/weatherAt';
import {
  computePressureTendency,
  pressureChangeSignal,
  pressureTrendArrow,
  pressureTrendClass,
} from './pressureTrend';

const START = Date.parse('2026-06-12T00:00Z');

/** Hourly pressures. The first `serviceHours` ones come from the forecast service, the others from a forecast file. */
const readings =
  (values: (number | null)[], serviceHours = 0) =>
  (timeMs: number) => {
    const i = (timeMs - START) / HOUR_MS;
    const source: WeatherSource = i < serviceHours ? 'forecast' : 'file';
    return values[i] == null ? null : { value: values[i], source, fetchedAt: START };
  };

test('a change is null if the earlier pressure is missing or comes from another source', () => {
  const values = [1012, null, 1010, null, 1008, 1007, 1005];
  expect(computePressureTendency(readings(values), START + 6.5 * HOUR_MS)).toEqual({
    currentPressure: { value: 1005, source: 'file', fetchedAt: START },
    trend3h: null,
    trend6h: -7,
    trend12h: null,
    sparklineValues: [1012, 1010, 1008, 1007, 1005],
  });
  expect(computePressureTendency(readings(values, 4), START + 6 * HOUR_MS)?.trend6h).toBeNull();
  expect(computePressureTendency(readings(values), START + 3 * HOUR_MS)).toBeNull();
});

// Arrow and signal treat a rise like a fall of the same size. In words, a fall is rapid from 3 hPa, but a rise only from 6 hPa.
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
