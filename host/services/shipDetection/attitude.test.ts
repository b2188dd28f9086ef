/*
 * Checks that `attitudeAt` interpolates the heading through north, extrapolates it for a short
 * time, and gives null when no report is close enough.
 */
import { expect, test } from 'vitest';
import { attitudeAt } from './attitude';

/** Reports of a boat that turns by 10° a second, through north. */
const TURNING = [350, 0, 10].map((headingDeg, i) => ({ timeMs: 1000 * i, headingDeg, heelDeg: 12 }));

// At 500 ms, half of the 10° turn is added to 350°. At 2600 ms, the turn from 0° to 10° is
// continued to 1.6 intervals, which gives 16°.
test.each([
  { why: 'between two reports', timeMs: 500, headingDeg: 355 },
  { why: 'after the last report', timeMs: 2600, headingDeg: 16 },
  { why: 'long before the first report', timeMs: -9000, headingDeg: null },
  { why: 'long after the last report', timeMs: 9000, headingDeg: null },
])('the heading $why is $headingDeg', ({ timeMs, headingDeg }) => {
  expect(attitudeAt(TURNING, timeMs)).toMatchObject({ timeMs, headingDeg });
});

test('there is no heading while the compass is silent, and its next report gives one at once', () => {
  const silent = { timeMs: 3000, headingDeg: null, heelDeg: 12 };
  expect(attitudeAt([...TURNING, silent], 3000)).toEqual(silent);
  // With no earlier heading to interpolate from, the new report's 20° is taken unchanged.
  expect(attitudeAt([silent, { ...silent, timeMs: 4000, headingDeg: 20 }], 4100).headingDeg).toBe(20);
  expect(attitudeAt([], 0)).toEqual({ timeMs: 0, headingDeg: null, heelDeg: null });
});
