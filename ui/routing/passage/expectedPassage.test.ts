import { beforeEach, expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { type BoatPosition, useBoat } from '../../core/session/useBoat';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { CORUNNA, USHANT } from './biscayForTests';
import { expectedPassage } from './expectedPassage';
import { useWayAhead } from './useWayAhead';

const now = Date.now();
const berth = { ...USHANT, source: 'device', accuracyM: 20 } as const;

beforeEach(() => useBoat.setState({ position: null, newest: null }));

/** From Ushant to Corunna, 307 miles, at 6 knots. */
function planToLeave(hoursAgo: number) {
  const waypoints = [USHANT, CORUNNA].map((place, i) => ({ ...place, id: `w${i}` }));
  useUserRoutes
    .getState()
    .importRoute('Biscay', waypoints, { plan: { departureMs: now - hoursAgo * HOUR_MS, speedKn: 6 } });
}

test.each([
  { why: 'without any position', hoursAgo: 25, fixHoursAgo: null, lat: 46 },
  { why: 'whose last position was at the berth', hoursAgo: 25, fixHoursAgo: 26, lat: 46 },
  { why: 'whose position is known', hoursAgo: 25, fixHoursAgo: 0, lat: null },
  { why: 'that hasn’t left yet', hoursAgo: -2, fixHoursAgo: null, lat: null },
  { why: 'that has arrived by now', hoursAgo: 60, fixHoursAgo: null, lat: null },
])('a boat $why should be at $lat° N if she left as planned', ({ hoursAgo, fixHoursAgo, lat }) => {
  planToLeave(hoursAgo);
  const position: BoatPosition | null =
    fixHoursAgo === null ? null : { ...berth, at: now - fixHoursAgo * HOUR_MS };
  useBoat.setState({ position, newest: position });
  const passage = expectedPassage(now);
  expect(passage?.moments[0]?.lat ?? null).toEqual(lat && expect.closeTo(lat, 0));
});

test('the same holds for one that lay on her way, from there', () => {
  planToLeave(10);
  const waypoints = activePassage(useUserRoutes.getState())?.waypoints ?? [];
  const legs = [[{ lat: 46, lng: -7 }, CORUNNA]];
  useWayAhead.setState({ waypoints, ahead: { legs, firstLeg: 0, isFromBoat: true, isUnderWay: false } });
  expect(expectedPassage(now)?.moments[0]?.lat).toBeCloseTo(45.1, 1);
});
