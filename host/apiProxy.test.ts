/*
 * Runs the proxy against a small local server that plays the weather and map services, to check
 * what the proxy sends on, stores and returns. Both start before each test on ports that the
 * system picks, with an empty temporary folder for the cache. A test sets `respond` to choose the
 * next answers, asks through the proxy, and compares status, headers and body, often along with
 * the list of requests that reached the service. The cache lasts for the whole of a test, so the
 * order of requests within it matters.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { createServer, type IncomingMessage, request, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Services, withOverrides } from '../common/services';
import shipped from '../config/services.json';
import { startApiProxy, stopApiProxy } from './apiProxy';

const ORIGIN = 'http://brivanta.localhost:8046';

let upstream: Server;
let upstreamRequests: { url?: string; agent?: string; body: string }[];
/**
 * Looked up anew for each request, so a test can change the answer between two calls. It is not
 * reset between tests: set it before the first request that should reach the service.
 */
let respond: (request: IncomingMessage, response: ServerResponse) => void;
let folder: string;
let proxy: string;

beforeEach(async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  upstreamRequests = [];
  upstream = createServer(async (call, response) => {
    // The entry is added once the body has been read in full and before `respond` runs, so an
    // answer that uses the length of the list counts its own request.
    upstreamRequests.push({ url: call.url, agent: call.headers['user-agent'], body: await text(call) });
    respond(call, response);
  });
  await new Promise<void>((resolve) => upstream.listen(0, '127.0.0.1', resolve));
  const url = `http://127.0.0.1:${(upstream.address() as AddressInfo).port}`;
  folder = await mkdtemp(join(tmpdir(), 'proxy-'));
  const services = withOverrides(shipped, {
    openMeteo: { url },
    overpass: { url: `${url}/api/interpreter` },
    nominatim: { url },
    geonames: { url },
    ecmwf: { url },
    noaaTides: { url: '' },
  });
  const port = await startApiProxy(0, { services, userDataFolder: folder, pageOrigin: ORIGIN });
  proxy = `http://127.0.0.1:${port}`;
});

afterEach(async () => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  // The proxy stops first, then the connections it may have kept open to the service are cut, as
  // they could hold that server open. Closing a server that a test has already closed does no harm
  // here, because without a callback the error is dropped.
  await stopApiProxy();
  upstream.closeAllConnections();
  upstream.close();
  await rm(folder, { recursive: true });
});

const ask = async (path: string, init?: RequestInit) => {
  const response = await fetch(proxy + path, init);
  return {
    status: response.status,
    cache: response.headers.get('x-cache'),
    cachedAt: response.headers.get('sw-cached-at'),
    body: await response.text(),
  };
};

test('a forecast is cached for half an hour, and the stale one is served while the service doesn’t respond', async () => {
  // Only `Date` is faked. The real timers keep running, so network calls can still finish while
  // the test moves the clock.
  vi.useFakeTimers({ toFake: ['Date'], now: 1_800_000_000_000 });
  let wind = 12;
  respond = (_, response) => {
    // Sent compressed but expected as plain JSON, both at first and from the cache, so the stored
    // bytes and their encoding must stay in step.
    response.setHeader('Content-Encoding', 'gzip').end(gzipSync(`{"wind":${wind}}`));
  };
  const forecast = '/api/weather?latitude=43.2&longitude=5.3';
  expect(await ask(forecast)).toEqual({ status: 200, cache: 'MISS', cachedAt: null, body: '{"wind":12}' });
  wind = 30;
  // Exactly 30 minutes still counts as fresh, and 31 minutes below does not. The service would now
  // answer 30, so a body with 12 can only come from the cache.
  vi.setSystemTime(1_800_000_000_000 + 30 * 60_000);
  expect(await ask(forecast)).toEqual({
    status: 200,
    cache: 'HIT',
    cachedAt: '1800000000000',
    body: '{"wind":12}',
  });
  expect(upstreamRequests).toEqual([
    { url: '/v1/forecast?latitude=43.2&longitude=5.3', agent: 'Brivanta-Desktop/1.0', body: '' },
  ]);

  vi.setSystemTime(1_800_000_000_000 + 31 * 60_000);
  // A refusal is an answer: the 429 is passed on instead of the stale forecast. It must not
  // replace that forecast either, which the next request still gets with its first time stamp.
  respond = (_, response) => response.writeHead(429).end('busy');
  expect(await ask(forecast)).toMatchObject({ status: 429, cache: 'MISS', body: 'busy' });
  respond = (_, response) => response.destroy();
  expect(await ask(forecast)).toMatchObject({ status: 200, cache: 'STALE', cachedAt: '1800000000000' });
  // A login page with status 200, as a harbour network may send, counts as no answer. Without a
  // stored forecast to fall back on, the next request, for another latitude, ends in a 502.
  respond = (_, response) => response.setHeader('Content-Type', 'text/html').end('<html>Marina login</html>');
  expect(await ask(forecast)).toMatchObject({ status: 200, cache: 'STALE', cachedAt: '1800000000000' });
  expect(await ask('/api/weather?latitude=1')).toMatchObject({
    status: 502,
    body: expect.stringContaining('"error":"Proxy error"'),
  });
  respond = (_, response) => response.end('{"wind":30}');
  expect(await ask(forecast)).toMatchObject({ cache: 'MISS', body: '{"wind":30}' });
  expect(await ask(forecast)).toMatchObject({ cache: 'HIT', body: '{"wind":30}' });
  respond = (_, response) => response.end('{"wind":40}');
  const refresh = { headers: { 'x-skip-cache': '1' } };
  expect(await ask(forecast, refresh)).toMatchObject({ cache: 'MISS', body: '{"wind":40}' });
});

