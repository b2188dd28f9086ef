import { useCallback, useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { TidePrediction } from '../../../common/tideService';
import { asyncEffect } from '../../core/asyncEffect';
import { pause } from '../../core/net/pause';
import { fetchLocalTidePrediction } from './tideService';

const RETRY_MS = 10_000;

/** The tide near a place; null while no tide service answers. Retries until one does. */
export function useTidePrediction({ lat, lng }: LatLng, fromMs: number, toMs: number) {
  const [tide, setTide] = useState<TidePrediction | 'waiting' | null>('waiting');
  const [attempt, setAttempt] = useState(0);
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const prediction = await fetchLocalTidePrediction(lat, lng, fromMs, toMs);
        if (signal.aborted) return;
        setTide(prediction);
        if (prediction) return;
        await pause(RETRY_MS, signal);
        setAttempt(attempt + 1);
      }),
    [lat, lng, fromMs, toMs, attempt],
  );
  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  return { tide, retry };
}
