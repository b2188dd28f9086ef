import { expect, test } from 'vitest';
import type { GribFile, GribTimeStep } from '../decode/gribFile';
import { gribToPointForecast } from './gribToPointForecast';

/** A time step with a single node at 10° N 20° W and wind from the north. */
const step = (forecastHour: number, metresASecond: number, pressure: number): GribTimeStep => ({
  referenceTime: Date.UTC(2026, 11, 20),
  forecastHour,
  grid: { rows: 1, columns: 1, firstLat: 10, firstLng: -20, latStep: 0.5, lngStep: 0.5 },
  fields: {
    windU: Float32Array.of(0),
    windV: Float32Array.of(-metresASecond),
    pressure: Float32Array.of(pressure),
  },
});
const file = (...timeSteps: GribTimeStep[]): GribFile => ({ filename: 'a', timeSteps, parameters: [] });

const gale = file(
  step(0, 5, 1010),
  step(6, 10, 1004),
  step(12, 20, 990),
  step(18, 12, 996),
  step(24, 5, 1000),
);

test('a day has the highest wind and the greatest pressure changes of its steps', () => {
  const forecast = gribToPointForecast(gale, 10.2, -19.8);
  // The steps are six hours apart, so the change in three hours is half of that between them.
  expect(forecast?.hours.map((h) => [h.time, h.windSpeed, h.pressureTendency3h])).toEqual([
    ['2026-12-20T00:00', 9.7, null],
    ['2026-12-20T06:00', 19.4, -3],
    ['2026-12-20T12:00', 38.9, -7],
    ['2026-12-20T18:00', 23.3, 3],
    ['2026-12-21T00:00', 9.7, 2],
  ]);
  expect(forecast?.days).toMatchObject([
    { date: '2026-12-20', maxWindSpeed: 38.9, maxWindGust: 50.6, minPressure: 990, maxPressureDrop3h: -7 },
    { date: '2026-12-21', maxWindSpeed: 9.7, maxPressureDrop3h: 0, maxPressureRise3h: 2, totalPrecip: null },
  ]);
  expect(forecast?.marine).toEqual([]);
  expect(forecast?.fetchedAt).toBe(Date.UTC(2026, 11, 20));
});

test('there is no forecast outside of the file, nor without wind', () => {
  expect(gribToPointForecast(gale, 10, -21)).toBeNull();
  expect(gribToPointForecast(file(), 10, -20)).toBeNull();
  const waves = { ...step(0, 0, 0), fields: { waveHeight: Float32Array.of(2) } };
  expect(gribToPointForecast(file(waves), 10, -20)).toBeNull();
});
