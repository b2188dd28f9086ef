import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import * as v from 'valibot';
import {
  FORECAST_PATH,
  FORECAST_PROXY_PATH,
  MARINE_PATH,
  MARINE_PROXY_PATH,
} from '../common/pointForecastRequests';
import { isPageForData, reportsFailure } from '../common/reportsFailure';
import { CACHED_AT } from '../common/responseCaches';
import type { ServiceId, Services } from '../common/services';
import { DAY_MS, HOUR_MS } from '../common/utcTime';
import {
  type Answer,
  json,
  type LoopbackRequest,
  type LoopbackServer,
  startLoopbackServer,
} from './loopbackServer';
import { failureReason, USER_AGENT } from './outgoing';

interface ProxyRoute {
  prefix: string;
  service: ServiceId;
  /** Follows the service's address; the rest of the request follows this. */
  path?: string;
  /** How long an answer counts as fresh. */
  cacheTtlMs: number;
  /** Bytes pass through as they are, byte ranges included, and nothing is kept. */
  binary?: true;
}

const MINUTE_MS = 60_000;

export const PROXY_ROUTES: readonly ProxyRoute[] = [
  { prefix: FORECAST_PROXY_PATH, service: 'openMeteo', path: FORECAST_PATH, cacheTtlMs: 30 * MINUTE_MS },
  { prefix: MARINE_PROXY_PATH, service: 'openMeteoMarine', path: MARINE_PATH, cacheTtlMs: 30 * MINUTE_MS },
  { prefix: '/api/elevation', service: 'openMeteo', path: '/v1/elevation', cacheTtlMs: DAY_MS },
  {
    prefix: '/api/air-quality',
    service: 'openMeteoAirQuality',
    path: '/v1/air-quality',
    cacheTtlMs: HOUR_MS,
  },
  { prefix: '/api/noaa', service: 'noaaTides', cacheTtlMs: HOUR_MS },
  { prefix: '/api/overpass', service: 'overpass', cacheTtlMs: DAY_MS },
  { prefix: '/api/nominatim', service: 'nominatim', cacheTtlMs: 7 * DAY_MS },
  { prefix: '/api/geonames', service: 'geonames', cacheTtlMs: 7 * DAY_MS },
  { prefix: '/api/nomads', service: 'nomads', cacheTtlMs: 0, binary: true },
  { prefix: '/api/ecmwf', service: 'ecmwf', cacheTtlMs: 0, binary: true },
];

const SILENCE_MS = 15_000;

const ProxyCacheEntry = v.object({
  data: v.string(),
  timestamp: v.number(),
  headers: v.record(v.string(), v.string()),
});
type ProxyCacheEntry = v.InferOutput<typeof ProxyCacheEntry>;

export interface ProxyOptions {
  services: Services;
  userDataFolder: string;
  /** The only page that may read the answers. */
  pageOrigin: string;
}

let server: LoopbackServer | null = null;

