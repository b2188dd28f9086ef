import { useCallback, useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { TidePrediction } from '../../../common/tideService';
import { asyncEffect } from '../../core/asyncEffect';
import { pause } from '../../core/net/pause';
import { fetchLocalTidePrediction } from './tideService';

const RETRY_MS = 10_000;

/** The tide near a place: "waiting" until the first response for it, null while no tide service answers. Retries until one does. */
export function useTidePrediction({ lat, lng }: LatLng, fromMs: number, toMs: number) {
  const place = `${lat} ${lng}`;
  const [response, setResponse] = useState<{ place: string; tide: TidePrediction | null } | null>(null);
  const [attempt, setAttempt] = useState(0);
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const tide = await fetchLocalTidePrediction(lat, lng, fromMs, toMs);
        if (signal.aborted) return;
        setResponse({ place, tide });
        if (tide) return;
        await pause(RETRY_MS, signal);
        setAttempt(attempt + 1);
      }),
    [place, lat, lng, fromMs, toMs, attempt],
  );
  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  // The tide of another port, such as that of the last route, would be wrong here.
  const tide = response?.place === place ? response.tide : ('waiting' as const);
  return { tide, retry };
}
