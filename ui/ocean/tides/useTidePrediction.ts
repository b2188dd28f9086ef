import { useCallback, useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { TidePrediction } from '../../../common/tideService';
import { asyncEffect } from '../../core/asyncEffect';
import { pause } from '../../core/net/pause';
import { fetchLocalTidePrediction } from './tideService';

const RETRY_MS = 10_000;

interface Response {
  place: string;
  fromMs: number;
  toMs: number;
  tide: TidePrediction | null;
}

/**
 * The tide near a place: "waiting" until the first response for it, null while no tide service answers. Retries until one does.
 * While the time moves, the last response is kept as long as it includes the middle of the new period.
 */
export function useTidePrediction({ lat, lng }: LatLng, fromMs: number, toMs: number) {
  const place = `${lat} ${lng}`;
  const [response, setResponse] = useState<Response | null>(null);
  const [attempt, setAttempt] = useState(0);
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const tide = await fetchLocalTidePrediction(lat, lng, fromMs, toMs);
        if (signal.aborted) return;
        setResponse({ place, fromMs, toMs, tide });
        if (tide) return;
        await pause(RETRY_MS, signal);
        setAttempt(attempt + 1);
      }),
    [place, lat, lng, fromMs, toMs, attempt],
  );
  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  const middleMs = (fromMs + toMs) / 2;
  // The tide of another port or day, such as that of the last route, would be wrong here.
  const isFitting = response?.place === place && response.fromMs <= middleMs && middleMs <= response.toMs;
  const tide = isFitting ? response.tide : ('waiting' as const);
  return { tide, retry };
}
