import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { destinationPointNm, haversineNm, initialBearingDeg, placeOnLeg } from '../../../common/sphere';
import { TURNING_POINT_ID } from './computedPassage';
import { nextWaypointOf, waypointOfBerth } from './legOfBoat';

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

const CAMARET = { lat: 48.28, lng: -4.59 };
const off = (nm: number) => {
  const [lat, lng] = destinationPointNm(CAMARET.lat, CAMARET.lng, 270, nm);
  return { lat, lng };
};

test.each([
  { boat: 'calls there on the way out', next: 1, index: 1 },
  { boat: 'has reached it on the way out', next: 2, index: 1 },
  { boat: 'calls there on the way back', next: 3, index: 3 },
  { boat: 'has passed the way out of the next harbour', next: 4, berth: off(40), index: 2 },
  { boat: 'lies nearer to it than to the next harbour, whose way in she has passed', next: 3, berth: off(0.1), waypoints: [off(60), CAMARET, off(0.9), off(40)], index: 1 },
  { boat: 'lies nearer to a turning point of the computed way', next: 2, waypoints: [off(60), { ...off(0.3), id: `${TURNING_POINT_ID}1` }, off(0.9)], index: 2 },
  { boat: 'lies in another place', next: 1, berth: off(20), index: -1 },
])('a boat that $boat lies at waypoint $index', ({ next, berth = off(0.3), waypoints = [off(60), CAMARET, off(40), off(0.1), off(60)], index }) => {
  const before = { leg: next - 1, stretch: { sailedNm: 0, unseenNm: 0 } };
  expect(waypointOfBerth(berth, waypoints, before)).toBe(index);
}); // biome-ignore format: a table