/** Listens on the port or the next one, and answers which; null when neither can be had. Never rejects. */
export async function startApiProxy(port: number, options: ProxyOptions): Promise<number | null> {
  const sharing = {
    origin: options.pageOrigin,
    methods: 'GET, POST, OPTIONS',
    requestHeaders: 'Content-Type, Range',
    answerHeaders: `X-Cache, ${CACHED_AT}, Content-Range, Accept-Ranges, Content-Length`,
  };
  const routes = { '/': (request: LoopbackRequest) => answer(request, options) };
  const listen = (at: number) => startLoopbackServer(at, routes, sharing);
  try {
    server = await listen(port).catch((error: NodeJS.ErrnoException) => {
      if (error.code !== 'EADDRINUSE') throw error;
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

async function answer(request: LoopbackRequest, options: ProxyOptions): Promise<Answer> {
  const { target } = request;
  if (target === '/health') return json({ status: 'ok' });
  const route = PROXY_ROUTES.find(({ prefix }) => leadsTo(target, prefix));
  if (!route) return json({ error: 'Route not found' }, 404);
  const body = await request.body();
  try {
    const address = upstreamAddress(route, target, options.services);
    const ask = () => callUpstream(address, request, body);
    if (route.binary) return passThrough(await ask());
    const key = createHash('sha256').update(address.href).update(body).digest('hex').slice(0, 16);
    return await fromCache(join(options.userDataFolder, 'api-cache'), key, route.cacheTtlMs, ask);
  } catch (error) {
    return json({ error: 'Proxy error', message: failureReason(error) }, 502);
  }
}

const leadsTo = (target: string, prefix: string) =>
  target.startsWith(prefix) && ['/', '?', undefined].includes(target[prefix.length]);

/** The service's address with the rest of the request, which must not lead to another server. */
function upstreamAddress(
  { prefix, service, path = '' }: ProxyRoute,
  target: string,
  services: Services,
): URL {
  const { url } = services[service];
  if (!url) throw new Error(`No address set for ${service}`);
  const address = new URL(url + path + target.slice(prefix.length));
  if (address.origin !== new URL(url).origin) throw new Error(`${address.host} is not ${service}`);
  return address;
}

interface Upstream {
  status: number;
  headers: Headers;
  body: AsyncIterable<Uint8Array>;
}

/** Belong to the connection between page and proxy, or are the proxy's own business. */
const NOT_FORWARDED = [
  'accept-encoding',
  'connection',
  'content-length',
  'host',
  'keep-alive',
  'transfer-encoding',
];

async function callUpstream(
  address: URL,
  { method, headers }: LoopbackRequest,
  sent: Buffer,
): Promise<Upstream> {
  const cancel = new AbortController();
  const silence = setTimeout(() => cancel.abort(new Error('Proxy request timeout')), SILENCE_MS);
  const forwarded = Object.entries(headers).filter(
    (header): header is [string, string] =>
      typeof header[1] === 'string' && !NOT_FORWARDED.includes(header[0]),
  );
  const response = await fetch(address, {
    method,
    headers: { ...Object.fromEntries(forwarded), 'user-agent': USER_AGENT },
    body: sent.length && method !== 'GET' && method !== 'HEAD' ? new Uint8Array(sent) : undefined,
    redirect: 'manual',
    signal: cancel.signal,
  }).catch((error) => {
    clearTimeout(silence);
    throw error;
  });
  async function* body() {
    try {
      for await (const chunk of response.body ?? []) {
        silence.refresh();
        yield chunk;
      }
    } finally {
      clearTimeout(silence);
      cancel.abort(); // the page may have gone before the end
    }
  }
  return { status: response.status, headers: response.headers, body: body() };
}

function passThrough({ status, headers, body }: Upstream): Answer {
  // The length is that of the packed bytes where the service packs them.
  const copied = [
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
        copied.flatMap((name) => (headers.has(name) ? [[name, headers.get(name) ?? '']] : [])),
      ),
    },
    body: Readable.from(body),
  };
}

async function fromCache(
  folder: string,
  key: string,
  ttlMs: number,
  ask: () => Promise<Upstream>,
): Promise<Answer> {
  const file = join(folder, `${key}.json`);
  const entry = await readEntry(file);
  const ageMs = entry ? Date.now() - entry.timestamp : -1;
  // An entry from the future was written while the clock was wrong.
  if (entry && ageMs >= 0 && ageMs <= ttlMs) return stored(entry, 'HIT');
  try {
    const { status, headers, body } = await ask();
    const data = await text(body);
    const ok = status >= 200 && status < 300;
    if (isPageForData({ ok, headers })) throw new Error('The network answers with a page');
    if (ok && !reportsFailure(data)) {
      await mkdir(folder, { recursive: true })
        .then(() => writeEntry(file, { data, timestamp: Date.now(), headers: Object.fromEntries(headers) }))
        .catch(() => {}); // the answer is as good without a copy
    }
    const type = headers.get('content-type') ?? 'application/json';
    return { status, headers: { 'Content-Type': type, 'X-Cache': 'MISS' }, body: data };
  } catch (error) {
    if (!entry) throw error;
    return stored(entry, 'STALE');
  }
}

function stored({ data, timestamp, headers }: ProxyCacheEntry, cache: 'HIT' | 'STALE'): Answer {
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

/** Under another name first, so that nobody reads half an entry. */
async function writeEntry(file: string, entry: ProxyCacheEntry): Promise<void> {
  const unfinished = `${file}.${randomUUID()}`;
  await writeFile(unfinished, JSON.stringify(entry));
  await rename(unfinished, file);
}
