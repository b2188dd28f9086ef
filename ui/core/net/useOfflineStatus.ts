import { create } from 'zustand';
import { countCachedResponses } from '../../../common/countCachedResponses';
import type { ServiceWorkerMessage } from '../../../common/interceptorMessages';
import {
  API_CACHE,
  CACHE_NAME,
  type CacheStats,
  GRIB_CACHE,
  PRELOAD_CACHE,
  TILE_CACHE,
} from '../../../common/responseCaches';
import { isServiceWorkerControlling, postGetCacheStats, subscribeSwMessages } from './interceptor';

export const isBrowserOnline = () => typeof navigator === 'undefined' || navigator.onLine;

/** Subscribes to changes of the browser's connection. Returns the unsubscribe function. */
export function subscribeOnlineStatus(listener: (online: boolean) => void): () => void {
  const notify = () => listener(isBrowserOnline());
  window.addEventListener('online', notify);
  window.addEventListener('offline', notify);
  return () => {
    window.removeEventListener('online', notify);
    window.removeEventListener('offline', notify);
  };
}

export interface OfflineStatus {
  online: boolean;
  /** Number of stored responses in each cache; null until they are counted. */
  cacheStats: CacheStats | null;
  /** Whether the interceptor is storing map tiles for a route. */
  preloading: boolean;
  preloadProgress: { cached: number; total: number } | null;
  /** Number of tiles that could not be stored in the last preload. */
  preloadErrors: number;
  /** Counts the stored responses again. */
  refreshStats(): Promise<void>;
}

/** The number of stored responses in all caches together. */
export const totalOf = (stats: CacheStats | null) =>
  Object.values(stats ?? {}).reduce((sum: number, count) => sum + (count ?? 0), 0);

/** What a message of the interceptor changes in the store. */
function changeAfter(message: ServiceWorkerMessage): Partial<OfflineStatus> {
  switch (message.type) {
    case 'CACHE_STATS':
      return { cacheStats: message.payload };
    case 'TILE_PRELOAD_PROGRESS':
      return { preloading: true, preloadProgress: message.payload };
    case 'TILE_PRELOAD_COMPLETE':
      return { preloading: false, preloadProgress: null, preloadErrors: message.payload.errors };
    default:
      return {};
  }
}

/** Whether the browser is online, and how much is stored for offline use. */
export const useOfflineStatus = create<OfflineStatus>()((set, get) => {
  subscribeSwMessages((message) => set(changeAfter(message)));
  if (typeof window !== 'undefined') {
    subscribeOnlineStatus((online) => {
      set({ online });
      void get().refreshStats();
    });
    queueMicrotask(() => void get().refreshStats());
  }
  return {
    online: isBrowserOnline(),
    cacheStats: null,
    preloading: false,
    preloadProgress: null,
    preloadErrors: 0,
    async refreshStats() {
      postGetCacheStats();
      if (typeof caches === 'undefined') return;
      const counted = await countCachedResponses([
        TILE_CACHE,
        API_CACHE,
        GRIB_CACHE,
        PRELOAD_CACHE,
        CACHE_NAME,
      ]);
      // The interceptor also sends a count, which includes more caches. Don't replace it by a smaller one.
      const interceptorStats = isServiceWorkerControlling() ? get().cacheStats : null;
      if (!interceptorStats || totalOf(interceptorStats) < totalOf(counted)) set({ cacheStats: counted });
    },
  };
});
