/*
 * Checks how gaps in the watches are listed and merged, and when a closed window counts as an
 * interruption.
 */
import { expect, test } from 'vitest';
import { type Gap, unwatchedSince, withGap } from './unwatched';

/**
 * As long as NEGLIGIBLE_MS, so times in minutes show directly on which side of the limit they are.
 */
const MINUTE = 60_000;

// In the last case the fifth gap finds four listed, so [0, 1] and [30, 31] become [0, 31].
test.each<{ rule: string; gaps: Gap[]; listed: Gap[] }>([
  {
    rule: 'long after the previous one is listed separately',
    gaps: [
      [0, 1],
      [30, 31],
    ],
    listed: [
      [0, 1],
      [30, 31],
    ],
  },
  {
    rule: 'right after the previous one extends it',
    gaps: [
      [0, 1],
      [1.5, 12],
      [12.2, 22],
    ],
    listed: [[0, 22]],
  },
  {
    rule: 'beyond the maximum number merges the two oldest',
    gaps: [
      [0, 1],
      [30, 31],
      [60, 61],
      [90, 91],
      [120, 121],
    ],
    listed: [
      [0, 31],
      [60, 61],
      [90, 91],
      [120, 121],
    ],
  },
])('a gap in the watches $rule', ({ gaps, listed }) => {
  const inMs = (gapsMin: Gap[]) => gapsMin.map(([from, to]) => [from * MINUTE, to * MINUTE] as const);
  expect(inMs(gaps).reduce<Gap[]>(withGap, [])).toEqual(inMs(listed));
});

test('closing the window interrupts the watches unless the sailor opens it again within a minute', () => {
  // Closed for 0.1 minutes leaves no gap; closed for 2 does, from the moment of closing.
  const closed = { from: MINUTE, isClosed: true };
  expect(unwatchedSince(closed, 1.1 * MINUTE)).toBeNull();
  expect(unwatchedSince(closed, 3 * MINUTE)).toBe(MINUTE);
});
