/*
 * Tests the asset synchronisation from end to end: a local publisher offers a manifest and
 * archives, a manager installs them in a temporary folder, and requests to the manager's server
 * show what the page would get. Each test fills `publisher.files`, starts a manager, which waits
 * for the first synchronisation, and then changes the files and refreshes.
 */
import { createHash } from 'node:crypto';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Publisher, startPublisher } from '../publisherForTests';
import { zipOf } from '../zipOf';
import { AssetSyncManager } from './assetSync';

let publisher: Publisher;
let folder: string;
/**
 * The managers started by the current test. They are stopped before the folder that they write to
 * is deleted.
 */
let running: AssetSyncManager[];

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  publisher = await startPublisher();
  folder = await mkdtemp(join(tmpdir(), 'assets-'));
  running = [];
});
afterEach(async () => {
  await Promise.all(running.map((assets) => assets.stop()));
  publisher.close();
  await rm(folder, { recursive: true });
});

async function start(url = publisher.url, name = 'own') {
  const assets = new AssetSyncManager({
    port: 0,
    pageOrigin: 'http://brivanta.localhost:8046',
    url,
    folder: join(folder, name),
    installedFolder: join(folder, 'installed'),
  });
  // Registered before it starts, so that it is stopped even if the start or the wait fails.
  running.push(assets);
  await assets.start();
  await ended(assets);
  return assets;
}

/** Waits for the end of the first synchronisation. */
const ended = (assets: AssetSyncManager) =>
  vi.waitFor(() => {
    const { phase, message } = assets.getStatus();
    // The phase "idle" isn't enough, because a manager also begins with it. Its first message,
    // "Asset sync idle", matches neither word, but "No address set for offline assets" does.
    // "Checking the manifest…" matches as well, so the next line rules that phase out.
    expect(phase === 'ready' || phase === 'error' || /manifest|address/.test(message[0])).toBe(true);
    expect(phase).not.toBe('checking');
  });

async function get(assets: AssetSyncManager, path: string) {
  const response = await fetch(`${assets.getEndpoint()}/${path}`);
  return [response.status, response.headers.get('cache-control'), (await response.text()).slice(0, 20)];
}

/** Publishes a bundle for each photo. The keys are the names of the bundles. */
function publish(photos: Record<string, string>, base = publisher.url) {
  const bundles = Object.entries(photos).map(([name, photo]) => {
    const archive = zipOf({ [`${name}/1.jpg`]: Buffer.from(photo) });
    publisher.files[`${name}.zip`] = archive;
    // Upper case, whereas the program compares digests in lower case. An installed bundle would be
    // fetched again if the case mattered.
    const sha256 = createHash('sha256').update(archive).digest('hex').toUpperCase();
    return { name, url: `${base}/${name}.zip`, extractTo: '.', sha256, sizeBytes: archive.length };
  });
  publisher.files['manifest.json'] = JSON.stringify({ version: '1', bundles });
}

test('without a publisher the shipped files are served, and errors are never cached', async () => {
  await mkdir(join(folder, 'installed/guides'), { recursive: true });
  await writeFile(join(folder, 'installed/guides/list.json'), '[]');
  // Lies beside the served folders, where a path that climbs one level would find it.
  await writeFile(join(folder, 'secret'), 'secret');
  const assets = await start('');
  expect(assets.getStatus()).toMatchObject({
    phase: 'idle',
    message: ['No address set for offline assets', expect.any(String)],
  });
  expect(await get(assets, 'guides/list.json')).toEqual([200, 'no-cache', '[]']);
  expect(await get(assets, 'guides')).toEqual([404, 'no-store', 'Not found']);
  // The encoded slash keeps `fetch` from resolving the dots itself. The server decodes the path to
  // "../secret", a file that exists, and still has to answer 404.
  expect(await get(assets, '%2e%2e%2fsecret')).toEqual([404, 'no-store', 'Not found']);
  // The last escape is cut short, so `decodeURIComponent` throws.
  expect((await get(assets, '%E0%A4%A')).slice(0, 2)).toEqual([500, 'no-store']);
});

