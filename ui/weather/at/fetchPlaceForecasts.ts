import type { LatLng } from '../../../common/sphere';
import { notifyNewerForecast, pointForecastCache, positionKey } from '../../core/net/forecastCache';
import { pause } from '../../core/net/pause';
import { fetchForecastsTogether, fetchPointForecast } from '../../core/net/pointForecast';

const ATTEMPTS = 5;
const PAUSE_MS = 500;

/** Maximum number of places that are fetched one by one. More are fetched with a single request. */
const FEW_PLACES = 3;

/**
 * Fetches the forecasts of places into the cache, unless they are fresh there. Returns whether all of them have wind, in the end
 * or from before. Each failure is followed by another attempt, up to five in all.
 */
export async function fetchPlaceForecasts(
  places: readonly LatLng[],
  skipCache: boolean,
  signal: AbortSignal,
): Promise<boolean> {
  const options = { isLasting: true, skipCache };
  if (places.length > FEW_PLACES) {
    await fetchForecastsTogether(places, options);
    options.skipCache = false;
  }
  const missing = places.map((place) => ({ place, hasFailed: false }));
  for (let failures = 0; failures < ATTEMPTS; ) {
    const next = missing.shift();
    if (!next || signal.aborted) break;
    const { lat, lng } = next.place;
    const key = positionKey(lat, lng);
    const cachedForecast = pointForecastCache.get(key);
    // With `waitForNew` the attempt after a failure doesn't wait for the end of the back-off.
    const forecast = await fetchPointForecast(lat, lng, { ...options, waitForNew: next.hasFailed });
    // `forecast` is null without wind, but new waves may still have been cached.
    if (pointForecastCache.get(key) !== cachedForecast) notifyNewerForecast();
    if (forecast) continue;
    failures++;
    missing.push({ ...next, hasFailed: true });
    await pause(PAUSE_MS, undefined);
  }
  return missing.length === 0;
}
