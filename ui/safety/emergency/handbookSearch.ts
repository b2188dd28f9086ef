import * as v from 'valibot';
import { passagesOf, type Search, searchIn } from '../../../common/searchPassages';
import { desktopBridge } from '../../core/net/desktopBridge';
import { pause } from '../../core/net/pause';

/** One passage of the handbook, or of the sailor's own files beside it. */
const RagPassage = v.object({ text: v.string(), section: v.string(), score: v.number() });
export type RagPassage = v.InferOutput<typeof RagPassage>;
const Results = v.object({ results: v.array(RagPassage) });

const RAG_DEFAULT_ENDPOINT = 'http://127.0.0.1:8042';
const RAG_SEARCH_CACHE_TTL_MS = 300_000;
/** A host that hangs answers nothing at all. */
const LONGEST_SEARCH_MS = 8000;
/** Up to this score a passage is about something else. */
const UNRELATED = 0.3;

export const ragBridge = () => desktopBridge()?.rag;

export const ragEndpoint = async (): Promise<string> =>
  (await ragBridge()?.getEndpoint()) || RAG_DEFAULT_ENDPOINT;

let ragAvailability = { isAvailable: false, untilMs: 0 };

function remember(isAvailable: boolean, forMs: number): boolean {
  ragAvailability = { isAvailable, untilMs: Date.now() + forMs };
  return isAvailable;
}

/** Whether the local search service answers; what it said last holds for up to a minute. */
export async function isRagAvailable(): Promise<boolean> {
  if (Date.now() < ragAvailability.untilMs) return ragAvailability.isAvailable;
  const status = await ragBridge()
    ?.getStatus()
    .catch(() => null);
  if (status) {
    const isRunning = status.state === 'running';
    return remember(isRunning, isRunning ? 60_000 : 10_000);
  }
  try {
    const health = await fetch(`${await ragEndpoint()}/health`, { signal: AbortSignal.timeout(2000) });
    return remember(health.ok, 30_000);
  } catch {
    return remember(false, 30_000);
  }
}

/** Returns the unsubscribe function. */
export const subscribeRagStatus = (tell: (isAvailable: boolean) => void): (() => void) | undefined =>
  ragBridge()?.onStatusChanged(({ state }) => tell(remember(state === 'running', 60_000)));

const ragSearchCache = new Map<string, { results: RagPassage[]; ts: number }>();

/** The passages that speak of a question, the best first. Never fails. */
export async function ragSearch(query: string, count = 5): Promise<RagPassage[]> {
  const asked = query.trim();
  if (!asked) return [];
  const key = `${asked.toLowerCase()}:${count}`;
  const cached = ragSearchCache.get(key);
  if (cached && Date.now() - cached.ts < RAG_SEARCH_CACHE_TTL_MS) return cached.results;
  const related = (passages: RagPassage[]) => passages.filter(({ score }) => score > UNRELATED);
  const found = await Promise.race([askService(asked, count), pause(LONGEST_SEARCH_MS, undefined)]);
  if (!found) return related((await builtInSearch())(asked, count));
  const results = related(found);
  ragSearchCache.set(key, { results, ts: Date.now() });
  return results;
}

async function askService(query: string, count: number): Promise<RagPassage[] | null> {
  if (!(await isRagAvailable())) return null;
  try {
    const answer = await fetch(`${await ragEndpoint()}/search`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ query, top_k: count }),
      signal: AbortSignal.timeout(5000),
    });
    return answer.ok ? v.parse(Results, await answer.json()).results : null;
  } catch {
    return null;
  }
}

/** The page has the handbook too: in an emergency nobody looks after a service that has stopped. */
async function builtInSearch(): Promise<Search> {
  try {
    const books = await Promise.all([
      import('../../../data/handbook/en.md?raw'),
      import('../../../data/handbook/fr.md?raw'),
    ]);
    return searchIn(books.flatMap(({ default: text }) => passagesOf(text)));
  } catch {
    return () => []; // its file could not be loaded
  }
}
