import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

interface KeyValueSchema extends DBSchema {
  kv: { key: string; value: unknown };
}

let database: Promise<IDBPDatabase<KeyValueSchema>> | undefined;

/** One connection for everybody. An opening that fails, or is blocked by another window, is tried anew. */
function openKvDatabase(): Promise<IDBPDatabase<KeyValueSchema>> {
  database ??= new Promise<IDBPDatabase<KeyValueSchema>>((resolve, reject) => {
    openDB<KeyValueSchema>('brivanta-kv', 1, {
      upgrade: (db) => void db.createObjectStore('kv'),
      blocked: () => reject(new Error('IDB open blocked')),
      terminated: () => {
        database = undefined;
      },
    }).then(resolve, reject);
  }).catch((error) => {
    database = undefined;
    throw error;
  });
  return database;
}

/** The value kept under a key; null when there is none, or no store. */
export async function kvGet<T = unknown>(key: string): Promise<T | null> {
  try {
    return ((await (await openKvDatabase()).get('kv', key)) as T | undefined) ?? null;
  } catch {
    return null;
  }
}

/** True once the value is safely stored. */
export async function kvSet(key: string, value: unknown): Promise<boolean> {
  try {
    const write = (await openKvDatabase()).transaction('kv', 'readwrite');
    await Promise.all([write.store.put(value, key), write.done]);
    return true;
  } catch (error) {
    console.error('[idb] set failed', key, error);
    return false;
  }
}

export async function kvClearAll(): Promise<void> {
  try {
    const write = (await openKvDatabase()).transaction('kv', 'readwrite');
    await Promise.all([write.store.clear(), write.done]);
  } catch (error) {
    console.error('[idb] clearAll failed', error);
  }
}
