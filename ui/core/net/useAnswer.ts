import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type * as v from 'valibot';
import type { ServiceId } from '../../../common/services';
import type { Answer } from './answer';
import { ask, type Settled, staleAtMs } from './ask';
import { useReportState } from './reportState';

/** Retry delay after an old answer, or none. */
const AGAIN_MS = 60_000;
/** Polled against the clock, since a timer stands still while the computer sleeps. */
const LOOK_EVERY_MS = 10_000;
const LOADING = { phase: 'loading' } as const;

function askAgainAt(id: ServiceId, answer: Settled<unknown>): number {
  if (answer.phase === 'ready' && !answer.isOld) return staleAtMs(id, answer.fetchedAt);
  return answer.phase === 'nothing' ? staleAtMs(id, Date.now()) : Date.now() + AGAIN_MS;
}

/**
 * What a service answers, for as long as the view is shown: fetched again when the path changes, and when the answer
 * is stale. Its load state shows at the layer's switch, with `nothing` where the service knows of nothing. A null
 * path asks nothing, and gives null.
 */
export function useAnswer<T>(
  id: ServiceId,
  path: string,
  schema: v.GenericSchema<unknown, T>,
  nothing?: string,
): Answer<T>;
export function useAnswer<T>(
  id: ServiceId,
  path: string | null,
  schema: v.GenericSchema<unknown, T>,
  nothing?: string,
): Answer<T> | null;
export function useAnswer<T>(
  id: ServiceId,
  path: string | null,
  schema: v.GenericSchema<unknown, T>,
  nothing?: string,
) {
  return useRefreshable(id, path, schema, nothing).answer;
}

interface Refreshable<T> {
  answer: Answer<T> | null;
  /** Asks the service again, also while its answer is fresh. That one stays until there is a new one. */
  refresh: () => void;
  isRefreshing: boolean;
}

/** The same for a view with a button that asks anew. */
export function useRefreshable<T>(
  id: ServiceId,
  path: string | null,
  schema: v.GenericSchema<unknown, T>,
  nothing?: string,
): Refreshable<T> {
  const skipCache = useRef(false);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [held, setHeld] = useState<{ question: string; answer: Settled<T> } | null>(null);
  const [round, setRound] = useState(0);
  const shape = useRef(schema);
  const question = `${id} ${path}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round asks again
  useEffect(() => {
    if (path === null) return;
    const ended = new AbortController();
    let againAt = Number.POSITIVE_INFINITY;
    const load = async () => {
      againAt = Number.POSITIVE_INFINITY;
      const take = (answer: Settled<T>) => {
        if (ended.signal.aborted) return;
        setIsRefreshing(false);
        setHeld({ question, answer });
        againAt = askAgainAt(id, answer);
      };
      const options = { signal: ended.signal, onNewer: take, skipCache: skipCache.current };
      skipCache.current = false;
      take(await ask(id, path, shape.current, options));
    };
    const start = () => void load().catch(() => {}); // rejects only when it was cancelled
    const timer = setInterval(() => Date.now() >= againAt && start(), LOOK_EVERY_MS);
    start();
    return () => {
      ended.abort();
      clearInterval(timer);
    };
  }, [id, path, question, round]);
  const retry = useCallback(() => {
    setHeld((known) => (known?.answer.phase === 'ready' ? known : null)); // an old answer stays meanwhile
    setRound((count) => count + 1);
  }, []);
  const refresh = useCallback(() => {
    skipCache.current = true;
    setIsRefreshing(true);
    retry();
  }, [retry]);
  const answer: Answer<T> | null = path === null ? null : held?.question === question ? held.answer : LOADING;
  const isNothing = answer?.phase === 'nothing';
  const state = useMemo(
    () => (isNothing ? ({ phase: 'nothing', reason: nothing } as const) : answer),
    [isNothing, nothing, answer],
  );
  useReportState(state, retry);
  return { answer, refresh, isRefreshing };
}
