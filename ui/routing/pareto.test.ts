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
    why: 'gains most for its time',
    front: [
      [10, 100],
      [12, 130],
      [20, 140],
    ],
    knee: 1,
  },
  {
    why: 'would take too long',
    front: [
      [10, 100],
      [15, 102],
      [16, 150],
    ],
    knee: 0,
  },
  {
    why: 'has nothing between fastest and slowest',
    front: [
      [10, 100],
      [11, 180],
    ],
    knee: 0,
  },
] as const)('the knee of a front that $why', ({ front, knee }) => {
  expect(findKneePoint(front.map(entry))).toBe(knee);
});

test.each([
  {
    what: 'one tenth of an hour',
    routes: [
      [10, 100],
      [10.04, 100],
    ],
    kept: [10],
  },
  {
    what: 'a route that costs time and comfort',
    routes: [
      [10, 100],
      [10.2, 95],
    ],
    kept: [10],
  },
  {
    what: 'a route hardly slower',
    routes: [
      [10.05, 95],
      [10, 100],
    ],
    kept: [10, 10.05],
  },
] as const)('filtering the trade-offs with $what', ({ routes, kept }) => {
  expect(paretoFilter(routes.map(entry)).map(({ timeHours }) => timeHours)).toEqual(kept);
});

test('three passes run from the fastest to the most comfortable', () => {
  expect(weightSets(3).map(({ progress }) => progress)).toEqual([0.9, 0.6, 0.25]);
});

test('a route that is slowed down motors where it would sail too slowly', () => {
  const points = [4, 6, 6].map((boatSpeed) => ({ boatSpeed }));
  const route = { points, totalTimeHours: 10, totalDistanceNm: 50 } as unknown as RoutedRoute;
  expect(matchEtaRoute(route, 10)).toBeNull();
  const slowed = matchEtaRoute(route, 20);
  expect(slowed?.points).toMatchObject([
    { boatSpeed: 2.5, motoring: true },
    { boatSpeed: 3, motoring: false },
    { boatSpeed: 3, motoring: false },
  ]);
  expect(slowed).toMatchObject({ totalTimeHours: 20, avgSpeed: 2.5, motoringHours: 10, sailingHours: 10 });
});
