import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { openOfflineDb } from '../core/store/offlineDb';
import type { IsochroneResult } from './isochroneResult';
import {
  isochroneResultKey,
  loadIsochroneResult,
  removeResultsWithoutRoute,
  saveIsochroneResult,
} from './storedResults';

const route = { points: [{ lat: 48, lng: -5, time: 0 }] };
const result = {
  optimizedRoute: route,
  directRoute: route,
  config: { departureTime: new Date('2026-06-12T06:00:00Z') },
  isochrones: [],
  paretoFront: [],
  selectedParetoIndex: -1,
  notices: [{ text: 'seaEnds', values: { hours: 133 } }],
} as unknown as IsochroneResult;

test('a routed passage comes back as it was, from a backup too', async () => {
  await saveIsochroneResult('r-1', result);
  expect(await loadIsochroneResult('r-1')).toEqual(result);
  const db = await openOfflineDb();
  const record = await db.get('offlineSnapshots', isochroneResultKey('r-1'));
  await db.put('offlineSnapshots', JSON.parse(JSON.stringify(record)));
  expect(await loadIsochroneResult('r-1')).toEqual(result);
});

test('a result goes with its route, and no other', async () => {
  for (const id of ['r-1', 'r-2']) await saveIsochroneResult(id, result);
  await removeResultsWithoutRoute([]);
  await removeResultsWithoutRoute(['r-2']);
  expect(await loadIsochroneResult('r-1')).toBeNull();
  expect(await loadIsochroneResult('r-2')).toEqual(result);
});
