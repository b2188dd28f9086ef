import { expect, test } from 'vitest';
import type { RoutedRoute } from '../isochroneResult';
import { joined } from './computePassage';

const leg = (totalTimeHours: number, unknown: Partial<RoutedRoute>) =>
  ({ points: [{}, {}], totalTimeHours, totalDistanceNm: 60, ...unknown }) as RoutedRoute;

test('legs through unknown wind or sea stay unknown in the whole passage, and out of its mean', () => {
  const whole = joined([
    leg(10, { meanWind: 20 }),
    leg(10, { meanWind: 10, windUnknownHours: 5 }),
    leg(10, { windUnknownHours: 10, seaUnknownHours: 10 }),
  ]);
  expect(whole).toMatchObject({ meanWind: 250 / 15, windUnknownHours: 15, seaUnknownHours: 10 });
});

test('a leg through a storm isn’t made up for by a calm one', () => {
  const [calm, storm] = [leg(100, { safetyScore: 100 }), leg(2, { safetyScore: 20 })];
  expect(joined([calm, { ...storm, totalDistanceNm: 1 }]).safetyScore).toBe(20);
});
