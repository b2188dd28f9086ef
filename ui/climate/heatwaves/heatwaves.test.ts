import * as v from 'valibot';
import { expect, test } from 'vitest';
import { HeatwaveSnapshot, isPastHeatwaves, mhwCategoryAt } from './heatwaves';

/** Cells are half a degree wide. Each also counts for 0.05° beyond its edges, so that no place between two cells is missed. */
const snapshot = v.parse(HeatwaveSnapshot, {
  meta: { date: '2026-12-22' },
  events: [{ id: 'mhw-0001' }],
  cells: [
    { lat: 40.25, lng: 179.75, category: 2 },
    { lat: 40.25, lng: 10.25, category: 4 },
    { lat: 'x', lng: 0, category: 1 },
  ],
});

test.each([
  { why: 'in a cell', lat: 40.5, lng: 10.5, category: 4 },
  { why: 'beside a cell', lat: 40.56, lng: 10.25, category: 0 },
  { why: 'across 180°', lat: 40.25, lng: -179.96, category: 2 },
])('the heatwave category $why is $category', ({ lat, lng, category }) =>
  expect(mhwCategoryAt(snapshot, lat, lng)).toBe(category),
);

test('without a snapshot the category is unknown', () => expect(mhwCategoryAt(null, 40, 10)).toBeNull());

test('a snapshot is still current after two days, but too old after a week', () => {
  expect(isPastHeatwaves(snapshot, Date.parse('2026-12-24'))).toBe(false);
  expect(isPastHeatwaves(snapshot, Date.parse('2026-12-29'))).toBe(true);
});
