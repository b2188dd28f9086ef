import type { DBSchema } from 'idb';
import { objectDatabase } from './objectDatabase';
import { PRELOAD_CACHE, TILE_CACHE } from './responseCaches';

/**
 * The addresses of the stored map tiles, in the order in which they came. A browser lists some 15,000 entries of a cache and
 * fails beyond, while an ocean has 40,000. A tile is listed once it is stored, and unlisted before it goes.
 */
export type TileCache = typeof TILE_CACHE | typeof PRELOAD_CACHE;

const TILE_CACHES: readonly TileCache[] = [TILE_CACHE, PRELOAD_CACHE];

interface Schema extends DBSchema {
  [TILE_CACHE]: { key: string; value: number; indexes: { order: number } };
  [PRELOAD_CACHE]: { key: string; value: number; indexes: { order: number } };
  /** The caches of which every tile is listed. */
  whole: { key: TileCache; value: true };
}

const open = objectDatabase<Schema>('brivanta-tile-list', (db) => {
  for (const cache of TILE_CACHES) db.createObjectStore(cache).createIndex('order', '');
  db.createObjectStore('whole');
});

export async function listTiles(cache: TileCache, addresses: readonly string[]): Promise<void> {
  const change = (await open()).transaction(cache, 'readwrite');
  const now = Date.now();
  for (const [i, address] of addresses.entries()) void change.store.put(now + i / addresses.length, address);
  await change.done;
}

export async function unlistTiles(cache: TileCache, addresses: readonly string[]): Promise<void> {
  const change = (await open()).transaction(cache, 'readwrite');
  for (const address of addresses) void change.store.delete(address);
  await change.done;
}

export const listedTiles = async (cache: TileCache): Promise<string[]> => (await open()).getAllKeys(cache);

export const countListed = async (cache: TileCache): Promise<number> => (await open()).count(cache);

export const oldestTiles = async (cache: TileCache, count: number): Promise<string[]> =>
  (await open()).getAllKeysFromIndex(cache, 'order', null, count);

/** Before the caches are deleted. */
export async function unlistAllTiles(): Promise<void> {
  const db = await open();
  await Promise.all(TILE_CACHES.map((cache) => db.clear(cache)));
}

const ASKED_AT_ONCE = 1000;

/** Where more is wanted, the browser would look for seconds before it fails to tell all that a cache has. */
const SURELY_TOLD = 10_000;

const allStored = (stored: Cache): Promise<string[] | null> =>
  stored.keys().then(
    (requests) => requests.map(({ url }) => url),
    () => null,
  );

/** Three times faster than `match`, which opens the picture. */
async function storedOf(stored: Cache, addresses: readonly string[]): Promise<string[]> {
  const found: string[] = [];
  for (let first = 0; first < addresses.length; first += ASKED_AT_ONCE) {
    const some = addresses.slice(first, first + ASKED_AT_ONCE);
    const answers = await Promise.all(some.map((address) => stored.keys(address, { ignoreVary: true })));
    found.push(...some.filter((_, i) => answers[i]?.length));
  }
  return found;
}

/**
 * Lists what earlier versions have stored, once. Where the browser can't tell all of it, it is asked for each address that is
 * `wanted`; without these the next call tries again.
 */
export async function listEarlierTiles(cache: TileCache, wanted?: () => readonly string[]): Promise<void> {
  const db = await open();
  if (await db.get('whole', cache)) return;
  if (await caches.has(cache)) {
    const stored = await caches.open(cache);
    const addresses = wanted?.() ?? [];
    const all = addresses.length > SURELY_TOLD ? null : await allStored(stored);
    if (!all && !wanted) return;
    await listTiles(cache, all ?? (await storedOf(stored, addresses)));
  }
  await db.put('whole', true, cache);
}
