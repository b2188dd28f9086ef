import { expect, test } from 'vitest';
import { type Gap, unwatchedSince, withGap } from './unwatched';

const MINUTE = 60_000;

test.each<{ why: string; gaps: Gap[]; kept: Gap[] }>([
  {
    why: 'stands beside an earlier one',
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
    why: 'that follows at once is the same',
    gaps: [
      [0, 1],
      [1.5, 12],
      [12.2, 22],
    ],
    kept: [[0, 22]],
  },
  {
    why: 'too many joins the oldest',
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
])('a time without a watch $why', ({ gaps, kept }) => {
  const inMs = (all: Gap[]) => all.map(([from, to]) => [from * MINUTE, to * MINUTE] as const);
  expect(inMs(gaps).reduce<Gap[]>(withGap, [])).toEqual(inMs(kept));
});

test('a window that the sailor closed counts as unwatched only when the next one was long in coming', () => {
  const closed = { from: MINUTE, isClosed: true };
  expect(unwatchedSince(closed, 1.1 * MINUTE)).toBeNull();
  expect(unwatchedSince(closed, 3 * MINUTE)).toBe(MINUTE);
});
