/*
 * Checks how a typed address becomes a base address, which stream address discovery picks, and
 * what the connection test reports. A stubbed global `fetch` plays the server, so the real parsing
 * and error handling run without a network.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { discoverSignalK, normalizeEndpointUrl, testSignalK } from './signalKEndpoint';

// Without this, a stubbed `fetch` would stay in place for the tests that follow.
afterEach(() => vi.unstubAllGlobals());

// The scheme is matched in either case and kept as typed. A space within the host makes the
// address unparsable, which gives an empty string.
test.each([
  [' 10.0.0.2:3000/ ', 'http://10.0.0.2:3000'],
  ['HTTPS://boat.local//', 'HTTPS://boat.local'],
  ['  ', ''],
  ['my boat', ''],
])('"%s" is normalised to "%s"', (text, url) => expect(normalizeEndpointUrl(text)).toBe(url));

/** Stubs the server's response: a JSON body, or an error status. */
const stubResponse = (body: object | number) =>
  vi.stubGlobal('fetch', async () =>
    typeof body === 'number' ? new Response('', { status: body }) : Response.json(body),
  );
/**
 * Keys keep the order of the arguments, so listing v3 before v1 shows that v1 is preferred to the
 * first entry.
 */
const endpoints = (...versions: string[]) => ({
  endpoints: Object.fromEntries(
    versions.map((name) => [name, { 'signalk-ws': `ws://boat/${name}`, version: name }]),
  ),
});

test.each([
  {
    which: 'several versions, among them the one that the program speaks',
    body: endpoints('v3', 'v1'),
    wsUrl: 'ws://boat/v1',
  },
  { which: 'a single version', body: endpoints('v2'), wsUrl: 'ws://boat/v2' },
  { which: 'no endpoints', body: {}, wsUrl: undefined },
  { which: 'the status 403', body: 403, wsUrl: undefined },
])('if a server responds with $which, the address of its stream is $wsUrl', async ({ body, wsUrl }) => {
  stubResponse(body);
  expect((await discoverSignalK('boat:3000'))?.wsUrl).toBe(wsUrl);
});

test('the default addresses are used for a server that does not respond', async () => {
  // A rejected `fetch` is handled in two ways: discovery falls back to default addresses, turning
  // https into wss, while the connection test passes on the error's message.
  vi.stubGlobal('fetch', () => Promise.reject(new Error('timed out')));
  expect(await discoverSignalK('https://boat')).toEqual({
    httpUrl: 'https://boat/signalk/v1/api/',
    wsUrl: 'wss://boat/signalk/v1/stream',
    version: 'unknown',
  });
  expect(await testSignalK('https://boat')).toEqual({ ok: false, error: 'timed out' });
});

test('testing an address returns the name of the server, or the error', async () => {
  stubResponse({ server: { id: 'signalk-server-node', version: '2.23.0' } });
  expect(await testSignalK('boat')).toEqual({
    ok: true,
    serverName: 'signalk-server-node',
    version: '2.23.0',
  });
  stubResponse(401);
  expect(await testSignalK('boat')).toEqual({ ok: false, error: 'HTTP 401' });
  // A blank address returns before any request, so the 401 stubbed above plays no part.
  expect(await testSignalK(' ')).toEqual({ ok: false, error: 'No endpoint configured' });
});
