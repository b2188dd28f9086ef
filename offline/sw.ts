import * as v from 'valibot';
import { countCachedResponses } from '../common/countCachedResponses';
import type { InterceptorMessage } from '../common/interceptorMessages';
import { CACHE_NAME, deleteExpiredResponses, KNOWN_CACHES } from '../common/responseCaches';
import { type Services, withOverrides } from '../common/services';
import { unlistAllTiles } from '../common/tileList';
import shipped from '../config/services.json';
import { preloadGribUrl, preloadRouteData, preloadTiles } from './preload';
import { completeRelease, installRelease, type ReleaseFiles, removeOldReleases } from './release';
import { requestClass } from './requestClass';
import { asset, code, file, type RequestEvent, tile } from './strategies';
import type { MessageEvent, WorkerScope } from './workerScope';

// The offline request interceptor: a service worker that answers from named response caches, so that the program
// works without a network.

/**
 * The files of this release, filled in by the build. They make this script differ from that of the release before, so the
 * browser installs it.
 */
declare const APP_FILES: ReleaseFiles;
const release = APP_FILES;

/** The addresses of the bundles with the release's small files, filled in by the build. */
declare const APP_BUNDLES: readonly string[];

const worker = globalThis as unknown as WorkerScope;
const { scope } = worker.registration;

/** The shipped list of outside services, with the changes from this installation's `services.json` in the cache. */
async function readServices(): Promise<Services> {
  try {
    return withOverrides(shipped, await (await caches.match(`${scope}services.json`))?.json());
  } catch {
    return shipped;
  }
}

/** Read again whenever the cached `services.json` may have changed. */
let services = readServices();

async function respond(event: RequestEvent): Promise<Response> {
  const { request } = event;
  switch (requestClass(request.url, request.mode === 'navigate', scope, await services)) {
    case 'code':
      return code(event);
    case 'file':
      return file(event, scope).finally(() => {
        if (request.url === `${scope}services.json`) services = readServices();
      });
    case 'tile':
      return tile(event);
    case 'asset':
      return asset(event);
    default:
      return fetch(request);
  }
}

/** Fetches the rest of the release in the background. Repeated at each start of the page, until it is whole. */
const complete = () => completeRelease(release, scope).catch(() => {});

/** Requests of Vite's development server, which must never be cached. */
const isOfDevServer = (address: string) => /^\/(@|src\/)|\/node_modules\//.test(new URL(address).pathname);

worker.addEventListener('install', (event) => {
  const install = async () => {
    await installRelease(release, scope, APP_BUNDLES);
    services = readServices();
    await worker.skipWaiting();
  };
  event.waitUntil(install());
});

worker.addEventListener('activate', (event) => {
  event.waitUntil(
    removeOldReleases(release, scope)
      .then(deleteExpiredResponses)
      .then(() => worker.clients.claim())
      .then(complete),
  );
});

worker.addEventListener('fetch', (event) => {
  const { request } = event;
  if (request.mode === 'navigate') event.waitUntil(complete());
  if (request.method !== 'GET' || !request.url.startsWith('http') || isOfDevServer(request.url)) return;
  event.respondWith(respond({ request, waitUntil: (work) => event.waitUntil(work) }));
});

/** A press on a notification brings the page to the front. */
worker.addEventListener('notificationclick', (event) => {
  event.notification.close();
  const showPage = async () => {
    const [page] = await worker.clients.matchAll({ type: 'window' });
    await (page ? page.focus() : worker.clients.openWindow(scope));
  };
  event.waitUntil(showPage());
});

async function tellPages(message: InterceptorMessage) {
  for (const page of await worker.clients.matchAll()) page.postMessage(message);
}

/** Clears all caches except the one with the program's own files: without these it couldn't open offline. */
async function clearCaches() {
  await unlistAllTiles();
  for (const name of await caches.keys()) if (name !== CACHE_NAME) await caches.delete(name);
}

const Position = v.object({ lat: v.number(), lng: v.number() });
const Message = v.variant('type', [
  v.object({
    type: v.literal('PRELOAD_ROUTE'),
    payload: v.object({ waypoints: v.array(Position), forecastDays: v.optional(v.number(), 7) }),
  }),
  v.object({ type: v.literal('PRELOAD_TILES'), payload: v.object({ urls: v.array(v.string()) }) }),
  v.object({ type: v.literal('PRELOAD_GRIB'), payload: v.object({ url: v.string() }) }),
  v.object({ type: v.literal('CLEAR_CACHES') }),
  v.object({ type: v.literal('GET_CACHE_STATS') }),
]);

/** Handles a message of the page. Unknown ones are ignored. */
async function handleMessage({ data, source }: MessageEvent) {
  const message = v.safeParse(Message, data);
  if (!message.success) return;
  const { output } = message;
  switch (output.type) {
    case 'PRELOAD_ROUTE':
      return preloadRouteData(
        output.payload.waypoints,
        output.payload.forecastDays,
        await services,
        tellPages,
      );
    case 'PRELOAD_TILES':
      return preloadTiles(output.payload.urls, tellPages);
    case 'PRELOAD_GRIB':
      return preloadGribUrl(output.payload.url, tellPages);
    case 'CLEAR_CACHES':
      return clearCaches();
    case 'GET_CACHE_STATS':
      return source?.postMessage({ type: 'CACHE_STATS', payload: await countCachedResponses(KNOWN_CACHES) });
  }
}

worker.addEventListener('message', (event) => event.waitUntil(handleMessage(event)));
