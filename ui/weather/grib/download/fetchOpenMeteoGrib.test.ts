import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { airAt, seaAt } from '../../../../tools/standins/atmosphere';
import type { StandInServer } from '../../../../tools/standins/server';
import { openPageWithStandins } from '../../../../tools/standins/testPage';
import { type GribTimeStep, gribBounds, gribNodeAt, gribStepValidTimeMs } from '../decode/gribFile';
import { openMeteoGridPoints } from './openMeteoGrid';

/**
 * Filled in `beforeEach`, since a static import would keep one copy of the module for all tests.
 * Only the types are taken statically.
 */
let standins: StandInServer;
let fetchOpenMeteoGrib: typeof import('./fetchOpenMeteoGrib')['fetchOpenMeteoGrib'];
let describeOpenMeteoGrid: typeof import('./fetchOpenMeteoGrib')['describeOpenMeteoGrid'];
let problems: typeof import('../../../core/store/problems')['useProblems'];

beforeEach(async () => {
  // Must come before the imports below: they then load new copies, with an empty cache and no
  // reported problems.
  vi.resetModules();
  standins = await openPageWithStandins();
  ({ fetchOpenMeteoGrib, describeOpenMeteoGrid } = await import('./fetchOpenMeteoGrib'));
  // Also imported after the reset, so this is the same store that the new download module reports
  // to.
  ({ useProblems: problems } = await import('../../../core/store/problems'));
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await standins.close();
});

const atlantic = { south: 40, west: -20, north: 50, east: -10 };
/**
 * East is 183 and not -177, which keeps east greater than west across the date line.
 */
const fiji = { south: -19, west: 178, north: -17, east: 183 };

test('every fourth node of a large grid is fetched, and every node of a small one', () => {
  // The 111 points need two batches, and each batch is sent to the weather and the marine service:
  // 4 requests.
  expect(describeOpenMeteoGrid(atlantic)).toEqual({ points: 111, resolution: 0.5, requests: 4 }); // a quarter of 21 × 21
  const small = { south: 40, west: -20, north: 42, east: -18 };
  expect(openMeteoGridPoints(small, () => false)).toHaveLength(81); // 9 × 9
});

test('every node has the weather of its place, also between the fetched points', async () => {
  const { timeSteps, parameters } = await fetchOpenMeteoGrib(atlantic, undefined, { forecastDays: 2 });
  expect(timeSteps).toHaveLength(2 * 24);
  expect(parameters).toContain('current_speed');
  // Hour 30 lies in the second day, so a mistake in joining the days would show.
  const step = timeSteps[30] as GribTimeStep;
  expect(gribBounds(step)).toEqual(atlantic);
  const time = gribStepValidTimeMs(step);
  let worst = { pressure: 0, wind: 0, waves: 0 };
  for (let i = 0; i < 21 * 21; i++) {
    // Nodes are counted row by row: 25 is row 1, column 4.
    const node = gribNodeAt(step, Math.floor(i / 21), i % 21);
    const air = airAt(node.lat, node.lng, time, { aheadH: 0, depth: 1 });
    const sea = seaAt(node.lat, node.lng, time);
    worst = {
      pressure: Math.max(worst.pressure, Math.abs((node.pressure as number) - air.pressureHpa)),
      wind: Math.max(worst.wind, Math.abs((node.windSpeed as number) - air.windKn)),
      waves: Math.max(worst.waves, Math.abs((node.waveHeight as number) - (sea?.waveM ?? 0))),
    };
  }
  // The limits leave room for interpolation, since only about a quarter of the nodes were fetched.
  expect(worst.pressure).toBeLessThan(0.5);
  expect(worst.wind).toBeLessThan(2);
  expect(worst.waves).toBeLessThan(0.3);
});

test('inland nodes are not fetched and have no weather', async () => {
  // The west of France: sea to 2 degrees west, land to 2 degrees east.
  const { timeSteps } = await fetchOpenMeteoGrib({ south: 46.5, west: -3, north: 47, east: 2 }, undefined, {
    forecastDays: 1,
  });
  // The points asked for are counted by the latitudes in the first request's address.
  const askedPoints = /latitude=([^&]*)/.exec(standins.requests[0]?.path ?? '')?.[1]?.split(',');
  expect(askedPoints?.length).toBeLessThan(40); // of 63 nodes
  const [step] = timeSteps as [GribTimeStep];
  expect(gribNodeAt(step, 1, 0).windSpeed).toBeGreaterThanOrEqual(0);
  // Row 1 and column 20 are 46.75° N, 2° E. `toEqual` ignores undefined properties, so the node
  // may have the weather keys but no values.
  expect(gribNodeAt(step, 1, 20)).toEqual({ lat: 46.75, lng: 2 });
});

test('an area across 180 degrees is one grid, and is cached', async () => {
  const grib = await fetchOpenMeteoGrib(fiji, undefined, { forecastDays: 1 });
  expect(gribBounds(grib.timeSteps[0] as GribTimeStep)).toEqual(fiji);
  const requestsBefore = standins.requests.length;
  // `toBe` demands the very same object. The file name isn't part of the cache's key, so another
  // name still finds the entry.
  expect(await fetchOpenMeteoGrib(fiji, undefined, { forecastDays: 1, filename: 'again' })).toBe(grib);
  expect(standins.requests).toHaveLength(requestsBefore);
});

test('a forecast without waves is reported, and not cached', async () => {
  // Fails one time only, so the second download below gets its waves.
  standins.setFaults({ openMeteoMarine: { status: 500, times: 1 } });
  const windOnly = await fetchOpenMeteoGrib(fiji, undefined, { forecastDays: 1 });
  expect(windOnly.parameters).toEqual(['wind_u', 'wind_v', 'wind_gust', 'pressure']);
  expect(problems.getState().problems.map(({ id }) => id)).toEqual(['grib-marine']);
  // The same area and days as before: waves can appear only if the incomplete file was not kept.
  const completeFile = await fetchOpenMeteoGrib(fiji, undefined, { forecastDays: 1 });
  expect(completeFile.parameters).toContain('wave_height');
});

test('a cancelled fetch is not cached', async () => {
  const cancel = new AbortController();
  // Aborts at the first progress report, while the download is still running.
  const options = { forecastDays: 1, onProgress: () => cancel.abort() };
  const fetching = fetchOpenMeteoGrib(fiji, cancel.signal, options);
  await expect(fetching).rejects.toThrow('abort');
  const requestsBefore = standins.requests.length;
  await fetchOpenMeteoGrib(fiji, undefined, { forecastDays: 1 });
  // A cached file would have been returned without a request.
  expect(standins.requests.length).toBeGreaterThan(requestsBefore);
});
