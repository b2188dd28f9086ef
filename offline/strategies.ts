import { boundedAnswer } from '../common/boundedAnswer';
import { isPageForData, reportsFailure } from '../common/reportsFailure';
import { ASSET_CACHE, CACHE_NAME, cachedAt, stamped } from '../common/responseCaches';
import { withoutOwnKey } from '../common/tileRelay';
import { DAY_MS } from '../common/utcTime';
import { heldTile, isOldTile, renewTile, storeTile } from './tileStore';

/** A request of the page. */
export interface Ask {
  request: Request;
  /** Lets work go on after the answer was given. */
  goOn(work: Promise<unknown>): void;
}

const ASSET_FRESH_MS = 30 * DAY_MS;
/** Network timeout when there is a stored file: the page opens only when its own files are there. */
const FILE_PATIENCE_MS = 1500;

const age = (answer: Response) => Date.now() - (cachedAt(answer) ?? 0);

const empty = () => new Response(null, { status: 503, statusText: 'Offline' });

async function isFailure(answer: Response): Promise<boolean> {
  return !!answer.headers.get('content-type')?.includes('json') && reportsFailure(await answer.text());
}

/** Fails when there is no network, also behind a login page. */
export async function fetchData(request: Request | string, how?: RequestInit): Promise<Response> {
  const answer = await fetch(request, how);
  if (isPageForData(answer)) throw new TypeError('The network answers with a page');
  return boundedAnswer(answer);
}

/** Asks the network, and keeps what it gives. */
export async function fetchAndKeep(request: Request | string, cacheName: string): Promise<Response> {
  const answer = await fetchData(request);
  if (answer.ok && !(await isFailure(answer.clone()))) {
    // Without room to store it the answer is as good.
    await caches
      .open(cacheName)
      .then((cache) => cache.put(request, stamped(answer.clone())))
      .catch(() => {});
  }
  return answer;
}

/** The network's response, or null when it fails or times out. A late one is still stored. */
async function inTime(answer: Promise<Response>, goOn: Ask['goOn']): Promise<Response | null> {
  const orNull = answer.catch(() => null);
  goOn(orNull);
  return Promise.race([orNull, new Promise<null>((resolve) => setTimeout(resolve, FILE_PATIENCE_MS, null))]);
}

/** Stale while revalidate: the stored one at once, fetched anew after a month. */
export async function tile({ request, goOn }: Ask): Promise<Response> {
  const address = withoutOwnKey(request.url);
  const held = await heldTile(address);
  if (held) {
    const renew = async () => {
      const answer = await fetchData(request);
      if (answer.ok) await renewTile(address, answer);
    };
    if (isOldTile(held)) goOn(renew().catch(() => {}));
    return held;
  }
  try {
    const answer = await fetchData(request);
    if (answer.ok) goOn(storeTile(address, answer.clone()).catch(() => {}));
    return answer;
  } catch {
    return empty();
  }
}

/** Pictures and texts of the guides: stale while revalidate, after a month. */
export async function asset({ request, goOn }: Ask): Promise<Response> {
  const stored = await (await caches.open(ASSET_CACHE)).match(request.url);
  if (stored && age(stored) < ASSET_FRESH_MS) return stored;
  const answer = fetchAndKeep(request, ASSET_CACHE);
  if (!stored) return answer.catch(empty);
  goOn(answer.catch(() => {}));
  return stored;
}

/** A built file never changes under its name. */
export async function code({ request }: Ask): Promise<Response> {
  return (await caches.match(request.url)) ?? fetchAndKeep(request, CACHE_NAME);
}

/**
 * Another file of the program: network first, the stored one when the network fails or times out. A page that isn't
 * stored is the application's page: it and the manual are stored when a release is installed.
 */
export async function file({ request, goOn }: Ask, startPage: string): Promise<Response> {
  const isPage = request.mode === 'navigate';
  const answer = isPage ? fetch(request) : fetchAndKeep(request, CACHE_NAME);
  const stored = (await caches.match(request.url)) ?? (isPage ? await caches.match(startPage) : undefined);
  if (!stored) return answer.catch(() => new Response('Offline', { status: 503 }));
  const fromNetwork = await inTime(answer, goOn);
  return fromNetwork && fromNetwork.status < 500 ? fromNetwork : stored;
}
