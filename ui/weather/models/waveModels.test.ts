/*
 * Checks how wave heights of several models become a confidence, and how the parser names the
 * models. Most cases build an ensemble directly; the last one parses a service response.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { WaveEnsembles, waveAgreement } from './waveModels';

const HOUR = 3_600_000;
/**
 * Each argument is one model's heights by hour, and the times start at 0 with the length of the
 * first.
 */
const ensemble = (...heights: (number | null)[][]) => ({
  times: (heights[0] ?? []).map((_, i) => i * HOUR),
  models: heights.map((height, i) => ({ id: `m${i}`, height, period: [], direction: [] })),
});

// The limits are 0.5 and 1.5 m: a spread of 1.7 is low, and exactly 0.5 is already medium.
test.each([
  { why: 'three models far apart', heights: [[1.2], [1.6], [2.9]], confidence: 'low', spreadM: 1.7 },
  {
    why: 'a model without data beside two close ones',
    heights: [[1.2], [null], [1.6]],
    confidence: 'high',
    spreadM: 0.4,
  },
  { why: 'a model with a flat sea', heights: [[0], [0.5]], confidence: 'medium', spreadM: 0.5 },
])('the confidence is $confidence with $why', ({ heights, confidence, spreadM }) => {
  const agreement = waveAgreement(ensemble(...heights), 0, HOUR);
  expect(agreement).toMatchObject({ confidence, spreadM: expect.closeTo(spreadM, 5) });
});

test('the confidence of a day is that of its worst hour, with the highest waves', () => {
  const day = ensemble([1, 1, 6, 1], [1, 1, 8, null]);
  // The third hour has 6 and 8 m, so a mean of 7 and a spread of 2. The fourth has a single value
  // and isn't counted.
  expect(waveAgreement(day, 0, 4 * HOUR)).toMatchObject({ confidence: 'low', highestM: 7, hours: 3 });
  // The end is exclusive, so the rough third hour stays out of this range.
  expect(waveAgreement(day, HOUR, 2 * HOUR)).toMatchObject({ confidence: 'high', highestM: 1 });
});

test('there is no confidence with a single model or without data for the day', () => {
  expect(waveAgreement(ensemble([1.2], [null]), 0, HOUR)).toBeNull();
  // The only hour is at 0, before the range begins.
  expect(waveAgreement(ensemble([1.2], [1.3]), HOUR, 2 * HOUR)).toBeNull();
});

test('the id of a model is null where no other model has data', () => {
  const time = ['2026-12-24T00:00'];
  const body = [
    {
      hourly: {
        time,
        wave_height_ecmwf_wam025: [1],
        wave_height_dwd_gwam: [2],
        wave_height_ncep_gfswave025: [null],
      },
    },
    { hourly: { time, wave_height: [1] } }, // with a single model the service leaves out its name
  ];
  const ids = v.parse(WaveEnsembles, body).map(({ models }) => models.map(({ id }) => id));
  // The ids come in the order of `WAVE_MODEL_LABELS`, without the model whose heights are all
  // null.
  expect(ids).toEqual([['ecmwf_wam025', 'dwd_gwam'], [null]]);
});
