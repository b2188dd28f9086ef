import { DAY_MS } from './utcTime';

/**
 * Names and headers of the response caches that keep the page working without a network. The offline interceptor deletes
 * every cache that isn't listed here.
 */

/** The application's own files. */
export const CACHE_NAME = 'brivanta-v6';
/** Entry of `CACHE_NAME` that lists the files of the installed release, written when it is whole. No file has this address. */
export const INSTALLED_FILES = 'installed-files';
/** Map tiles that the chart has shown. */
export const TILE_CACHE = 'brivanta-tiles-v5';
/** Responses of weather and other services. */
export const API_CACHE = 'brivanta-api-v5';
/** Map tiles that were downloaded ahead for a route. */
export const PRELOAD_CACHE = 'brivanta-preload-v4';
/** Forecast files. */
export const GRIB_CACHE = 'brivanta-grib-v3';
/** Images and texts of guides. */
export const ASSET_CACHE = 'brivanta-assets-v1';

export const KNOWN_CACHES = [
  CACHE_NAME,
  TILE_CACHE,
  API_CACHE,
  PRELOAD_CACHE,
  GRIB_CACHE,
  ASSET_CACHE,
] as const;

/** Number of responses in each cache. */
export type CacheStats = Partial<Record<(typeof KNOWN_CACHES)[number], number>>;

/** Header of a cached response: when it was fetched from the service, in epoch milliseconds. */
export const CACHED_AT = 'sw-cached-at';

/**
 * Header that the host sets when it sent a request to the service and got no response. The service may still have counted
 * the request against its rate limit.
 */
export const UNANSWERED = 'x-unanswered';

/** Header of a request that the host answers with a new response, even if the cached one is fresh. */
export const SKIP_CACHE = 'x-skip-cache';

/** Fetch time of a cached response in epoch milliseconds; null for one that comes from the network. */
export function cachedAt(response: Response): number | null {
  const text = response.headers.get(CACHED_AT);
  return text === null || !/^\d+$/.test(text) ? null : Number(text);
}

/** Returns a copy for the cache, with the current time in `CACHED_AT` unless it already has a fetch time. */
export function stamped(response: Response): Response {
  const headers = new Headers(response.headers);
  if (cachedAt(response) === null) headers.set(CACHED_AT, String(Date.now()));
  return new Response(response.body, { status: response.status, statusText: response.statusText, headers });
}

/** Header of a cached response: how many days it may be served stale. */
export const KEPT_DAYS = 'kept-days';

/** Whether a cached response has expired: it is older than its `KEPT_DAYS`, a week by default. */
export function isTooOld(response: Response): boolean {
  const days = Number(response.headers.get(KEPT_DAYS) ?? 7);
  return Date.now() - (cachedAt(response) ?? 0) >= days * DAY_MS;
}

/** Deletes expired responses of services, to make room for new ones. */
export async function deleteExpiredResponses(): Promise<void> {
  const cache = await caches.open(API_CACHE);
  for (const request of await cache.keys()) {
    const response = await cache.match(request);
    if (response && isTooOld(response)) await cache.delete(request);
  }
}
