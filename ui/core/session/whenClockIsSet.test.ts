import { expect, test } from 'vitest';
import { byNewClock } from './whenClockIsSet';

const HOUR_MS = 3_600_000;
const now = 10 * HOUR_MS;

test.each([
  // The old clock was an hour ahead, so twenty minutes ago it showed a time that is still to come.
  { change: 'back', timeMs: now + HOUR_MS - 20 * 60_000, byMs: -HOUR_MS },
  { change: 'forward', timeMs: now - HOUR_MS - 20 * 60_000, byMs: HOUR_MS },
])(
  'when the clock is set $change, a time noted twenty minutes before is converted to twenty minutes ago',
  ({ timeMs, byMs }) => {
    expect(now - byNewClock(timeMs, byMs, now)).toBe(20 * 60_000);
  },
);

test('a time noted after the clock was set stays the same', () => {
  expect(byNewClock(now - 5000, -HOUR_MS, now)).toBe(now - 5000);
});
