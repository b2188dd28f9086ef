import { expect, test } from 'vitest';
import { HOUR_MS } from '../../common/utcTime';
import type { PointSeries } from '../core/net/manyPoints';
import { forecastAtHand } from './forecastAtHand';
import type { GribFile } from './grib/decode/gribFile';

const now = Date.parse('2026-06-12T09:00Z');

function airAt(
  lat: number,
  lng: number,
  windKn: number,
): { lat: number; lng: number; air: PointSeries; sea: null } {
  const times = [0, 1, 2].map((hour) => now + hour * HOUR_MS);
  const values = { windspeed_10m: [windKn, windKn, null], winddirection_10m: [270, 270, 270] };
  return { lat, lng, air: { lat, lng, times, values, byModel: {}, fetchedAt: now - 5 * HOUR_MS }, sea: null };
}
const grid = {
  area: { south: 46, west: 179, north: 47, east: 181 },
  stepDeg: 1,
  points: [airAt(46, 179, 10), airAt(46, 180, 20), airAt(46, 181, 30)],
  fetchedAt: now - 5 * HOUR_MS,
};

/** One node, at 46 N 180 E. */
const gribFile = (runMs: number): GribFile => ({
  filename: 'a.grb',
  parameters: ['wind_u', 'wind_v'],
  timeSteps: [
    {
      referenceTime: runMs,
      forecastHour: 6,
      grid: { rows: 1, columns: 1, firstLat: 46, firstLng: -180, latStep: 1, lngStep: 1 },
      fields: { windU: Float32Array.of(10), windV: Float32Array.of(0) },
    },
  ],
});

test('the nearest point of the area serves, across 180 degrees too, and none further off than a step', () => {
  const found = forecastAtHand({ gribFile: null, grid }, 46.2, -179.1, now);
  expect(found?.from).toBe('area');
  expect(found?.forecast.hours.map(({ windSpeed }) => windSpeed)).toEqual([30, 30]);
  expect(found?.forecast).toMatchObject({ marine: [], fetchedAt: now - 5 * HOUR_MS });
  expect(forecastAtHand({ gribFile: null, grid }, 47.5, 180, now)).toBeNull();
});

test('the file in use goes first, unless its days are over', () => {
  const found = forecastAtHand({ gribFile: gribFile(now), grid }, 46, 180, now);
  expect(found).toMatchObject({ from: 'file', forecast: { hours: [{ windSpeed: 19.4, windDir: 270 }] } });
  const old = gribFile(now - 72 * HOUR_MS);
  expect(forecastAtHand({ gribFile: old, grid }, 46, 180, now)?.from).toBe('area');
});
