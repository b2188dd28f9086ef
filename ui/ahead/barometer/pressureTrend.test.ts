import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { forecastForTests } from '../../weather/at/forecastForTests';
import {
  computePressureTendency,
  pressureChangeSignal,
  pressureTendencyAt,
  pressureTrendArrow,
  pressureTrendClass,
} from './pressureTrend';

const START = Date.parse('2026-06-12T00:00Z');

test('a change is null if the earlier pressure is missing', () => {
  const values = [1012, null, 1010, null, 1008, 1007, 1005];
  const pressureAt = (timeMs: number) => {
    const value = values[(timeMs - START) / HOUR_MS];
    return value == null ? null : { value, source: 'forecast' as const, fetchedAt: START };
  };
  expect(computePressureTendency(pressureAt, START + 6.5 * HOUR_MS)).toEqual({
    currentPressure: { value: 1005, source: 'forecast', fetchedAt: START },
    trend3h: null,
    trend6h: -7,
    trend12h: null,
    sparklineValues: [1012, 1010, 1008, 1007, 1005],
  });
  expect(computePressureTendency(pressureAt, START + 3 * HOUR_MS)).toBeNull();
});

test('a file that begins now, with a lower pressure, leaves the barometer the change that the forecast has', () => {
  const place = { lat: 46, lng: -10 };
  const now = START + 15 * HOUR_MS;
  const grid = { rows: 1, columns: 1, firstLat: 46, firstLng: -10, latStep: 1, lngStep: 1 };
  const timeSteps = [0, 3].map((forecastHour) => ({
    referenceTime: now,
    forecastHour,
    grid,
    fields: { pressure: Float32Array.of(1001) },
  }));
  const points = [forecastForTests(place, START, (hour) => ({ hPa: 1020 - hour }), { fetchedAt: now })];
  const file = { filename: 'a.grb', parameters: [], timeSteps };
  const onHand = { file, areas: [], points, warningsAtMs: now };
  expect(pressureTendencyAt(onHand, place, now)).toMatchObject({
    currentPressure: { value: 1005, source: 'forecast' },
    trend3h: -3,
    trend12h: -12,
  });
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
