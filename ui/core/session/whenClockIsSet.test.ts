import { expect, test } from 'vitest';
import { byNewClock } from './whenClockIsSet';

const HOUR_MS = 3_600_000;
const now = 10 * HOUR_MS;

test.each([
  { why: 'noted twenty minutes before it was set back', at: now + HOUR_MS - 20 * 60_000, byMs: -HOUR_MS },
  { why: 'noted twenty minutes before it was set forward', at: now - HOUR_MS - 20 * 60_000, byMs: HOUR_MS },
])('by the new clock, what was $why is twenty minutes old', ({ at, byMs }) => {
  expect(now - byNewClock(at, byMs, now)).toBe(20 * 60_000);
});

test('what was noted since the clock was set keeps its time', () => {
  expect(byNewClock(now - 5000, -HOUR_MS, now)).toBe(now - 5000);
});
