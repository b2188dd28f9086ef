import { afterEach, beforeEach, expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { useUserRoutes } from '../routes/useUserRoutes';
import { closedOnWay } from './closedOnWay';
import { closedLegsOf, useClosedStretches, watchClosedStretches } from './useClosedLegs';

const ROSCOFF = { id: 'a', lat: 48.7, lng: -3.9 };
const LORIENT = { id: 'b', lat: 47.6, lng: -3.4 };
const BISCAY = { id: 'c', lat: 45, lng: -6 };

let stopWatching = () => {};
beforeEach(() => {
  useUserRoutes.setState({ routes: [], activeRouteId: null });
});
afterEach(() => stopWatching());

const closedLegsAt = (index: number) => {
  const route = useUserRoutes.getState().routes[index];
  return closedLegsOf(route?.waypoints ?? [], useClosedStretches.getState().closedOn, []);
};
const crossingLegs = (index: number) => closedLegsAt(index).crossing.map(({ legIndex }) => legIndex);
/** Resolves when all legs of a route have been checked. */
const routeChecked = (index: number) =>
  new Promise<void>((resolve) => {
    const resolveIfChecked = () => {
      if (!closedLegsAt(index).isChecking) resolve();
    };
    useClosedStretches.subscribe(resolveIfChecked);
    resolveIfChecked();
  });

test('the legs of all routes are checked at the start, later only changed legs, while the results of the other legs stay', async () => {
  const { importRoute, reorderWaypoints, moveWaypoint } = useUserRoutes.getState();
  importRoute('Clear', [LORIENT, BISCAY]);
  const id = importRoute('Over Brittany', [ROSCOFF, LORIENT, BISCAY]);
  expect(closedLegsAt(1)).toMatchObject({ crossing: [], isChecking: true });
  stopWatching = watchClosedStretches();
  await Promise.all([routeChecked(0), routeChecked(1)]);
  expect([crossingLegs(0), crossingLegs(1)]).toEqual([[], [0]]);

  moveWaypoint(id, 'c', 44.5, -7);
  expect(closedLegsAt(1).isChecking).toBe(true);
  expect(crossingLegs(1)).toEqual([0]);
  reorderWaypoints(id, 0, 2); // Lorient, the high seas, Roscoff
  await routeChecked(1);
  expect(crossingLegs(1)).toEqual([1]);
});

test('the first route of a newcomer is checked, and so is the next one', async () => {
  stopWatching = watchClosedStretches();
  await useClosedStretches.getState().update();
  for (const index of [0, 1]) {
    useUserRoutes.getState().importRoute('Over Brittany', [{ ...ROSCOFF }, { ...LORIENT }]);
    await routeChecked(index);
    expect(crossingLegs(index)).toEqual([0]);
  }
});

test('a closed leg counts as affected while no way round it is known, or if that way ends on a reef', () => {
  const stretches = () => [{ from: 0.1, to: 0.8 }];
  const way = { legIndex: 0, points: [], safeDistanceNm: 9, directDistanceNm: 8 };
  const affected = (status: 'success' | 'error', points: LatLng[] = []) => {
    const closed = closedOnWay(points).map((part) => ({ ...part, legIndex: 0 }));
    return closedLegsOf([ROSCOFF, LORIENT], stretches, [{ ...way, status, points, closed }]).affected;
  };
  expect(affected('success')).toEqual([]);
  expect(affected('error')).toHaveLength(1);
  const ontoTheGoodwinSands = [
    { lat: 51.35, lng: 1.65 },
    { lat: 51.2403, lng: 1.5795 },
  ];
  const [reached] = affected('success', ontoTheGoodwinSands);
  expect(reached).toMatchObject({ stretches: [{ danger: { name: 'the Goodwin Sands' } }] });
  expect(reached?.stretches[0]?.from).toBeCloseTo(0.83, 2);
  expect(reached?.stretches[0]?.to).toBeCloseTo(1, 2);
});
