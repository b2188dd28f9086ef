import { execFile } from 'node:child_process';
import { createHash, generateKeyPairSync, type KeyObject, sign } from 'node:crypto';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type LoopbackServer, startLoopbackServer } from '../host/loopbackServer';
import { signedText } from '../host/updates/bundles.mjs';
import { type BundleUpdater, bundleUpdater } from '../host/updates/bundleUpdater';
import { zipOf } from '../host/zipOf';

const publisher = generateKeyPairSync('ed25519');
const publicKey = publisher.publicKey.export({ type: 'spki', format: 'der' }).toString('base64');

/** Programs that write their name down. One with a window says that it has started. */
const runs = (name: string) =>
  `require('fs').appendFileSync(process.env.BRIVANTA_DATA + '/ran', '${name} ');`;
const opens = (name: string) => `${runs(name)} process.send('started', () => process.exit());`;
const breaks = (name: string) => `${runs(name)} throw new Error('broken');`;

let folder: string;
let server: LoopbackServer;
let bundle: Buffer;
let manifest: Record<string, unknown>;
let offers: string[];

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'update-'));
  await mkdir(join(folder, 'node_modules'));
  await writeFile(join(folder, 'installed.cjs'), opens('installed'));
  offers = [];
  server = await startLoopbackServer(0, {
    '/manifest': () => ({ status: 200, body: JSON.stringify(manifest) }),
    '/bundle': () => ({ status: 200, headers: { 'Content-Length': `${bundle.length}` }, body: bundle }),
  });
});
afterEach(async () => {
  await server.close();
  await rm(folder, { recursive: true });
});

function publish(version: string, program: string, key: KeyObject = publisher.privateKey) {
  bundle = zipOf({ 'dist/host/main.js': Buffer.from(program), 'dist/page/index.html': Buffer.from(version) });
  const sha256 = createHash('sha256').update(bundle).digest('hex');
  const signature = sign(null, signedText({ version, sha256 }), key).toString('base64');
  manifest = { version, sha256, signature, bundleUrl: `http://127.0.0.1:${server.port}/bundle` };
}

const updater = (version = '1.2.0'): BundleUpdater =>
  bundleUpdater({
    manifestUrl: `http://127.0.0.1:${server.port}/manifest`,
    publicKey,
    version,
    installedVersion: '1.2.0',
    userDataFolder: folder,
    onAvailable: (offer) => offers.push(offer.version),
    restart: async () => {},
  });

async function install() {
  const updates = updater();
  await updates.checkOnce();
  await updates.applyPendingUpdate(() => {});
}

/** Which programs a start runs, one after the other. */
async function start(installedVersion = '1.2.0') {
  await rm(join(folder, 'ran'), { force: true });
  const installed = {
    root: folder,
    program: join(folder, 'installed.cjs'),
    args: [],
    version: installedVersion,
    publicKey,
  };
  const launcher = join(import.meta.dirname, 'launch.mjs');
  const script = `import { launch } from ${JSON.stringify(launcher)}; process.exit(await launch(${JSON.stringify(installed)}))`;
  await promisify(execFile)(process.execPath, ['--input-type=module', '-e', script], {
    env: { ...process.env, BRIVANTA_DATA: folder },
  });
  return (await readFile(join(folder, 'ran'), 'utf8')).trim();
}

test('an update runs at every start, until a newer program is installed', async () => {
  publish('1.10', opens('update'));
  await install();
  expect(offers).toEqual(['1.10']);
  expect([await start(), await start()]).toEqual(['update', 'update']);
  expect(await start('1.10.0')).toBe('installed');
});

test('a program that asks for it is started anew, with what was installed meanwhile', async () => {
  expect(await start()).toBe('installed');
  publish('1.3.0', opens('update'));
  const restarts = `${runs('installed')} const fs = require('fs');
    fs.renameSync('${folder}/later.json', '${folder}/bundle-applied.json');
    process.send('started'); process.send('restart', () => process.exit());`;
  await install();
  await writeFile(join(folder, 'later.json'), await readFile(join(folder, 'bundle-applied.json')));
  await rm(join(folder, 'bundle-applied.json'));
  await writeFile(join(folder, 'installed.cjs'), restarts);
  expect(await start()).toBe('installed update');
});

test('an update that ends before its window opens is put aside, and not offered again', async () => {
  publish('1.3.0', breaks('update'));
  await install();
  expect(await start()).toBe('update installed');
  expect(await start()).toBe('installed');
  await updater().checkOnce();
  expect(offers).toEqual(['1.3.0']);
});

test.each([
  ['from somebody else', () => publish('1.3.0', opens('x'), generateKeyPairSync('ed25519').privateKey)],
  ['of an older version', () => publish('1.1.9', opens('x'))],
  [
    'whose version was changed',
    () => {
      publish('1.1.0', opens('x'));
      manifest.version = '1.3.0';
    },
  ],
  [
    'whose name leads elsewhere',
    () => {
      publish('1.3/../../x', opens('x'));
    },
  ],
  [
    'that this program is too old for',
    () => {
      publish('1.3.0', opens('x'));
      manifest.minBinaryVersion = '1.2.1';
    },
  ],
])('an update %s isn’t offered', async (_, prepare) => {
  prepare();
  const updates = updater();
  await updates.checkOnce();
  expect(offers).toEqual([]);
  await expect(updates.applyPendingUpdate(() => {})).rejects.toThrow('No pending update');
  expect(await start()).toBe('installed');
});

test('a changed byte never runs, neither on its way nor later on the disk', async () => {
  publish('1.3.0', opens('update'));
  const whole = bundle;
  bundle = Buffer.from(whole);
  bundle.writeUInt8(255 - bundle.readUInt8(40), 40);
  await expect(install()).rejects.toThrow('Checksum mismatch');
  expect(await readdir(join(folder, 'updates'))).toEqual([]);
  expect(await start()).toBe('installed');
  bundle = whole;
  await install();
  const changed = await readFile(join(folder, 'app.bundle'));
  changed.writeUInt8(255 - changed.readUInt8(40), 40);
  await writeFile(join(folder, 'app.bundle'), changed);
  expect(await start()).toBe('installed');
});
