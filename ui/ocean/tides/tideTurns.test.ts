/*
 * Checks the turns and the windows above a level that tideTurns and tideAbove find in short series
 * of heights, whose expected times can be worked out by hand.
 */
import { expect, test } from 'vitest';
import { tideAbove, tideTurns } from './tideTurns';

/**
 * Samples are 600 apart from time 0, so the height at index 2 belongs to time 1200.
 */
const series = (...heights: number[]) => heights.map((heightM, i) => ({ timeMs: i * 600, heightM }));

test.each([
  [
    'a peak with equal neighbours is at the time of the highest value',
    [1, 3, 4, 4.5, 4, 3, 1],
    [[1800, true]],
  ],
  ['an interpolated peak lies closer to the higher of its two neighbours', [0, 4, 6, 5, 0], [[1300, true]]],
  [
    'the middle of several equal heights is the turn',
    [1, 2, 2, 2, 1, 0, 0, 1],
    [
      [1200, true],
      [3300, false],
    ],
  ],
  ['a tide that stands still and goes on rising has no turn', [1, 2, 2, 3], []],
  ['the ends of a series are not turns', [3, 2, 1], []],
])('%s', (_, heights, turns) => {
  // Rounded because the parabola's vertex is a fraction: for 4, 6, 5 it lies 1/6 of a step after
  // 1200, at 1300.
  expect(tideTurns(series(...heights)).map(({ timeMs, isHigh }) => [Math.round(timeMs), isHigh])).toEqual(
    turns,
  );
});

// Crossings are linear: from 0 to 4, level 3 is passed after 3/4 of a step, at 450.
test.each([
  [
    'from rising past it until falling past it, also if only one sample is above it',
    [0, 4, 0],
    3,
    [[450, 750, null]],
  ],
  ['never, if all samples are below it', [0, 2, 0], 3, []],
  [
    'from the start or until the end of the series, marked as unknown ends',
    [4, 2, 4],
    3,
    [
      [0, 300, 'before'],
      [900, 1200, 'after'],
    ],
  ],
  ['during the whole series', [4, 5, 4], 3, [[0, 1200, 'both']]],
])('the tide is above a height %s', (_, heights, levelM, windows) => {
  const aboveWindows = tideAbove(series(...heights), levelM);
  expect(aboveWindows.map(({ fromMs, toMs, unknownEnds }) => [fromMs, toMs, unknownEnds])).toEqual(windows);
});
