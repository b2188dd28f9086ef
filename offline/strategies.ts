import { boundedResponse } from '../common/boundedResponse';
import { isPageForData, reportsFailure } from '../common/reportsFailure';
import { ASSET_CACHE, CACHE_NAME, cachedAt, stamped } from '../common/responseCaches';
import { withoutOwnKey } from '../common/tileRelay';
import { DAY_MS } from '../common/utcTime';
import { cachedTile, isStaleTile, replaceTile, storeTile } from './tileStore';

// Caching strategies of the offline interceptor: a function for each `RequestClass` that is cached.

/** The part of a fetch event that the strategies need. */
export interface RequestEvent {
  request: Request;
  /** Keeps the service worker alive for work that continues after the response. */
  waitUntil(work: Promise<unknown>): void;
}

const ASSET_FRESH_MS = 30 * DAY_MS;
/** Network timeout for a file of the program that is cached. It is short, because the page can't open before it has its files. */
const FILE_TIMEOUT_MS = 1500;

const ageMs = (response: Response) => Date.now() - (cachedAt(response) ?? 0);

const offlineResponse = () => new Response(null, { status: 503, statusText: 'Offline' });

async function isFailure(response: Response): Promise<boolean> {
  return !!response.headers.get('content-type')?.includes('json') && reportsFailure(await response.text());
}

/** Like `fetch`, but also rejects when the login page of a Wi-Fi network comes in place of the data. */
export async function fetchData(request: Request | string, options?: RequestInit): Promise<Response> {
  const response = await fetch(request, options);
  if (isPageForData(response)) throw new TypeError('The network sent a web page instead of the data');
  return boundedResponse(response);
}

/** Fetches from the network, and caches a successful response. */
export async function fetchAndCache(request: Request | string, cacheName: string): Promise<Response> {
  const response = await fetchData(request);
  if (response.ok && !(await isFailure(response.clone()))) {
    // The response is still good when the disk is full.
    await caches
      .open(cacheName)
      .then((cache) => cache.put(request, stamped(response.clone())))
      .catch(() => {});
  }
  return response;
}

/** The response from the network, or null when the request fails or times out. After a timeout the request continues. */
async function responseInTime(
  response: Promise<Response>,
  waitUntil: RequestEvent['waitUntil'],
): Promise<Response | null> {
  const responseOrNull = response.catch(() => null);
  waitUntil(responseOrNull);
  const timeout = new Promise<null>((resolve) => setTimeout(resolve, FILE_TIMEOUT_MS, null));
  return Promise.race([responseOrNull, timeout]);
}

/**
 * Map tiles: cache first. A tile that is over a month old is also revalidated, in the background. The sailor's key is removed
 * from the cached address.
 */
export async function tile({ request, waitUntil }: RequestEvent): Promise<Response> {
  const address = withoutOwnKey(request.url);
  const cached = await cachedTile(address);
  if (cached) {
    const revalidate = async () => {
      const response = await fetchData(request);
      if (response.ok) await replaceTile(address, response);
    };
    if (isStaleTile(cached)) waitUntil(revalidate().catch(() => {}));
    return cached;
  }
  try {
    const response = await fetchData(request);
    if (response.ok) waitUntil(storeTile(address, response.clone()).catch(() => {}));
    return response;
  } catch {
    return offlineResponse();
  }
}

/** Pictures and texts of the guides: cache first. One that is over a month old is also revalidated, in the background. */
export async function asset({ request, waitUntil }: RequestEvent): Promise<Response> {
  const cached = await (await caches.open(ASSET_CACHE)).match(request.url);
  if (cached && ageMs(cached) < ASSET_FRESH_MS) return cached;
  const response = fetchAndCache(request, ASSET_CACHE);
  if (!cached) return response.catch(offlineResponse);
  waitUntil(response.catch(() => {}));
  return cached;
}

/** Built files: cache first. They never change, because a new version has a new name. */
export async function code({ request }: RequestEvent): Promise<Response> {
  return (await caches.match(request.url)) ?? fetchAndCache(request, CACHE_NAME);
}

/**
 * Other files of the program: network first, the cached one when the network fails or times out. Pages are only cached when a
 * release is installed. For an uncached page the fallback is the start page.
 */
export async function file({ request, waitUntil }: RequestEvent, startPage: string): Promise<Response> {
  const isPage = request.mode === 'navigate';
  const response = isPage ? fetch(request) : fetchAndCache(request, CACHE_NAME);
  const cached = (await caches.match(request.url)) ?? (isPage ? await caches.match(startPage) : undefined);
  if (!cached) return response.catch(() => new Response('Offline', { status: 503 }));
  const fromNetwork = await responseInTime(response, waitUntil);
  return fromNetwork && fromNetwork.status < 500 ? fromNetwork : cached;
}
