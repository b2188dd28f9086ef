import { expect, test } from 'vitest';
import { tideAbove, tideTurns } from './tideTurns';

const series = (...heights: number[]) => heights.map((heightM, i) => ({ timeMs: i * 600, heightM }));

test.each([
  ['a peak between two steps is interpolated', [1, 3, 4, 4.5, 4, 3, 1], [[1800, true]]],
  ['a peak lies nearer to its higher neighbour', [0, 4, 6, 5, 0], [[1300, true]]],
  [
    'equal heights in a row turn in their middle',
    [1, 2, 2, 2, 1, 0, 0, 1],
    [
      [1200, true],
      [3300, false],
    ],
  ],
  ['a tide that stands still and goes on rising has no turn', [1, 2, 2, 3], []],
  ['the ends of a series are not turns', [3, 2, 1], []],
])('%s', (_, heights, turns) => {
  expect(tideTurns(series(...heights)).map(({ timeMs, isHigh }) => [Math.round(timeMs), isHigh])).toEqual(
    turns,
  );
});

test.each([
  ['from crossing to crossing, also where a single height stands above it', [0, 4, 0], 3, [[450, 750, null]]],
  ['not at all when it stays below', [0, 2, 0], 3, []],
  [
    'from where the series begins or to where it ends',
    [4, 2, 4],
    3,
    [
      [0, 300, 'before'],
      [900, 1200, 'after'],
    ],
  ],
  ['all the time', [4, 5, 4], 3, [[0, 1200, 'both']]],
])('the tide stands above a height %s', (_, heights, levelM, windows) => {
  const aboveWindows = tideAbove(series(...heights), levelM);
  expect(aboveWindows.map(({ fromMs, toMs, unknownEnds }) => [fromMs, toMs, unknownEnds])).toEqual(windows);
});
