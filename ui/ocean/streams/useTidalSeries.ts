import { useCallback, useEffect, useState } from 'react';
import type { Box } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { Answer } from '../../core/net/answer';
import type { Settled } from '../../core/net/ask';
import { fetchTidalCurrents } from './tidalCurrents';
import type { TidalStationSeries } from './tidalStation';

const NONE: readonly TidalStationSeries[] = [];
const LOADING = { phase: 'loading' } as const;
const NOTHING = { phase: 'nothing' } as const;

/** What is predicted of the tidal streams around the middle of a view for a moment's UTC day. No view asks nothing. */
export function useTidalSeries(view: Box | null, at: number) {
  const dayMs = Math.floor(at / DAY_MS) * DAY_MS;
  const [answer, setAnswer] = useState<Answer<TidalStationSeries[]>>(LOADING);
  const [last, setLast] = useState(NONE);
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round asks again
  useEffect(() => {
    const ended = new AbortController();
    const take = (found: Settled<TidalStationSeries[]>) => {
      if (ended.signal.aborted) return;
      setAnswer(found);
      // Without an answer the stations that are known stay; where there are none, those of another coast go.
      if (found.phase !== 'failed') setLast(found.phase === 'ready' ? found.value : NONE);
    };
    if (!view) return take(NOTHING);
    const middle = { lat: (view.south + view.north) / 2, lng: (view.west + view.east) / 2 };
    setAnswer(LOADING);
    fetchTidalCurrents(middle, dayMs, { signal: ended.signal }).then(take, () => {}); // rejects only when cancelled
    return () => ended.abort();
  }, [view, dayMs, round]);
  const retry = useCallback(() => setRound((count) => count + 1), []);
  return { series: last, answer, retry };
}