test('a bundle that fails doesn’t stop the others, and installed ones aren’t fetched again', async () => {
  publish({ brest: 'quay', horta: 'pier', lorient: 'dock' });
  // Horta is the second of three, so the bundle after it shows that the loop goes on after a
  // failure.
  const { 'horta.zip': archive = 404 } = publisher.files;
  publisher.files['horta.zip'] = 'damaged';
  const assets = await start();
  expect(assets.getStatus()).toMatchObject({
    phase: 'error',
    message: ['Bundle horta failed: it arrived damaged', expect.any(String)],
    totalBundles: 3,
    completedBundles: 2,
  });
  expect(await get(assets, 'lorient/1.jpg')).toEqual([200, 'public, max-age=2592000, immutable', 'dock']);
  expect(await get(assets, 'horta/1.jpg')).toEqual([404, 'no-store', 'Not found']);

  publisher.fetched = [];
  publisher.files['horta.zip'] = archive;
  expect(await assets.refreshNow()).toMatchObject({ phase: 'ready', completedBundles: 3 });
  expect(publisher.fetched).toEqual(['manifest.json', 'horta.zip']);
  expect(await readFile(join(folder, 'own/horta/1.jpg'), 'utf8')).toBe('pier');

  // The local manifest still lists the bundle with the right digest, so only the check for its
  // folder can reveal the loss.
  await rm(join(folder, 'own/brest'), { recursive: true });
  publisher.fetched = [];
  await assets.refreshNow();
  expect(publisher.fetched).toEqual(['manifest.json', 'brest.zip']);
  // Now the manifest can't be fetched either. The installed folders are enough for the phase
  // "ready".
  publisher.files = {};
  expect(await assets.refreshNow()).toMatchObject({
    phase: 'ready',
    message: [expect.stringMatching(/unavailable/), expect.any(String)],
  });
});

test('a malicious manifest can’t write outside the assets folder', async () => {
  // Archives are unpacked in "own", so this entry would land beside it, where the last line of the
  // test looks.
  const archive = zipOf({ '../stolen': Buffer.from('x') });
  const sha256 = createHash('sha256').update(archive).digest('hex');
  const entry = { url: `${publisher.url}/x.zip`, sha256, sizeBytes: 1 };
  publisher.files = {
    'x.zip': archive,
    'manifest.json': JSON.stringify({
      bundles: [
        { ...entry, name: '..' },
        { ...entry, name: 'x' },
      ],
    }),
  };
  const assets = await start();
  expect(assets.getStatus()).toMatchObject({ phase: 'error', totalBundles: 1 }); // the name ".." is refused at once
  expect(await readdir(folder)).toEqual(['own']);
});

/** Skipped on simulated Windows, whose check for open files is too slow for hundreds of archives at once. */
test.skipIf(process.env.LIKE_WINDOWS)(
  'a download that breaks off at any byte is completed and unpacked',
  async () => {
    publish({ brest: 'quay' });
    const archive = publisher.files['brest.zip'] as Buffer;
    const manifest = String(publisher.files['manifest.json']);
    await Promise.all(
      Array.from(archive, async (_, cut) => {
        // For a cut of 5, the manifest at "5/manifest.json" points to "/cut/5/brest.zip", the
        // address of an archive that breaks off there. Each cut has its own folder too, so the
        // parallel runs don't share files.
        publisher.files[`${cut}/manifest.json`] = manifest.replace('/brest.zip', `/cut/${cut}/brest.zip`);
        const assets = await start(`${publisher.url}/${cut}`, String(cut));
        // The first synchronisation may have ended with an error. This one has to complete the
        // download, or finds nothing left to do.
        await assets.refreshNow();
        expect(await get(assets, 'brest/1.jpg')).toMatchObject({ 0: 200, 2: 'quay' });
      }),
    );
  },
);
