import { expect, test } from 'vitest';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import type { GribField, GribFile } from '../grib/decode/gribFile';
import { loadedWeatherForWarnings, weatherAt } from './weatherAt';

const DAY = Date.UTC(2026, 5, 12);
const PLACE = { lat: 45.5, lng: -9.5 };

/** A file of one model with steps of three hours. The wind can differ between its rows, one for each degree. */
const fileOf = (runHour: number, knotsAt: (hour: number, lat: number) => number, waves = {}): GribFile => ({
  filename: `run ${runHour}`,
  parameters: [],
  timeSteps: Array.from({ length: 25 }, (_, i) => {
    const values: Partial<Record<GribField, number>> = { windV: 0, ...waves };
    const windU = Array.from(
      { length: 30 },
      (_, node) => knotsAt(runHour + 3 * i, 43.5 + Math.floor(node / 6)) / KNOTS_PER_MPS,
    );
    return {
      referenceTime: DAY + runHour * HOUR_MS,
      forecastHour: 3 * i,
      model: '7/96',
      grid: { rows: 5, columns: 6, firstLat: 43.5, firstLng: -12, latStep: 1, lngStep: 1 },
      fields: {
        windU: Float32Array.from(windU),
        ...Object.fromEntries(
          Object.entries(values).map(([field, value]) => [field, new Float32Array(30).fill(value)]),
        ),
      },
    };
  }),
});

const RUN_HOUR = 12;
const gale = (hour: number) => (hour > RUN_HOUR && hour <= 36 ? 45 : 12);
const steep = { waveHeight: 5.5, wavePeriod: 9 };
const withSwell = { ...steep, windWaveHeight: 4.5, swellHeight: 3, swellPeriod: 12 };

test.each([
  { why: 'of the gale goes', waves: steep, metres: undefined },
  { why: 'goes, too, in the hours after the gale', waves: steep, hour: 42, metres: undefined },
  { why: 'leaves its swell, and waves of the new wind', waves: withSwell, metres: 3.2 }, // √(3² + (4.5 × 12/45)²)
  { why: 'stays if it is a long swell', waves: { waveHeight: 3.5, wavePeriod: 14 }, metres: 3.5 },
  {
    why: 'stays if that wind couldn’t raise it',
    told: (hour: number) => (hour > RUN_HOUR ? 22 : 12),
    waves: steep,
    metres: 5.5,
  },
  { why: 'stays if the new run has the gale', now: gale, waves: steep, metres: 5.5 },
  {
    why: 'stays if the new run has it 60 miles on',
    now: (_: number, lat: number) => (lat === 46.5 ? 45 : 12),
    waves: steep,
    metres: 5.5,
  },
  { why: 'stays if the gale blew before the new run begins', told: () => 45, waves: steep, metres: 5.5 },
  { why: 'stays below 2 m', waves: { waveHeight: 1.9, wavePeriod: 5 }, metres: 1.9 },
])(
  'after a newer run without the gale and without waves, the sea $why',
  ({ told = gale, now = (_: number, _lat: number) => 12, waves, hour = 18, metres }) => {
    const onBoard = {
      file: fileOf(RUN_HOUR, now),
      otherFiles: [fileOf(0, told, waves)],
      areas: [],
      points: [],
    };
    const weather = loadedWeatherForWarnings(onBoard, DAY + 16 * HOUR_MS);
    const { wind, sea } = weatherAt(weather, PLACE, DAY + hour * HOUR_MS);
    expect(wind?.value.speed).toBeCloseTo(now(hour, PLACE.lat), 0);
    expect(sea?.value.height).toEqual(metres === undefined ? undefined : expect.closeTo(metres, 1));
  },
);
