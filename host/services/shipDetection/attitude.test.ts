import { expect, test } from 'vitest';
import { attitudeAt } from './attitude';

/** A boat that turns by 10° a second, through north. */
const TURNING = [350, 0, 10].map((headingDeg, i) => ({ at: 1000 * i, headingDeg, heelDeg: 12 }));

test.each([
  { why: 'between two words of it', at: 500, headingDeg: 355 },
  { why: 'since the last word', at: 2600, headingDeg: 16 },
  { why: 'long ago', at: -9000, headingDeg: null },
  { why: 'when nobody tells any more', at: 9000, headingDeg: null },
])('a picture taken $why has the heading of its own moment', ({ at, headingDeg }) => {
  expect(attitudeAt(TURNING, at)).toMatchObject({ at, headingDeg });
});

test('a compass that falls silent leaves no heading, and a single word of it is enough', () => {
  const silent = { at: 3000, headingDeg: null, heelDeg: 12 };
  expect(attitudeAt([...TURNING, silent], 3000)).toEqual(silent);
  expect(attitudeAt([silent, { ...silent, at: 4000, headingDeg: 20 }], 4100).headingDeg).toBe(20);
  expect(attitudeAt([], 0)).toEqual({ at: 0, headingDeg: null, heelDeg: null });
});
