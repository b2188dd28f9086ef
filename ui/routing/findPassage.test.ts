import { expect, test } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';
import { ensureLandLoaded } from '../geo/land/loadLand';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { findPassage } from './findPassage';
import { CRUISER_TASK, START, weatherOf } from './router/passagesForTests';

test('a storm that the grid of the search flattens is gone round all the same', async () => {
  stubStorage();
  await ensureLandLoaded();
  const way = [
    { lat: 44, lng: -25 },
    { lat: 44, lng: -17 },
  ];
  const stormWith = (maxKn: number) => (lat: number, lng: number) =>
    14 + (maxKn - 14) * Math.exp(-(((lat - 44) / 0.8) ** 2) - ((lng + 21) / 1.1) ** 2);
  const grid = { rows: 41, columns: 61, firstLat: 39, firstLng: -28.5, latStep: 0.25, lngStep: 0.25 };
  const windV = Float32Array.from({ length: grid.rows * grid.columns }, (_, node) => {
    const [row, column] = [Math.floor(node / grid.columns), node % grid.columns];
    return -stormWith(42)(39 + row / 4, -28.5 + column / 4) / 1.94384; // from the north, in metres a second
  });
  const fields = { windU: new Float32Array(windV.length), windV };
  const timeSteps = Array.from({ length: 9 }, (_, i) => ({
    referenceTime: START,
    forecastHour: 12 * i,
    grid,
    fields,
  }));
  useGribStack.setState({ gribFile: { filename: 'storm.grb2', parameters: [], timeSteps } });

  const flattened = weatherOf((lat, lng) => ({ speed: stormWith(28)(lat, lng), direction: 0 }), 96);
  const weather = {
    grid: flattened,
    legs: [[way]],
    source: 'grib' as const,
    fetchedAt: START,
  };
  const config = { ...CRUISER_TASK.config, objective: 'fastest' as const };
  const found = await findPassage({ ...CRUISER_TASK, config, legs: [[way]] }, weather, {});
  expect(found?.isPartialRoute).toBeUndefined();
  expect(found?.optimizedRoute.maxWind).toBeLessThan(35);
  expect(found?.directRoute.maxWind).toBeGreaterThan(40);
});

test('the sea after the end of its forecast is unknown, also if the last step of the search began before', async () => {
  stubStorage();
  await ensureLandLoaded();
  const way = [
    { lat: 44, lng: -20 },
    { lat: 44, lng: -19.2 },
  ];
  const grid = { rows: 3, columns: 3, firstLat: 43, firstLng: -21, latStep: 1, lngStep: 1 };
  const timeSteps = Array.from({ length: 24 }, (_, hour) => ({
    referenceTime: START,
    forecastHour: hour,
    grid,
    fields: {
      windU: new Float32Array(9),
      windV: new Float32Array(9).fill(-7),
      ...(hour <= 3 && { waveHeight: new Float32Array(9).fill(1) }),
    },
  }));
  useGribStack.setState({ gribFile: { filename: 'short sea.grb2', parameters: [], timeSteps } });
  const calm = weatherOf(() => ({ speed: 14, direction: 0 }), 24);
  const weather = {
    grid: calm,
    legs: [[way]],
    source: 'grib' as const,
    fetchedAt: START,
  };
  const found = await findPassage({ ...CRUISER_TASK, legs: [[way]] }, weather, {});
  const { totalTimeHours = 0, seaUnknownHours = 0 } = found?.optimizedRoute ?? {};
  expect(totalTimeHours).toBeGreaterThan(5);
  expect(seaUnknownHours).toBeCloseTo(totalTimeHours - 4, 1); // its last hour is known to the end
});