test('when the page refuses a response, the one before it is served again', async () => {
  const forecast = '/api/weather?latitude=43.2&longitude=5.3';
  const refresh = { headers: { 'x-skip-cache': '1' } };
  for (const body of ['{"wind":12}', '<<<<']) {
    respond = (_, response) => response.end(body);
    await ask(forecast, refresh);
  }
  for (const _ of ['refused', 'refused again, with nothing before it']) {
    // The first DELETE goes back from the second answer to the first. The second finds nothing
    // earlier and must leave that one in place. The count of two below shows that none of these
    // calls reached the service.
    await ask(forecast, { method: 'DELETE' });
    expect(await ask(forecast)).toMatchObject({ cache: 'HIT', body: '{"wind":12}' });
  }
  expect(upstreamRequests).toHaveLength(2);
});

test('an error response is marked if the request reached the service, which may have counted it towards a quota', async () => {
  respond = (_, response) => response.destroy();
  const unansweredHeader = async () =>
    (await fetch(`${proxy}/api/weather?latitude=2`)).headers.get('x-unanswered');
  expect(await unansweredHeader()).toBe('1');
  // Waits until the server has closed, so the next connection is refused. The request then never
  // reaches the service, and the mark must be absent.
  await new Promise((resolve) => upstream.close(resolve));
  expect(await unansweredHeader()).toBeNull();
});

test('POST requests to one address are cached separately for each body', async () => {
  // Numbers the answers by arrival. A repeated "marinas" that missed the cache would get "answer
  // 3".
  respond = (_, response) => response.end(`answer ${upstreamRequests.length}`);
  const post = (body: string) => ask('/api/overpass', { method: 'POST', body });
  expect((await post('marinas')).body).toBe('answer 1');
  expect((await post('fuel')).body).toBe('answer 2');
  expect(await post('marinas')).toMatchObject({ cache: 'HIT', body: 'answer 1' });
  expect(upstreamRequests[1]).toMatchObject({ url: '/api/interpreter', body: 'fuel' });
});

test.each([
  {
    what: 'a response about a used-up quota',
    body: '{"status":{"message":"hourly limit","value":19}}',
    cachedFiles: 0,
  },
  { what: 'a response about an overload', body: '{"error":true,"reason":"overloaded"}', cachedFiles: 0 },
  {
    what: 'a response about a search timeout',
    body: '{"elements":[],"remark":"runtime error: timed out"}',
    cachedFiles: 0,
  },
  { what: 'an empty response', body: '', cachedFiles: 0 },
  { what: 'a response that reports no match', body: '{"error":"Unable to geocode"}', cachedFiles: 1 },
])('$what leaves $cachedFiles files in the cache', async ({ body, cachedFiles }) => {
  respond = (_, response) => response.end(body);
  expect((await ask('/api/geonames/timezoneJSON?lat=1')).body).toBe(body);
  // The folder may not exist when nothing was stored, which counts as no files. The last row,
  // which expects one file, is what proves the folder's name.
  expect(await readdir(join(folder, 'api-cache')).catch(() => [])).toHaveLength(cachedFiles);
});

