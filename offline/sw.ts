import * as v from 'valibot';
import { countAnswers } from '../common/countAnswers';
import type { InterceptorMessage } from '../common/interceptorMessages';
import { CACHE_NAME, forgetOldAnswers, KNOWN_CACHES } from '../common/responseCaches';
import { type Services, withOverrides } from '../common/services';
import { unlistAllTiles } from '../common/tileList';
import shipped from '../config/services.json';
import { preloadGribUrl, preloadRouteData, preloadTiles } from './preload';
import { installRelease, type ReleaseFiles, removeOldReleases } from './release';
import { requestClass } from './requestClass';
import { type Ask, asset, code, file, tile } from './strategies';
import type { FetchEvent, MessageEvent, WorkerScope } from './workerScope';

/** The offline request interceptor, a service worker: where the network fails it answers from named response caches. */

/** Filled in by the build. A new release has other files, so the browser finds a new interceptor. */
declare const APP_FILES: ReleaseFiles;
const release = APP_FILES;

const worker = globalThis as unknown as WorkerScope;
const { scope } = worker.registration;

/** The installation's own service addresses, as the page read them last. */
async function readServices(): Promise<Services> {
  try {
    return withOverrides(shipped, await (await caches.match(`${scope}services.json`))?.json());
  } catch {
    return shipped;
  }
}

let services = readServices();

async function answer({ request, waitUntil }: Pick<FetchEvent, 'request' | 'waitUntil'>): Promise<Response> {
  const ask: Ask = { request, goOn: waitUntil };
  switch (requestClass(request.url, request.mode === 'navigate', scope, await services)) {
    case 'code':
      return code(ask);
    case 'file':
      return file(ask, scope).finally(() => {
        if (request.url === `${scope}services.json`) services = readServices();
      });
    case 'tile':
      return tile(ask);
    case 'asset':
      return asset(ask);
    default:
      return fetch(request);
  }
}

/** Requests of a development server, which must always be answered anew. */
const isOfDevelopment = (address: string) => /^\/(@|src\/)|\/node_modules\//.test(new URL(address).pathname);

worker.addEventListener('install', (event) => {
  const install = async () => {
    await installRelease(release, scope);
    services = readServices();
    await worker.skipWaiting();
  };
  event.waitUntil(install());
});

worker.addEventListener('activate', (event) => {
  event.waitUntil(
    removeOldReleases(release, scope)
      .then(forgetOldAnswers)
      .then(() => worker.clients.claim()),
  );
});

worker.addEventListener('fetch', (event) => {
  const { request } = event;
  if (request.method !== 'GET' || !request.url.startsWith('http') || isOfDevelopment(request.url)) return;
  event.respondWith(answer({ request, waitUntil: (work) => event.waitUntil(work) }));
});

async function tellPages(message: InterceptorMessage) {
  for (const page of await worker.clients.matchAll()) page.postMessage(message);
}

/** All but the program itself: without a network it would never open again. */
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

async function obey({ data, source }: MessageEvent) {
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
      return source?.postMessage({ type: 'CACHE_STATS', payload: await countAnswers(KNOWN_CACHES) });
  }
}

worker.addEventListener('message', (event) => event.waitUntil(obey(event)));
