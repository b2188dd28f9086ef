import { expect, test } from 'vitest';
import { islandsMissingIn, onlyOlder } from './islands';

/** A closed square shore, of some 1.2 miles unless said otherwise. */
const island = (lng: number, lat: number, side = 0.02) =>
  Float64Array.of(lng, lat, lng + side, lat, lng + side, lat + side, lng, lat + side, lng, lat);

test('an island is missing where other land has none, or has it a mile off, not where the shores differ by some metres', () => {
  const land = [island(5, 50), island(5.5, 50.016)];
  const [same, moved, alone] = [island(5.001, 50.001), island(5.5, 50), island(6, 50)];
  expect(islandsMissingIn(land, [same, moved, alone])).toEqual([moved, alone]);
});

test.each([
  { why: 'no true island is near', others: [], coast: [island(5, 50.06)], isKept: true },
  { why: 'a true one of its size is two miles off', others: [], coast: [island(5, 50.04)], isKept: false },
  {
    why: 'another one stands for the true one',
    others: [island(5, 50.042)],
    coast: [island(5, 50.04)],
    isKept: true,
  },
  { why: 'the true one is far larger', others: [], coast: [island(5, 50.03, 0.04)], isKept: true },
])('an island that only the older coastline has: $why', ({ others, coast, isKept }) => {
  const missing = island(5, 50);
  expect(onlyOlder([missing], [missing, ...others], coast)).toEqual(isKept ? [missing] : []);
});
