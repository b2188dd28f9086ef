/*
 * Checks the pure helpers behind the diagrams: paths with gaps, midnights in a period, and the
 * nearest position.
 */
import { expect, test } from 'vitest';
import { areaPath, linePath, midnightsWithin, nearestIndex } from './plot';

test('a line breaks where a value is missing, and so does the area below it', () => {
  const points = [
    [0, 1],
    [1, 2],
    [2, null],
    [3, 4],
    [4, 5],
  ] as const;
  expect(linePath(points)).toBe('M0,1L1,2M3,4L4,5');
  // Each piece runs along the curve, returns along the floor at 9 and closes.
  expect(areaPath(points, 9)).toBe('M0,1L1,2L1,9L0,9ZM3,4L4,5L4,9L3,9Z');
});

test('the midnights in a period are those of UTC, also one right at its start', () => {
  const [from, to] = ['2026-06-12T00:00Z', '2026-06-14T23:00Z'].map((time) => Date.parse(time));
  expect(midnightsWithin([from ?? 0, to ?? 0]).map((ms) => new Date(ms).getUTCDate())).toEqual([12, 13, 14]);
  expect(midnightsWithin([Date.parse('2026-06-12T01:00Z'), Date.parse('2026-06-12T05:00Z')])).toEqual([]);
});

test('the nearest of several positions is found', () => {
  // For 120 the distances are 76, 82 and 556, so index 0 wins.
  expect([0, 120, 400, 2000].map((x) => nearestIndex([44, 202, 676], x))).toEqual([0, 0, 1, 2]);
});
