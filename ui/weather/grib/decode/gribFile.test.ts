/*
 * Checks how grid values become what is shown for a node: speed, direction, gusts, bounds and
 * label. Most tests share one small step whose values are chosen for edge cases, such as a missing
 * wind component, a calm and a grid across 180°. The last test builds its own file, to pass it
 * through `removeImpossibleValues` first.
 */
import { expect, test } from 'vitest';
import { type GribTimeStep, gribBounds, gribGustKn, gribNodeAt, gribStepLabel } from './gribFile';
import { removeImpossibleValues } from './possibleValues';

/**
 * Row 0 is at 10° and row 1 at 9°, with columns at 178°, 180.5° and 183°. Wind components are in
 * m/s, so 5 gives 9.7 knots.
 */
const step: GribTimeStep = {
  referenceTime: Date.UTC(2026, 11, 31, 18),
  forecastHour: 9,
  grid: { rows: 2, columns: 3, firstLat: 10, firstLng: 178, latStep: -1, lngStep: 2.5 },
  fields: {
    windU: Float32Array.of(0, -5, Number.NaN, 0, 0.01, 0),
    windV: Float32Array.of(-5, 0, 1, 0, -5, 5),
    pressure: Float32Array.of(1013, 1013, 1013, 1013, 1013, Number.NaN),
    waveDirection: Float32Array.of(359.7, 0, 0, 0, 0, 0),
  },
};

test('a node has the values of the file, and lacks the fields without a value', () => {
  expect(gribNodeAt(step, 0, 0)).toMatchObject({ lat: 10, lng: 178, windSpeed: 9.7, windDir: 0 });
  // 359.7° rounds to 360, which is expected as 0 here.
  expect(gribNodeAt(step, 0, 0).waveDirection).toBe(0);
  expect(gribNodeAt(step, 0, 1)).toMatchObject({ lng: -179.5, windSpeed: 9.7, windDir: 90 });
  // Without `windU` there is neither speed nor direction, but `windV` remains.
  expect(gribNodeAt(step, 0, 2)).toEqual({ lat: 10, lng: -177, windV: 1, pressure: 1013, waveDirection: 0 });
  expect(gribNodeAt(step, 1, 0)).toMatchObject({ lat: 9, windSpeed: 0, windDir: 0 });
  expect(gribNodeAt(step, 1, 1).windDir).toBe(360); // 359.9° rounded: a wind from north can be 0 or 360
  expect(gribNodeAt(step, 1, 2)).not.toHaveProperty('pressure');
  expect(gribNodeAt(step, 1, 2).windDir).toBe(180);
});

test('bounds across 180° continue above 180, and the label of a step is its valid time', () => {
  expect(gribBounds(step)).toEqual({ south: 9, west: 178, north: 10, east: 183 });
  // 18:00 on 31 December plus 9 hours; month 11 is December, as `Date.UTC` counts from 0.
  expect(gribStepLabel(step)).toBe('2027-01-01 03:00');
});

test('gusts in the file are preferred to an estimate from the wind speed', () => {
  expect(gribGustKn({ lat: 0, lng: 0, windSpeed: 20 })).toBe(26); // 1.3 times the wind
  expect(gribGustKn({ lat: 0, lng: 0, windSpeed: 20, windGust: 22 })).toBe(22);
  expect(gribGustKn({ lat: 0, lng: 0 })).toBeUndefined();
});

test('numbers that stand for missing values, such as -9999, are removed', () => {
  const grid = { rows: 1, columns: 2, firstLat: 0, firstLng: 0, latStep: 1, lngStep: 1 };
  const fields = {
    windU: Float32Array.of(-9999, 5),
    windV: Float32Array.of(-9999, 0),
    pressure: Float32Array.of(-99.99, 1013),
    waveHeight: Float32Array.of(9999, 2),
  };
  const file = {
    filename: '',
    parameters: [],
    timeSteps: [{ referenceTime: 0, forecastHour: 0, grid, fields }],
  };
  const [step] = removeImpossibleValues(file).timeSteps as [GribTimeStep];
  // Only the position is left, so the wind wasn't computed from -9999 either.
  expect(gribNodeAt(step, 0, 0)).toEqual({ lat: 0, lng: 0 });
  expect(gribNodeAt(step, 0, 1)).toMatchObject({ windSpeed: 9.7, pressure: 1013, waveHeight: 2 });
});
