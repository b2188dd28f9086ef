import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { RoutedRoute } from '../isochroneResult';
import { limitsForForecast } from './limitsForForecast';
import { CRUISER_TASK, START, weatherOf } from './passagesForTests';

// Ten miles northwards in an hour.
const track = [0, 1].map((hours) => ({ lat: 45 + hours / 6, lng: -20, time: START + hours * HOUR_MS }));
const route = { track } as unknown as RoutedRoute;
const wind = (speed: number) => weatherOf(() => ({ speed, direction: 0 }));
/** Three miles wide, half-way. */
const gale = weatherOf((lat) => ({ speed: Math.abs(lat - 45.08) < 0.025 ? 50 : 20, direction: 0 }));
const safetyLimits = { maxWindKts: 35, maxGustKts: 70, maxWaveM: 4 };
const task = { ...CRUISER_TASK, config: { ...CRUISER_TASK.config, safetyLimits } };

test('a gale between two hours of the way lowers the limit for the wind by as much as the grid has less of it', () => {
  expect(limitsForForecast(route, { forecast: wind(34), grid: wind(20) }, task)).toBeNull();
  expect(limitsForForecast(route, { forecast: gale, grid: wind(20) }, task)).toEqual({
    ...safetyLimits,
    maxWindKts: 14, // 20 kn in the grid were 50 kn, so 14 kn are 35 kn
  });
});
