/*
 * Checks how the figures of consecutive legs are combined into one route, and what a passage
 * reports when the forecast runs out under way. The first three tests pass sketchy legs to
 * `joinRoutes`; the last one runs the whole search through `computePassage`, on weather made up by
 * a function.
 */
import { beforeAll, expect, test } from 'vitest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import type { RoutedRoute } from '../isochroneResult';
import { computePassage, joinRoutes } from './computePassage';
import { ALL_ROUND, CRUISER_TASK, weatherOf } from './passagesForTests';

beforeAll(ensureLandLoaded);

/**
 * The cast hides that most figures are missing. Sums and maxima over those come out as NaN, so a
 * test can only look at figures that it sets itself.
 */
const leg = (totalTimeHours: number, figures: Partial<RoutedRoute>) =>
  ({ points: [{}, {}], totalTimeHours, totalDistanceNm: 60, ...figures }) as RoutedRoute;

test('joined legs add up the hours of unknown wind and waves, and the mean wind is that of the hours with known wind', () => {
  const joined = joinRoutes([
    leg(10, { meanWind: 20 }),
    leg(10, { meanWind: 10, windUnknownHours: 5 }),
    leg(10, { windUnknownHours: 10, seaUnknownHours: 10 }),
  ]);
  // Ten hours of 20 knots and five of 10.
  expect(joined).toMatchObject({ meanWind: 250 / 15, windUnknownHours: 15, seaUnknownHours: 10 });
});

test('the safety of joined legs is that of the worst one, however short', () => {
  // A mean weighted by distance, as for comfort, would give 99: (100 × 60 + 20 × 1) / 61.
  const calm = leg(100, { safetyScore: 100 });
  const storm = leg(2, { safetyScore: 20, totalDistanceNm: 1 });
  expect(joinRoutes([calm, storm]).safetyScore).toBe(20);
});

test('of a danger on several legs the worst place is told', () => {
  const [mild, worst] = [
    { wave: 2.2, period: 4.6, atMs: 1 },
    { wave: 3.5, period: 5, atMs: 2 },
  ];
  // The worst is in the middle, so taking simply the first or the last leg would fail.
  const joined = joinRoutes([mild, worst, mild].map((breakingSea) => leg(10, { dangers: { breakingSea } })));
  expect(joined.dangers).toEqual({ breakingSea: worst });
});

test('where the forecast ends just before the boat reaches a waypoint, that is told, and not bad weather', async () => {
  const [start, waypoint, goal] = [-30, -29, -28].map((lng) => ({ lat: 0, lng }));
  const legs = [[[start, waypoint]], [[waypoint, goal]]] as { lat: number; lng: number }[][][];
  const hoursKnown = 8.5; // she needs 60 / 7
  const weather = weatherOf(() => ({ speed: 12, direction: 0 }), hoursKnown, {
    south: -3,
    north: 3,
    west: -33,
    east: -25,
  });
  // The shortfall is about the whole second leg: a degree of longitude on the equator, 60 miles.
  const result = await computePassage({ ...CRUISER_TASK, polar: ALL_ROUND, legs }, weather);
  expect(result).toMatchObject({ isPartialRoute: true, weatherTruncated: true });
  expect(result?.partialShortfallNm).toBeCloseTo(60, 0);
});
