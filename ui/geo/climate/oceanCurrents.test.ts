/*
 * Checks the hand-drawn table of currents and the functions that read it: the flow along an axis,
 * the months of a current, the estimated velocity of the water and the search along a route. The
 * cases use the real table, so an edit to an axis, a speed or the months there can change the
 * values expected here.
 */
import { expect, test } from 'vitest';
import { initialBearingDeg } from '../../../common/sphere';
import { currentAt, isCurrentActive, nearbyOceanCurrents, OCEAN_CURRENTS } from './oceanCurrents';

const noWind = { eastKn: 0, northKn: 0 };
const byId = (id: string) => OCEAN_CURRENTS.filter((current) => current.id === id);

test.each([
  ['gulf-stream', 'N'],
  ['humboldt-current', 'N'],
  ['north-equatorial-current-atl', 'W'],
  ['north-equatorial-current-pac', 'W'],
  ['south-equatorial-current-pac', 'W'],
  ['equatorial-countercurrent-pac', 'E'],
  ['antarctic-circumpolar', 'E'],
])('%s sets %s', (id, towards) => {
  const [from, to] = byId(id)[0]?.points ?? [];
  if (!from || !to) throw new Error(`no axis of ${id}`);
  // Rounds the bearing of the axis's first segment to a quarter turn; the remainder folds a
  // bearing just west of north, such as 350° (3.9, rounded to 4), back to N.
  const sector = 'NESW'[Math.round(initialBearingDeg(...from, ...to) / 90) % 4];
  expect(sector).toBe(towards);
});

test.each([
  ['somali-current', 7, true],
  ['somali-current', 1, false],
  ['ne-monsoon-drift', 12, true],
  ['ne-monsoon-drift', 7, false],
  ['gulf-stream', 4, true],
])('%s runs in month %i: %s', (id, month, active) =>
  expect(byId(id).some((current) => isCurrentActive(current, month))).toBe(active),
);

test.each([
  { where: 'in the Gulf Stream', at: [27.5, -79.5], east: 0.44, north: 2.46 },
  { where: 'on the date line', at: [15, 180], east: -0.8, north: 0 },
  {
    where: 'in the Antarctic current, midway between two points of its axis',
    at: [-50, -15],
    east: 1.2,
    north: 0,
  },
  { where: 'far from the axis of any ocean current', at: [30, -45], east: 0, north: 0 },
])('the current $where', ({ at: [lat = 0, lng = 0], east, north }) => {
  // Without wind, a position on an axis gets the current's full speed: the Gulf Stream's 2.5 kn,
  // along a segment of 1° east and 5° north, split into 0.44 and 2.46.
  const drift = currentAt(lat, lng, 1, noWind);
  expect(drift.eastKn).toBeCloseTo(east, 1);
  expect(drift.northKn).toBeCloseTo(north, 1);
});

test('far from the axes of the ocean currents, the water drifts with the wind', () => {
  expect(currentAt(30, -45, 1, { eastKn: 10, northKn: -5 })).toEqual({ eastKn: 0.2, northKn: -0.1 });
});

test('the currents near a route are those of the month within 5° of a waypoint, also across 180°', () => {
  const idsNear = (lat: number, lng: number, month: number) =>
    nearbyOceanCurrents([{ lat, lng }], month).map(({ id }) => id);
  expect(idsNear(27.5, -79.5, 4)).toContain('gulf-stream');
  expect(idsNear(10, 52, 7)).toContain('somali-current');
  expect(idsNear(10, 52, 1)).not.toContain('somali-current');
  expect(idsNear(15, -179.9, 4)).toEqual(idsNear(15, 180.1, 4));
  // Keeps the comparison above from passing with two empty lists.
  expect(idsNear(15, -179.9, 4)).not.toEqual([]);
});
