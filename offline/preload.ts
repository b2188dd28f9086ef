import type { InterceptorMessage } from '../common/interceptorMessages';
import { FORECAST_PATH, forecastQuery, MARINE_PATH, marineQuery } from '../common/pointForecastRequests';
import { API_CACHE, GRIB_CACHE } from '../common/responseCaches';
import type { Services } from '../common/services';
import type { LatLng } from '../common/sphere';
import { fetchAndCache, fetchData } from './strategies';
import { keepCachedTile, storePreloadedTile } from './tileStore';

type TellPages = (message: InterceptorMessage) => Promise<void>;

const FORECASTS_AT_ONCE = 4;
const TILES_AT_ONCE = 6;
const TILES_PER_PROGRESS_MESSAGE = 30;
const TILE_TIMEOUT_MS = 60_000;
/** Maximum number of failures in a row for one map. Its remaining tiles are then skipped. */
const MAX_FAILURES = 6;

/** Works on `size` items at a time. `afterGroup` gets the index of the group's first item. */
async function inGroups<T>(
  items: readonly T[],
  size: number,
  work: (item: T) => Promise<unknown>,
  afterGroup?: (first: number) => Promise<void>,
) {
  for (let first = 0; first < items.length; first += size) {
    await Promise.all(items.slice(first, first + size).map(work));
    await afterGroup?.(first);
  }
}

/** Caches the forecasts along a route, by the addresses that the page will request. */
export async function preloadRouteData(
  waypoints: readonly LatLng[],
  days: number,
  services: Services,
  tellPages: TellPages,
) {
  const addresses = waypoints.flatMap(({ lat, lng }) => [
    services.openMeteo.url + FORECAST_PATH + forecastQuery(lat, lng, days),
    services.openMeteoMarine.url + MARINE_PATH + marineQuery(lat, lng, days),
  ]);
  await inGroups(addresses, FORECASTS_AT_ONCE, (address) =>
    fetchAndCache(address, API_CACHE).catch(() => {}),
  );
  await tellPages({ type: 'PRELOAD_COMPLETE', payload: { waypointCount: waypoints.length } });
}

/** Identifies the map that a tile belongs to: the part of its address before the zoom level. */
const mapOf = (url: string) => url.split(/\/\d+\//)[0] as string;

/** Caches map tiles for use without a network, and reports the progress. */
export async function preloadTiles(urls: readonly string[], tellPages: TellPages) {
  const total = urls.length;
  let cached = 0;
  let errors = 0;
  const failures = new Map<string, number>();
  const ensureCached = async (url: string) => {
    if (await keepCachedTile(url)) return true;
    const map = mapOf(url);
    if ((failures.get(map) ?? 0) >= MAX_FAILURES) return false;
    const signal = AbortSignal.timeout(TILE_TIMEOUT_MS);
    const response = await fetchData(url, { mode: 'cors', signal }).catch(() => null);
    // A 404 isn't a failure: the tile lies beyond the edge of the map.
    failures.set(map, response?.ok || response?.status === 404 ? 0 : (failures.get(map) ?? 0) + 1);
    if (!response?.ok) return false;
    await storePreloadedTile(url, response);
    return true;
  };
  const preload = async (url: string) => {
    if (await ensureCached(url).catch(() => false)) cached++;
    else errors++;
  };
  await inGroups(urls, TILES_AT_ONCE, preload, async (first) => {
    if (first % TILES_PER_PROGRESS_MESSAGE > 0) return;
    await tellPages({ type: 'TILE_PRELOAD_PROGRESS', payload: { cached, total } });
  });
  await tellPages({ type: 'TILE_PRELOAD_COMPLETE', payload: { cached, total, errors } });
}

/** Caches a forecast file. */
export async function preloadGribUrl(url: string, tellPages: TellPages) {
  try {
    const response = await fetchData(url);
    if (!response.ok) return;
    const size = Number(response.headers.get('content-length') ?? 0);
    await (await caches.open(GRIB_CACHE)).put(url, response);
    await tellPages({ type: 'GRIB_PRELOAD_COMPLETE', payload: { url, size } });
  } catch (error) {
    await tellPages({ type: 'GRIB_PRELOAD_ERROR', payload: { url, error: (error as Error).message } });
  }
}
