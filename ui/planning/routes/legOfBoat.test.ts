import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { destinationPointNm, haversineNm, initialBearingDeg, placeOnLeg } from '../../../common/sphere';
import { nextWaypointOf } from './legOfBoat';

/** The ways of the passage catalogue, as routes. */
const routes = (
  JSON.parse(readFileSync('data/passages.json', 'utf8')) as {
    passages: { variants: { waypoints: [number, number][] }[] }[];
  }
).passages.flatMap(({ variants }) =>
  variants.map(({ waypoints }) => ({
    waypoints: waypoints.map(([lat, lng], i) => ({ id: `${i}`, lat, lng })),
  })),
);

test.each([
  { offNm: 0, wrong: 0 },
  { offNm: 6, wrong: 0.001 },
  // In a narrow bend the next leg can be nearer.
  { offNm: 20, wrong: 0.02 },
])('the next waypoint of a boat $offNm miles beside a leg is its end', ({ offNm, wrong }) => {
  const found = { right: 0, wrong: 0 };
  for (const route of routes) {
    for (const [i, to] of route.waypoints.entries()) {
      const from = route.waypoints[i - 1];
      if (!from || haversineNm(from.lat, from.lng, to.lat, to.lng) < 30) continue;
      for (const [part, side] of [0.2, 0.8].flatMap((p) => [90, -90].map((s) => [p, s] as const))) {
        const { lat, lng } = placeOnLeg(from, to, part);
        const course = initialBearingDeg(lat, lng, to.lat, to.lng);
        const [boatLat, boatLng] = destinationPointNm(lat, lng, course + side, offNm);
        found[nextWaypointOf(route, { lat: boatLat, lng: boatLng, course }) === i ? 'right' : 'wrong']++;
      }
    }
  }
  expect(found.right).toBeGreaterThan(5000);
  expect(found.wrong / found.right).toBeLessThanOrEqual(wrong);
});

test('a boat on her way to the route is heading for its first waypoint, also across 180°', () => {
  const waypoints = [179.8, 179.95, -179.9].map((lng) => ({ id: `${lng}`, lat: 0, lng }));
  const next = (lng: number) => nextWaypointOf({ waypoints }, { lat: 0.01, lng, course: null });
  expect([179.7, 179.9, 179.99, -179.5].map(next)).toEqual([0, 1, 2, 2]);
});
