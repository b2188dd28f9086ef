/*
 * Checks the grid by its number of points and its two end corners.
 */
import { expect, test } from 'vitest';
import { gridPointsInBounds } from './gridPoints';

test.each([
  { box: [-85, -75, 0, 2, 1], count: 18, first: [-80, 0], last: [-75, 2] },
  { box: [0.1, 0.7, 179.6, 180.4, 0.2], count: 15, first: [0.2, 179.6], last: [0.6, 180.4] },
  { box: [10.1, 10.9, 0, 5, 1], count: 0 },
] as const)('the grid in $box has $count points', ({ box, count, first, last }) => {
  const [south, north, west, east, step] = box;
  const points = gridPointsInBounds(south, north, west, east, step);
  expect(points).toHaveLength(count);
  // Multiples of a step carry floating-point errors, such as 3 * 0.2 = 0.6000000000000001, which
  // the exact comparison would reject.
  const rounded = points.map(([lat, lng]) => [Number(lat.toFixed(6)), Number(lng.toFixed(6))]);
  expect([rounded[0], rounded.at(-1)]).toEqual([first, last]);
});
