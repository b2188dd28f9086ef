import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type * as v from 'valibot';
import type { ServiceId } from '../../../common/services';
import { repeatWhenDue } from '../repeatWhenDue';
import { type Answer, LOADING } from './answer';
import { ask, type Settled, staleAtMs } from './ask';
import { useReportState } from './reportState';

/** Retry delay after a failure or a stale response. */
const RETRY_MS = 60_000;
/** When to request the data again, in epoch milliseconds. */
function dueAtMs(id: ServiceId, answer: Settled<unknown>): number {
  if (answer.phase === 'ready' && !answer.isOld) return staleAtMs(id, answer.fetchedAt);
  return answer.phase === 'nothing' ? staleAtMs(id, Date.now()) : Date.now() + RETRY_MS;
}

/**
 * Returns a service's data for a view, with their load state: see `ask`. They are requested again when `path` changes and when
 * they become stale. The load state is also shown at the layer's switch, with the text `nothing` if the service has no data.
 * With a null path nothing is requested, and the result is null.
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
  /** Requests new data even if the current ones are fresh. The current ones are shown until then. */
  refresh: () => void;
  isRefreshing: boolean;
}

/** Like `useAnswer`, for a view with a refresh button. */
export function useRefreshable<T>(
  id: ServiceId,
  path: string | null,
  schema: v.GenericSchema<unknown, T>,
  nothing?: string,
): Refreshable<T> {
  const skipCache = useRef(false);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [latest, setLatest] = useState<{ question: string; answer: Settled<T> } | null>(null);
  const [attempt, setAttempt] = useState(0);
  const firstSchema = useRef(schema);
  const question = `${id} ${path}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt requests it again
  useEffect(() => {
    if (path === null) return;
    return repeatWhenDue(async (signal, setDue) => {
      const show = (answer: Settled<T>) => {
        if (signal.aborted) return;
        setIsRefreshing(false);
        setLatest({ question, answer });
        setDue(dueAtMs(id, answer));
      };
      const options = { signal, onNewer: show, skipCache: skipCache.current };
      skipCache.current = false;
      show(await ask(id, path, firstSchema.current, options));
    });
  }, [id, path, question, attempt]);
  const retry = useCallback(() => {
    // During the retry old data stay visible, but a failure message is removed.
    setLatest((previous) => (previous?.answer.phase === 'ready' ? previous : null));
    setAttempt((count) => count + 1);
  }, []);
  const refresh = useCallback(() => {
    skipCache.current = true;
    setIsRefreshing(true);
    retry();
  }, [retry]);
  const isCurrent = latest?.question === question;
  const answer: Answer<T> | null = path === null ? null : isCurrent ? latest.answer : LOADING;
  const isNothing = answer?.phase === 'nothing';
  const state = useMemo(
    () => (isNothing ? ({ phase: 'nothing', reason: nothing } as const) : answer),
    [isNothing, nothing, answer],
  );
  useReportState(state, retry);
  return { answer, refresh, isRefreshing };
}
