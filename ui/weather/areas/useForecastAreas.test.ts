import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubCaches } from '../../../common/cachesForTests';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';
import { hasWindGaps } from '../passage/lattice';

let standins: StandInServer;
let areas: typeof import('./useForecastAreas');
beforeEach(async () => {
  vi.resetModules();
  vi.stubGlobal('indexedDB', new IDBFactory());
  standins = await openPageWithStandins();
  areas = await import('./useForecastAreas');
});
afterEach(async () => {
  areas.useForecastAreas.getState().pause();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  await standins.close();
});

const DAY_MS = 24 * 3_600_000;
const route = [
  { lat: 45, lng: -13 },
  { lat: 44.5, lng: -12.5 },
];
/** An area that contains the route. */
const box = { south: 44, west: -14, north: 46, east: -12 };

const requestedPlaceCount = () =>
  standins.requests
    .filter(({ service }) => service === 'openMeteo')
    .reduce((sum, { path }) => sum + (path.split('latitude=')[1]?.split('&')[0]?.split(',').length ?? 0), 0);

const areaOnChart = () => areas.shownArea(areas.useForecastAreas.getState());
const phase = () => areas.useForecastAreas.getState().load.phase;

test('chart and routing share fetched nodes, and show the same weather', async () => {
  const { grid, fetchedAt } = await areas.forecastForPassage(route, 3);
  expect(hasWindGaps(grid)).toBe(false);
  expect(Date.now() - fetchedAt).toBeLessThan(60_000);
  const placesBefore = requestedPlaceCount();
  expect(await areas.forecastForPassage(route, 3)).toMatchObject({ fetchedAt });
  expect(requestedPlaceCount()).toBe(placesBefore);

  areas.useForecastAreas.getState().show(box);
  await vi.waitFor(() => expect(phase()).toBe('idle'));
  const chart = areaOnChart()?.grid;
  // The new grid has 9 × 9 nodes, a quarter of a degree apart. The 5 × 5 nodes on half degrees were cached.
  expect(requestedPlaceCount() - placesBefore).toBe(81 - 25);
  const now = Date.now();
  const wind = chart?.getWindAt(45, -13, now);
  const sea = chart?.getWavesAt(45, -13, now);
  expect(wind).toEqual(grid.getWindAt(45, -13, now));
  expect(sea).toEqual(grid.getWavesAt(45, -13, now));
  expect(sea?.height).toBeGreaterThan(0);
}, 180_000);

test('after midnight a passage uses the forecast that was fetched just before', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 11, 31, 23, 58) });
  const { fetchedAt } = await areas.forecastForPassage(route, 3);
  const places = requestedPlaceCount();
  vi.setSystemTime(Date.UTC(2027, 0, 1, 0, 5));
  expect(await areas.forecastForPassage(route, 3)).toMatchObject({ fetchedAt });
  expect(requestedPlaceCount()).toBe(places);
});

test('an area prepared for a passage is never evicted, and preferred to one that ends earlier', async () => {
  await areas.fetchForLater(box, 7, {});
  const [prepared] = areas.useForecastAreas.getState().areas;
  if (!prepared) throw new Error('Nothing was fetched');
  const shorter = {
    ...prepared,
    grid: Object.assign(Object.create(prepared.grid), { timeRange: { startMs: 0, endMs: Date.now() } }),
    fetchedAt: prepared.fetchedAt + 60_000,
  };
  areas.useForecastAreas.setState({ areas: [shorter, prepared] });
  expect(areas.forecastOnBoard(box)).toBe(prepared); // `shorter` is a minute newer, but ends earlier
  const series = { windSpeed: new Float32Array(20e6) }; // more than the cache may hold
  const large = {
    ...prepared,
    box: { ...box, south: 1 },
    grid: Object.assign(Object.create(prepared.grid), { series }),
    fetchedAt: prepared.fetchedAt + 1,
    isForLater: false,
  };
  areas.useForecastAreas.setState({ areas: [large, prepared] });
  await areas.forecastForPassage(route, 3);
  const { areas: remainingAreas } = areas.useForecastAreas.getState();
  expect(remainingAreas).toContain(prepared);
  expect(remainingAreas).not.toContain(large);
}, 180_000);

