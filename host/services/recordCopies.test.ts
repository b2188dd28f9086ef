/*
 * Runs `respond` behind a real loopback server and talks to it with `fetch`, so that routing,
 * headers and files on disk are tested together. Each test gets its own temporary folder and
 * server, which are closed and removed afterwards.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type LoopbackServer, startLoopbackServer } from '../loopbackServer';
import { respond } from './recordCopies';

let folder: string;
let host: LoopbackServer;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'copies-'));
  // The copies go into a subfolder that doesn't exist yet, so `folder` stays empty until a request
  // writes something.
  host = await startLoopbackServer(0, { '/copies/': (request) => respond(join(folder, 'copies'), request) });
});
afterEach(async () => {
  await host.close();
  await rm(folder, { recursive: true });
});

/**
 * Resolves with the text of a successful response, which is empty for a 204, and with the bare
 * status number otherwise. One matcher can thus check either.
 */
const request = async (method: string, path: string, body?: string, site = 'same-origin') => {
  const response = await fetch(`http://127.0.0.1:${host.port}/copies/${path}`, {
    method,
    body,
    headers: { 'Sec-Fetch-Site': site },
  });
  return response.ok ? response.text() : response.status;
};

test('copies are written, listed, read and deleted', async () => {
  // Slash, colon and comma are encoded, so the id stays a single file name, and the listing must
  // decode it again.
  const id = 'area:41.6,-10.3/wind';
  const path = `forecasts/${encodeURIComponent(id)}`;
  await request('PUT', path, 'calm');
  await request('PUT', path, 'gale');
  await request('PUT', 'gribs/1', 'x');
  expect([await request('GET', 'forecasts'), await request('GET', path)]).toEqual([`["${id}"]`, 'gale']);
  await request('DELETE', 'gribs/1');
  // Without an id, the whole kind is deleted. Its folder is then gone, and the listing must still
  // be `[]`.
  await request('DELETE', 'forecasts');
  expect(await Promise.all(['gribs', 'forecasts'].map((kind) => request('GET', kind)))).toEqual(['[]', '[]']);
});

test.each([
  { why: 'from another page', path: 'gribs/1', site: 'cross-site', status: 403 },
  { why: 'outside of the folder', path: 'gribs/..%2F..%2Fsettings', status: 404 },
  { why: 'of a hidden file', path: 'gribs/.new', status: 404 },
  { why: 'without a kind', path: '', status: 404 },
])('a request $why is refused', async ({ path, site, status }) => {
  expect(await request('PUT', path, 'x', site)).toBe(status);
  // Not even the `copies` folder may exist, so the refusal must come before anything is created.
  expect(await readdir(folder)).toEqual([]);
});
