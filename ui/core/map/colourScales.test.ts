/*
 * Checks the limits between the bands of the colour scales and between the classes of pressure
 * tendency, with values on a limit and just beside it.
 */
import { afterEach, expect, test } from 'vitest';
import {
  pressureColor,
  pressureTendencyClass,
  setHighContrastMap,
  waveHeightColor,
  windSpeedColor,
} from './colourScales';

// The contrast setting is a module variable, so it would otherwise leak into the next test.
afterEach(() => setHighContrastMap(false));

test('a value on the edge of two bands belongs to the upper one, on dark and on light charts', () => {
  expect([windSpeedColor(9.9), windSpeedColor(10), waveHeightColor(3.5)]).toEqual([
    '#4ade80',
    '#fbbf24',
    '#f87171',
  ]);
  expect([pressureColor(1012.9), pressureColor(1013), pressureColor(1025)]).toEqual([
    '#f59e0b',
    '#a78bfa',
    '#60a5fa',
  ]);
  setHighContrastMap(true);
  expect([windSpeedColor(10), pressureColor(999)]).toEqual(['#92400e', '#7f1d1d']);
});

// Limits are inclusive on both sides: -1 is already falling and 1 already rising.
test.each([
  [-6, 'falling_storm'],
  [-5.9, 'falling_fast'],
  [-1, 'falling'],
  [-0.9, 'steady'],
  [1, 'rising'],
  [3, 'rising_fast'],
])('a change of %d hPa in three hours is "%s"', (change, tendency) => {
  expect(pressureTendencyClass(change)).toBe(tendency);
});
