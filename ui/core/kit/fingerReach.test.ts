import { expect, test } from 'vitest';
import { awayFrom } from './fingerReach';

/** 24 px wide and 60 px high, with its middle at 112, 130. */
const box = { x: 100, y: 100, left: 100, top: 100, right: 124, bottom: 160, width: 24, height: 60 };

test.each([
  { why: 'on it', x: 110, y: 150, away: 0 },
  { why: 'beside it, within a finger', x: 134, y: 130, away: 10 },
  { why: 'just beyond that', x: 135, y: 130, away: Number.POSITIVE_INFINITY },
  { why: 'above it: it is high enough for a finger', x: 112, y: 99, away: Number.POSITIVE_INFINITY },
])('a finger $why', ({ x, y, away }) => expect(awayFrom(box, x, y)).toBe(away));
