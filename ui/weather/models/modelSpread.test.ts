/*
 * Feeds small service responses through the parser and the hourly comparison, to check that
 * missing values are left out while zeros count.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { ModelComparisons } from './modelComparison';
import { circularSpread, computeModelSpreads } from './modelSpread';

const time = ['2026-12-20T00:00', '2026-12-20T01:00', '2026-12-20T02:00'];

test('a model that ends early is left out from then on, not counted as a calm', () => {
  const [comparison] = v.parse(ModelComparisons, {
    hourly: {
      time,
      wind_speed_10m_gfs_seamless: [20, 30, 0],
      wind_direction_10m_gfs_seamless: [350, 0, 0],
      pressure_msl_gfs_seamless: [1000, 1000, 1000],
      wind_speed_10m_icon_eu: [24, null, null],
      wind_direction_10m_icon_eu: [20, null, null],
      pressure_msl_icon_eu: [1005, null, null],
    },
  });
  const rows = comparison ? computeModelSpreads(comparison) : [];
  // Directions 350 and 20 average to 5 across north, each 15 away; a plain mean would give 185.
  expect(rows[0]).toMatchObject({
    wind: { min: 20, max: 24, mean: 22, spread: 4 },
    windDir: { mean: expect.closeTo(5), spread: expect.closeTo(15) },
    confidence: 0.68, // 0.6 × (1 − 4/20) + 0.4 × (1 − 5/10)
  });
  // One model is left, so its spread of 0 is no agreement and the confidence must be null, not 1.
  expect(rows[1]).toMatchObject({ wind: { mean: 30, spread: 0 }, confidence: null });
  expect(rows[2]).toMatchObject({ wind: { mean: 0 } }); // a real calm
});

// A field name without a suffix leaves an empty string after the prefix, which becomes a null id.
test('if only one model has data, the service doesn’t name it', () => {
  const [comparison] = v.parse(ModelComparisons, { hourly: { time, wind_speed_10m: [20, 21, 22] } });
  expect(comparison?.models).toMatchObject([{ modelId: null, windSpeed: [20, 21, 22] }]);
});

// If 0 were dropped as falsy, the mean would be 90 and the deviation 0.
test('a direction of 0 counts as a value', () => {
  expect(circularSpread([0, 90])).toEqual({ mean: expect.closeTo(45), spread: expect.closeTo(45) });
});
