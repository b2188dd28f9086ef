import type { DBSchema } from 'idb';
import { objectDatabase } from './objectDatabase';
import { PRELOAD_CACHE, TILE_CACHE } from './responseCaches';

/**
 * An index of the cached map tiles: their addresses by time of storing. A browser fails to list a cache of more than some
 * 15,000 entries, and an ocean has 40,000 tiles. A tile is added to the index after it is stored, and removed before
 * it is deleted.
 */

export type TileCache = typeof TILE_CACHE | typeof PRELOAD_CACHE;

const TILE_CACHES: readonly TileCache[] = [TILE_CACHE, PRELOAD_CACHE];

interface Schema extends DBSchema {
  [TILE_CACHE]: { key: string; value: number; indexes: { order: number } };
  [PRELOAD_CACHE]: { key: string; value: number; indexes: { order: number } };
  /** Caches whose index is complete. Caches filled by earlier versions have none at first. */
  whole: { key: TileCache; value: true };
}

const open = objectDatabase<Schema>('brivanta-tile-list', (db) => {
  for (const cache of TILE_CACHES) db.createObjectStore(cache).createIndex('order', '');
  db.createObjectStore('whole');
});

/** Adds tiles to the index. */
export async function listTiles(cache: TileCache, addresses: readonly string[]): Promise<void> {
  const change = (await open()).transaction(cache, 'readwrite');
  const now = Date.now();
  for (const [i, address] of addresses.entries()) void change.store.put(now + i / addresses.length, address);
  await change.done;
}

/** Removes tiles from the index. */
export async function unlistTiles(cache: TileCache, addresses: readonly string[]): Promise<void> {
  const change = (await open()).transaction(cache, 'readwrite');
  for (const address of addresses) void change.store.delete(address);
  await change.done;
}

/** The addresses of all tiles in the index. */
export const listedTiles = async (cache: TileCache): Promise<string[]> => (await open()).getAllKeys(cache);

/** The number of tiles in the index. */
export const countListed = async (cache: TileCache): Promise<number> => (await open()).count(cache);

export const oldestTiles = async (cache: TileCache, count: number): Promise<string[]> =>
  (await open()).getAllKeysFromIndex(cache, 'order', null, count);

/** Empties the index. Called before the caches are deleted. */
export async function unlistAllTiles(): Promise<void> {
  const db = await open();
  await Promise.all(TILE_CACHES.map((cache) => db.clear(cache)));
}

const BATCH_SIZE = 1000;

/** With more addresses than this the cache is probably too large to list, and the browser would take seconds to fail. */
const MAX_TRIED = 10_000;

/** All addresses in a cache, or null when the browser can't list it. */
const allStored = (stored: Cache): Promise<string[] | null> =>
  stored.keys().then(
    (requests) => requests.map(({ url }) => url),
    () => null,
  );

/** Filters addresses for those in a cache. `keys` is three times faster than `match`, which opens the image. */
async function storedOf(stored: Cache, addresses: readonly string[]): Promise<string[]> {
  const storedAddresses: string[] = [];
  for (let first = 0; first < addresses.length; first += BATCH_SIZE) {
    const batch = addresses.slice(first, first + BATCH_SIZE);
    const matches = await Promise.all(batch.map((address) => stored.keys(address, { ignoreVary: true })));
    storedAddresses.push(...batch.filter((_, i) => matches[i]?.length));
  }
  return storedAddresses;
}

/**
 * Builds the index for tiles that earlier versions have cached, once. If the browser can't list the cache, the addresses from
 * `wanted` are looked up one by one; without `wanted` the next call tries again.
 */
export async function listEarlierTiles(cache: TileCache, wanted?: () => readonly string[]): Promise<void> {
  const db = await open();
  if (await db.get('whole', cache)) return;
  if (await caches.has(cache)) {
    const stored = await caches.open(cache);
    const addresses = wanted?.() ?? [];
    const storedAddresses = addresses.length > MAX_TRIED ? null : await allStored(stored);
    if (!storedAddresses && !wanted) return;
    await listTiles(cache, storedAddresses ?? (await storedOf(stored, addresses)));
  }
  await db.put('whole', true, cache);
}
