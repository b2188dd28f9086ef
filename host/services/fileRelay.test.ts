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

beforeAll(async () => {
  await new Promise<void>((resolve) => weather.listen(0, '127.0.0.1', resolve));
  address = `http://127.0.0.1:${(weather.address() as AddressInfo).port}`;
  host = await startLoopbackServer(0, { '/relay-file': relayFile });
});
afterAll(() => Promise.all([host.close(), weather.close()]));

const relay = (asked: string, site = 'same-origin') =>
  fetch(`http://127.0.0.1:${host.port}/relay-file?address=${encodeURIComponent(asked)}`, {
    headers: { 'Sec-Fetch-Site': site },
  });

test('hands on the bytes and how many there are', async () => {
  const answer = await relay(`${address}/gfs.grb2`);
  expect([answer.status, answer.headers.get('content-length')]).toEqual([200, '8']);
  expect(await answer.text()).toBe('GRIB7777');
});

test.each([
  { why: 'a file that is not there', asked: () => `${address}/other`, status: 404 },
  { why: 'a server that is not there', asked: () => 'http://127.0.0.1:9/', status: 502 },
  { why: 'a file of this computer', asked: () => 'file:///etc/passwd', status: 400 },
  { why: 'another page', asked: () => `${address}/gfs.grb2`, site: 'cross-site', status: 403 },
])('$why gets $status', async ({ asked, site, status }) => {
  expect((await relay(asked(), site)).status).toBe(status);
});
