import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import * as v from 'valibot';
import { boundedAnswer } from '../common/boundedAnswer';
import { FORECAST_PATH, MARINE_PATH } from '../common/pointForecastRequests';
import { isPageForData, reportsFailure } from '../common/reportsFailure';
import { CACHED_AT, UNANSWERED } from '../common/responseCaches';
import type { Service, ServiceId, Services } from '../common/services';
import {
  type Answer,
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

/** Shorter names for what other programs on this computer ask. The page asks for a service by its own name. */
const SHORT_NAMES: Record<string, string> = {
  weather: `openMeteo${FORECAST_PATH}`,
  marine: `openMeteoMarine${MARINE_PATH}`,
  elevation: 'openMeteoElevation',
  'air-quality': 'openMeteoAirQuality/v1/air-quality',
  noaa: 'noaaTides',
};

const SILENCE_MS = 15_000;

const MOST_KEPT_BYTES = 300_000_000;
/** After this much new the store is trimmed. */
const TRIM_EVERY_BYTES = 30_000_000;
let keptSinceTrim = TRIM_EVERY_BYTES; // the first answer trims what earlier days have left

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

/** Listens on the port or the next free one. Returns the port, or null when neither can be had. Never rejects. */
export async function startApiProxy(port: number, options: ProxyOptions): Promise<number | null> {
  const sharing = {
    origin: options.pageOrigin,
    methods: 'GET, POST, OPTIONS',
    requestHeaders: 'Content-Type, Range, Ocp-Apim-Subscription-Key, X-Api-Key, X-Windy-Api-Key',
    answerHeaders: `X-Cache, ${CACHED_AT}, ${UNANSWERED}, Content-Range, Accept-Ranges, Content-Length`,
  };
  const routes = { '/': (request: LoopbackRequest) => answer(request, options) };
  const listen = (at: number) => startLoopbackServer(at, routes, sharing);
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
 * Any web page can send requests here, and would use up the services' allowance without seeing an answer. Browsers then
 * name the page's origin, or a mode that needs none. Other programs on this computer send neither.
 */
function isFromOtherPage({ headers }: LoopbackRequest, pageOrigin: string): boolean {
  const { origin = pageOrigin, 'sec-fetch-mode': mode = 'cors' } = headers;
  return origin !== pageOrigin || mode !== 'cors';
}

async function answer(request: LoopbackRequest, options: ProxyOptions): Promise<Answer> {
  if (request.target === '/health') return json({ status: 'ok' });
  if (isFromOtherPage(request, options.pageOrigin)) return json({ error: 'For Brivanta only' }, 403);
  const asked = serviceAsked(request.target, options.services);
  if (!asked) return json({ error: 'Route not found' }, 404);
  const body = await request.body();
  try {
    const address = upstreamAddress(asked);
    const ask = () => callUpstream(address, request, body);
    const { trueForMinutes, pages } = asked.service;
    // Files pass through as they are, byte ranges included, and nothing is kept. Nor is a page: it may be a login.
    if (!trueForMinutes || pages) return passThrough(await ask());
    const key = createHash('sha256').update(address.href).update(body).digest('hex').slice(0, 16);
    return await fromCache(join(options.userDataFolder, 'api-cache'), key, trueForMinutes * MINUTE_MS, ask);
  } catch (error) {
    const failure = json({ error: 'Proxy error', message: failureReason(error) }, 502);
    return { ...failure, headers: { ...failure.headers, ...markUnanswered(error) } };
  }
}

interface Asked {
  service: Service;
  /** What follows the service's address. */
  path: string;
}

/** "/api/nominatim/search?q=brest" asks the service `nominatim` for "/search?q=brest". */
function serviceAsked(target: string, services: Services): Asked | null {
  const [, name = '', rest = ''] = /^\/api\/([\w-]+)((?:[/?].*)?)$/.exec(target) ?? [];
  const [, id = '', path = ''] = /^(\w*)(.*)$/.exec(SHORT_NAMES[name] ?? name) ?? [];
  const service = Object.hasOwn(services, id) ? services[id as ServiceId] : null;
  return service?.viaHost ? { service, path: path + rest } : null;
}

/** The service's address with the rest of the request, which must not lead to another server. */
function upstreamAddress({ service: { url, name }, path }: Asked): URL {
  if (!url) throw new Error(`No address set for ${name}`);
  const address = new URL(url + path);
  if (address.origin !== new URL(url).origin) throw new Error(`${address.host} is not ${name}`);
  return address;
}

class Silence extends Error {}

/** Whether the request had been sent when it failed: not if the connection never opened. */
function markUnanswered(error: unknown): Record<string, string> {
  const { code } = ((error as Error).cause ?? {}) as NodeJS.ErrnoException;
  return error instanceof Silence || code === 'UND_ERR_SOCKET' ? { [UNANSWERED]: '1' } : {};
}

interface Upstream {
  status: number;
  headers: Headers;
  body: AsyncIterable<Uint8Array>;
}

/** Hop-by-hop headers, and those that the proxy sets itself. */
const NOT_FORWARDED = [
  'accept-encoding',
  'connection',
  'content-length',
  'cookie', // those of every server on this computer come along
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
  const silence = setTimeout(() => cancel.abort(new Silence('Proxy request timeout')), SILENCE_MS);
  const forwarded = Object.entries(headers).filter(
    (header): header is [string, string] =>
      typeof header[1] === 'string' && !NOT_FORWARDED.includes(header[0]),
  );
  const answer = await fetch(address, {
    method,
    headers: { ...Object.fromEntries(forwarded), 'user-agent': USER_AGENT },
    body: sent.length && method !== 'GET' && method !== 'HEAD' ? new Uint8Array(sent) : undefined,
    redirect: 'manual',
    signal: cancel.signal,
  }).finally(() => clearTimeout(silence));
  const response = boundedAnswer(answer);
  async function* body() {
    try {
      yield* response.body ?? [];
    } finally {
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
    const old = stored(entry, 'STALE');
    return { ...old, headers: { ...old.headers, ...markUnanswered(error) } };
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

/** Written under a temporary name, then renamed, so that nobody reads half an entry. */
async function writeEntry(file: string, entry: ProxyCacheEntry): Promise<void> {
  const unfinished = `${file}.${randomUUID()}`;
  const text = JSON.stringify(entry);
  try {
    await writeFile(unfinished, text);
    await moveFile(unfinished, file);
  } catch (error) {
    await rm(unfinished, { force: true });
    throw error;
  }
  keptSinceTrim += text.length;
  if (keptSinceTrim < TRIM_EVERY_BYTES) return;
  keptSinceTrim = 0;
  await trimFolder(dirname(file), MOST_KEPT_BYTES);
}
