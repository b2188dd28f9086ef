import { expect, test } from 'vitest';
import { diedAt, type Gap, withGap } from './unwatched';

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

const closed = (from: number) => ({ from, isClosed: true });
const died = (from: number) => ({ from, isClosed: false });

test.each([
  { why: 'the host knows to the second', heard: died(100), leftAt: 95, from: 100 },
  { why: 'host died after the browser', heard: died(160), leftAt: 95, from: 95 },
  { why: 'everything died, the computer too', heard: null, leftAt: 95, from: 95 },
  { why: 'the sailor closed what had died before', heard: closed(160), leftAt: 95, from: 95 },
  { why: 'the sailor closed a sound window', heard: closed(190), leftAt: null, from: null },
  { why: 'no other window opened after that', heard: closed(100), leftAt: null, from: 100 },
  { why: 'it ended in order', heard: null, leftAt: null, from: null },
  { why: 'it was a week ago', heard: null, leftAt: 95 - 7 * 86_400, from: null },
])('nobody has watched since $from s when $why', ({ heard, leftAt, from }) => {
  const interruption = heard && { ...heard, from: heard.from * 1000 };
  expect(diedAt(interruption, leftAt && leftAt * 1000, 200_000)).toBe(from && from * 1000);
});
