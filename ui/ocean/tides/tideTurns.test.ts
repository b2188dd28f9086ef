import { expect, test } from 'vitest';
import { tideTurns } from './tideTurns';

const series = (...heights: number[]) => heights.map((heightM, i) => ({ timeMs: i * 600, heightM }));

test.each([
  ['a peak between two steps is found between them', [1, 3, 4, 4.5, 4, 3, 1], [[1800, true]]],
  ['nearer to the higher neighbour', [0, 4, 6, 5, 0], [[1300, true]]],
  [
    'rounded heights stand still around high and low water',
    [1, 2, 2, 2, 1, 0, 0, 1],
    [
      [1200, true],
      [3300, false],
    ],
  ],
  ['a tide that only stands still does not turn', [1, 2, 2, 3], []],
  ['the ends of a series are no turns', [3, 2, 1], []],
])('%s', (_, heights, turns) => {
  expect(tideTurns(series(...heights)).map(({ timeMs, isHigh }) => [Math.round(timeMs), isHigh])).toEqual(
    turns,
  );
});
