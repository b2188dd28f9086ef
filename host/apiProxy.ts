import { createHash, randomUUID } from 'node:crypto';
import { copyFile, mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import * as v from 'valibot';
import { boundedResponse } from '../common/boundedResponse';
import { FORECAST_PATH, MARINE_PATH } from '../common/pointForecastRequests';
import { isPageForData, reportsFailure } from '../common/reportsFailure';
import { CACHED_AT, SKIP_CACHE, UNANSWERED } from '../common/responseCaches';
import type { Service, ServiceId, Services } from '../common/services';
import {
  type HttpResponse,
  json,
  type LoopbackRequest,
  type LoopbackServer,
  startLoopbackServer,
} from './loopbackServer';
import { moveFile } from './moveFile.mjs';
import { failureReason, USER_AGENT } from './outgoing';
import { isPortTaken } from './ports';
import { trimFolder } from './trimFolder';

const MINUTE_MS = 60_000;

/** Short route names for other programs on this computer. The page uses the service's id. */
const ROUTE_ALIASES: Record<string, string> = {
  weather: `openMeteo${FORECAST_PATH}`,
  marine: `openMeteoMarine${MARINE_PATH}`,
  elevation: 'openMeteoElevation',
  'air-quality': 'openMeteoAirQuality/v1/air-quality',
  noaa: 'noaaTides',
};

const RESPONSE_TIMEOUT_MS = 15_000;

export interface ProxyOptions {
  services: Services;
  userDataFolder: string;
  /** The only page that may read the responses. */
  pageOrigin: string;
}

/** The running proxy; null while it is stopped. */
let server: LoopbackServer | null = null;

/**
 * Starts the proxy through which the page sends its requests to outside services: some of them refuse web pages, and the proxy
 * caches the responses on disk. Listens on the port, or on the next one when that is in use. Returns the port, or null when
 * neither is free; never rejects.
 */
export async function startApiProxy(port: number, options: ProxyOptions): Promise<number | null> {
  const sharing = {
    origin: options.pageOrigin,
    methods: 'GET, POST, DELETE, OPTIONS',
    requestHeaders: `Content-Type, Range, Ocp-Apim-Subscription-Key, X-Api-Key, X-Windy-Api-Key, ${SKIP_CACHE}`,
    exposedHeaders: `X-Cache, ${CACHED_AT}, ${UNANSWERED}, Content-Range, Accept-Ranges, Content-Length`,
  };
  const routes = { '/': proxyHandler(options) };
  const listen = (tryPort: number) => startLoopbackServer(tryPort, routes, sharing);
  try {
    server = await listen(port).catch((error) => {
      if (!isPortTaken(error)) throw error;
      console.warn(`[api-proxy] Port ${port} in use, trying ${port + 1}`);
      return listen(port + 1);
    });
  } catch (error) {
    console.error(`[api-proxy] Server error: ${(error as Error).message}`);
    return null;
  }
  console.log(`[api-proxy] http://127.0.0.1:${server.port}`);
  return server.port;
}

export async function stopApiProxy(): Promise<void> {
  const running = server;
  server = null;
  await running?.close();
}

/**
 * Whether a foreign web page sent the request. CORS hides the response from it, but the request would still use up the
 * service's quota. Browsers send the page's origin or a fetch mode other than "cors"; other programs send neither header.
 * "same-origin" means that the page comes from this very server, whatever name the browser knows it by.
 */
function isFromOtherPage({ headers }: LoopbackRequest, pageOrigin: string): boolean {
  const { origin = pageOrigin, 'sec-fetch-mode': mode = 'cors', 'sec-fetch-site': site } = headers;
  return mode !== 'cors' || (origin !== pageOrigin && site !== 'same-origin');
}

/** Answers requests to `/api/` and the id of an outside service. */
export const proxyHandler = (options: ProxyOptions) => (request: LoopbackRequest) =>
  respond(request, options);

async function respond(request: LoopbackRequest, options: ProxyOptions): Promise<HttpResponse> {
  if (request.target === '/health') return json({ status: 'ok' });
  if (isFromOtherPage(request, options.pageOrigin)) return json({ error: 'For Brivanta only' }, 403);
  const upstream = upstreamOf(request.target, options.services);
  if (!upstream) return json({ error: 'Route not found' }, 404);
  const body = await request.body();
  try {
    const address = upstreamAddress(upstream);
    const ask = () => callUpstream(address, request, body);
    const { trueForMinutes, pages } = upstream.service;
    const folder = join(options.userDataFolder, 'api-cache');
    const key = createHash('sha256').update(address.href).update(body).digest('hex').slice(0, 16);
    if (request.method === 'DELETE') return await restoreEarlierEntry(folder, key);
    // Files are streamed uncached, byte ranges included. So are web pages: one of them could be a login page.
    if (!trueForMinutes || pages) return passThrough(await ask());
    const ttlMs = SKIP_CACHE in request.headers ? -1 : trueForMinutes * MINUTE_MS;
    return await fromCache(folder, key, ttlMs, ask);
  } catch (error) {
    const failure = json({ error: 'Proxy error', message: failureReason(error)[0] }, 502);
    return { ...failure, headers: { ...failure.headers, ...unansweredHeader(error) } };
  }
}

interface Upstream {
  service: Service;
  /** Path and query below the service's address. */
  path: string;
}

/**
 * The service and path that a request is for: "/api/nominatim/search?q=brest" means "/search?q=brest" at the service
 * `nominatim`. Null if the proxy doesn't serve it.
 */
function upstreamOf(target: string, services: Services): Upstream | null {
  const [, name = '', pathInService = ''] = /^\/api\/([\w-]+)((?:[/?].*)?)$/.exec(target) ?? [];
  const [, id = '', path = ''] = /^(\w*)(.*)$/.exec(ROUTE_ALIASES[name] ?? name) ?? [];
  const service = Object.hasOwn(services, id) ? services[id as ServiceId] : null;
  return service?.viaHost ? { service, path: path + pathInService } : null;
}

/** The full address to request. Throws when the path would lead to another server. */
function upstreamAddress({ service: { url, name }, path }: Upstream): URL {
  if (!url) throw new Error(`No address set for ${name}`);
  const address = new URL(url + path);
  if (address.origin !== new URL(url).origin) throw new Error(`${address.host} is not ${name}`);
  return address;
}

class ResponseTimeout extends Error {}

/** The header for a request that was sent but not answered: the service may have counted it towards a quota. Else empty. */
function unansweredHeader(error: unknown): Record<string, string> {
  const { code } = ((error as Error).cause ?? {}) as NodeJS.ErrnoException;
  return error instanceof ResponseTimeout || code === 'UND_ERR_SOCKET' ? { [UNANSWERED]: '1' } : {};
}

interface UpstreamResponse {
  status: number;
  headers: Headers;
  body: AsyncIterable<Uint8Array>;
}

/** Hop-by-hop headers, and those that the proxy sets itself. */
const NOT_FORWARDED = [
  'accept-encoding',
  'connection',
  'content-length',
  'cookie', // browsers share the cookies of all servers on this computer, whatever their port
  'host',
  'keep-alive',
  'transfer-encoding',
  SKIP_CACHE,
];

async function callUpstream(
  address: URL,
  { method, headers }: LoopbackRequest,
  requestBody: Buffer,
): Promise<UpstreamResponse> {
  const cancel = new AbortController();
  const timeout = setTimeout(
    () => cancel.abort(new ResponseTimeout('Proxy request timeout')),
    RESPONSE_TIMEOUT_MS,
  );
  const forwarded = Object.entries(headers).filter(
    (header): header is [string, string] =>
      typeof header[1] === 'string' && !NOT_FORWARDED.includes(header[0]),
  );
  const unboundedResponse = await fetch(address, {
    method,
    headers: { ...Object.fromEntries(forwarded), 'user-agent': USER_AGENT },
    body:
      requestBody.length && method !== 'GET' && method !== 'HEAD' ? new Uint8Array(requestBody) : undefined,
    redirect: 'manual',
    signal: cancel.signal,
  }).finally(() => clearTimeout(timeout));
  const response = boundedResponse(unboundedResponse);
  async function* body() {
    try {
      yield* response.body ?? [];
    } finally {
      cancel.abort(); // ends the download when the page stopped reading
    }
  }
  return { status: response.status, headers: response.headers, body: body() };
}

/** Streams the service's response to the page. */
function passThrough({ status, headers, body }: UpstreamResponse): HttpResponse {
  // `fetch` has decompressed the body, so the Content-Length of a compressed response would be wrong.
  const forwardedHeaders = [
    'Content-Range',
    'Accept-Ranges',
    ...(headers.has('content-encoding') ? [] : ['Content-Length']),
  ];
  return {
    status,
    headers: {
      'Content-Type': headers.get('content-type') ?? 'application/octet-stream',
      'X-Cache': 'BYPASS',
      ...Object.fromEntries(
        forwardedHeaders.flatMap((name) => (headers.has(name) ? [[name, headers.get(name) ?? '']] : [])),
      ),
    },
    body: Readable.from(body),
  };
}

const MAX_CACHE_BYTES = 300_000_000;
/** The cache is trimmed each time that this much was added. */
const TRIM_EVERY_BYTES = 30_000_000;
/** Bytes written to the cache since it was last trimmed. Starts at the limit, so that the first new entry trims the cache. */
let bytesSinceTrim = TRIM_EVERY_BYTES;

const ProxyCacheEntry = v.object({
  data: v.string(),
  timestamp: v.number(),
  headers: v.record(v.string(), v.string()),
});
type ProxyCacheEntry = v.InferOutput<typeof ProxyCacheEntry>;

/** Answers from the cache while the entry is fresh, else from the service. A stale entry is the fallback without a connection. */
async function fromCache(
  folder: string,
  key: string,
  ttlMs: number,
  ask: () => Promise<UpstreamResponse>,
): Promise<HttpResponse> {
  const file = join(folder, `${key}.json`);
  const entry = await readEntry(file);
  const ageMs = entry ? Date.now() - entry.timestamp : -1;
  // A negative age means that the entry was written while the clock was wrong.
  if (entry && ageMs >= 0 && ageMs <= ttlMs) return cachedResponse(entry, 'HIT');
  try {
    const { status, headers, body } = await ask();
    const data = await text(body);
    const ok = status >= 200 && status < 300;
    if (isPageForData({ ok, headers })) throw new Error('The network sent a web page instead of the data');
    if (ok && !reportsFailure(data)) {
      await mkdir(folder, { recursive: true })
        .then(() => writeEntry(file, { data, timestamp: Date.now(), headers: Object.fromEntries(headers) }))
        .catch(() => {}); // the response is still good when the disk is full
    }
    const type = headers.get('content-type') ?? 'application/json';
    return { status, headers: { 'Content-Type': type, 'X-Cache': 'MISS' }, body: data };
  } catch (error) {
    if (!entry) throw error;
    const staleResponse = cachedResponse(entry, 'STALE');
    return { ...staleResponse, headers: { ...staleResponse.headers, ...unansweredHeader(error) } };
  }
}

function cachedResponse({ data, timestamp, headers }: ProxyCacheEntry, cache: 'HIT' | 'STALE'): HttpResponse {
  const type = headers['content-type'] ?? 'application/json';
  return {
    status: 200,
    headers: { 'Content-Type': type, 'X-Cache': cache, [CACHED_AT]: String(timestamp) },
    body: data,
  };
}

async function readEntry(file: string): Promise<ProxyCacheEntry | null> {
  try {
    return v.parse(ProxyCacheEntry, JSON.parse(await readFile(file, 'utf8')));
  } catch {
    return null;
  }
}

/** The entry that a newer one has replaced. It is kept until the page has refused the newer one, or the next one arrives. */
const earlierFile = (file: string) => `${file}.earlier`;

/** The page couldn't read the newest response. If there was an earlier one, that is served again. */
async function restoreEarlierEntry(folder: string, key: string): Promise<HttpResponse> {
  const file = join(folder, `${key}.json`);
  await moveFile(earlierFile(file), file).catch(() => {});
  return { status: 204 };
}

/** Writes atomically, through a temporary file: two requests may store the same entry at once. */
async function writeEntry(file: string, entry: ProxyCacheEntry): Promise<void> {
  const temporaryFile = `${file}.${randomUUID()}`;
  const text = JSON.stringify(entry);
  try {
    await writeFile(temporaryFile, text);
    await copyFile(file, earlierFile(file)).catch(() => {}); // there is none yet
    await moveFile(temporaryFile, file);
  } catch (error) {
    await rm(temporaryFile, { force: true });
    throw error;
  }
  bytesSinceTrim += text.length;
  if (bytesSinceTrim < TRIM_EVERY_BYTES) return;
  bytesSinceTrim = 0;
  await trimFolder(dirname(file), MAX_CACHE_BYTES);
}
