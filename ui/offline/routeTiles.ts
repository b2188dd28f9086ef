import { PRELOAD_CACHE, TILE_CACHE } from '../../common/responseCaches';
import { serialQueue } from '../../common/serialQueue';
import type { LatLng } from '../../common/sphere';
import { listEarlierTiles, listedTiles } from '../../common/tileList';
import { SEAMARKS_FROM_ZOOM } from '../core/map/baseMaps';
import { tileUrlsForRoute } from '../core/map/tileAddresses';
import { comesThroughHost, tileTemplate } from '../core/map/tileTemplate';
import { isServiceWorkerControlling, postPreloadTiles, subscribeSwMessages } from '../core/net/interceptor';
import { service } from '../core/net/services';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { ensureRoom } from './storageSpace';

const zooms = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);

/** What a chart consists of. The street map also lies under the dark one, unless that has a key for tiles of its own. */
const SOURCES = [
  { id: 'seamarkTiles', zooms: zooms(SEAMARKS_FROM_ZOOM, 14), isMap: false },
  { id: 'osmTiles', zooms: zooms(6, 14), isMap: true },
  { id: 'cartoTiles', zooms: zooms(6, 14), isMap: true },
] as const;

export type TileSource = (typeof SOURCES)[number]['id'];
export const TILE_SOURCES = SOURCES.map(({ id }) => id);

/** Why tiles can't be fetched ahead: the chart doesn't ask for them, their terms don't allow it, or the page can't keep them. */
export function hindranceTo(id: TileSource): 'key' | 'terms' | 'host' | null {
  const { url, downloadAhead, fromPage, key } = service(id);
  if (id === 'cartoTiles' && !key) return 'key';
  if (!url || !downloadAhead) return 'terms';
  return fromPage || comesThroughHost(id) ? null : 'host';
}

const allowed = () => SOURCES.filter(({ id }) => hindranceTo(id) === null);

export const mayFetchTiles = () => allowed().length > 0;

/** Seamarks alone are no chart. */
export const mayFetchMap = () => allowed().some(({ isMap }) => isMap);

/** The addresses that the chart asks for along a route, of all sources or of one. */
export const tilesOfRoute = (waypoints: readonly LatLng[], only?: TileSource) =>
  allowed()
    .filter(({ id }) => only === undefined || id === only)
    .flatMap(({ id, zooms }) => tileUrlsForRoute(waypoints, zooms, tileTemplate(id)));

/** Each route asks for them. */
let listed: Promise<ReadonlySet<string>> | null = null;

export const forgetList = () => {
  listed = null;
};
subscribeSwMessages(({ type }) => {
  if (type === 'TILE_PRELOAD_PROGRESS' || type === 'TILE_PRELOAD_COMPLETE') forgetList();
});

async function listTiles(): Promise<ReadonlySet<string>> {
  const ofAllRoutes = () =>
    useUserRoutes.getState().routes.flatMap(({ waypoints }) => tilesOfRoute(waypoints));
  for (const cache of [PRELOAD_CACHE, TILE_CACHE] as const) await listEarlierTiles(cache, ofAllRoutes);
  return new Set(await listedTiles(PRELOAD_CACHE));
}

export function tilesOnBoard(): Promise<ReadonlySet<string>> {
  listed ??= listTiles();
  listed.catch(forgetList);
  return listed;
}

/** The browser ends the interceptor's work after five minutes: so many tiles come in time on a slow link too. */
const PORTION = 150;
const PATIENCE_MS = 5 * 60_000;
const TILE_BYTES = 20 * 1024;

export const megabytesOf = (tiles: number) => Math.ceil((tiles * TILE_BYTES) / 1024 ** 2);

export interface FetchedTiles {
  done: number;
  errors: number;
}

/**
 * Has the interceptor fetch and keep tiles, portion by portion, while there is room for the rest. Null when it doesn't
 * serve this window.
 */
export async function fetchTiles(
  urls: readonly string[],
  signal: AbortSignal,
  onProgress: (fetched: FetchedTiles) => void,
): Promise<FetchedTiles | null> {
  const fetched = { done: 0, errors: 0 };
  for (let first = 0; first < urls.length; first += PORTION) {
    signal.throwIfAborted();
    await ensureRoom((urls.length - first) * TILE_BYTES);
    if (!isServiceWorkerControlling()) return null;
    const portion = urls.slice(first, first + PORTION);
    fetched.errors += await portionInTurn(async () => {
      signal.throwIfAborted();
      return fetchPortion(portion, (cached) => onProgress({ ...fetched, done: first + cached }));
    });
    fetched.done = first + portion.length;
    onProgress({ ...fetched });
  }
  return fetched;
}

/** The interceptor's messages don't say which portion they are about: one that was cancelled ends before the next. */
const portionInTurn = serialQueue();

/** How many didn't come. */
function fetchPortion(urls: string[], onProgress: (cached: number) => void): Promise<number> {
  return new Promise((resolve) => {
    const end = (errors: number) => {
      clearTimeout(timer);
      stop();
      resolve(errors);
    };
    const timer = setTimeout(end, PATIENCE_MS, urls.length);
    const stop = subscribeSwMessages((message) => {
      if (message.type === 'TILE_PRELOAD_PROGRESS') onProgress(message.payload.cached);
      if (message.type === 'TILE_PRELOAD_COMPLETE') end(message.payload.errors);
    });
    postPreloadTiles(urls);
  });
}
