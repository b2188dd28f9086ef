/*
 * Runs tile serving, preloading and release installation against stubbed caches, a fake IndexedDB
 * and a mocked `fetch`. Before each test the stores are replaced and the mock is reset. A test
 * sets what the network answers, calls the real functions, and then inspects `stores`, which maps
 * a cache's name to its responses by address, or counts the requests. Work handed to `waitUntil`
 * is collected and awaited first, because responses are returned before it has ended.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubCaches } from '../common/cachesForTests';
import { API_CACHE, CACHE_NAME, PRELOAD_CACHE, TILE_CACHE } from '../common/responseCaches';
import { withOwnKey } from '../common/tileRelay';
import services from '../config/services.json';
import { preloadRouteData, preloadTiles } from './preload';
import { installRelease, removeOldReleases } from './release';
import { tile } from './strategies';

let stores: ReturnType<typeof stubCaches>;
/**
 * Takes both forms because tiles to preload and bundles are requested by address, but release
 * files as `Request` objects.
 */
const network = vi.fn<(request: Request | string) => Promise<Response>>();

beforeEach(() => {
  // fake-indexeddb needs the real `setImmediate`.
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 20), toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  vi.stubGlobal('indexedDB', new IDBFactory());
  stores = stubCaches();
  network.mockReset();
  vi.stubGlobal('fetch', network);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Runs on the faked `setTimeout`, so it resolves only when a test advances the time.
 */
const later = (ms: number, createResponse: () => Response) =>
  new Promise<Response>((resolve) => setTimeout(() => resolve(createResponse()), ms));
const json = (body: object) => Response.json(body);

test('the login page of a harbour’s Wi-Fi is not cached as a tile', async () => {
  const headers = { 'content-type': 'text/html; charset=utf-8' };
  // The status is 200, so only the content type shows that this is no tile.
  network.mockImplementation(async () => new Response('<html>Welcome to the marina</html>', { headers }));
  const background: Promise<unknown>[] = [];
  const event = {
    request: new Request('https://tiles.test/1.png'),
    waitUntil: (work: Promise<unknown>) => background.push(work),
  };
  expect((await tile(event)).status).toBe(503);
  // Without this wait, a tile that is stored late would go unnoticed by the check below.
  await Promise.all(background);
  expect(stores.get(TILE_CACHE)?.size ?? 0).toBe(0);
});

test('a stale tile is served at once and revalidated in the background', async () => {
  const url = 'https://tiles.test/1.png';
  network.mockImplementation(async () => new Response('today'));
  await preloadTiles([url], async () => {});
  const requestTile = async () => {
    const background: Promise<unknown>[] = [];
    const response = await tile({ request: new Request(url), waitUntil: (work) => background.push(work) });
    await Promise.all(background);
    return response.text();
  };
  network.mockImplementation(async () => new Response('in a month'));
  vi.setSystemTime(Date.now() + 20 * 86_400_000);
  // Asking twice shows whether a refresh took place: the first request would have started it, and
  // the second would return its result.
  expect([await requestTile(), await requestTile()]).toEqual(['today', 'today']); // still fresh after 20 days
  vi.setSystemTime(Date.now() + 20 * 86_400_000);
  // The first request gets the old copy and starts the refresh. `requestTile` waits for that, so
  // the second request finds the new one.
  expect([await requestTile(), await requestTile()]).toEqual(['today', 'in a month']); // stale after 40 days
  expect(stores.get(PRELOAD_CACHE)?.size).toBe(1);
});

test('the forecasts of a route are cached, four requests at a time', async () => {
  let running = 0;
  let mostAtOnce = 0;
  network.mockImplementation(async () => {
    running++;
    mostAtOnce = Math.max(mostAtOnce, running);
    // Keeps each request open for 10 ms, so that those of one group overlap and `running` can
    // reach the group's size.
    await later(10, () => json({}));
    running--;
    return json({ hourly: {} });
  });
  const tell = vi.fn(async () => {});
  const waypoints = [47, 48, 49].map((lat) => ({ lat, lng: -8 }));
  const preloading = preloadRouteData(waypoints, 7, services, tell);
  // Three waypoints make six addresses, in groups of four and two. Two groups of 10 ms fit well
  // into these 100 ms.
  await vi.advanceTimersByTimeAsync(100);
  await preloading;
  expect([stores.get(API_CACHE)?.size, mostAtOnce]).toEqual([6, 4]); // weather and sea at three waypoints
  expect(tell).toHaveBeenCalledExactlyOnceWith({ type: 'PRELOAD_COMPLETE', payload: { waypointCount: 3 } });
});

test('preloaded tiles are fetched once and never evicted, unlike tiles that were cached while browsing, and progress is reported', async () => {
  // Makes ten groups of six and a last one of a single tile. Progress is reported after the groups
  // that begin at 0, 30 and 60.
  const urls = Array.from({ length: 61 }, (_, i) => `https://tiles.test/${i}.png`);
  const browsedTiles = Array.from(
    { length: 15_001 },
    (_, i) => [`https://old.test/${i}.png`, new Response('')] as const,
  );
  // The tile cache now holds 15,002 entries, with the first tile to preload as the newest.
  stores.set(TILE_CACHE, new Map([...browsedTiles, [urls[0] as string, new Response('')]]));
  network.mockImplementation(async (url) => new Response('', { status: url === urls[1] ? 404 : 200 }));
  const messages: string[] = [];
  await preloadTiles(urls, async ({ type, payload }) => {
    messages.push(`${type} ${JSON.stringify(payload)}`);
  });
  // After the first group, 6 tiles are done and the 404 leaves 5. After the group that begins at
  // 30, 36 are done and 35 cached; at the end it is 60 of 61.
  expect(messages).toEqual([
    'TILE_PRELOAD_PROGRESS {"cached":5,"total":61}',
    'TILE_PRELOAD_PROGRESS {"cached":35,"total":61}',
    'TILE_PRELOAD_PROGRESS {"cached":60,"total":61}',
    'TILE_PRELOAD_COMPLETE {"cached":60,"total":61,"errors":1}',
  ]);
  expect(network).toHaveBeenCalledTimes(60); // the first of the 61 was already cached
  // These are 59 fetched tiles and the one cached while browsing. That one is copied, not moved:
  // the count of the tile cache below still includes it.
  expect(stores.get(PRELOAD_CACHE)?.size).toBe(60);
  const { storeTile } = await import('./tileStore');
  await storeTile('https://tiles.test/new.png', new Response(''));
  expect(stores.get(TILE_CACHE)?.size).toBe(15_002 - 200 + 1); // a full cache evicts its 200 oldest tiles
  // Numbers 0 to 199 were inserted first, so this is the last of the 200 that have to go.
  expect(stores.get(TILE_CACHE)?.has('https://old.test/199.png')).toBe(false);
});

test('a map whose server keeps failing is given up, the other maps are still preloaded', async () => {
  const tilesOf = (source: string) =>
    Array.from({ length: 60 }, (_, x) => `https://tiles.test/${source}/8/${x}/90.png`);
  const status = { busy: 429, ends: 404, good: 200 };
  network.mockImplementation(
    async (url) => new Response('', { status: status[String(url).split('/')[3] as keyof typeof status] }),
  );
  const tell = vi.fn(async () => {});
  // The first group sends six requests to the busy map at once, and all fail. That reaches the
  // limit before the second group starts, so exactly six are sent.
  await preloadTiles([...tilesOf('busy'), ...tilesOf('ends'), ...tilesOf('good')], tell);
  // Six failures in a row end a map. A 404 counts only as one of the reported errors: the map has no such tile.
  expect(network).toHaveBeenCalledTimes(6 + 60 + 60);
  // The errors are all 60 tiles of the busy map, 54 of them never requested, and the 60 answered
  // with 404.
  expect(tell).toHaveBeenLastCalledWith({
    type: 'TILE_PRELOAD_COMPLETE',
    payload: { cached: 60, total: 180, errors: 120 },
  });
});

test('a new release fetches only new built files, and keeps those of the previous one for open pages', async () => {
  const scope = 'https://boat.test/';
  // Sorted because several files are fetched at once. It covers just the latest release, since
  // `release` resets the mock first.
  const fetched = () =>
    network.mock.calls.map(([request]) => (request as Request).url.slice(scope.length)).sort();
  const release = async (files: Record<string, string>) => {
    network.mockReset();
    network.mockImplementation(async () => new Response('file'));
    await installRelease(files, scope);
    await removeOldReleases(files, scope);
    // Picks the letter before ".js", such as "a" from "assets/a.js".
    return [...(stores.get(CACHE_NAME)?.keys() ?? [])]
      .filter((url) => url.includes('assets/'))
      .map((url) => url.at(-4));
  };
  stores.set('brivanta-tiles-v3', new Map());
  expect(await release({ '': '1', 'assets/a.js': 'a' })).toEqual(['a']);
  expect(stores.has('brivanta-tiles-v3')).toBe(false);
  // The list stored by the first removal still names `a.js`, so it survives this one. The next
  // removal reads the list of the second release, and `a.js` goes.
  expect(await release({ '': '2', 'assets/b.js': 'b', 'icon.svg': 'i' })).toEqual(['a', 'b']);
  expect(fetched()).toEqual(['', 'assets/b.js', 'icon.svg', 'services.json']);
  expect(await release({ '': '3', 'assets/c.js': 'c', 'icon.svg': 'i' })).toEqual(['b', 'c']);
  // The icon is fetched again although its digest is the same: files outside `assets/` are
  // reloaded with every release. `installRelease` requests `services.json` by itself, without it
  // being listed.
  expect(fetched()).toEqual(['', 'assets/c.js', 'icon.svg', 'services.json']);
});

test('an installation that breaks off keeps what has arrived, and the previous release still opens whole', async () => {
  const scope = 'https://boat.test/';
  let lost = '';
  network.mockImplementation(async (request) => {
    const { url } = request as Request;
    if (lost && url.endsWith(lost)) throw new TypeError('Network lost');
    // The text records which release was current at the time of the request, so a cached file
    // shows when it was fetched. `release` is declared further down, but is read only once a
    // request arrives.
    return new Response(`${url.slice(scope.length)} of release ${release}`);
  });
  let release = 1;
  const textOf = async (file: string) => (await (await caches.match(scope + file))?.text()) ?? null;
  await installRelease({ '': '1', 'assets/a.js': 'a' }, scope);
  [release, lost] = [2, 'late.js'];
  const second = { '': '2', 'assets/b.js': 'b', 'assets/late.js': 'c' };
  // Built files are fetched before the others, so this failure comes before the page of release 1
  // is overwritten.
  await expect(installRelease(second, scope)).rejects.toThrow('Network lost');
  expect([await textOf(''), await textOf('assets/a.js')]).toEqual([
    ' of release 1',
    'assets/a.js of release 1',
  ]);
  expect(await textOf('assets/b.js')).toBe('assets/b.js of release 2');
  // Installs the same list again, now with answers marked as release 3. `b.js` keeps its text from
  // release 2, which proves that it wasn't fetched twice.
  [release, lost] = [3, ''];
  await installRelease(second, scope);
  expect([await textOf(''), await textOf('assets/b.js')]).toEqual([
    ' of release 3',
    'assets/b.js of release 2',
  ]);
});

test('the many small files of a release come in bundles, and one by one when a bundle is lost', async () => {
  const scope = 'https://boat.test/';
  // Two bundles of 50 files start with 100 missing. The first leaves exactly 50, which is just
  // enough for the second bundle to be requested; with 49 it would be skipped.
  const filesOf = (bundle: string) => Array.from({ length: 50 }, (_, i) => `assets/${bundle}${i}.js`);
  const textsOf = (bundle: string) => Object.fromEntries(filesOf(bundle).map((file) => [file, 'bundled']));
  const fetched: string[] = [];
  network.mockImplementation(async (request) => {
    const file = (typeof request === 'string' ? request : request.url).slice(scope.length);
    fetched.push(file);
    // This isn't JSON, so the bundle is skipped and its 50 files are fetched one by one.
    if (file === 'b.json') return new Response('<html>Welcome to the marina</html>');
    return file === 'a.json'
      ? json({ ...textsOf('a'), 'assets/other.js': 'unknown' })
      : new Response('alone');
  });
  const files = Object.fromEntries([...filesOf('a'), ...filesOf('b')].map((file) => [file, '1']));
  await installRelease(files, scope, ['a.json', 'b.json']);
  expect(fetched.toSorted()).toEqual(['a.json', 'b.json', ...filesOf('b'), 'services.json'].toSorted());
  const cached = stores.get(CACHE_NAME);
  // The 100 built files and `services.json` make 101. `assets/other.js` came in the bundle but
  // isn't part of the release, so it isn't stored.
  expect([await cached?.get(`${scope}assets/a7.js`)?.text(), cached?.size]).toEqual(['bundled', 101]);
});

test('a tile that needs a key is cached by its address without the key', async () => {
  const address = 'https://boat.test/tiles/shomWms/9/256/178';
  network.mockImplementation(async () => new Response('chart'));
  for (const key of ['old', 'new']) {
    const background: Promise<unknown>[] = [];
    const request = new Request(withOwnKey(address, key));
    const response = await tile({ request, waitUntil: (work) => background.push(work) });
    expect(await response.text()).toBe('chart');
    // The tile has to be stored before the second key is tried, or that request would go to the
    // network too.
    await Promise.all(background);
  }
  expect(network).toHaveBeenCalledOnce();
  expect([...(stores.get(TILE_CACHE)?.keys() ?? [])]).toEqual([address]);
});
