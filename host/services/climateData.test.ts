/*
 * Runs the whole climate service against a local publisher, with real files in a temporary folder
 * and requests to the service's own endpoint. The tests change what the publisher offers, let the
 * service synchronise through `start` or `refreshNow`, and compare its status, the content it
 * serves and the paths in `publisher.fetched`. Publisher, folder and the list of running services
 * are made anew for each test; a service has to be in that list for the cleanup to stop it.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Publisher, startPublisher } from '../publisherForTests';
import { ClimateDataManager } from './climateData';

const ORIGIN = 'http://brivanta.localhost:8046';

let publisher: Publisher;
let folder: string;
let running: ClimateDataManager[];

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  publisher = await startPublisher();
  folder = await mkdtemp(join(tmpdir(), 'climate-'));
  running = [];
});
afterEach(async () => {
  // The services go first, because they use the publisher and the folder that are removed next.
  await Promise.all(running.map((climate) => climate.stop()));
  publisher.close();
  await rm(folder, { recursive: true });
});

/** Starts the service and waits for the end of its first synchronisation. */
async function start(url = publisher.url, name = 'own', ports = [0]) {
  // Port 0 lets the system choose a free port, so several services can run at once.
  const climate = new ClimateDataManager({
    ports,
    pageOrigin: ORIGIN,
    url,
    folder: join(folder, name),
    installedFolder: join(folder, 'installed'),
  });
  running.push(climate);
  await climate.start();
  // The pattern covers failures too, so a test that expects one doesn't wait until the timeout.
  await vi.waitFor(
    () => expect(climate.getStatus().message[0]).toMatch(/up to date|No address|No newer|failed/),
    50_000,
  );
  return climate;
}

async function get(climate: ClimateDataManager, path: string) {
  const response = await fetch(`${climate.getEndpoint()}/${path}`);
  return response.ok ? response.text() : response.status;
}

/**
 * `updatedAt` follows from `latest`: 2026-05 gives 2026-05-06T00:00:00Z. Manifests with the same
 * latest forecast therefore count as unchanged, even if their issues differ.
 */
const manifest = (latest: string, issues = [latest]) =>
  JSON.stringify({ latest, issues, variables: ['wind', 'sst'], updatedAt: `${latest}-06T00:00:00Z` });
const heatwaves = (date: string, generatedAt = date) =>
  JSON.stringify({ meta: { date, generatedAt }, cells: [] });

test('without a reachable publisher the shipped data are served, but the status doesn’t call them up to date', async () => {
  expect((await start('')).getStatus()).toMatchObject({
    message: ['No address to fetch climate data from, there is none on board', expect.any(String)],
  });
  await mkdir(join(folder, 'installed/seasonal'), { recursive: true });
  await writeFile(join(folder, 'installed/seasonal/manifest.json'), manifest('2026-05'));
  // Nothing should answer at this port, so the requests fail without a response, which counts as
  // `Unreachable`.
  const climate = await start('http://127.0.0.1:1');
  expect(climate.getStatus()).toMatchObject({
    state: 'ready',
    seasonalIssue: '2026-05',
    message: [
      expect.stringMatching(/^No newer climate data \(.+\), those on board are kept$/),
      expect.any(String),
    ],
  });
  expect(await get(climate, 'seasonal/manifest.json?t=1')).toBe(manifest('2026-05'));
  expect(await climate.readJson('/seasonal/manifest.json')).toBe(manifest('2026-05'));
});

test.each(['seasonal/../../secret.json', 'seasonal/..', 'other/x.json', 'seasonal/x/y/z.json', ''])(
  'only climate data is served, not "%s"',
  async (path) => {
    // The file exists exactly where the first path leads from the service's folder `own`, so null
    // can't just mean that there is no such file.
    await writeFile(join(folder, 'secret.json'), '{}');
    const climate = await start('');
    expect(await climate.readJson(path)).toBeNull();
    // `fetch` resolves the dots in an address before it sends the request; only `readJson` gets
    // the path as written.
    expect(await get(climate, path)).toBe(404);
  },
);

