import { isLandReady } from '../../common/land/landTest';
import { reachesTerritorialWaters } from '../../common/land/territorialWaters';
import { PRELOAD_CACHE, TILE_CACHE } from '../../common/responseCaches';
import { serialQueue } from '../../common/serialQueue';
import type { LatLng } from '../../common/sphere';
import { listEarlierTiles, listedTiles } from '../../common/tileList';
import { SEAMARKS_FROM_ZOOM } from '../core/map/baseMaps';
import { circleOfTile, type TilePlace, tileUrlsForRoute } from '../core/map/tileAddresses';
import { comesThroughHost, tileTemplate } from '../core/map/tileTemplate';
import { isServiceWorkerControlling, postPreloadTiles, subscribeSwMessages } from '../core/net/interceptor';
import { service } from '../core/net/services';
import { ensureLandLoaded } from '../geo/land/loadLand';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { ensureRoom } from './storageSpace';

const zooms = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);

/**
 * The tile services that a chart is made of. `osmTiles` are also used for the dark map, unless there is a key for `cartoTiles`.
 */
const SOURCES = [
  { id: 'seamarkTiles', zooms: zooms(SEAMARKS_FROM_ZOOM, 14), isMap: false },
  { id: 'osmTiles', zooms: zooms(6, 14), isMap: true },
  { id: 'cartoTiles', zooms: zooms(6, 14), isMap: true },
] as const;

export type TileSource = (typeof SOURCES)[number]['id'];
export const TILE_SOURCES = SOURCES.map(({ id }) => id);

/**
 * The reason why tiles can't be preloaded: "key" when there is no access key, "terms" when the service forbids it, "host"
 * when only the desktop program could store them. Null when they can be preloaded.
 */
export function noPreloadReason(id: TileSource): 'key' | 'terms' | 'host' | null {
  const { url, downloadAhead, fromPage, key } = service(id);
  if (id === 'cartoTiles' && !key) return 'key';
  if (!url || !downloadAhead) return 'terms';
  return fromPage || comesThroughHost(id) ? null : 'host';
}

const allowedSources = () => SOURCES.filter(({ id }) => noPreloadReason(id) === null);

/** Whether tiles of any kind can be preloaded. */
export const mayFetchTiles = () => allowedSources().length > 0;

/** Whether a base map can be preloaded, and not only seamarks. */
export const mayFetchMap = () => allowedSources().some(({ isMap }) => isMap);

/** From this zoom on, tiles of the high seas show nothing but water. */
const COASTAL_FROM_ZOOM = 9;

/** Whether a chart tile along a route is worth storing. */
export function isTileWanted(tile: TilePlace): boolean {
  if (tile.z < COASTAL_FROM_ZOOM || !isLandReady()) return true;
  const { centre, radiusNm } = circleOfTile(tile);
  return reachesTerritorialWaters(centre, radiusNm);
}

/** The addresses of the tiles along a route, from all sources or from one. */
export const tilesOfRoute = (waypoints: readonly LatLng[], only?: TileSource) =>
  allowedSources()
    .filter(({ id }) => only === undefined || id === only)
    .flatMap(({ id, zooms }) =>
      tileUrlsForRoute(waypoints, zooms, tileTemplate(id), undefined, isTileWanted),
    );

/** Cache for the whole program, as every route needs the list. Invalidated when the interceptor has stored more. */
let cachedList: Promise<ReadonlySet<string>> | null = null;

export const invalidateTileList = () => {
  cachedList = null;
};
subscribeSwMessages(({ type }) => {
  if (type === 'TILE_PRELOAD_PROGRESS' || type === 'TILE_PRELOAD_COMPLETE') invalidateTileList();
});

async function listTiles(): Promise<ReadonlySet<string>> {
  await ensureLandLoaded().catch(() => {}); // without it, all tiles along the routes count as wanted
  const tilesOfAllRoutes = () =>
    useUserRoutes.getState().routes.flatMap(({ waypoints }) => tilesOfRoute(waypoints));
  for (const cache of [PRELOAD_CACHE, TILE_CACHE] as const) await listEarlierTiles(cache, tilesOfAllRoutes);
  return new Set(await listedTiles(PRELOAD_CACHE));
}

/** The addresses of all preloaded tiles. */
export function tilesOnBoard(): Promise<ReadonlySet<string>> {
  cachedList ??= listTiles();
  cachedList.catch(invalidateTileList);
  return cachedList;
}

/** Number of tiles that a slow link can load in five minutes. After that the browser stops the interceptor. */
const BATCH_SIZE = 150;
const BATCH_TIMEOUT_MS = 5 * 60_000;
/** Average size of a tile. */
const TILE_BYTES = 20 * 1024;

export const megabytesOf = (tiles: number) => Math.ceil((tiles * TILE_BYTES) / 1024 ** 2);

export interface FetchedTiles {
  done: number;
  errors: number;
}

/**
 * Lets the interceptor fetch and store tiles, batch by batch. Throws when the rest wouldn't fit on the disk. Returns
 * null when the interceptor doesn't control this window.
 */
export async function fetchTiles(
  urls: readonly string[],
  signal: AbortSignal,
  onProgress: (fetched: FetchedTiles) => void,
): Promise<FetchedTiles | null> {
  const fetched = { done: 0, errors: 0 };
  for (let first = 0; first < urls.length; first += BATCH_SIZE) {
    signal.throwIfAborted();
    await ensureRoom((urls.length - first) * TILE_BYTES);
    if (!isServiceWorkerControlling()) return null;
    const batch = urls.slice(first, first + BATCH_SIZE);
    fetched.errors += await batchQueue(async () => {
      signal.throwIfAborted();
      return fetchBatch(batch, (cached) => onProgress({ ...fetched, done: first + cached }));
    });
    fetched.done = first + batch.length;
    onProgress({ ...fetched });
  }
  return fetched;
}

/** One batch at a time, also after a cancel: the interceptor's messages don't say which batch they belong to. */
const batchQueue = serialQueue();

/** Fetches one batch. Resolves to the number of tiles that failed. */
function fetchBatch(urls: string[], onProgress: (cached: number) => void): Promise<number> {
  return new Promise((resolve) => {
    const finish = (errors: number) => {
      clearTimeout(timer);
      unsubscribe();
      resolve(errors);
    };
    const timer = setTimeout(finish, BATCH_TIMEOUT_MS, urls.length);
    const unsubscribe = subscribeSwMessages((message) => {
      if (message.type === 'TILE_PRELOAD_PROGRESS') onProgress(message.payload.cached);
      if (message.type === 'TILE_PRELOAD_COMPLETE') finish(message.payload.errors);
    });
    postPreloadTiles(urls);
  });
}
