/*
 * Checks which log entries `compareLogWithGrib` takes into account and what errors it calculates
 * from them, using a small made-up forecast.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import { compareLogWithGrib } from './compareLogWithGrib';
import type { LogEntry } from './logbook';
import { logEntry } from './logEntryForTests';

const NOON = Date.parse('2026-06-12T12:00Z');

/** Wind from the north at 10 m/s, over one square degree and for three hours. */
const file: GribFile = {
  filename: '',
  parameters: [],
  timeSteps: [0, 3].map((forecastHour) => ({
    referenceTime: NOON,
    forecastHour,
    grid: { rows: 2, columns: 2, firstLat: 48, firstLng: -6, latStep: 1, lngStep: 1 },
    fields: { windU: new Float32Array(4), windV: new Float32Array(4).fill(-10) },
  })),
};

/**
 * With the default latitude of 48.5 this lies in the middle of the grid, and the wind equals the
 * forecast's unless changed.
 */
const entry = (hours: number, changes: Partial<LogEntry>) =>
  logEntry({
    timestamp: new Date(NOON + hours * HOUR_MS).toISOString(),
    lng: -5.5,
    windSpeed: 19.4,
    ...changes,
  });

test('the forecast is compared only with the measured true wind, within its area and time', () => {
  // The last four entries must be skipped: two have other wind, one lies north of the grid and one
  // is an hour too late. Their wind of 0 would shift the mean clearly. Only the first has a
  // direction, and 0° − 350° becomes 10°.
  const comparison = compareLogWithGrib(
    [
      entry(1, { windSpeed: 15.4, windDir: 350 }),
      entry(2, { windSpeed: 17.4 }),
      entry(1, { windSpeed: 0, windFrom: 'forecast' }),
      entry(1, { windSpeed: 0, windFrom: 'apparent' }),
      entry(1, { windSpeed: 0, lat: 52 }),
      entry(4, { windSpeed: 0 }),
    ],
    file,
  );
  // The forecast's 19.4 kn are 4 and 2 kn more than the first two entries have.
  expect(comparison).toMatchObject({
    count: 2,
    speedBias: expect.closeTo(3, 2),
    dirBias: expect.closeTo(10, 1),
  });
  // (4² + 2²) / 2 = 10.
  expect(comparison?.speedRmse).toBeCloseTo(Math.sqrt(10), 2);
  expect(compareLogWithGrib([entry(9, {})], file)).toBeNull();
});
