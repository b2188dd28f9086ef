/*
 * Checks how answers of the forecast service become timeline rows: their order, the model they
 * belong to, and the units. Raw answers go through the real schemas first, so parsing and row
 * building are tested together.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { ModelComparisons } from '../models/modelComparison';
import { CurrentRows, windRows } from './timelineRows';

const time = ['2026-12-20T00:00', '2026-12-20T01:00'];
/**
 * Gives the comparison for the first place, or undefined, which is why the tests guard with
 * `comparison &&`.
 */
const windOf = (series: object) => v.parse(ModelComparisons, { hourly: { time, ...series } })[0];

test('rows are in the order of the chosen models', () => {
  const comparison = windOf({
    wind_speed_10m_gfs_seamless: [10, 11],
    wind_direction_10m_gfs_seamless: [0, 90],
    wind_speed_10m_icon_eu: [12, null],
  });
  // The UKMO model is chosen but has no values, so it must get no row. Wind from 0 and 90 degrees
  // blows towards 180 and 270.
  const rows = comparison && windRows(comparison, ['icon_eu', 'ukmo_seamless', 'gfs_seamless']).rows;
  expect(rows).toMatchObject([
    { id: 'icon_eu', primary: [12, null] },
    { id: 'gfs_seamless', towards: [180, 270] },
  ]);
});

// With one requested model the unnamed values can only be its own; with two the id must stay null.
test.each([
  { why: 'the only requested model', active: ['icon_eu'], id: 'icon_eu' },
  { why: 'an unknown one of several models', active: ['icon_eu', 'gfs_seamless'], id: null },
])('values without a model name belong to $why', ({ active, id }) => {
  const comparison = windOf({ wind_speed_10m: [10, 11] });
  expect(comparison && windRows(comparison, active).rows[0]?.id).toBe(id);
});

// One knot is 1.852 km/h, and a missing speed must stay null.
test('currents in km/h are converted to knots', () => {
  const answer = {
    hourly: { time, ocean_current_velocity: [1.852, null], ocean_current_direction: [90, null] },
    hourly_units: { ocean_current_velocity: 'km/h' },
  };
  expect(v.parse(CurrentRows, answer)?.rows).toMatchObject([{ primary: [1, null], towards: [90, null] }]);
});
