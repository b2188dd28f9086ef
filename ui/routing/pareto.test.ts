import { expect, test } from 'vitest';
import type { RoutedRoute } from './isochroneResult';
import { findKneePoint, matchEtaRoute, paretoFilter, weightSets } from './pareto';

const entry = ([timeHours, score]: readonly [number, number]) => ({
  timeHours,
  safetyScore: score / 2,
  comfortScore: score / 2,
});

test.each([
  {
    routes: 'whose middle route gains most for its time',
    front: [
      [10, 100],
      [12, 130],
      [20, 140],
    ],
    knee: 1,
  },
  {
    routes: 'whose more comfortable routes take too long',
    front: [
      [10, 100],
      [15, 102],
      [16, 150],
    ],
    knee: 0,
  },
  {
    routes: 'with nothing between the fastest and the slowest route',
    front: [
      [10, 100],
      [11, 180],
    ],
    knee: 0,
  },
] as const)('the best compromise of a Pareto front $routes has the index $knee', ({ front, knee }) => {
  expect(findKneePoint(front.map(entry))).toBe(knee);
});

test.each([
  {
    what: 'two routes with the same duration and comfort',
    routes: [
      [10, 100],
      [10.04, 100],
    ],
    kept: [10],
  },
  {
    what: 'a route that is slower and less comfortable',
    routes: [
      [10, 100],
      [10.2, 95],
    ],
    kept: [10],
  },
  {
    what: 'a route that is less comfortable, but hardly slower',
    routes: [
      [10.05, 95],
      [10, 100],
    ],
    kept: [10, 10.05],
  },
] as const)(
  'filtering route variants that include $what keeps those with these hours: $kept',
  ({ routes, kept }) => {
    expect(paretoFilter(routes.map(entry)).map(({ timeHours }) => timeHours)).toEqual(kept);
  },
);

test('three sets of weights range from the fastest passage to the most comfortable one', () => {
  expect(weightSets(3).map(({ progress }) => progress)).toEqual([0.9, 0.6, 0.25]);
});

test('on a route that is slowed down, the boat motors where she would sail too slowly', () => {
  const points = [4, 6, 6].map((boatSpeed) => ({ boatSpeed }));
  const route = { points, totalTimeHours: 10, totalDistanceNm: 50 } as unknown as RoutedRoute;
  expect(matchEtaRoute(route, 10)).toBeNull();
  const slowed = matchEtaRoute(route, 20);
  expect(slowed?.points).toMatchObject([
    { boatSpeed: 2.5, motoring: true }, // under sail she would make only 2 knots
    { boatSpeed: 3, motoring: false },
    { boatSpeed: 3, motoring: false },
  ]);
  expect(slowed).toMatchObject({ totalTimeHours: 20, avgSpeed: 2.5, motoringHours: 10, sailingHours: 10 });
});
