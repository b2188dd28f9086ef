import { useCallback, useEffect, useState } from 'react';
import type { Box } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { type Answer, LOADING } from '../../core/net/answer';
import type { Settled } from '../../core/net/ask';
import { fetchTidalCurrents } from './tidalCurrents';
import type { TidalStationSeries } from './tidalStation';

const NONE: readonly TidalStationSeries[] = [];
const NOTHING = { phase: 'nothing' } as const;

/**
 * Loads the tidal streams around the centre of a view for the UTC day of `timeMs`. Without a view nothing is
 * requested.
 */
export function useTidalSeries(view: Box | null, timeMs: number) {
  const dayMs = Math.floor(timeMs / DAY_MS) * DAY_MS;
  const [answer, setAnswer] = useState<Answer<TidalStationSeries[]>>(LOADING);
  const [lastSeries, setLastSeries] = useState(NONE);
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a retry asks again
  useEffect(() => {
    const abort = new AbortController();
    const showAnswer = (settled: Settled<TidalStationSeries[]>) => {
      if (abort.signal.aborted) return;
      setAnswer(settled);
      // After a failure the last stations stay. A response without stations removes them: they belong to another coast.
      if (settled.phase !== 'failed') setLastSeries(settled.phase === 'ready' ? settled.value : NONE);
    };
    if (!view) return showAnswer(NOTHING);
    const middle = { lat: (view.south + view.north) / 2, lng: (view.west + view.east) / 2 };
    setAnswer(LOADING);
    fetchTidalCurrents(middle, dayMs, { signal: abort.signal }).then(showAnswer, () => {}); // rejects only when cancelled
    return () => abort.abort();
  }, [view, dayMs, attempt]);
  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  return { series: lastSeries, answer, retry };
}
