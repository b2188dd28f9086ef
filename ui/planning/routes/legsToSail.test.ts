/*
 * Checks that a route of at most 50,000 NM keeps all its legs, while a longer one keeps just those
 * begun before 4,000 NM: 50 legs of 80 NM.
 */
import { expect, test } from 'vitest';
import { legsToSail } from './legsToSail';

test.each([
  { route: 'round the world', legsNm: [9000, 8000, 9000], count: 3 },
  { route: 'a track of thousands of short legs', legsNm: Array(3000).fill(5), count: 3000 },
  { route: 'a plotter’s marks along a coast', legsNm: Array(3000).fill(80), count: 50 },
  { route: 'marks all over the world', legsNm: Array(3000).fill(6000), count: 1 },
  { route: 'a single place', legsNm: [], count: 0 },
])('of $route, $count legs are sailed', ({ legsNm, count }) => {
  expect(legsToSail(legsNm)).toBe(count);
});
