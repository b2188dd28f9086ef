import {
  API_CACHE,
  CACHED_AT,
  cachedAt,
  deleteExpiredResponses,
  isTooOld,
  KEPT_DAYS,
} from '../../../common/responseCaches';
import { nearbyRequest } from './nearbyRequest';

/** The responses of outside services, cached for offline use under URLs without the sailor's keys. */

export interface StoredResponse {
  text: string;
  /** When the service sent it, in epoch milliseconds. */
  fetchedAt: number;
}

const MAX_IN_MEMORY = 200;
const responsesInMemory = new Map<string, Response>();

/** Fallback for a page without HTTPS, where browsers offer no response caches. */
const memoryStore = {
  match: async (address: string) => responsesInMemory.get(address)?.clone(),
  keys: async () => Array.from(responsesInMemory.keys(), (url) => ({ url })),
  put: async (address: string, response: Response) => {
    const [oldest] = responsesInMemory.keys();
    if (responsesInMemory.size >= MAX_IN_MEMORY && oldest !== undefined) responsesInMemory.delete(oldest);
    responsesInMemory.set(address, response);
  },
};

const openStore = async () => (typeof caches === 'undefined' ? memoryStore : caches.open(API_CACHE));

/**
 * The stored response to a request, or to the same request for a position up to `aroundDeg` away. Null if there is none or it
 * is too old to be of any use.
 */
export async function storedResponse(address: string, aroundDeg: number): Promise<StoredResponse | null> {
  const store = await openStore();
  let response = await store.match(address);
  if (!response && aroundDeg > 0) {
    const requests = await store.keys();
    const storedUrls = Array.from(requests, ({ url }) => url);
    const nearbyUrl = nearbyRequest(address, storedUrls, aroundDeg);
    if (nearbyUrl) response = await store.match(nearbyUrl);
  }
  if (!response?.ok || isTooOld(response)) return null;
  return { text: await response.text(), fetchedAt: cachedAt(response) ?? 0 };
}

/**
 * Whether expired responses were deleted. That is done once per page load, when the first new response is stored. In a browser
 * without response caches there is nothing to delete.
 */
let hasDeletedExpired = typeof caches === 'undefined';

export async function storeResponse(address: string, { text, fetchedAt }: StoredResponse, keptDays = 7) {
  const headers = {
    'content-type': 'application/json',
    [CACHED_AT]: String(fetchedAt),
    [KEPT_DAYS]: String(keptDays),
  };
  await (await openStore()).put(address, new Response(text, { headers }));
  if (hasDeletedExpired) return;
  hasDeletedExpired = true;
  void deleteExpiredResponses().catch(() => {});
}
