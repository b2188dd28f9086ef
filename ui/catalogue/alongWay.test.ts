/*
 * Checks the search for harbours along a way and the choice of stopovers on small ways whose
 * results can be reckoned by hand: near the equator a degree is about 60 miles. The last test
 * measures by water with wayToHarbour, the others in straight lines.
 */
import { beforeAll, expect, test } from 'vitest';
import { haversineNm, type LatLng } from '../../common/sphere';
import { countryOf, type DESTINATIONS } from '../countries/destinations';
import { ensureLandLoaded } from '../geo/land/loadLand';
import { wayToHarbour } from '../harbours/nearWay/wayToHarbour';
import { findPOIsAlongRoute } from './findPOIsAlongRoute';
import { findPortsOfEntryAlong, planStopovers } from './planStopovers';

const place = (lat: number, lng: number) => ({ lat, lng });

beforeAll(ensureLandLoaded);

test('the distance of a harbour is that to the nearest leg, also across 180° and near the pole', () => {
  // The first place lies 0.1° east of the last leg, so about 6 miles away. The second is 0.6°, or
  // 36 miles, north of the first leg and already too far.
  const way = [place(0, 179), place(0, -179), place(1, -179)];
  const [nearest, ...others] = findPOIsAlongRoute(
    [way],
    [place(0.4, -178.9), place(0.6, 179.5), place(2, 179.5)],
  );
  expect(others).toEqual([]);
  expect(nearest?.distanceNm).toBeCloseTo(6, 1);
  const north = findPOIsAlongRoute([[place(78, 0), place(78, 1)]], [place(78, 3), place(78, 4)]); // 25 and 37 miles east of its end
  expect(north.map(({ place }) => place.lng)).toEqual([3]);
});

const straightDistanceNm = async (from: LatLng, to: LatLng) =>
  haversineNm(from.lat, from.lng, to.lat, to.lng);
const country = countryOf('panama') as (typeof DESTINATIONS)[number];
const port = (name: string, lat: number, lng: number) => ({ name, lat, lng, country });

test('stops are spaced as evenly as the ports allow, none at the ends', async () => {
  const way = [place(0, 0), place(0, 0.6), place(0, 4.4), place(0, 5)]; // 300 miles, two stops: best at 100 and 200
  // Along the way, a lies at 90 miles, b at 108 and c at 192, so b is closer to the ideal 100 than
  // a. The port "far" is 120 miles off, and "beyond" 48 miles past the end.
  const ports = [
    port('c', 0, 3.2),
    port('departure', 0, 0),
    port('a', 0, 1.5),
    port('b', 0.2, 1.8),
    port('far', 2, 2.5),
    port('beyond', 0, 5.8),
  ];
  expect(findPortsOfEntryAlong(way, ports).map((candidate) => candidate.port.name)).toEqual(['a', 'b', 'c']);
  // At 5 knots a day makes 120 miles, so 300 miles do not fit into two days.
  const plan = await planStopovers(way, ports, { speedKn: 5 }, straightDistanceNm);
  expect(plan.suggestedStops.map((stop) => stop.port.name)).toEqual(['b', 'c']);
  expect(plan.suggestedStops.map(({ legDay }) => legDay)).toEqual([1, 2]);
  expect(plan.totalDistance).toBe(300);
  expect(plan.longestLegNm).toBeGreaterThanOrEqual(100); // three legs share 300 miles
  expect((await planStopovers(way, ports, { maxDailyNm: 301 }, straightDistanceNm)).suggestedStops).toEqual(
    [],
  );
});

test('a port on the other side of land is no stop: Balboa on the way past Colón', async () => {
  const balboa = port('Balboa', 8.96, -79.56);
  // Balboa is some 32 miles from the way in a straight line, so it passes the first search. Only
  // the distance by water rules it out.
  const way = [place(10, -77), place(9.5, -79.6), place(9.5, -81)];
  expect(findPortsOfEntryAlong(way, [balboa])).toHaveLength(1);
  const milesByWater = async (from: LatLng, to: LatLng) => (await wayToHarbour(to, from))?.distanceNm ?? null;
  const plan = await planStopovers(way, [balboa], {}, milesByWater);
  expect(plan.suggestedStops).toEqual([]);
});