test('a byte range of a weather file passes through unchanged and uncached', async () => {
  // Holds each byte value once. Treating the data as text would damage the values from 128 up, and
  // the comparison would fail.
  const bytes = Uint8Array.from({ length: 256 }, (_, i) => i);
  respond = ({ headers }, response) => {
    // The range is copied from the request that arrived, so the expected header also proves that
    // the proxy forwarded `Range`.
    response.writeHead(206, { 'Content-Range': `${headers.range}/999`, 'Content-Length': 256 }).end(bytes);
  };
  const response = await fetch(`${proxy}/api/ecmwf/forecasts/a.grib2`, { headers: { Range: 'bytes=0-255' } });
  expect([
    response.status,
    response.headers.get('content-range'),
    response.headers.get('content-length'),
  ]).toEqual([206, 'bytes=0-255/999', '256']);
  expect(new Uint8Array(await response.arrayBuffer())).toEqual(bytes);
  expect(await readdir(folder)).toEqual([]);
});

/** Requests a path unchanged. `fetch` would refuse or normalise it. */
const statusOfRawPath = (path: string) =>
  new Promise<number | undefined>((resolve, reject) => {
    request(proxy, { path }, (response) => resolve(response.resume().statusCode))
      .on('error', reject)
      .end();
  });

test('no path leads to another server, and other origins can’t read the responses', async () => {
  respond = (_, response) => response.end('{}');
  // The first three begin like known routes. If the rest were simply appended to a service's
  // address, "@" would turn that address into a user name and ".evil.example" would extend the
  // host name. A route must therefore match a whole path segment.
  const elsewhere = [
    '/api/nominatim@192.168.1.1/x',
    '/api/nominatim.evil.example/',
    '/api/weatherman',
    '/api/nga/x',
  ];
  for (const path of elsewhere) expect([path, await statusOfRawPath(path)]).toEqual([path, 404]);
  expect(await statusOfRawPath('/api/noaa/x')).toBe(502); // no address is set for it
  expect(upstreamRequests).toEqual([]);
  const sharedWith = async (Origin: string) =>
    (await fetch(`${proxy}/health`, { headers: { Origin } })).headers.get('access-control-allow-origin');
  expect(await sharedWith(ORIGIN)).toBe(ORIGIN);
  expect(await sharedWith('https://attacker.example')).toBeNull();
});

test.each([
  ['our own page', 200, { Origin: ORIGIN, 'Sec-Fetch-Mode': 'cors' }],
  ['a page that this server sent', 200, { Origin: 'http://localhost:8046', 'Sec-Fetch-Site': 'same-origin' }],
  ['another program', 200, {}],
  ['a picture in another page', 403, { 'Sec-Fetch-Mode': 'no-cors' }],
  ['a link in another page', 403, { 'Sec-Fetch-Mode': 'navigate' }],
  ['another page', 403, { Origin: 'https://attacker.example', 'Sec-Fetch-Mode': 'cors' }],
  ['a page that names no origin', 403, { Origin: 'null' }],
])('a request from %s gets status %i; cookies are never forwarded', async (_, status, headers) => {
  const cookies: unknown[] = [];
  respond = ({ headers: { cookie } }, response) => {
    cookies.push(cookie);
    response.end('{}');
  };
  const receivedStatus = await new Promise<number | undefined>((resolve, reject) => {
    const call = request(`${proxy}/api/weather?latitude=1`, { headers: { ...headers, Cookie: 'session=1' } });
    call
      .on('response', (response) => resolve(response.resume().statusCode))
      .on('error', reject)
      .end();
  });
  expect(receivedStatus).toBe(status);
  // An accepted request arrives once and without its cookie. A refused one must not arrive at all,
  // so the list stays empty.
  expect(cookies).toEqual(status === 200 ? [undefined] : []);
});

// Retried, because another program can take a port that was just released.
test('the proxy takes the next port when its own is in use, and reports when neither is free', {
  retry: 3,
}, async () => {
  // Stops the proxy that `beforeEach` started, so that this test can start it on a port of its
  // choice. That port belongs to the running service and is therefore taken.
  await stopApiProxy();
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const fail = vi.spyOn(console, 'error').mockImplementation(() => {});
  const options = { services: {} as Services, userDataFolder: folder, pageOrigin: ORIGIN };
  const busyPort = (upstream.address() as AddressInfo).port;
  const next = createServer().listen(busyPort + 1, '127.0.0.1');
  // An error also lets the test go on: it means that another program holds the port, which is then
  // just as busy.
  await new Promise((resolve) => next.once('listening', resolve).once('error', resolve));
  expect(await startApiProxy(busyPort, options)).toBeNull();
  expect(warn).toHaveBeenCalledWith(`[api-proxy] Port ${busyPort} in use, trying ${busyPort + 1}`);
  expect(fail).toHaveBeenCalledOnce();
  await new Promise((resolve) => next.close(resolve));
  expect(await startApiProxy(busyPort, options)).toBe(busyPort + 1);
});
