import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type * as v from 'valibot';
import type { ServiceId } from '../../../common/services';
import { repeatWhenDue } from '../repeatWhenDue';
import type { Answer } from './answer';
import { ask, type Settled, trueUntil } from './ask';
import { useReportState } from './reportState';

/** Retry delay after an old answer, or none. */
const AGAIN_MS = 60_000;
const LOADING = { phase: 'loading' } as const;

function askAgainAt(id: ServiceId, answer: Settled<unknown>): number {
  if (answer.phase === 'ready' && !answer.isOld) return trueUntil(id, answer.fetchedAt);
  return answer.phase === 'nothing' ? trueUntil(id, Date.now()) : Date.now() + AGAIN_MS;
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
  const isAnew = useRef(false);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [held, setHeld] = useState<{ question: string; answer: Settled<T> } | null>(null);
  const [round, setRound] = useState(0);
  const shape = useRef(schema);
  const question = `${id} ${path}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round asks again
  useEffect(() => {
    if (path === null) return;
    return repeatWhenDue(async (signal, setDue) => {
      const take = (answer: Settled<T>) => {
        if (signal.aborted) return;
        setIsRefreshing(false);
        setHeld({ question, answer });
        setDue(askAgainAt(id, answer));
      };
      const options = { signal, onNewer: take, isAnew: isAnew.current };
      isAnew.current = false;
      take(await ask(id, path, shape.current, options));
    });
  }, [id, path, question, round]);
  const retry = useCallback(() => {
    setHeld((known) => (known?.answer.phase === 'ready' ? known : null)); // an old answer stays meanwhile
    setRound((count) => count + 1);
  }, []);
  const refresh = useCallback(() => {
    isAnew.current = true;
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
