import { cachedAt, PRELOAD_CACHE, stamped, TILE_CACHE } from '../common/responseCaches';
import { countListed, listEarlierTiles, listTiles, oldestTiles, unlistTiles } from '../common/tileList';
import { DAY_MS } from '../common/utcTime';

const MOST_TILES = 15_000;
const FORGOTTEN_AT_ONCE = 200;

/** A tile held in any cache of the site. What the request's headers were doesn't matter to a picture. */
export const heldTile = (address: string) => caches.match(address, { ignoreVary: true });

/** Tried once for each start of the interceptor: a browser may take seconds to fail. */
let earlierTiles: Promise<void> | undefined;

/** Stores a tile that was looked at, and evicts the oldest ones when there are too many. */
export async function storeTile(address: string, answer: Response): Promise<void> {
  earlierTiles ??= listEarlierTiles(TILE_CACHE).catch(() => {});
  await earlierTiles;
  const cache = await caches.open(TILE_CACHE);
  if ((await countListed(TILE_CACHE)) > MOST_TILES) {
    const oldest = await oldestTiles(TILE_CACHE, FORGOTTEN_AT_ONCE);
    await unlistTiles(TILE_CACHE, oldest);
    for (const tile of oldest) await cache.delete(tile, { ignoreVary: true });
  }
  await cache.put(address, stamped(answer));
  await listTiles(TILE_CACHE, [address]);
}

/** Stores a tile that was fetched ahead. Browsing never evicts it. */
export async function storeAhead(address: string, answer: Response): Promise<void> {
  await (await caches.open(PRELOAD_CACHE)).put(address, stamped(answer));
  await listTiles(PRELOAD_CACHE, [address]);
}

const FRESH_MS = 30 * DAY_MS;

/** Buoys are moved, and new ones laid. */
export const isOldTile = (tile: Response) => Date.now() - (cachedAt(tile) ?? 0) > FRESH_MS;

/** Puts a newer tile in the place of the old one. */
export async function renewTile(address: string, answer: Response): Promise<void> {
  for (const name of [PRELOAD_CACHE, TILE_CACHE]) {
    const cache = await caches.open(name);
    if (await cache.match(address, { ignoreVary: true })) await cache.put(address, stamped(answer.clone()));
  }
}

/** Whether the tile is there, and stays. One that was looked at before is kept for good from now on. */
export async function holdAhead(address: string): Promise<boolean> {
  const ahead = await caches.open(PRELOAD_CACHE);
  if (!(await ahead.match(address, { ignoreVary: true }))) {
    const seen = await (await caches.open(TILE_CACHE)).match(address, { ignoreVary: true });
    if (!seen?.ok) return false; // a picture that no page may read could be an error
    await ahead.put(address, seen);
  }
  await listTiles(PRELOAD_CACHE, [address]);
  return true;
}
