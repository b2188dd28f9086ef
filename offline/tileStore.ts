import { cachedAt, PRELOAD_CACHE, stamped, TILE_CACHE } from '../common/responseCaches';
import { DAY_MS } from '../common/utcTime';

const MOST_TILES = 15_000;
const FORGOTTEN_AT_ONCE = 200;

/** Counted once for each start of the interceptor: listing thousands of tiles for each new one is slow. */
let count: Promise<number> | undefined;

const open = () => caches.open(TILE_CACHE);
const countTiles = async () => (await (await open()).keys()).length;

/** A tile held in any cache of the site. What the request's headers were doesn't matter to a picture. */
export const heldTile = (address: string) => caches.match(address, { ignoreVary: true });

/** Stores a tile that was looked at, and evicts the oldest ones when there are too many. */
export async function storeTile(address: string, answer: Response): Promise<void> {
  count ??= countTiles();
  const cache = await open();
  if ((await count) > MOST_TILES) {
    const oldest = (await cache.keys()).slice(0, FORGOTTEN_AT_ONCE);
    for (const request of oldest) await cache.delete(request);
    count = countTiles();
  }
  await cache.put(address, stamped(answer));
  count = count.then((tiles) => tiles + 1);
}

/** Stores a tile that was fetched ahead. Browsing never evicts it. */
export async function storeAhead(address: string, answer: Response): Promise<void> {
  await (await caches.open(PRELOAD_CACHE)).put(address, stamped(answer));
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
  if (await ahead.match(address, { ignoreVary: true })) return true;
  const seen = await (await open()).match(address, { ignoreVary: true });
  if (!seen?.ok) return false; // a picture that no page may read could be an error
  await ahead.put(address, seen);
  return true;
}

export function recountTiles() {
  count = undefined;
}
