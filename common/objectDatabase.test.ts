import 'fake-indexeddb/auto';
import type { DBSchema, IDBPDatabase } from 'idb';
import { openDB } from 'idb';
import { expect, test } from 'vitest';
import { objectDatabase } from './objectDatabase';

interface Schema extends DBSchema {
  logbook: { key: string; value: string };
  sightings: { key: string; value: string };
}
const addLogbook = (db: IDBPDatabase<Schema>) => {
  db.createObjectStore('logbook');
};
const addSightings = (db: IDBPDatabase<Schema>) => {
  db.createObjectStore('sightings');
};

test('a newer version adds a store and keeps the data, and an open window of the older version still works', async () => {
  const older = objectDatabase<Schema>('boat', addLogbook);
  await (await older()).put('logbook', '6 kn', 'monday');

  const newer = objectDatabase<Schema>('boat', addLogbook, addSightings);
  await (await newer()).put('sightings', 'orca', 'tuesday');
  expect(await (await newer()).get('logbook', 'monday')).toBe('6 kn');

  await (await older()).put('logbook', '7 kn', 'wednesday');
  expect(await (await newer()).getAll('logbook')).toEqual(['6 kn', '7 kn']);
});

test('an empty database, as a full disk can leave it, gets all its stores', async () => {
  (await openDB('wreck', 1)).close();
  const open = objectDatabase<Schema>('wreck', addLogbook, addSightings);
  expect([...(await open()).objectStoreNames]).toEqual(['logbook', 'sightings']);
});
