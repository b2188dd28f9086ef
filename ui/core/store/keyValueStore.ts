import type { DBSchema } from 'idb';
import { objectDatabase } from '../../../common/objectDatabase';

interface KeyValueSchema extends DBSchema {
  kv: { key: string; value: unknown };
}

/** Database for values that are too large for `localStorage`, such as conversations. */
const openKvDatabase = objectDatabase<KeyValueSchema>('brivanta-kv', (db) => {
  db.createObjectStore('kv');
});

/** The value stored under a key. Null if there is none, or the database can't be read. */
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

/** Replaces a value by `change(value)` in one transaction, so that no other window can write in between. False if it failed. */
export async function kvUpdate(key: string, change: (stored: unknown) => unknown): Promise<boolean> {
  try {
    const write = (await openKvDatabase()).transaction('kv', 'readwrite');
    const put = async () => write.store.put(change(await write.store.get(key)), key);
    await Promise.all([put(), write.done]);
    return true;
  } catch (error) {
    console.error('[idb] update failed', key, error);
    return false;
  }
}

/** Removes all records. */
export async function kvClearAll(): Promise<void> {
  try {
    const write = (await openKvDatabase()).transaction('kv', 'readwrite');
    await Promise.all([write.store.clear(), write.done]);
  } catch (error) {
    console.error('[idb] clearAll failed', error);
  }
}
