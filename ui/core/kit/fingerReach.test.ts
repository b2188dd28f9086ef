/*
 * Checks which taps near a control count as hits, and at what distance.
 */
import { expect, test } from 'vitest';
import { touchDistance } from './fingerReach';

/** 24 px wide and 60 px high, with its centre at 112, 130. */
const box = { x: 100, y: 100, left: 100, top: 100, right: 124, bottom: 160, width: 24, height: 60 };

// Across, the target is 44 px round the centre, x 90 to 134, so 135 misses. The height of 60 px
// exceeds 44, so nothing is added above.
test.each([
  { why: 'on a control', x: 110, y: 150, distancePx: 0 },
  { why: 'beside a narrow control, within 44 px', x: 134, y: 130, distancePx: 10 },
  { why: 'farther away', x: 135, y: 130, distancePx: Number.POSITIVE_INFINITY },
  { why: 'above a control that is high enough', x: 112, y: 99, distancePx: Number.POSITIVE_INFINITY },
])('a tap $why has the distance $distancePx (infinite: it misses)', ({ x, y, distancePx }) =>
  expect(touchDistance(box, x, y)).toBe(distancePx),
);
