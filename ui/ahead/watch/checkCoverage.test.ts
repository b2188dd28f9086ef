import { expect, test } from 'vitest';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { RouteFindings } from '../danger/useRouteWatch';
import { isFullyChecked } from './checkCoverage';

const NOON = 20_000 * DAY_MS + 12 * HOUR_MS;

test.each([
  { why: 'with known weather until its arrival', days: 2, change: {}, hoursLater: 1, expected: true },
  { why: 'that ends beyond the forecast', days: 10, change: {}, hoursLater: 1, expected: false },
  { why: 'with unknown hours', days: 2, change: { unknown: [{}] }, hoursLater: 1, expected: false },
  {
    why: 'that begins beyond the forecast',
    days: 2,
    change: { isTooEarly: true },
    hoursLater: 1,
    expected: false,
  },
  { why: 'that was last checked yesterday', days: 2, change: {}, hoursLater: 25, expected: false },
])('a passage $why is fully checked: $expected', ({ days, change, hoursLater, expected }) => {
  const passage = { arrivalMs: NOON + days * DAY_MS };
  const findings = { passage, checkedAt: NOON, unknown: [], isTooEarly: false, ...change };
  expect(isFullyChecked(findings as unknown as RouteFindings, NOON + hoursLater * HOUR_MS)).toBe(expected);
});
