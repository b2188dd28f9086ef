import { type CacheStats, PRELOAD_CACHE, TILE_CACHE } from './responseCaches';
import { countListed } from './tileList';

/** Counts the entries of some response caches. One that can't be counted is left out, not reported as 0. */
export async function countCachedResponses(names: readonly (keyof CacheStats)[]): Promise<CacheStats> {
  const stats: CacheStats = {};
  for (const name of names) {
    const isOfTiles = name === TILE_CACHE || name === PRELOAD_CACHE;
    try {
      stats[name] = isOfTiles ? await countListed(name) : (await (await caches.open(name)).keys()).length;
    } catch {
      // the page shows it as unknown
    }
  }
  return stats;
}
