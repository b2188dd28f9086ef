/*
 * Moves a boat along a route across 180°, whose first leg, 0.15° long, counts as completed from
 * 179.9425° on.
 */
import { expect, test } from 'vitest';
import { nextWaypointIndex } from './nextWaypointIndex';

test('a waypoint counts as reached after 95 % of the leg to it, also across 180°', () => {
  const route = [179.8, 179.95, -179.9].map((lng) => ({ lat: 0, lng }));
  const next = (lng: number) => nextWaypointIndex(route, { lat: 0.01, lng });
  expect([179.7, 179.9, 179.949, 179.99, -179.5].map(next)).toEqual([0, 1, 2, 2, 2]);
});
