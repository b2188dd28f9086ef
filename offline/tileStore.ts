import { TILE_CACHE } from '../common/responseCaches';

const MOST_TILES = 15_000;
const FORGOTTEN_AT_ONCE = 200;

/** Counted once for each start of the interceptor: listing thousands of tiles for each new one is slow. */
let count: Promise<number> | undefined;

const open = () => caches.open(TILE_CACHE);
const countTiles = async () => (await (await open()).keys()).length;

/** A tile held in any cache of the site. What the request's headers were doesn't matter to a picture. */
export const heldTile = (address: string) => caches.match(address, { ignoreVary: true });

export async function storeTile(address: string, answer: Response, isLimited = true): Promise<void> {
  count ??= countTiles();
  const cache = await open();
  if (isLimited && (await count) > MOST_TILES) {
    const oldest = (await cache.keys()).slice(0, FORGOTTEN_AT_ONCE);
    for (const request of oldest) await cache.delete(request);
    count = countTiles();
  }
  await cache.put(address, answer);
  count = count.then((tiles) => tiles + 1);
}

export function recountTiles() {
  count = undefined;
}
