import { afterEach, beforeEach, expect, test } from 'vitest';
import { useUserRoutes } from '../routes/useUserRoutes';
import { landOnRoute, useLandLegs, watchLegsForLand } from './useLandLegs';

const ROSCOFF = { id: 'a', lat: 48.7, lng: -3.9 };
const LORIENT = { id: 'b', lat: 47.6, lng: -3.4 };
const BISCAY = { id: 'c', lat: 45, lng: -6 };

let stop = () => {};
beforeEach(() => {
  useUserRoutes.setState({ routes: [], activeRouteId: null });
});
afterEach(() => stop());

const onRoute = (index: number) => {
  const route = useUserRoutes.getState().routes[index];
  return landOnRoute(route?.waypoints ?? [], useLandLegs.getState().landOn, []);
};
const crossing = (index: number) => onRoute(index).crossing.map(({ legIndex }) => legIndex);
/** However long the land takes to load. */
const checked = (index: number) =>
  new Promise<void>((resolve) => {
    const look = () => !onRoute(index).isChecking && resolve();
    useLandLegs.subscribe(look);
    look();
  });

test('every route is looked over at the start, and what changes later; what is known stays known meanwhile', async () => {
  const { importRoute, reorderWaypoints, moveWaypoint } = useUserRoutes.getState();
  importRoute('Clear', [LORIENT, BISCAY]);
  const id = importRoute('Over Brittany', [ROSCOFF, LORIENT, BISCAY]);
  expect(onRoute(1)).toMatchObject({ crossing: [], isChecking: true }); // unknown is not clear
  stop = watchLegsForLand();
  await Promise.all([checked(0), checked(1)]);
  expect([crossing(0), crossing(1)]).toEqual([[], [0]]);

  moveWaypoint(id, 'c', 44.5, -7);
  expect(onRoute(1).isChecking).toBe(true);
  expect(crossing(1)).toEqual([0]);
  reorderWaypoints(id, 0, 2); // Lorient, the high seas, Roscoff
  await checked(1);
  expect(crossing(1)).toEqual([1]);
});

test('a leg that is led round land is crossing, but not affected', () => {
  const land = () => [{ from: 0.1, to: 0.8 }];
  const way = { legIndex: 0, points: [], safeDistanceNm: 9, directDistanceNm: 8 };
  const affected = (status: 'success' | 'error') =>
    landOnRoute([ROSCOFF, LORIENT], land, [{ ...way, status }]).affected.length;
  expect([affected('success'), affected('error')]).toEqual([0, 1]);
});
