import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';
import { lookUp } from '../../core/i18n/texts';
import type { Lattice } from '../passage/lattice';
import { latticeFor, viewLattice } from './viewLattice';

let standins: StandInServer;
let fetchViewForecast: typeof import('./viewForecast')['fetchViewForecast'];
beforeEach(async () => {
  vi.resetModules();
  vi.stubGlobal('indexedDB', new IDBFactory());
  standins = await openPageWithStandins();
  ({ fetchViewForecast } = await import('./viewForecast'));
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await standins.close();
});

const requestedPlaceCount = () =>
  standins.requests.reduce(
    (sum, { path }) => sum + (path.split('latitude=')[1]?.split('&')[0]?.split(',').length ?? 0),
    0,
  );
const signal = new AbortController().signal;
const biscay = { south: 40, west: -20, north: 56, east: 0 };

test.each([
  { view: 'the whole Earth', box: { south: -85, west: -250, north: 85, east: 250 }, steps: [16, 32] },
  { view: 'an ocean', box: { south: -10, west: -100, north: 66, east: 20 }, steps: [8, 8] },
  { view: 'a sea across 180°', box: { south: -25, west: 171, north: -12, east: 192 }, steps: [1, 2] },
  { view: 'a bay', box: { south: 47.1, west: -3.3, north: 47.6, east: -2.2 }, steps: [0.25, 0.25] },
])('the nodes over $view are at most 250, at multiples of the step', ({ box, steps }) => {
  const lattice = viewLattice(box);
  expect([lattice.latStep, lattice.lngStep]).toEqual(steps);
  expect(lattice.rows * lattice.columns).toBeLessThanOrEqual(250);
  expect(lattice.bounds.west % lattice.lngStep).toBeCloseTo(0);
});

test('a chart that gets smaller keeps its forecast nodes, a chart that is zoomed in gets finer nodes', () => {
  const widerLattice = latticeFor({ ...biscay, zoom: 5 });
  const part = { south: 44, west: -16, north: 52, east: -6 };
  expect(latticeFor({ ...part, zoom: 5 })).toBe(widerLattice);
  expect(latticeFor({ ...part, zoom: 6 }).latStep).toBeLessThan(widerLattice.latStep);
  expect(latticeFor({ ...part, west: -26, zoom: 6 }).bounds.west).toBeLessThanOrEqual(-26);
});

test('a moved or zoomed chart fetches only new nodes, and equal requests of two layers are shared', async () => {
  const lattice = viewLattice(biscay);
  const [first, second] = await Promise.all([
    fetchViewForecast(lattice, signal),
    fetchViewForecast(lattice, signal),
  ]);
  expect(second).toBe(first);
  expect(requestedPlaceCount()).toBe(lattice.rows * lattice.columns);

  const moved = viewLattice({ ...biscay, west: biscay.west + 2, east: biscay.east + 2 });
  await fetchViewForecast(moved, signal);
  expect(requestedPlaceCount()).toBe(lattice.rows * (lattice.columns + 1));

  const before = requestedPlaceCount();
  const closer = viewLattice({ south: 44, west: -16, north: 52, east: -6 });
  await fetchViewForecast(closer, signal);
  const nodes = closer.rows * closer.columns;
  expect(closer.latStep).toBe(lattice.latStep / 2);
  expect(requestedPlaceCount() - before).toBeLessThan(0.8 * nodes);
});

test('currents are fetched at sea only, and a moved chart reuses most of them', async () => {
  const { fetchViewSea } = await import('./viewForecast');
  const [latticeHere, latticeMoved] = [biscay, { ...biscay, south: 42, north: 58 }].map((box) =>
    viewLattice(box, 120),
  );
  const { grid } = await fetchViewSea(latticeHere as Lattice, signal);
  expect(grid.getCurrentAt(46, -8, Date.now())?.velocity).toBeGreaterThan(0);
  expect(grid.getAmountAt('seaLevel', 46, -8, Date.now())).not.toBeNull();
  const first = requestedPlaceCount();
  expect(first).toBeLessThan(120); // fewer, because Ireland and Iberia are land
  await fetchViewSea(latticeMoved as Lattice, signal);
  expect(requestedPlaceCount() - first).toBeLessThan(first / 3);
});

test('nodes that fail to load have no values, and cached nodes keep theirs', async () => {
  await fetchViewForecast(viewLattice(biscay), signal);
  standins.setFaults({ openMeteo: { status: 503 } });
  const moved = viewLattice({ ...biscay, west: biscay.west + 4, east: biscay.east + 4 });
  const { grid, problem } = await fetchViewForecast(moved, signal);
  expect(lookUp(problem ?? '', 'en')).toMatch(/Open-Meteo/);
  expect(grid.getAmountAt('visibility', 48, -10, Date.now())).toBeGreaterThan(0);
  expect(grid.getAmountAt('visibility', 48, 4, Date.now())).toBeNull();
});

test('all hourly fields are available, also after a restart without a network', async () => {
  const lattice = viewLattice(biscay);
  const atNoon = new Date().setUTCHours(12, 0, 0, 0);
  const read = ({ grid }: Awaited<ReturnType<typeof fetchViewForecast>>) => ({
    wind: grid.getWindAt(48, -10, atNoon),
    others: (['pressure', 'temperature', 'visibility', 'cape'] as const).map((field) =>
      grid.getAmountAt(field, 48, -10, atNoon),
    ),
  });
  const forecast = await fetchViewForecast(lattice, signal);
  const weather = read(forecast);
  expect(weather.wind?.speed).toBeGreaterThan(0);
  expect(weather.others).toEqual(Array(4).fill(expect.any(Number)));

  vi.resetModules();
  standins.setFaults({ all: { cut: true } });
  await (await import('../../core/net/services')).loadServices();
  const restored = await (await import('./viewForecast')).fetchViewForecast(lattice, signal);
  expect(read(restored)).toEqual(weather);
  expect(restored.fetchedAt).toBe(forecast.fetchedAt);

  const elsewhere = viewLattice({ south: 0, west: 100, north: 16, east: 120 });
  await expect((await import('./viewForecast')).fetchViewForecast(elsewhere, signal)).rejects.toThrow(
    /connection/i,
  );
});
