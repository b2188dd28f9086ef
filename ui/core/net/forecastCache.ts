import { type ForecastPoint, fromToday } from './forecastPoint';

/** The point forecasts in memory, one cache for the whole program. `pointForecast.ts` fills it. */

/** Maximum number of cached forecasts, of some 20 kB each. */
export const MAX_POSITIONS = 2000;
const SWEEP_MS = 30 * 60_000;

/** Insertion order, so the oldest comes first. */
const cache = new Map<string, ForecastPoint>();

/**
 * The last forecast of each position, by "lat,lng" as requested. It may be stale, see `fetchedAt`, and may begin on an
 * earlier day: find hours and days by their time.
 */
export const pointForecastCache: ReadonlyMap<string, ForecastPoint> = cache;

/** Memoised for `cachedForecasts`; null after a change. */
let forecastList: readonly ForecastPoint[] | null = null;

/** All cached forecasts. Returns the same array until the cache changes. */
export function cachedForecasts(): readonly ForecastPoint[] {
  forecastList ??= [...cache.values()];
  return forecastList;
}

export const positionKey = (lat: number, lng: number) => `${lat},${lng}`;

/** The two services behind a point forecast: weather and marine. */
export type Part = 'air' | 'sea';

/** The last failed request for each position, with the pause before the next one. */
export const failures: Record<Part, Map<string, { atMs: number; pauseMs: number }>> = {
  air: new Map(),
  sea: new Map(),
};

/** Adds or replaces the forecast of a position. A full cache drops its oldest one. */
export function cacheForecast(forecast: ForecastPoint) {
  const key = positionKey(forecast.lat, forecast.lng);
  cache.delete(key); // so that it moves to the end
  cache.set(key, forecast);
  forecastList = null;
  const [oldestKey] = cache.keys();
  if (cache.size > MAX_POSITIONS && oldestKey !== undefined) dropForecast(oldestKey);
}

function dropForecast(key: string) {
  cache.delete(key);
  forecastList = null;
  failures.air.delete(key);
  failures.sea.delete(key);
}

/** When the newest cached forecast was fetched; null with an empty cache. */
export function newestForecastFetchTime(): number | null {
  return cache.size > 0 ? Math.max(...Array.from(cache.values(), ({ fetchedAt }) => fetchedAt)) : null;
}

const newerListeners = new Set<() => void>();

/**
 * Subscribes to forecasts that arrive in the background: those restored at the start, those fetched for several places together,
 * and those that a slow service sends after the caller has got a stale forecast. Returns the unsubscribe function.
 */
export function onNewerForecast(listener: () => void): () => void {
  newerListeners.add(listener);
  return () => void newerListeners.delete(listener);
}

export function notifyNewerForecast() {
  for (const listener of newerListeners) listener();
}

const sweepListeners = new Set<() => void>();
/** Runs while there are listeners. */
let sweepTimer: ReturnType<typeof setInterval> | undefined;

function sweep() {
  for (const [key, forecast] of cache) if (!fromToday(forecast, Date.now())) dropForecast(key);
  for (const listener of sweepListeners) listener();
}

/**
 * Subscribes to the half-hourly sweep, which drops forecasts whose days have all passed. A view that stays open can then
 * fetch new ones. Returns the unsubscribe function.
 */
export function onForecastCacheSweep(listener: () => void): () => void {
  sweepListeners.add(listener);
  sweepTimer ??= setInterval(sweep, SWEEP_MS);
  return () => {
    sweepListeners.delete(listener);
    if (sweepListeners.size > 0) return;
    clearInterval(sweepTimer);
    sweepTimer = undefined;
  };
}
