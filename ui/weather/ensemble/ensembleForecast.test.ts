/*
 * Checks the way from a raw source to statistics: parsing the service's answer, reading members
 * from GRIB steps, also after a merge, and then computing percentiles and thinning the times. The
 * inputs are tiny and made by hand, so each expected number can be worked out on paper.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import type { GribFile, GribTimeStep } from '../grib/decode/gribFile';
import { mergeGribFiles } from '../grib/files/mergeGribFiles';
import {
  EnsembleAnswer,
  ensembleFromGrib,
  ensemblePercentiles,
  ensemblesIn,
  thinEnsembleTimes,
} from './ensembleForecast';

test('the control run is the first member, and missing values are not counted as calms', () => {
  // Member 02 stands before member 01 and the control run comes last, so the expected order can
  // only result from sorting the suffixes.
  const answer = v.parse(EnsembleAnswer, {
    hourly: {
      time: ['2026-12-20T00:00', '2026-12-20T01:00', '2026-12-20T02:00'],
      wind_speed_10m_member02: [30, null, null],
      wind_speed_10m_member01: [20, 40, null],
      wind_speed_10m: [10, 20, null],
    },
  });
  expect(answer?.times[1]).toBe(Date.UTC(2026, 11, 20, 1));
  expect(answer?.members.map(({ windSpeed }) => windSpeed[0])).toEqual([10, 20, 30]);
  // In the second hour two of three members have a value, which is enough as at least 1.5 are
  // needed. The third hour has none and gives null; counted as zeros, the gaps would drag the
  // median down.
  const rows = answer && ensemblePercentiles(answer, 'windSpeed');
  expect(rows?.map((row) => row && [row.min, row.median, row.mean])).toEqual([
    [10, 20, 20],
    [20, 30, 30], // of the two members that have a value
    null,
  ]);
});

test('an hour has no statistics where most members lack a value', () => {
  // One gust among three members is below the required 1.5, although the wind is complete: each
  // field is judged by itself.
  const members = [18, null, null].map((gust) => ({ windSpeed: [42], windGust: [gust], pressure: [] }));
  expect(ensemblePercentiles({ times: [0], members }, 'windGust')).toEqual([null]);
});

// The rank is the share of the three gaps between four values. For p10 it is 0.3, so 10 + 0.3 × 10
// = 13; for p90 it is 2.7, so 30 + 0.7 × 10 = 37.
test.each([
  ['p10', 13],
  ['p25', 17.5],
  ['median', 25],
  ['p75', 32.5],
  ['p90', 37],
] as const)('of 10, 20, 30 and 40 knots the %s is %d', (part, kn) => {
  const members = [30, 10, 40, 20].map((speed) => ({ windSpeed: [speed], windGust: [], pressure: [] }));
  expect(ensemblePercentiles({ times: [0], members }, 'windSpeed')[0]?.[part]).toBeCloseTo(kn);
});

test('thinning to three hours keeps the hour with a gale', () => {
  const forecast = (stepHours: number, speeds: number[]) => ({
    times: speeds.map((_, i) => i * stepHours * 3_600_000),
    members: [{ windSpeed: speeds, windGust: [], pressure: [] }],
  });
  const drawn = (stepHours: number, speeds: number[]) =>
    thinEnsembleTimes(forecast(stepHours, speeds), 'windSpeed').members[0]?.windSpeed;
  // The hours 0 to 2 and 3 to 5 form two periods, with 50 and 20 as their highest winds.
  expect(drawn(1, [18, 18, 50, 20, 19, 18])).toEqual([50, 20]);
  // Steps of six hours each fall into a period of their own, so none is dropped.
  expect(drawn(6, [18, 50, 20, 19])).toEqual([18, 50, 20, 19]);
});

/**
 * Nodes at 46° and 47° north and at 6° and 5° west. The default position of `speedsIn` lies
 * between them, latitude 40 far outside.
 */
const grid = { rows: 2, columns: 2, firstLat: 46, firstLng: -6, latStep: 1, lngStep: 1 };

/** A time step with the same wind everywhere, of a member or of an ordinary file. */
const step = (kn: number, member?: number, referenceTime = 0): GribTimeStep => ({
  referenceTime,
  forecastHour: 0,
  ...(member !== undefined && { member }),
  grid,
  fields: { windU: new Float32Array(4).fill(kn / 1.94384), windV: new Float32Array(4) },
});
const ensembleFile: GribFile = {
  filename: 'ensemble',
  parameters: [],
  timeSteps: [step(10, 0), step(20, 1)],
};
const speedsIn = (file: GribFile, lat = 46.4) =>
  ensembleFromGrib(file, { lat, lng: -5.6 })?.members.map(({ windSpeed }) => windSpeed[0]);

test('a file has no ensemble outside of its area', () => {
  expect(speedsIn(ensembleFile)).toEqual([10, 20]);
  expect(speedsIn(ensembleFile, 40)).toBeUndefined();
});

test('an ensemble keeps its members when an ordinary file is merged with it', async () => {
  // Its run is an hour later than the ensemble's, so its valid time differs as well and the merge
  // has two times.
  const ordinary: GribFile = { filename: 'new', parameters: [], timeSteps: [step(30, undefined, 3_600_000)] };
  const { merged } = await mergeGribFiles([ordinary, ensembleFile]);
  expect(ensemblesIn(merged).map((file) => speedsIn(file))).toEqual([[10, 20]]);
  expect(merged.timeSteps).toHaveLength(2); // one for each time, whatever the number of members
  expect(ensemblesIn(ordinary)).toEqual([]);
});

test.each([
  ['thousands of short series beside a long list of times', ['2026-12-20T00:00', '2026-12-20T01:00'], [10]],
  ['a wrong year', ['2026-12-20T00:00', '9999-12-20T01:00'], [10, 20]],
])('an answer with %s is refused, as it would block the page', (_, time, speeds) => {
  // The first case has one value for two times. In the second the lengths match, so only the year
  // can be the reason for the refusal.
  const hourly = { time, wind_speed_10m: speeds, wind_speed_10m_member01: speeds };
  expect(v.is(EnsembleAnswer, { hourly })).toBe(false);
});
