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
/** Timeout of the search service. After it the page searches the handbook itself. */
const SEARCH_TIMEOUT_MS = 8000;
/** Passages with this score or a lower one aren't about the question. */
const MIN_SCORE = 0.3;

/** The desktop host's control of the search service, which is called RAG; undefined in a browser. */
export const ragBridge = () => desktopBridge()?.rag;

/** Base address of the search service. */
export const ragEndpoint = async (): Promise<string> =>
  (await ragBridge()?.getEndpoint()) || RAG_DEFAULT_ENDPOINT;

/** Result of the last check of the search service, cached for the whole program. */
let ragAvailability = { isAvailable: false, untilMs: 0 };

function cacheAvailability(isAvailable: boolean, forMs: number): boolean {
  ragAvailability = { isAvailable, untilMs: Date.now() + forMs };
  return isAvailable;
}

/** Whether the local search service runs. The result is cached for up to a minute. */
export async function isRagAvailable(): Promise<boolean> {
  if (Date.now() < ragAvailability.untilMs) return ragAvailability.isAvailable;
  const status = await ragBridge()
    ?.getStatus()
    .catch(() => null);
  if (status) {
    const isRunning = status.state === 'running';
    return cacheAvailability(isRunning, isRunning ? 60_000 : 10_000);
  }
  try {
    const health = await fetch(`${await ragEndpoint()}/health`, { signal: AbortSignal.timeout(2000) });
    return cacheAvailability(health.ok, 30_000);
  } catch {
    return cacheAvailability(false, 30_000);
  }
}

/**
 * Subscribes to the search service's start and end. Returns the unsubscribe function; undefined without the desktop
 * host.
 */
export const subscribeRagStatus = (listener: (isAvailable: boolean) => void): (() => void) | undefined =>
  ragBridge()?.onStatusChanged(({ state }) => listener(cacheAvailability(state === 'running', 60_000)));

const ragSearchCache = new Map<string, { results: RagPassage[]; ts: number }>();

/**
 * Finds the handbook's passages on a question, the best first. Never rejects: without the service it searches in the
 * page.
 */
export async function ragSearch(query: string, count = 5): Promise<RagPassage[]> {
  const question = query.trim();
  if (!question) return [];
  const key = `${question.toLowerCase()}:${count}`;
  const cached = ragSearchCache.get(key);
  if (cached && Date.now() - cached.ts < RAG_SEARCH_CACHE_TTL_MS) return cached.results;
  const related = (candidates: RagPassage[]) => candidates.filter(({ score }) => score > MIN_SCORE);
  const passages = await Promise.race([queryService(question, count), pause(SEARCH_TIMEOUT_MS, undefined)]);
  if (!passages) return related((await builtInSearch())(question, count));
  const results = related(passages);
  ragSearchCache.set(key, { results, ts: Date.now() });
  return results;
}

/** Queries the search service. Returns null if that fails. */
async function queryService(query: string, count: number): Promise<RagPassage[] | null> {
  if (!(await isRagAvailable())) return null;
  try {
    const response = await fetch(`${await ragEndpoint()}/search`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ query, top_k: count }),
      signal: AbortSignal.timeout(5000),
    });
    return response.ok ? v.parse(Results, await response.json()).results : null;
  } catch {
    return null;
  }
}

/** Search in the page's own copy of the handbook, for when the service doesn't run. */
async function builtInSearch(): Promise<Search> {
  try {
    const books = await Promise.all([
      import('../../../data/handbook/en.md?raw'),
      import('../../../data/handbook/fr.md?raw'),
    ]);
    return searchIn(books.flatMap(({ default: text }) => passagesOf(text)));
  } catch {
    return () => []; // the handbook could not be loaded
  }
}
