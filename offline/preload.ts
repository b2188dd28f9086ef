import type { InterceptorMessage } from '../common/interceptorMessages';
import { FORECAST_PATH, forecastQuery, MARINE_PATH, marineQuery } from '../common/pointForecastRequests';
import { API_CACHE, GRIB_CACHE } from '../common/responseCaches';
import type { Services } from '../common/services';
import type { LatLng } from '../common/sphere';
import { fetchAndKeep, fetchData } from './strategies';
import { holdAhead, storeAhead } from './tileStore';

type Tell = (message: InterceptorMessage) => Promise<void>;

const FORECASTS_AT_ONCE = 4;
const TILES_AT_ONCE = 6;
const TELL_EVERY = 30;
const TILE_PATIENCE_MS = 60_000;
/** A service that refuses so many in a row, or is silent, isn't asked for the others of a portion. */
const MOST_REFUSALS = 6;

/** One group after the other; within a group all at once. */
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

/** Stores the forecasts of a route under the addresses that the page will ask for. */
export async function preloadRouteData(
  waypoints: readonly LatLng[],
  days: number,
  services: Services,
  tell: Tell,
) {
  const addresses = waypoints.flatMap(({ lat, lng }) => [
    services.openMeteo.url + FORECAST_PATH + forecastQuery(lat, lng, days),
    services.openMeteoMarine.url + MARINE_PATH + marineQuery(lat, lng, days),
  ]);
  await inGroups(addresses, FORECASTS_AT_ONCE, (address) => fetchAndKeep(address, API_CACHE).catch(() => {}));
  await tell({ type: 'PRELOAD_COMPLETE', payload: { waypointCount: waypoints.length } });
}

/** What stands before the first number: each service has its own. */
const sourceOf = (url: string) => url.split(/\/\d+\//)[0] as string;

export async function preloadTiles(urls: readonly string[], tell: Tell) {
  const total = urls.length;
  let cached = 0;
  let errors = 0;
  const refusals = new Map<string, number>();
  const isThere = async (url: string) => {
    if (await holdAhead(url)) return true;
    const source = sourceOf(url);
    if ((refusals.get(source) ?? 0) >= MOST_REFUSALS) return false;
    const signal = AbortSignal.timeout(TILE_PATIENCE_MS);
    const answer = await fetchData(url, { mode: 'cors', signal }).catch(() => null);
    // Where a map ends there are no more tiles, which is no refusal.
    refusals.set(source, answer?.ok || answer?.status === 404 ? 0 : (refusals.get(source) ?? 0) + 1);
    if (!answer?.ok) return false;
    await storeAhead(url, answer);
    return true;
  };
  const preload = async (url: string) => {
    if (await isThere(url).catch(() => false)) cached++;
    else errors++;
  };
  await inGroups(urls, TILES_AT_ONCE, preload, async (first) => {
    if (first % TELL_EVERY === 0) await tell({ type: 'TILE_PRELOAD_PROGRESS', payload: { cached, total } });
  });
  await tell({ type: 'TILE_PRELOAD_COMPLETE', payload: { cached, total, errors } });
}

export async function preloadGribUrl(url: string, tell: Tell) {
  try {
    const answer = await fetchData(url);
    if (!answer.ok) return;
    const size = Number(answer.headers.get('content-length') ?? 0);
    await (await caches.open(GRIB_CACHE)).put(url, answer);
    await tell({ type: 'GRIB_PRELOAD_COMPLETE', payload: { url, size } });
  } catch (error) {
    await tell({ type: 'GRIB_PRELOAD_ERROR', payload: { url, error: (error as Error).message } });
  }
}
