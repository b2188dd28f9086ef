import { boundedResponse } from '../common/boundedResponse';
import { isPageForData, reportsFailure } from '../common/reportsFailure';
import { ASSET_CACHE, CACHE_NAME, cachedAt, stamped } from '../common/responseCaches';
import { withoutOwnKey } from '../common/tileRelay';
import { DAY_MS } from '../common/utcTime';
import { cachedTile, isStaleTile, replaceTile, storeTile } from './tileStore';

/** The part of a fetch event that the strategies need. */
export interface RequestEvent {
  request: Request;
  /** Keeps the service worker alive for work that continues after the answer. */
  waitUntil(work: Promise<unknown>): void;
}

const ASSET_FRESH_MS = 30 * DAY_MS;
/** Network timeout for the program's own files when a cached one exists: the page can't open without them. */
const FILE_TIMEOUT_MS = 1500;

const ageMs = (answer: Response) => Date.now() - (cachedAt(answer) ?? 0);

const offlineAnswer = () => new Response(null, { status: 503, statusText: 'Offline' });

async function isFailure(answer: Response): Promise<boolean> {
  return !!answer.headers.get('content-type')?.includes('json') && reportsFailure(await answer.text());
}

/** Like `fetch`, but also rejects when a login page comes in place of the data. */
export async function fetchData(request: Request | string, options?: RequestInit): Promise<Response> {
  const answer = await fetch(request, options);
  if (isPageForData(answer)) throw new TypeError('The network answers with a page');
  return boundedResponse(answer);
}

/** Fetches from the network, and caches a successful answer. */
export async function fetchAndCache(request: Request | string, cacheName: string): Promise<Response> {
  const answer = await fetchData(request);
  if (answer.ok && !(await isFailure(answer.clone()))) {
    // A full disk must not spoil the answer.
    await caches
      .open(cacheName)
      .then((cache) => cache.put(request, stamped(answer.clone())))
      .catch(() => {});
  }
  return answer;
}

/** The network's answer, or null when it fails or times out. A late answer is still cached. */
async function answerInTime(
  answer: Promise<Response>,
  waitUntil: RequestEvent['waitUntil'],
): Promise<Response | null> {
  const answerOrNull = answer.catch(() => null);
  waitUntil(answerOrNull);
  const timeout = new Promise<null>((resolve) => setTimeout(resolve, FILE_TIMEOUT_MS, null));
  return Promise.race([answerOrNull, timeout]);
}

/** Map tiles: stale while revalidate, after a month. Cached without the sailor's key in the address. */
export async function tile({ request, waitUntil }: RequestEvent): Promise<Response> {
  const address = withoutOwnKey(request.url);
  const cached = await cachedTile(address);
  if (cached) {
    const revalidate = async () => {
      const answer = await fetchData(request);
      if (answer.ok) await replaceTile(address, answer);
    };
    if (isStaleTile(cached)) waitUntil(revalidate().catch(() => {}));
    return cached;
  }
  try {
    const answer = await fetchData(request);
    if (answer.ok) waitUntil(storeTile(address, answer.clone()).catch(() => {}));
    return answer;
  } catch {
    return offlineAnswer();
  }
}

/** Pictures and texts of the guides: stale while revalidate, after a month. */
export async function asset({ request, waitUntil }: RequestEvent): Promise<Response> {
  const cached = await (await caches.open(ASSET_CACHE)).match(request.url);
  if (cached && ageMs(cached) < ASSET_FRESH_MS) return cached;
  const answer = fetchAndCache(request, ASSET_CACHE);
  if (!cached) return answer.catch(offlineAnswer);
  waitUntil(answer.catch(() => {}));
  return cached;
}

/** Built files: cache first, because they never change under their name. */
export async function code({ request }: RequestEvent): Promise<Response> {
  return (await caches.match(request.url)) ?? fetchAndCache(request, CACHE_NAME);
}

/**
 * Other files of the program: network first, the cached one when the network fails or times out. Pages are only cached when a
 * release is installed. For an uncached page the fallback is the start page.
 */
export async function file({ request, waitUntil }: RequestEvent, startPage: string): Promise<Response> {
  const isPage = request.mode === 'navigate';
  const answer = isPage ? fetch(request) : fetchAndCache(request, CACHE_NAME);
  const cached = (await caches.match(request.url)) ?? (isPage ? await caches.match(startPage) : undefined);
  if (!cached) return answer.catch(() => new Response('Offline', { status: 503 }));
  const fromNetwork = await answerInTime(answer, waitUntil);
  return fromNetwork && fromNetwork.status < 500 ? fromNetwork : cached;
}
