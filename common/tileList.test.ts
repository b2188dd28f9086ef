/*
 * Checks the tile index against an in-memory IndexedDB, which this import installs as a global,
 * and stubbed caches. The first test fills the preload cache directly, so its index starts empty
 * and must be built from the cache; the second writes to the index of the other cache, so the two
 * don't disturb each other.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { stubCaches } from './cachesForTests';
import { countCachedResponses } from './countCachedResponses';
import { PRELOAD_CACHE, TILE_CACHE } from './responseCaches';
import { listEarlierTiles, listedTiles, listTiles, oldestTiles, unlistTiles } from './tileList';

/**
 * Addresses for the numbers from `from` up to but not including `to`. The padding to five digits
 * makes the order of the strings that of the numbers, which the comparison below needs, as
 * IndexedDB returns keys sorted.
 */
const tiles = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, i) => `https://tiles.test/${String(from + i).padStart(5, '0')}.png`);

// Takes `listEarlierTiles` through three calls: without wanted addresses it gives up and leaves
// the index unmarked, with them it looks each one up and marks the index whole, and after that it
// returns at once.
test('when a cache is too large to list, its tiles are looked up by address, and only once', async () => {
  const stores = stubCaches();
  stores.set(PRELOAD_CACHE, new Map(tiles(0, 500).map((url) => [url, new Response('')])));
  const { open } = caches;
  vi.spyOn(caches, 'open').mockImplementation(async (name) => {
    const cache = await open(name);
    // Rejects only the listing of the whole cache. A lookup with an address still reaches the
    // stub, as in a browser that can't list a large cache but can search it.
    const tooLarge = () => Promise.reject(new DOMException('Operation too large.', 'AbortError'));
    return { ...cache, keys: (address) => (address ? cache.keys(address) : tooLarge()) };
  });

  await listEarlierTiles(PRELOAD_CACHE);
  // Nothing was listed and no mark was set, or the next call would return early.
  expect(await listedTiles(PRELOAD_CACHE)).toEqual([]);
  // 600 addresses are few enough that listing is tried first; it fails, and they are looked up in
  // one batch. Only 300 to 499 are in both ranges, which gives the 200 counted at the end.
  await listEarlierTiles(PRELOAD_CACHE, () => tiles(300, 900));
  expect(await listedTiles(PRELOAD_CACHE)).toEqual(tiles(300, 500));
  // The callback fails the test if it is called: a finished index must not ask for the wanted
  // addresses again.
  await listEarlierTiles(PRELOAD_CACHE, () => expect.fail());
  // A cache that doesn't exist isn't counted.
  expect(await countCachedResponses([PRELOAD_CACHE, 'brivanta-api-v5'])).toEqual({ [PRELOAD_CACHE]: 200 });
});

// The names run against the alphabet, and "0" sorts before the letters, so an order by key instead
// of by time would fail here.
test('oldest tiles are ordered by the time of storing, then by their order within a batch', async () => {
  await listTiles(TILE_CACHE, ['c', 'b', 'a']);
  // Lets the clock move on. Within a batch the times differ by fractions of a millisecond, here 0,
  // 1/3 and 2/3, so a second batch in the same millisecond would start level with "c".
  await new Promise((resolve) => setTimeout(resolve, 5));
  await listTiles(TILE_CACHE, ['0']);
  expect(await oldestTiles(TILE_CACHE, 2)).toEqual(['c', 'b']);
  await unlistTiles(TILE_CACHE, ['c']);
  // Asking for more tiles than there are returns those left.
  expect(await oldestTiles(TILE_CACHE, 9)).toEqual(['b', 'a', '0']);
});
