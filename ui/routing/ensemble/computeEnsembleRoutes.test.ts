import { beforeAll, expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { memberWeather } from '../../weather/ensemble/memberWeather';
import { type MemberWinds, placesOver } from '../../weather/ensemble/memberWinds';
import { latticeOver } from '../../weather/passage/lattice';
import { type WeatherGrid, weatherGridFromSummary } from '../../weather/passage/weatherGrid';
import type { IsochroneResult } from '../isochroneResult';
import { computePassage } from '../router/computePassage';
import { CRUISER_TASK } from '../router/passagesForTests';
import { computeEnsembleRoutes, confidenceOf, riskAt } from './computeEnsembleRoutes';

const START = Date.UTC(2026, 5, 1);
const HOURS = 96;
const AREA = { south: 40, west: -20, north: 46, east: -14 };

beforeAll(ensureLandLoaded);

/** Ensemble members with a westerly wind of constant speed, one for each of `speeds`. */
function steadyWinds(speeds: readonly number[], hours = HOURS): MemberWinds {
  const { lattice } = placesOver(AREA);
  const size = lattice.rows * lattice.columns * hours;
  return {
    lattice,
    times: Float64Array.from({ length: hours }, (_, hour) => START + hour * HOUR_MS),
    count: speeds.length,
    members: speeds.map((kn) => ({
      speed: new Float32Array(size).fill(kn),
      direction: new Float32Array(size).fill(270),
    })),
  };
}

const windOnly = (winds: MemberWinds): WeatherGrid =>
  weatherGridFromSummary({
    ...winds.lattice,
    times: winds.times,
    series: { windSpeed: winds.members[0]?.speed, windDirection: winds.members[0]?.direction },
    timeRange: { startMs: START, endMs: START + (HOURS - 1) * HOUR_MS },
  });

const WAY = [
  { lat: 42, lng: -17 },
  { lat: 44, lng: -17 },
];
async function routeMembers(winds: MemberWinds, way = WAY, files?: WeatherGrid) {
  const task = { ...CRUISER_TASK, legs: [[way]] };
  const base = windOnly(steadyWinds([15]));
  const reference = (await computePassage(task, base)) as IsochroneResult;
  const members = {
    modelId: 'm',
    forecastAt: START,
    count: winds.count,
    weatherOf: memberWeather(winds, base, files),
  };
  const options = { signal: new AbortController().signal, onProgress: () => {} };
  return { reference, bundle: await computeEnsembleRoutes(task, reference, members, options) };
}

test('in ensemble members with the same wind as the forecast the passage takes the same time, and the confidence is high', async () => {
  const { reference, bundle } = await routeMembers(steadyWinds([15, 15, 15]));
  expect(bundle?.spread).toMatchObject({ confidence: 'high' });
  expect(bundle?.spread.minTimeHours).toBeCloseTo(reference.optimizedRoute.totalTimeHours, 1);
  expect(bundle?.spread.maxTimeHours).toBeCloseTo(reference.optimizedRoute.totalTimeHours, 1);
});

test('members that all have another wind than the forecast make the passage less sure', async () => {
  const { bundle } = await routeMembers(steadyWinds([6, 6, 6]));
  expect(bundle?.spread).toMatchObject({ confidence: 'medium' });
});

test('each member is routed in its own wind', async () => {
  const { bundle } = await routeMembers(steadyWinds([8, 15, 28]));
  const [light, fair, fresh] = bundle?.routes ?? [];
  expect(light?.totalTimeHours).toBeGreaterThan(1.1 * (fair?.totalTimeHours ?? Infinity));
  expect(fresh?.maxWind).toBeCloseTo(28);
  // One of the three members has more than 25 knots, none more than 35.
  expect(bundle?.riskMetrics[0]).toMatchObject({ pWind25: 1 / 3, pWind35: 0 });
});

test('all members go round a gale that only the sailor’s file tells', async () => {
  const lattice = latticeOver({ south: 42.4, west: -18, north: 43.4, east: -16 }, 0.25);
  const times = Float64Array.of(START, START + 24 * HOUR_MS, START + 48 * HOUR_MS);
  const field = (value: number) => new Float32Array(3 * lattice.rows * lattice.columns).fill(value);
  const series = { windSpeed: field(45), windDirection: field(270) };
  const files = weatherGridFromSummary({ ...lattice, times, series });
  const { reference, bundle } = await routeMembers(steadyWinds([15, 15]), WAY, files);
  expect(bundle?.spread.minTimeHours).toBeGreaterThan(1.2 * reference.optimizedRoute.totalTimeHours);
  expect(Math.max(...(bundle?.routes ?? []).map(({ maxWind }) => maxWind))).toBeLessThan(30);
  expect(Math.max(...(bundle?.riskMetrics ?? []).map(({ pWind35 }) => pWind35))).toBe(1);
});

test('the risk samples of a long passage are fewer than its hours, but include an hour of strong wind', async () => {
  const winds = steadyWinds([15, 15]);
  const nodes = winds.lattice.rows * winds.lattice.columns;
  winds.members[1]?.speed.fill(30, 11 * nodes, 12 * nodes); // for one hour
  const { reference, bundle } = await routeMembers(winds, [
    { lat: 40.2, lng: -17 },
    { lat: 45.8, lng: -17 },
  ]);
  expect(reference.optimizedRoute.track?.length).toBeGreaterThan(45);
  expect(bundle?.riskMetrics.length).toBeLessThan(31);
  expect(Math.max(...(bundle?.riskMetrics ?? []).map(({ pWind25 }) => pWind25))).toBe(0.5);
});

test('if the boat arrives in no member there is no ensemble, and if she arrives in few the confidence is low', async () => {
  expect((await routeMembers(steadyWinds([15, 15], 6))).bundle).toBeNull();
  // The routes are 2 miles apart half-way, and 95 percent of them arrive.
  expect(confidenceOf(2, 0.95)).toBe('high');
  expect(confidenceOf(2, 0.8)).toBe('medium');
  expect(confidenceOf(2, 16 / 31)).toBe('low');
  const { bundle } = await routeMembers({ ...steadyWinds([15, 15, 15, 15]), count: 31 });
  expect(bundle).toMatchObject({ partialCount: 27, spread: { confidence: 'low' } }); // of 31 members only four have a wind
});

test('the probabilities are those among the members with data', () => {
  const place = { lat: 0, lng: 0, time: 0 };
  expect(riskAt(place, [30, null, 40])).toMatchObject({ pWind25: 1, pWind35: 0.5, meanWind: 35 });
  expect(riskAt(place, [null])).toBeNull();
});
