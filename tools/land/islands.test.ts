import { expect, test } from 'vitest';
import { islandsMissingIn, lonelyIslands } from './islands';

/** A closed square shore of some 1.2 miles. */
const island = (lng: number, lat: number) =>
  Float64Array.of(lng, lat, lng + 0.02, lat, lng + 0.02, lat + 0.02, lng, lat + 0.02, lng, lat);

test('an island is missing where other land has none, or has it a mile off, not where the shores differ by some metres', () => {
  const land = [island(5, 50), island(5.5, 50.016)];
  const [same, moved, alone] = [island(5.001, 50.001), island(5.5, 50), island(6, 50)];
  expect(islandsMissingIn(land, [same, moved, alone])).toEqual([moved, alone]);
});

test('an island of the older coastline stays only where no other land can be the same island in its true place', () => {
  const land = [island(5, 50)];
  const alone = island(6, 50);
  expect(lonelyIslands(land, land, [island(5.001, 50.001), island(5, 50.03), alone])).toEqual([alone]);
});
