/*
 * Defines the stores of the `brivanta` database, opens it, and keeps forecasts in it until they
 * expire. The forecast functions go through `openOfflineDb`, as does the log store, which writes
 * the log stores and their revision in one transaction. An expired forecast is removed when it is
 * asked for, or together with all others by `purgeExpiredWeather`.
 */
import type { DBSchema } from 'idb';
import { objectDatabase } from '../../../common/objectDatabase';
import { DAY_MS } from '../../../common/utcTime';

/**
 * Only the key has a known type; other properties are `unknown` and need a check or a cast, as
 * `expiresAt` does below.
 */
type Keyed<Name extends string> = { [key in Name]: string } & Record<string, unknown>;

/** The stores of the object database that holds forecasts, tiles and logs for days without a network. */
export interface OfflineStoreSchema extends DBSchema {
  grib: { key: string; value: Keyed<'id'>; indexes: { storedAt: number } };
  tiles: { key: string; value: Keyed<'url'>; indexes: { storedAt: number } };
  weather: { key: string; value: Keyed<'key'>; indexes: { expiresAt: number } };
  logbook: { key: string; value: Keyed<'id'>; indexes: { timestamp: string; sessionId: string } };
  officialLogs: { key: string; value: Keyed<'id'>; indexes: { createdAt: string } };
  officialLogEntries: { key: string; value: Keyed<'id'>; indexes: { sessionId: string } };
  /** Conversations with the navigation agent, and its analyses of routes. */
  conversations: { key: string; value: Keyed<'id'> };
  analyses: { key: string; value: Keyed<'id'> };
  /** Revision counter of the logs. */
  changes: { key: 'logs'; value: number };
  offlineSnapshots: { key: string; value: Keyed<'id'>; indexes: { routeId: string } };
}

/**
 * The upgrade steps build on each other: the second expects the `logbook` store that the first
 * creates.
 */
export const openOfflineDb = objectDatabase<OfflineStoreSchema>(
  'brivanta',
  (db) => {
    db.createObjectStore('grib', { keyPath: 'id' }).createIndex('storedAt', 'storedAt');
    db.createObjectStore('tiles', { keyPath: 'url' }).createIndex('storedAt', 'storedAt');
    db.createObjectStore('weather', { keyPath: 'key' }).createIndex('expiresAt', 'expiresAt');
    db.createObjectStore('logbook', { keyPath: 'id' }).createIndex('timestamp', 'timestamp');
    db.createObjectStore('offlineSnapshots', { keyPath: 'id' }).createIndex('routeId', 'routeId');
  },
  (db, upgrade) => {
    // The store already exists, so it must be reached through the upgrade transaction; creating it
    // again would throw.
    upgrade.objectStore('logbook').createIndex('sessionId', 'sessionId');
    db.createObjectStore('officialLogs', { keyPath: 'id' }).createIndex('createdAt', 'createdAt');
    db.createObjectStore('officialLogEntries', { keyPath: 'id' }).createIndex('sessionId', 'sessionId');
    // Has no key path, because its value is a bare number: writers pass the key 'logs' themselves.
    db.createObjectStore('changes');
  },
  (db) => {
    db.createObjectStore('conversations', { keyPath: 'id' });
    db.createObjectStore('analyses', { keyPath: 'id' });
  },
);

const WEEK_MS = 7 * DAY_MS;

/** Stores forecast data for a week. */
export async function putOfflineWeather(key: string, data: unknown): Promise<void> {
  const storedAt = Date.now();
  await (await openOfflineDb()).put('weather', { key, data, storedAt, expiresAt: storedAt + WEEK_MS });
}

/** The stored data; null when there is none or it has expired. */
export async function getOfflineWeather(key: string): Promise<unknown> {
  const db = await openOfflineDb();
  const record = await db.get('weather', key);
  if (!record) return null;
  // The limit is inclusive: a record is still returned in the very millisecond in which it
  // expires.
  if (Date.now() <= (record.expiresAt as number)) return record.data;
  await db.delete('weather', key);
  return null;
}

export async function purgeExpiredWeather(): Promise<void> {
  const { store, done } = (await openOfflineDb()).transaction('weather', 'readwrite');
  // The index is searched by expiry time but yields the primary keys, which `delete` needs.
  const expired = await store.index('expiresAt').getAllKeys(IDBKeyRange.upperBound(Date.now()));
  await Promise.all([...expired.map((key) => store.delete(key)), done]);
}
