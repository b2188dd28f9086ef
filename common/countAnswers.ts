import { type CacheStats, PRELOAD_CACHE, TILE_CACHE } from './responseCaches';
import { countListed } from './tileList';

/** What can't be counted is left out: it isn't nothing. */
export async function countAnswers(names: readonly (keyof CacheStats)[]): Promise<CacheStats> {
  const stats: CacheStats = {};
  for (const name of names) {
    const isOfTiles = name === TILE_CACHE || name === PRELOAD_CACHE;
    const count = isOfTiles
      ? countListed(name)
      : caches.open(name).then(async (cache) => (await cache.keys()).length);
    await count.then(
      (found) => {
        stats[name] = found;
      },
      () => {},
    );
  }
  return stats;
}
