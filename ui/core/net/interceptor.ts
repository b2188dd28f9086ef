import type { PageMessage, ServiceWorkerMessage } from '../../../common/interceptorMessages';
import type { LatLng } from '../../../common/sphere';
import { TILE_RELAY_PATH } from '../../../common/tileRelay';

/** The page's side of the offline interceptor: sends it messages, and passes its own on to subscribers. */

const listeners = new Set<(message: ServiceWorkerMessage) => void>();

export function subscribeSwMessages(listener: (message: ServiceWorkerMessage) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function broadcastSwMessage(message: ServiceWorkerMessage) {
  for (const listener of listeners) listener(message);
}

const container = () => (typeof navigator === 'undefined' ? undefined : navigator.serviceWorker);

export const isServiceWorkerControlling = () => Boolean(container()?.controller);

/** Sends at once, or as soon as an interceptor is ready. False where the browser has none. */
export function postToInterceptor(message: PageMessage): boolean {
  const workers = container();
  if (!workers) return false;
  if (workers.controller) workers.controller.postMessage(message);
  else void workers.ready.then(({ active }) => active?.postMessage(message));
  return true;
}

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
 * On the first visit the chart is drawn before there is an interceptor. Asks again for its pictures, which the
 * browser still has, so that they are stored.
 */
function storeShownPictures() {
  for (const { name, initiatorType } of performance.getEntriesByType(
    'resource',
  ) as PerformanceResourceTiming[]) {
    const isOwn = name.startsWith(location.origin) && !name.startsWith(location.origin + TILE_RELAY_PATH);
    if (initiatorType === 'img' && !isOwn) void fetch(name).catch(() => {});
  }
}

/** Installs the interceptor once the page has loaded. The page works without it, only not offline. */
export function registerServiceWorker() {
  const workers = container();
  if (!workers) return;
  workers.addEventListener('message', ({ data }) => data && broadcastSwMessage(data as ServiceWorkerMessage));
  if (!workers.controller) workers.addEventListener('controllerchange', storeShownPictures, { once: true });
  const start = () => void register(workers).catch(() => {});
  if (document.readyState === 'complete') start();
  else window.addEventListener('load', start, { once: true });
}
