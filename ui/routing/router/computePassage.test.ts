import { expect, test } from 'vitest';
import type { RoutedRoute } from '../isochroneResult';
import { joinRoutes } from './computePassage';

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
  const calm = leg(100, { safetyScore: 100 });
  const storm = leg(2, { safetyScore: 20, totalDistanceNm: 1 });
  expect(joinRoutes([calm, storm]).safetyScore).toBe(20);
});
