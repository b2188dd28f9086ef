import type { CacheStats } from './responseCaches';
import type { LatLng } from './sphere';

/** Messages from the page to the offline interceptor, which is its service worker. */
export type PageMessage =
  /** Store the forecasts of these positions; a week when no number of days is given. */
  | { type: 'PRELOAD_ROUTE'; payload: { waypoints: LatLng[]; forecastDays?: number } }
  | { type: 'PRELOAD_TILES'; payload: { urls: string[] } }
  | { type: 'PRELOAD_GRIB'; payload: { url: string } }
  | { type: 'CLEAR_CACHES' }
  | { type: 'GET_CACHE_STATS' };

/** Messages from the interceptor to the page. */
export type InterceptorMessage =
  | { type: 'CACHE_STATS'; payload: CacheStats }
  | { type: 'PRELOAD_COMPLETE'; payload: { waypointCount: number } }
  | { type: 'TILE_PRELOAD_PROGRESS'; payload: { cached: number; total: number } }
  | { type: 'TILE_PRELOAD_COMPLETE'; payload: { cached: number; total: number; errors: number } }
  | { type: 'GRIB_PRELOAD_COMPLETE'; payload: { url: string; size: number } }
  | { type: 'GRIB_PRELOAD_ERROR'; payload: { url: string; error: string } };

/** Events for listeners in the page: the interceptor's messages, and that a new interceptor has taken over. */
export type ServiceWorkerMessage = InterceptorMessage | { type: 'SW_ACTIVATED' };
