import { cachedAt, PRELOAD_CACHE, stamped, TILE_CACHE } from '../common/responseCaches';
import { countListed, listEarlierTiles, listTiles, oldestTiles, unlistTiles } from '../common/tileList';
import { DAY_MS } from '../common/utcTime';

/** Maximum number of browsed tiles. They are counted in an index of our own, since the browser can't list a very large cache. */
const MAX_TILES = 15_000;
const EVICTED_AT_ONCE = 200;
/** The tiles are counted only once for this number of new ones: a step of zoom stores two dozen. */
const COUNTED_AFTER = 50;
let storedTiles = 0;

/** The tile from any cache. `ignoreVary`, because an image doesn't depend on the request's headers. */
export const cachedTile = (address: string) => caches.match(address, { ignoreVary: true });

/**
 * The indexing of tiles that earlier program versions have cached. It is tried only once for each start of the service worker:
 * the browser can't list a very large cache, and takes seconds to fail.
 */
let listingEarlierTiles: Promise<void> | undefined;

/** Caches a tile that was browsed, and evicts the oldest ones when there are too many. */
export async function storeTile(address: string, response: Response): Promise<void> {
  listingEarlierTiles ??= listEarlierTiles(TILE_CACHE).catch(() => {});
  await listingEarlierTiles;
  const cache = await caches.open(TILE_CACHE);
  if (storedTiles++ % COUNTED_AFTER === 0 && (await countListed(TILE_CACHE)) > MAX_TILES) {
    const oldest = await oldestTiles(TILE_CACHE, EVICTED_AT_ONCE);
    await unlistTiles(TILE_CACHE, oldest);
    for (const tile of oldest) await cache.delete(tile, { ignoreVary: true });
  }
  await cache.put(address, stamped(response));
  await listTiles(TILE_CACHE, [address]);
}

/** Caches a preloaded tile, which browsing never evicts. */
export async function storePreloadedTile(address: string, response: Response): Promise<void> {
  await (await caches.open(PRELOAD_CACHE)).put(address, stamped(response));
  await listTiles(PRELOAD_CACHE, [address]);
}

const FRESH_MS = 30 * DAY_MS;

/** Tiles go stale because buoys are moved and new ones laid. */
export const isStaleTile = (tile: Response) => Date.now() - (cachedAt(tile) ?? 0) > FRESH_MS;

/** Replaces a tile in each cache that has it. */
export async function replaceTile(address: string, response: Response): Promise<void> {
  for (const name of [PRELOAD_CACHE, TILE_CACHE]) {
    const cache = await caches.open(name);
    if (await cache.match(address, { ignoreVary: true })) await cache.put(address, stamped(response.clone()));
  }
}

/** Whether the tile is cached. If it is only in the cache for browsing, it is copied to the one for preloaded tiles. */
export async function keepCachedTile(address: string): Promise<boolean> {
  const preloaded = await caches.open(PRELOAD_CACHE);
  if (!(await preloaded.match(address, { ignoreVary: true }))) {
    const browsed = await (await caches.open(TILE_CACHE)).match(address, { ignoreVary: true });
    if (!browsed?.ok) return false; // also for an opaque response, which could be an error
    await preloaded.put(address, browsed);
  }
  await listTiles(PRELOAD_CACHE, [address]);
  return true;
}
