import { create } from 'zustand';
import { countAnswers } from '../../../common/countAnswers';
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

/** Tells each change of the browser's connection. */
export function subscribeOnlineStatus(set: (online: boolean) => void): () => void {
  const tell = () => set(isBrowserOnline());
  window.addEventListener('online', tell);
  window.addEventListener('offline', tell);
  return () => {
    window.removeEventListener('online', tell);
    window.removeEventListener('offline', tell);
  };
}

export interface OfflineStatus {
  online: boolean;
  /** Null until they are counted. */
  cacheStats: CacheStats | null;
  /** The interceptor stores map tiles now. */
  preloading: boolean;
  preloadProgress: { cached: number; total: number } | null;
  /** Of the last time. */
  preloadErrors: number;
  /** Counts anew what is stored. */
  refreshStats(): Promise<void>;
}

export const totalOf = (stats: CacheStats | null) =>
  Object.values(stats ?? {}).reduce((sum: number, count) => sum + (count ?? 0), 0);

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

/** Whether there is a network, and what is stored for when there is none. */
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
      const counted = await countAnswers([TILE_CACHE, API_CACHE, GRIB_CACHE, PRELOAD_CACHE, CACHE_NAME]);
      // The interceptor answers with a count of its own, which knows more caches.
      const known = isServiceWorkerControlling() ? get().cacheStats : null;
      if (!known || totalOf(known) < totalOf(counted)) set({ cacheStats: counted });
    },
  };
});
