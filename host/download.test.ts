import { createHash } from 'node:crypto';
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NoRoom } from './diskRoom.mjs';
import { type Download, downloadFile } from './download';

const disk = vi.hoisted(() => ({ isFull: false }));
vi.mock('./diskRoom.mjs', async (original) => ({
  ...(await original<typeof import('./diskRoom.mjs')>()),
  async ensureRoom() {
    if (disk.isFull) throw new NoRoom('No room', 'Place insuffisante');
  },
}));

const FILE = Buffer.from(Array.from({ length: 300_000 }, (_, i) => (i * 7) % 251));
const sha256 = createHash('sha256').update(FILE).digest('hex');

let folder: string;
let server: Server;
let ranges: (string | undefined)[];
/** The server breaks off the first responses after these numbers of bytes. The responses after them are complete. */
let breaksAfter: number[];
/** The file's ETag. */
let edition: string | undefined;
/** The download's size so far in bytes, as the client last reported it. */
let arrived: number;
/** From the second request on the server answers with a web page, as a harbour's network does before the login. */
let wantsLogin: boolean;
/** The server stops sending, but leaves the connection open. */
let stalls: boolean;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'download-'));
  ranges = [];
  breaksAfter = [];
  edition = '"first"';
  arrived = 0;
  wantsLogin = false;
  stalls = false;
  server = createServer(({ headers, url }, response) => {
    ranges.push(headers.range);
    if (wantsLogin && ranges.length > 1) {
      response.setHeader('Content-Type', 'text/html').end('<h1>Login</h1>');
      return;
    }
    if (url === '/endless') {
      pipeline(endless(), response).catch(() => {});
      return;
    }
    if (url !== '/file') {
      response.writeHead(404).end();
      return;
    }
    const first = Number(/^bytes=(\d+)-$/.exec(headers.range ?? '')?.[1] ?? 0);
    const isRest = first > 0 && headers['if-range'] === edition;
    if (isRest && first === FILE.length) {
      response.writeHead(416, { 'Content-Range': `bytes */${first}` }).end();
      return;
    }
    const body = isRest ? FILE.subarray(first) : FILE;
    response.writeHead(isRest ? 206 : 200, {
      'Content-Length': body.length,
      ...(edition && { ETag: edition }),
      ...(isRest && { 'Content-Range': `bytes ${first}-${FILE.length - 1}/${FILE.length}` }),
    });
    const end = breaksAfter.shift();
    if (end === undefined) {
      response.end(body);
      return;
    }
    response.flushHeaders();
    response.write(body.subarray(0, end));
    const breakOff = setInterval(() => {
      if (end > 0 && arrived < first + end) return;
      clearInterval(breakOff);
      if (!stalls) response.destroy();
    }, 10);
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
});
afterEach(async () => {
  server.close();
  await rm(folder, { recursive: true });
});

function* endless() {
  for (;;) yield Buffer.alloc(1e6);
}

const path = () => join(folder, 'file');
const download = (more: Partial<Download> = {}) =>
  downloadFile({
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/file`,
    path: path(),
    sha256,
    maxRetries: 0,
    onProgress: (received) => {
      arrived = received;
    },
    ...more,
  });

test('a download that breaks off repeatedly is resumed each time', async () => {
  breaksAfter = [1, 100_000];
  await download();
  expect(ranges).toEqual([undefined, 'bytes=1-', 'bytes=100001-']);
  expect((await readFile(path())).equals(FILE)).toBe(true);
  expect(await readdir(folder)).toEqual(['file']);
});

test('a download without progress fails, can be resumed later, and leaves the earlier file in place', async () => {
  await writeFile(path(), 'earlier');
  breaksAfter = [200_000, 0];
  await expect(download()).rejects.toThrow();
  expect(await readFile(path(), 'utf8')).toBe('earlier');
  await download();
  expect(ranges.at(-1)).toBe('bytes=200000-');
  expect((await readFile(path())).equals(FILE)).toBe(true);
});

test('a complete download whose checksum wasn’t verified yet isn’t fetched again', async () => {
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/file`;
  await writeFile(`${path()}.part`, FILE);
  await writeFile(`${path()}.part.json`, JSON.stringify({ url, edition }));
  await download();
  expect(ranges).toEqual([`bytes=${FILE.length}-`]);
  expect((await readFile(path())).equals(FILE)).toBe(true);
  expect(await readdir(folder)).toEqual(['file']);
});

test('a login page in place of the file is refused, and the partial download is kept', async () => {
  breaksAfter = [200_000];
  wantsLogin = true;
  await expect(download()).rejects.toThrow('login');
  wantsLogin = false;
  await download();
  expect(ranges.at(-1)).toBe('bytes=200000-');
  expect((await readFile(path())).equals(FILE)).toBe(true);
});

test('a stalled connection is dropped, and the next one resumes', async () => {
  breaksAfter = [200_000];
  stalls = true;
  await download({ maxRetries: 1, stallMs: 1000 });
  expect(ranges).toEqual([undefined, 'bytes=200000-']);
});

test.each([
  ['has changed meanwhile', '"first"', '"second"'],
  ['has no ETag', undefined, undefined],
])('a broken download of a file that %s starts over', async (_, before, after) => {
  edition = before;
  breaksAfter = [200_000, 0];
  await expect(download()).rejects.toThrow();
  edition = after;
  await download();
  expect((await readFile(path())).equals(FILE)).toBe(true);
});

test('a download with a wrong checksum or of a missing file fails and leaves nothing on the disk', async () => {
  await expect(download({ sha256: '0'.repeat(64) })).rejects.toThrow(
    /^Checksum mismatch: expected 0{64}, got /,
  );
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/none`;
  await expect(download({ url })).rejects.toThrow(`HTTP 404 for ${url}`);
  expect(await readdir(folder)).toEqual([]);
});

test('the download of an endless file stops before the disk is full, and its part is deleted', async () => {
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/endless`;
  const onProgress = () => {
    disk.isFull = true;
  };
  await expect(download({ url, onProgress })).rejects.toThrow('No room');
  disk.isFull = false;
  expect(await readdir(folder)).toEqual([]);
});

test('the checksum may be in upper case', async () => {
  await download({ sha256: sha256.toUpperCase() });
  expect(await readdir(folder)).toEqual(['file']);
});
