import { expect, test } from 'vitest';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { RouteFindings } from '../danger/useRouteWatch';
import { isFullyChecked } from './checkCoverage';

const NOON = 20_000 * DAY_MS + 12 * HOUR_MS;

test.each([
  { why: 'two days away, all of it known', days: 2, change: {}, hoursLater: 1, clears: true },
  { why: 'ten days away, beyond the forecast', days: 10, change: {}, hoursLater: 1, clears: false },
  { why: 'in part unknown', days: 2, change: { unknown: [{}] }, hoursLater: 1, clears: false },
  {
    why: 'that begins beyond the forecast',
    days: 2,
    change: { isTooEarly: true },
    hoursLater: 1,
    clears: false,
  },
  { why: 'that was last checked yesterday', days: 2, change: {}, hoursLater: 25, clears: false },
])('an arrival $why: fully checked is $clears', ({ days, change, hoursLater, clears }) => {
  const passage = { arrivalMs: NOON + days * DAY_MS };
  const findings = { passage, checkedAt: NOON, unknown: [], isTooEarly: false, ...change };
  expect(isFullyChecked(findings as unknown as RouteFindings, NOON + hoursLater * HOUR_MS)).toBe(clears);
});