test('without the marine service there is wind, and a reason for the missing waves, which alone are fetched later', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  standins.setFaults({ openMeteoMarine: { status: 503 } });
  const { grid } = await areas.forecastForPassage(route, 3);
  expect(grid.getWindAt(45, -13, Date.now())).not.toBeNull();
  expect(grid.getWavesAt(45, -13, Date.now())).toBeNull();
  areas.useForecastAreas.getState().show(box);
  await vi.waitFor(() => expect(phase()).toBe('failed'));
  expect(areaOnChart()?.seaProblem).toBeTruthy();

  vi.setSystemTime(Date.now() + DAY_MS / 24);
  standins.setFaults({ openMeteoMarine: null });
  const placesBefore = requestedPlaceCount();
  const fetchedAt = areaOnChart()?.fetchedAt;
  areas.useForecastAreas.getState().reload();
  await vi.waitFor(() => expect(phase()).toBe('idle'));
  expect(areaOnChart()).toMatchObject({ fetchedAt, seaProblem: null });
  expect(areaOnChart()?.grid.getWavesAt(45, -13, Date.now())?.height).toBeGreaterThan(0);
  expect(requestedPlaceCount()).toBe(placesBefore);
}, 180_000);

test('without a connection the forecast is fetched again after a minute', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: Date.now() });
  standins.setFaults({ all: { cut: true } });
  areas.useForecastAreas.getState().show(box);
  await vi.waitFor(() => expect(phase()).toBe('failed'));
  standins.setFaults({});
  vi.advanceTimersByTime(50_000);
  expect(phase()).toBe('failed');
  vi.advanceTimersByTime(20_000);
  expect(phase()).toBe('loading');
}, 180_000);

test('a response without values replaces no cached forecast, and makes the preparation of a passage fail', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  const { fetchedAt } = await areas.forecastForPassage(route, 3);
  vi.setSystemTime(Date.now() + DAY_MS / 4);
  standins.setFaults({ openMeteo: { gaps: 1 } });
  expect(await areas.forecastForPassage(route, 3)).toMatchObject({ fetchedAt });
  await expect(areas.fetchForLater(box, 7, {})).rejects.toThrow('no wind');
  standins.setFaults({ openMeteo: null, openMeteoMarine: { gaps: 1 } });
  const farOut = { ...box, west: -24, east: -22 };
  await expect(areas.fetchForLater(farOut, 7, {})).rejects.toThrow('no waves');
}, 180_000);

test('a stored area is available after a restart, days later and without a network, with its age', async () => {
  areas.useForecastAreas.getState().show(box);
  await vi.waitFor(() => expect(phase()).toBe('idle'));
  const before = await areas.forecastForPassage(route, 3);
  // One area for the chart, one for the passage.
  await vi.waitFor(async () =>
    expect(await (await import('./storedAreas')).readStoredAreas()).toHaveLength(2),
  );

  vi.resetModules();
  standins.setFaults({ all: { cut: true } });
  vi.setSystemTime(Date.now() + 2 * DAY_MS);
  await (await import('../../core/net/services')).loadServices();
  areas = await import('./useForecastAreas');
  areas.useForecastAreas.getState().show(box);
  await vi.waitFor(() => expect(phase()).toBe('failed'));
  expect(areaOnChart()?.grid.getWindAt(45, -13, Date.now())).not.toBeNull();
  expect(await areas.forecastForPassage(route, 3)).toMatchObject({ fetchedAt: before.fetchedAt });
}, 180_000);

test('without the service a forecast that is a day newer is used, though the older one reaches further', async () => {
  stubCaches();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  await areas.forecastForPassage(route, 10);
  vi.setSystemTime(Date.now() + 1.25 * DAY_MS);
  const { fetchedAt } = await areas.forecastForPassage(route, 7);
  vi.setSystemTime(Date.now() + DAY_MS / 2);
  standins.setFaults({ all: { status: 503 } });
  expect(await areas.forecastForPassage(route, 10)).toMatchObject({ fetchedAt });
}, 180_000);
