import { expect, test } from 'vitest';
import { lostRoute, withRouteBack } from './lostRoute';
import { newRoute, type UserRoute } from './userRoute';

const waypoints = [46, 45, 44].map((lat) => ({ id: `wp-${lat}`, lat, lng: -5 }));
const first = newRoute([], 1, 'First', waypoints);
const second = newRoute([first], 2, 'Second', waypoints);
const before = { routes: [first, second], activeRouteId: first.id };
const cut: UserRoute = { ...first, waypoints: waypoints.slice(1) };

test.each([
  ['a deleted route', { routes: [second], activeRouteId: null }, undefined],
  ['a removed waypoint', { routes: [cut, second], activeRouteId: first.id }, 1],
  ['an emptied route', { routes: [{ ...first, waypoints: [] }, second], activeRouteId: first.id }, 3],
])('%s comes back in its place, and other routes keep what changed since', (_, now, waypointsLost) => {
  const lost = lostRoute(before, now);
  expect(lost).toMatchObject({ route: first, waypointsLost });
  const renamed = { ...second, name: 'Renamed' };
  const later = { ...now, routes: now.routes.map((route) => (route === second ? renamed : route)) };
  expect(lost && withRouteBack(later, lost)).toEqual({ routes: [first, renamed], activeRouteId: first.id });
});

test('a waypoint more, or another order, is no loss', () => {
  expect(lostRoute({ routes: [cut, second], activeRouteId: null }, before)).toBeNull();
  expect(lostRoute(before, { ...before, routes: [second, first] })).toBeNull();
});