test('the status names a new forecast only when all its files are on board, and data on board are not fetched again', async () => {
  publisher.files = {
    'seasonal/manifest.json': manifest('2026-05', ['2026-05', '2026-04', '2026-03', '2026-02']),
    ...Object.fromEntries(
      ['2026-05', '2026-04', '2026-03', '2026-02'].flatMap((issue) => [
        [`seasonal/${issue}-wind.json`, '{}'],
        [`seasonal/${issue}-sst.json`, '{}'],
      ]),
    ),
    'mhw/current.json': heatwaves('2026-05-30'),
  };
  const climate = await start();
  expect(climate.getStatus()).toMatchObject({
    message: ['Climate data up to date', expect.any(String)],
    mhwDate: '2026-05-30',
  });
  expect(await get(climate, 'seasonal/2026-03-wind.json')).toBe('{}');
  expect(await get(climate, 'seasonal/2026-02-wind.json')).toBe(404); // only the newest three forecasts are fetched

  publisher.fetched = [];
  await climate.refreshNow();
  // The manifest is fetched on each run. The forecasts are found on board, and a HEAD request
  // settles that the heatwaves have the same edition.
  expect(publisher.fetched).toEqual(['seasonal/manifest.json']);

  // The wind file is good, but the other isn't JSON. The run fails before anything is installed,
  // and the wind file stays among the downloads for the next run.
  Object.assign(publisher.files, {
    'seasonal/manifest.json': manifest('2026-06', ['2026-06', '2026-05', '2026-04', '2026-03']),
    'seasonal/2026-06-wind.json': '{"new": true}',
    'seasonal/2026-06-sst.json': '<html>',
  });
  expect(await climate.refreshNow()).toMatchObject({
    state: 'error',
    message: [
      expect.stringMatching(/^Climate data refresh failed: seasonal\/2026-06-sst.json can't be read/),
      expect.any(String),
    ],
    seasonalIssue: '2026-05',
  });
  // A 404 is no failure of the download, so the wind file is now installed. Then `ensureComplete`
  // throws before the manifest is replaced, and the status stays at 2026-05.
  delete publisher.files['seasonal/2026-06-sst.json'];
  expect(await climate.refreshNow()).toMatchObject({
    message: [
      'Climate data refresh failed: The forecast 2026-06 is still incomplete: sst is missing',
      expect.any(String),
    ],
    seasonalIssue: '2026-05',
  });
  publisher.fetched = [];
  publisher.files['seasonal/2026-06-sst.json'] = '{}';
  expect(await climate.refreshNow()).toMatchObject({ state: 'ready', seasonalIssue: '2026-06' });
  // The wind file isn't fetched again, because its edition was noted when the previous run
  // installed it.
  expect(publisher.fetched).toEqual(['seasonal/manifest.json', 'seasonal/2026-06-sst.json']);
  expect(await get(climate, 'seasonal/2026-06-wind.json')).toBe('{"new": true}');
});

test('older data of a publisher don’t replace newer ones', async () => {
  publisher.files['mhw/current.json'] = heatwaves('2026-05-30');
  const climate = await start();
  // Stamps are compared as text, the day of the observations first: "2026-05-23 2026-06-01" sorts
  // before "2026-05-30 2026-05-30", although it was generated later.
  publisher.files['mhw/current.json'] = heatwaves('2026-05-23', '2026-06-01'); // published anew
  expect(await climate.refreshNow()).toMatchObject({ mhwDate: '2026-05-30' });
});

test('a download that breaks off at any byte is never taken for complete', async () => {
  const file = '{"meta": {}}';
  publisher.files['mhw/current.json'] = file;
  // The text has 12 characters, so the cuts run from 0 to 11 and each one loses at least the last
  // byte.
  const cuts = Array.from(file, (_, length) => length);
  await Promise.all(
    cuts.map(async (cut) => {
      // Each cut gets a folder of its own, since all these services run at the same time.
      const climate = await start(`${publisher.url}/cut/${cut}`, `cut-${cut}`);
      // After the first run, having no file is as good as having the whole one; after the refresh,
      // only the whole file will do.
      expect([null, file]).toContain(await climate.readJson('mhw/current.json'));
      await climate.refreshNow();
      expect(await climate.readJson('mhw/current.json')).toBe(file);
    }),
  );
});

test('the service takes the first free port, and fails when there is none', async () => {
  const portHolder = createServer().listen(0, '127.0.0.1');
  // The port is known only once the server listens; until then `address()` returns null.
  await new Promise((resolve) => portHolder.once('listening', resolve));
  const { port } = portHolder.address() as AddressInfo;
  const climate = await start('', 'own', [port, 0]);
  expect(climate.getStatus().port).not.toBe(port);
  const second = new ClimateDataManager({
    ports: [port],
    pageOrigin: ORIGIN,
    url: '',
    folder,
    installedFolder: folder,
  });
  // With its only port taken, the service has none left to try. `start` must still resolve and
  // report the error in the status.
  await second.start();
  expect(second.getStatus()).toMatchObject({
    state: 'error',
    message: [expect.stringMatching(/ports busy/), expect.any(String)],
  });
  expect(second.getEndpoint()).toBeNull();
  portHolder.close();
});
