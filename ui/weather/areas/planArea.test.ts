import { beforeAll, expect, test } from 'vitest';
import { isLand } from '../../geo/land/landTest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { forecastGridStep, planForecastGrid } from './planForecastGrid';

beforeAll(ensureLandLoaded);

test('an area has at least eight steps across its shorter side', () => {
  expect(forecastGridStep({ south: 0, west: 0, north: 20, east: 40 })).toBe(2);
  expect(forecastGridStep({ south: 0, west: 0, north: 0.2, east: 1 })).toBe(0.05);
});

test.each([
  {
    area: 'from Brest to A Coruña',
    box: { south: 41.4, west: -10.4, north: 50.4, east: -2.5 },
    stepDeg: 0.5,
  },
  { area: 'of the North Atlantic', box: { south: 10, west: -80, north: 60, east: 0 }, stepDeg: 6 },
])('the grid $area leaves out land and costs no more than the service gives', ({ box, stepDeg }) => {
  const plan = planForecastGrid(box, isLand);
  expect(plan.stepDeg).toBe(stepDeg);
  expect(plan.points.length).toBeLessThanOrEqual(250);
  expect(plan.points.some(({ lat, lng }) => isLand(lat, lng))).toBe(false);
});
