import type { PageMessage, ServiceWorkerMessage } from '../../../common/interceptorMessages';
import type { LatLng } from '../../../common/sphere';
import { TILE_RELAY_PATH } from '../../../common/tileRelay';

/** The page's connection to the offline interceptor, a service worker: installs it, and exchanges messages with it. */

const listeners = new Set<(message: ServiceWorkerMessage) => void>();

/** Subscribes to the interceptor's messages. Returns the unsubscribe function. */
export function subscribeSwMessages(listener: (message: ServiceWorkerMessage) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function broadcastSwMessage(message: ServiceWorkerMessage) {
  for (const listener of listeners) listener(message);
}

const container = () => (typeof navigator === 'undefined' ? undefined : navigator.serviceWorker);

/** Whether the page's requests go through the interceptor yet. */
export const isServiceWorkerControlling = () => Boolean(container()?.controller);

/** Sends a message at once, or as soon as the interceptor is ready. False if the browser has no service workers. */
export function postToInterceptor(message: PageMessage): boolean {
  const workers = container();
  if (!workers) return false;
  if (workers.controller) workers.controller.postMessage(message);
  else void workers.ready.then(({ active }) => active?.postMessage(message));
  return true;
}

/** Makes the interceptor fetch the forecasts along a route for offline use. */
export function postPreloadRoute(waypoints: readonly LatLng[], forecastDays = 7): boolean {
  const positions = waypoints.map(({ lat, lng }) => ({ lat, lng }));
  return postToInterceptor({ type: 'PRELOAD_ROUTE', payload: { waypoints: positions, forecastDays } });
}

export const postPreloadTiles = (urls: string[]) =>
  postToInterceptor({ type: 'PRELOAD_TILES', payload: { urls } });

export const postClearCaches = () => postToInterceptor({ type: 'CLEAR_CACHES' });

export const postGetCacheStats = () => postToInterceptor({ type: 'GET_CACHE_STATS' });

async function register(workers: ServiceWorkerContainer) {
  const registration = await workers.register('./sw.js', { scope: './' });
  registration.addEventListener('updatefound', () => {
    const worker = registration.installing;
    worker?.addEventListener('statechange', () => {
      if (worker.state === 'activated') broadcastSwMessage({ type: 'SW_ACTIVATED' });
    });
  });
}

/**
 * Requests the chart's tiles again, so that the interceptor stores them: on the first visit they load before it is installed.
 * The browser serves them from its HTTP cache.
 */
function storeLoadedTiles() {
  const resources = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  for (const { name: url, initiatorType } of resources) {
    const isOwn = url.startsWith(location.origin) && !url.startsWith(location.origin + TILE_RELAY_PATH);
    // The header tells the host that this is a picture, which may not be redirected to a device on board.
    if (initiatorType === 'img' && !isOwn)
      void fetch(url, { headers: { Accept: 'image/*' } }).catch(() => {});
  }
}

/** Installs the interceptor once the page has loaded. Without it the page works, but not offline. */
export function registerServiceWorker() {
  const workers = container();
  if (!workers) return;
  workers.addEventListener('message', ({ data }) => data && broadcastSwMessage(data as ServiceWorkerMessage));
  if (!workers.controller) workers.addEventListener('controllerchange', storeLoadedTiles, { once: true });
  const start = () => void register(workers).catch(() => {});
  if (document.readyState === 'complete') start();
  else window.addEventListener('load', start, { once: true });
}
