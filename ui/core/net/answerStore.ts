import {
  API_CACHE,
  CACHED_AT,
  cachedAt,
  forgetOldAnswers,
  isTooOld,
  KEPT_DAYS,
} from '../../../common/responseCaches';
import { nearbyAnswer } from './nearbyAnswer';

/** The cache of outside services' answers, by public URL, for when there is no network. */

export interface StoredAnswer {
  text: string;
  /** When it came from its service, in epoch milliseconds. */
  fetchedAt: number;
}

const MOST_IN_MEMORY = 200;
const whileOpen = new Map<string, Response>();

/** In-memory fallback where the browser has no response caches, as on a page without encryption. */
const inMemory = {
  match: async (address: string) => whileOpen.get(address)?.clone(),
  keys: async () => Array.from(whileOpen.keys(), (url) => ({ url })),
  put: async (address: string, answer: Response) => {
    const [oldest] = whileOpen.keys();
    if (whileOpen.size >= MOST_IN_MEMORY && oldest !== undefined) whileOpen.delete(oldest);
    whileOpen.set(address, answer);
  },
};

const openStore = async () => (typeof caches === 'undefined' ? inMemory : caches.open(API_CACHE));

/** Null when there is none that is still of use. One for a place close by serves too, where `aroundDeg` allows. */
export async function storedAnswer(address: string, aroundDeg: number): Promise<StoredAnswer | null> {
  const store = await openStore();
  let answer = await store.match(address);
  if (!answer && aroundDeg > 0) {
    const held = await store.keys();
    const near = nearbyAnswer(
      address,
      Array.from(held, ({ url }) => url),
      aroundDeg,
    );
    if (near) answer = await store.match(near);
  }
  if (!answer?.ok || isTooOld(answer)) return null;
  return { text: await answer.text(), fetchedAt: cachedAt(answer) ?? 0 };
}

let isTidy = typeof caches === 'undefined';

export async function storeAnswer(address: string, { text, fetchedAt }: StoredAnswer, keptDays = 7) {
  const headers = {
    'content-type': 'application/json',
    [CACHED_AT]: String(fetchedAt),
    [KEPT_DAYS]: String(keptDays),
  };
  await (await openStore()).put(address, new Response(text, { headers }));
  if (isTidy) return;
  isTidy = true;
  void forgetOldAnswers().catch(() => {}); // once while the page is open
}
