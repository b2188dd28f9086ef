import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { openOfflineDb } from '../core/store/offlineDb';
import { type IsochroneResult, wayOf } from './isochroneResult';
import type { DeparturePlan } from './planner/departurePlan';
import {
  isochroneResultKey,
  loadDeparturePlan,
  loadIsochroneHistoryRun,
  loadIsochroneResult,
  readIsochroneHistoryIndex,
  removeIsochroneRuns,
  removeResultsWithoutRoute,
  saveDeparturePlan,
  saveIsochroneResult,
  saveIsochroneRuns,
} from './storedResults';

const route = { points: [{ lat: 48, lng: -5, time: 0 }] };
const result = {
  optimizedRoute: route,
  directRoute: route,
  config: { departureTime: new Date('2026-06-12T06:00:00Z'), speedKn: 7 },
  isochrones: [],
  paretoFront: [],
  selectedParetoIndex: -1,
  notices: [{ text: 'seaEnds', values: { hours: 133 } }],
} as unknown as IsochroneResult;

test('a stored result is restored unchanged, also from a backup', async () => {
  await saveIsochroneResult('r-1', result);
  expect(await loadIsochroneResult('r-1')).toEqual(result);
  const db = await openOfflineDb();
  const record = await db.get('offlineSnapshots', isochroneResultKey('r-1'));
  await db.put('offlineSnapshots', JSON.parse(JSON.stringify(record)));
  expect(await loadIsochroneResult('r-1')).toEqual(result);
});

test('results of another version count as missing, so that they are computed anew', async () => {
  const plan = { entries: [], departures: [], stops: [], notices: [] } as unknown as DeparturePlan;
  await Promise.all([saveIsochroneResult('r-1', result), saveDeparturePlan('r-1', plan)]);
  await saveIsochroneRuns('r-1', [run(1, 3)]);
  const loaded = () =>
    Promise.all([loadIsochroneResult('r-1'), loadDeparturePlan('r-1'), readIsochroneHistoryIndex('r-1')]);
  expect(await loaded()).toMatchObject([{}, {}, [{}]]);
  const db = await openOfflineDb();
  for (const record of await db.getAll('offlineSnapshots'))
    await db.put('offlineSnapshots', { ...record, version: 0 });
  expect(await loaded()).toEqual([null, null, []]);
});

test('a stored departure still has its way, on which a cyclone that is announced later can lie', async () => {
  const track = Array.from({ length: 950 }, (_, hour) => ({ lat: 15, lng: -20 - hour / 20, time: hour }));
  const entry = { departureTime: new Date(0), verdict: 'GO', route: { points: track.slice(0, 2), track } };
  const plan = { entries: [entry], departures: [], stops: [], notices: [] };
  await saveDeparturePlan('r-1', plan as unknown as DeparturePlan);
  const stored = (await loadDeparturePlan('r-1'))?.entries[0]?.route;
  const way = stored ? wayOf(stored) : [];
  expect([way[0], way.at(-1)]).toEqual([track[0], track.at(-1)]);
  for (const [i, { lng }] of way.slice(1).entries()) expect((way[i]?.lng ?? 0) - lng).toBeLessThan(1);
});

test('only the results of deleted routes are removed', async () => {
  for (const id of ['r-1', 'r-2']) await saveIsochroneResult(id, result);
  await removeResultsWithoutRoute([]); // removes nothing: the list of routes may have been unreadable
  await removeResultsWithoutRoute(['r-2']);
  expect(await loadIsochroneResult('r-1')).toBeNull();
  expect(await loadIsochroneResult('r-2')).toEqual(result);
});

/** A routing run for a departure on a day of July. */
const run = (id: number, day: number) =>
  ({
    ...result,
    computedAt: id,
    config: { departureTime: new Date(Date.UTC(2026, 6, day)), objective: 'fastest', speedKn: 7 },
  }) as IsochroneResult;

test('the runs of a route are sorted by departure, limited to twelve, and can be restored after a deletion', async () => {
  await saveIsochroneRuns('r-3', [run(1, 3), run(2, 3), run(3, 2)]);
  await saveIsochroneRuns('r-3', [run(2, 3)]);
  const ids = async () => (await readIsochroneHistoryIndex('r-3')).map(({ id }) => id);
  expect(await ids()).toEqual([3, 1, 2]);

  const removed = await removeIsochroneRuns('r-3', ({ id }) => id === 1);
  expect([await ids(), await loadIsochroneHistoryRun('r-3', 1)]).toEqual([[3, 2], null]);
  await saveIsochroneRuns('r-3', removed);
  expect(await loadIsochroneHistoryRun('r-3', 1)).toEqual(run(1, 3));

  for (let day = 4; day < 14; day++) await saveIsochroneRuns('r-3', [run(day, day)]);
  expect(await ids()).toHaveLength(12);
  expect(await loadIsochroneHistoryRun('r-3', 3)).toBeNull(); // it had the earliest departure

  await removeResultsWithoutRoute(['r-1']);
  expect(await ids()).toEqual([]);
});
