import { useCallback, useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { TidePrediction } from '../../../common/tideService';
import { fetchLocalTidePrediction } from './tideService';

const ASK_AGAIN_MS = 10_000;

/** The tide near a place; null while no tide service answers, which is asked again. */
export function useTidePrediction({ lat, lng }: LatLng, fromMs: number, toMs: number) {
  const [tide, setTide] = useState<TidePrediction | 'waiting' | null>('waiting');
  const [round, setRound] = useState(0);
  useEffect(() => {
    let isGone = false;
    let timer = 0;
    void fetchLocalTidePrediction(lat, lng, fromMs, toMs).then((found) => {
      if (isGone) return;
      setTide(found);
      if (!found) timer = window.setTimeout(() => setRound(round + 1), ASK_AGAIN_MS);
    });
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [lat, lng, fromMs, toMs, round]);
  const retry = useCallback(() => setRound((count) => count + 1), []);
  return { tide, retry };
}
