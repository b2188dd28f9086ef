import {
  API_CACHE,
  CACHED_AT,
  cachedAt,
  forgetOldAnswers,
  isTooOld,
  KEPT_DAYS,
} from '../../../common/responseCaches';
import { nearbyAnswer } from './nearbyAnswer';

/** The answers of outside services, cached by public URL for offline use. */

export interface StoredAnswer {
  text: string;
  /** When the service sent it, in epoch milliseconds. */
  fetchedAt: number;
}

const MAX_IN_MEMORY = 200;
const answersInMemory = new Map<string, Response>();

/** Fallback for a page without HTTPS, where browsers offer no response caches. */
const memoryStore = {
  match: async (address: string) => answersInMemory.get(address)?.clone(),
  keys: async () => Array.from(answersInMemory.keys(), (url) => ({ url })),
  put: async (address: string, answer: Response) => {
    const [oldest] = answersInMemory.keys();
    if (answersInMemory.size >= MAX_IN_MEMORY && oldest !== undefined) answersInMemory.delete(oldest);
    answersInMemory.set(address, answer);
  },
};

const openStore = async () => (typeof caches === 'undefined' ? memoryStore : caches.open(API_CACHE));

/**
 * The stored answer to a request, or to the same request for a position up to `aroundDeg` away. Null if there is none or it
 * is too old to be of any use.
 */
export async function storedAnswer(address: string, aroundDeg: number): Promise<StoredAnswer | null> {
  const store = await openStore();
  let answer = await store.match(address);
  if (!answer && aroundDeg > 0) {
    const requests = await store.keys();
    const storedUrls = Array.from(requests, ({ url }) => url);
    const nearbyUrl = nearbyAnswer(address, storedUrls, aroundDeg);
    if (nearbyUrl) answer = await store.match(nearbyUrl);
  }
  if (!answer?.ok || isTooOld(answer)) return null;
  return { text: await answer.text(), fetchedAt: cachedAt(answer) ?? 0 };
}

/** Old answers are deleted once per page load, when the first new one is stored. Without a cache there are none. */
let hasDeletedOldAnswers = typeof caches === 'undefined';

export async function storeAnswer(address: string, { text, fetchedAt }: StoredAnswer, keptDays = 7) {
  const headers = {
    'content-type': 'application/json',
    [CACHED_AT]: String(fetchedAt),
    [KEPT_DAYS]: String(keptDays),
  };
  await (await openStore()).put(address, new Response(text, { headers }));
  if (hasDeletedOldAnswers) return;
  hasDeletedOldAnswers = true;
  void forgetOldAnswers().catch(() => {});
}
