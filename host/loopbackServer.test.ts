/*
 * Sends real HTTP requests to one server that all the tests share, started on a free port before
 * them and closed after them. Its routes and socket handlers include some that fail on purpose, so
 * that a later request can show that the server still answers. The Host and Origin headers are set
 * by hand, since the server decides by them what to refuse.
 */
import { request } from 'node:http';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { json, type LoopbackServer, plainText, startLoopbackServer, type Upgrades } from './loopbackServer';

let server: LoopbackServer;
beforeAll(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const routes = {
    '/exact': () => plainText(200, 'exact'),
    '/below/': ({ path, query }: { path: string; query: object }) => json({ path, query }),
    '/throws': () => {
      throw new Error('No such tide');
    },
    '/breaks': () => ({ status: 200, body: Readable.from(brokenOff()) }),
  };
  // The server listens on another port than 8046. That doesn't matter here, because it compares
  // only the headers.
  const sharing = {
    origin: 'http://brivanta.localhost:8046',
    methods: 'GET',
    requestHeaders: 'Content-Type',
  };
  // A handler gets the bare connection, so it must write the 101 response itself; without that the
  // client gets no `upgrade` event.
  const upgrades: Upgrades = {
    '/socket': (_, connection) =>
      connection.end('HTTP/1.1 101 Welcome\r\nConnection: Upgrade\r\nUpgrade: line\r\n\r\n'),
    '/broken': (_, connection) => connection.destroy(new Error('Connection reset')),
  };
  server = await startLoopbackServer(0, routes, sharing, upgrades);
});
afterAll(() => server.close());

/**
 * Fails after the first chunk, when status 200 may already be on its way and can't become a 500.
 * Breaking the connection is then the only way to report the error.
 */
async function* brokenOff() {
  yield 'half';
  throw new Error('The disk has gone');
}

/** Sends a GET request. Unlike `fetch`, this can set the Host header. */
const ask = (path: string, headers: Record<string, string> = {}) =>
  new Promise<{ status?: number; body: string; sharedWith?: string }>((resolve, reject) => {
    request({ port: server.port, path, headers }, async (response) => {
      const sharedWith = response.headers['access-control-allow-origin'];
      // Rejects if the body breaks off after the headers; the `error` listener below covers
      // failures before any response.
      text(response).then((body) => resolve({ status: response.statusCode, body, sharedWith }), reject);
    })
      .on('error', reject)
      .end();
  });

// The path stays encoded, so `%2F` isn't taken for a slash. Of a repeated query parameter the last
// value counts: `lat=1&lat=2` gives "2".
test.each([
  { path: '/exact?x=1', status: 200, body: 'exact' },
  { path: '/exact/more', status: 404, body: 'Not found' },
  { path: '/below/a%2Fb?lat=1&lat=2', status: 200, body: '{"path":"/below/a%2Fb","query":{"lat":"2"}}' },
  { path: '/throws', status: 500, body: '{"error":"No such tide"}' },
  { path: '/constructor', status: 404, body: 'Not found' },
])('$path is answered with status $status', async ({ path, status, body }) => {
  expect(await ask(path)).toMatchObject({ status, body });
});

test('a response that breaks off is an error for the client', async () => {
  await expect(ask('/breaks')).rejects.toThrow();
});

test('requests need a local host name, and only the page’s origin gets CORS headers', async () => {
  expect(await ask('/exact', { Host: 'attacker.example:8046' })).toMatchObject({ status: 403 });
  // Any port will do in the Host header; just the name is checked.
  expect(await ask('/exact', { Host: 'brivanta.localhost:1' })).toMatchObject({ status: 200 });
  expect((await ask('/exact', { Origin: 'https://attacker.example' })).sharedWith).toBeUndefined();
  const pageOrigin = 'http://brivanta.localhost:8046';
  expect((await ask('/exact', { Origin: pageOrigin })).sharedWith).toBe(pageOrigin);
});

test('a web socket that breaks doesn’t end the process', async () => {
  // Host and Origin must match, or the server would answer 403 before the handler could break the
  // connection.
  const headers = {
    Connection: 'Upgrade',
    Upgrade: 'line',
    Host: 'localhost',
    Origin: 'http://localhost',
  };
  await expect(ask('/broken', headers)).rejects.toThrow();
  expect(await ask('/exact')).toMatchObject({ status: 200 });
});

test.each([
  ['http://brivanta.localhost:8046', 'opens'],
  ['http://brivanta.localhost:3000', 'is refused'],
  ['https://brivanta.localhost:8046', 'is refused'],
  ['https://attacker.example', 'is refused'],
])('a web socket from %s %s', async (origin, outcome) => {
  const headers = {
    Host: 'brivanta.localhost:8046',
    Connection: 'Upgrade',
    Upgrade: 'line',
    Origin: origin,
  };
  const opened = new Promise((resolve) => {
    request({ port: server.port, path: '/socket', headers })
      .on('upgrade', () => resolve('opens'))
      .on('response', () => resolve('is refused'))
      .end();
  });
  expect(await opened).toBe(outcome);
});
