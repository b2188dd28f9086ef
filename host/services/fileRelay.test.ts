/*
 * Tests `relayFile` over real HTTP: one local server plays the remote source, a second one runs
 * the relay, and the requests go through the second to the first. Both must listen before a test
 * runs.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LoopbackServer, startLoopbackServer } from '../loopbackServer';
import { relayFile } from './fileRelay';

const weather = createServer((request, response) => {
  response.writeHead(request.url === '/gfs.grb2' ? 200 : 404, { 'Content-Length': 8 }).end('GRIB7777');
});
let host: LoopbackServer;
let address = '';

// Port 0 lets the system pick a free port, so `address` is known only after `listen` has called
// back.
beforeAll(async () => {
  await new Promise<void>((resolve) => weather.listen(0, '127.0.0.1', resolve));
  address = `http://127.0.0.1:${(weather.address() as AddressInfo).port}`;
  host = await startLoopbackServer(0, { '/relay-file': relayFile });
});
afterAll(() => Promise.all([host.close(), weather.close()]));

/**
 * The defaults are the two header values that `relayFile` accepts, so a case names only the one it
 * changes.
 */
const relay = (address: string, site = 'same-origin', use = 'empty') =>
  fetch(`http://127.0.0.1:${host.port}/relay-file?address=${encodeURIComponent(address)}`, {
    headers: { 'Sec-Fetch-Site': site, 'Sec-Fetch-Dest': use },
  });

test('the relay passes on a file with its length', async () => {
  const response = await relay(`${address}/gfs.grb2`);
  expect([response.status, response.headers.get('content-length')]).toEqual([200, '8']);
  expect(await response.text()).toBe('GRIB7777');
});

// `url` is a function because the table is built before `beforeAll` sets `address`. The 404 is
// passed on from the source, while the relay itself answers 400, 403 and 502.
test.each([
  { what: 'for a missing file', url: () => `${address}/other`, status: 404 },
  { what: 'to an unreachable server', url: () => 'http://127.0.0.1:9/', status: 502 },
  { what: 'for a file of this computer', url: () => 'file:///etc/passwd', status: 400 },
  { what: 'from another page', url: () => `${address}/gfs.grb2`, site: 'cross-site', status: 403 },
  { what: 'for a picture', url: () => `${address}/gfs.grb2`, use: 'image', status: 403 },
])('a request $what gets status $status', async ({ url, site, use, status }) => {
  expect((await relay(url(), site, use)).status).toBe(status);
});
