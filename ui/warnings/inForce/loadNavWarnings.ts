import { ask, type Settled, staleAtMs } from '../../core/net/ask';
import { service } from '../../core/net/services';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { WARNING_SOURCES, type WarningSource } from '../sources/navWarningSources';
import { dedupeNavWarnings, NAV_WARNING_SOURCES, type NavWarning, type NavWarningSource } from './navWarning';
import { type SourceList, useNavWarnings } from './useNavWarnings';

export const hasAddress = (source: WarningSource) => service(source.service).url !== '';

const RETRY_MS = 5 * 60_000;
const CHECK_INTERVAL_MS = 30_000;

/**
 * When each source's list is to be loaded next, in epoch milliseconds. One map for the whole program, like the store.
 */
const nextLoadMs = new Map<NavWarningSource, number>();

/** The results of a source's requests, in the order of the requests; undefined until received. */
type SourceResults = readonly (Settled<NavWarning[]> | undefined)[];

/** Combines a source's results into its list, and updates the warnings of all sources. */
function storeResults(source: WarningSource, results: SourceResults, newSinceMs: number) {
  const { id } = source;
  const list = combinedList(results, newSinceMs);
  const isNew = list.phase === 'ready' && !list.isOld;
  nextLoadMs.set(id, isNew ? staleAtMs(source.service, list.fetchedAt) : Date.now() + RETRY_MS);
  useNavWarnings.setState((state) => {
    const before = state.lists[id];
    // After a failure the earlier list is kept, and marked as old.
    const keepsEarlier = list.phase === 'failed' && before?.phase === 'ready';
    const lists = { ...state.lists, [id]: keepsEarlier ? { ...before, isOld: true } : list };
    const warnings = NAV_WARNING_SOURCES.flatMap((sourceId) => {
      const sourceList = lists[sourceId];
      return sourceList?.phase === 'ready' ? sourceList.warnings : [];
    });
    return { lists, warnings: dedupeNavWarnings(warnings) };
  });
}

/**
 * The list from all results of a source. It is marked as old if a request has failed: then its result is missing, or a cached one
 * from before `newSinceMs`.
 */
function combinedList(results: SourceResults, newSinceMs: number): SourceList {
  const ready = results.flatMap((result) => (result?.phase === 'ready' ? [result] : []));
  const failed = results.find((result) => result?.phase === 'failed');
  if (failed?.phase === 'failed' && ready.length === 0) return { phase: 'failed', reason: failed.reason };
  return {
    phase: 'ready',
    warnings: ready.flatMap(({ value }) => value),
    fetchedAt: Math.min(Date.now(), ...ready.map(({ fetchedAt }) => fetchedAt)),
    isOld: failed !== undefined || ready.some(({ isOld, fetchedAt }) => isOld || fetchedAt < newSinceMs),
  };
}

/**
 * Loads one source's list. If the service is slow, the list is stored twice: first the cached one, then the new one.
 */
async function load(source: WarningSource, isRefresh: boolean): Promise<void> {
  const before = useNavWarnings.getState().lists[source.id];
  // After a failure the cached list isn't enough, even if it is fresh.
  const skipCache = isRefresh || (before?.phase === 'ready' && before.isOld);
  const newSinceMs = skipCache ? Date.now() : 0;
  nextLoadMs.set(source.id, Number.POSITIVE_INFINITY); // not again while it is loading
  const results: (Settled<NavWarning[]> | undefined)[] = source.requests.map(() => undefined);
  await Promise.all(
    source.requests.map(async ({ path, schema }, i) => {
      const addResult = (result: Settled<NavWarning[]>) => {
        results[i] = result;
        const isComplete = results.every((received) => received !== undefined);
        if (isComplete) storeResults(source, results, newSinceMs);
      };
      addResult(await ask(source.service, path, schema, { onNewer: addResult, skipCache }));
    }),
  );
}

async function loadAll(sources: readonly WarningSource[], isRefresh = false): Promise<void> {
  if (sources.length === 0) return;
  useNavWarnings.setState({ loading: true });
  await Promise.all(sources.map((source) => load(source, isRefresh)));
  useNavWarnings.setState({ loading: false });
}

/** Requests every source's list, even if the cached one is fresh. */
export const refresh = () => loadAll(WARNING_SOURCES.filter(hasAddress), true);

/**
 * Keeps all lists up to date, also while they aren't shown, so that they are available at sea without a network.
 * Returns the clean-up.
 */
export function openNavWarnings(): () => void {
  const sources = WARNING_SOURCES.filter(hasAddress);
  useNavWarnings.setState({
    lists: Object.fromEntries(sources.map(({ id }) => [id, { phase: 'loading' }])),
  });
  nextLoadMs.clear();
  const loadDue = () => void loadAll(sources.filter(({ id }) => Date.now() >= (nextLoadMs.get(id) ?? 0)));
  loadDue();
  const timer = setInterval(loadDue, CHECK_INTERVAL_MS);
  const unsubscribe = whenClockIsSet(() => nextLoadMs.clear());
  return () => {
    clearInterval(timer);
    unsubscribe();
  };
}
