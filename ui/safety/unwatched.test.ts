import { expect, test } from 'vitest';
import { type Gap, unwatchedSince, withGap } from './unwatched';

const MINUTE = 60_000;

test.each<{ why: string; gaps: Gap[]; kept: Gap[] }>([
  {
    why: 'long after the last is listed by itself',
    gaps: [
      [0, 1],
      [30, 31],
    ],
    kept: [
      [0, 1],
      [30, 31],
    ],
  },
  {
    why: 'right after the last extends it',
    gaps: [
      [0, 1],
      [1.5, 12],
      [12.2, 22],
    ],
    kept: [[0, 22]],
  },
  {
    why: 'too many merges the two oldest',
    gaps: [
      [0, 1],
      [30, 31],
      [60, 61],
      [90, 91],
      [120, 121],
    ],
    kept: [
      [0, 31],
      [60, 61],
      [90, 91],
      [120, 121],
    ],
  },
])('a gap $why', ({ gaps, kept }) => {
  const inMs = (gapsMin: Gap[]) => gapsMin.map(([from, to]) => [from * MINUTE, to * MINUTE] as const);
  expect(inMs(gaps).reduce<Gap[]>(withGap, [])).toEqual(inMs(kept));
});

test('a window that the sailor closed counts as unwatched unless the next one opens within a minute', () => {
  const closed = { from: MINUTE, isClosed: true };
  expect(unwatchedSince(closed, 1.1 * MINUTE)).toBeNull();
  expect(unwatchedSince(closed, 3 * MINUTE)).toBe(MINUTE);
});
