/*
 * Runs the real launcher in child processes and compares the names that small test programs write
 * to the file "ran". `publish` puts a signed bundle and its manifest into variables that a
 * loopback server reads at each request, `install` fetches them with the updater, and `start` runs
 * the launcher until it ends, so `publish` has to come before `install`. One temporary folder per
 * test is both the installed program's root and the user's data folder. Each start deletes the
 * names of the one before.
 */
import { createHash, generateKeyPairSync, type KeyObject, sign } from 'node:crypto';
import { mkdir, mkdtemp, open, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startProgram } from '../host/childProgram';
import { type LoopbackServer, startLoopbackServer } from '../host/loopbackServer';
import { signedText } from '../host/updates/bundles.mjs';
import { type BundleUpdater, bundleUpdater } from '../host/updates/bundleUpdater';
import { zipOf } from '../host/zipOf';

const publisher = generateKeyPairSync('ed25519');
const publicKey = publisher.publicKey.export({ type: 'spki', format: 'der' }).toString('base64');

// Sources of test programs. Each appends its name to the file "ran"; `opens` makes one that reports a working page, `breaks` one
// that crashes.
const runs = (name: string) =>
  `require('fs').appendFileSync(process.env.BRIVANTA_DATA + '/ran', '${name} ');`;
/**
 * Exits only in the callback of the last `send`, as an earlier exit could lose messages on their
 * way to the launcher.
 */
const opens = (name: string) =>
  `${runs(name)} process.send('opened'); process.send('works', () => process.exit());`;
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

/**
 * The signed text is made from version and hash alone. Changing `manifest.version` afterwards
 * breaks the signature, while adding `minBinaryVersion` leaves it intact.
 */
function publish(version: string, program: string, key: KeyObject = publisher.privateKey) {
  bundle = zipOf({ 'dist/host/main.js': Buffer.from(program), 'dist/page/index.html': Buffer.from(version) });
  const sha256 = createHash('sha256').update(bundle).digest('hex');
  // Ed25519 has its own hashing built in, so `sign` takes null in place of a digest name.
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

/**
 * Leaves the update as a new one: its trial file is empty until a launcher writes its process id
 * there.
 */
async function install() {
  const updates = updater();
  await updates.checkOnce();
  await updates.applyPendingUpdate(() => {});
}

/** Without a heartbeat for this long, another launcher's trial counts as dead. */
const SILENCE_MS = 3000;

/** Starts the launcher in a process group of its own, as a terminal does. */
async function startLauncher(installedVersion = '1.2.0', wait = 'async () => {}') {
  await rm(join(folder, 'ran'), { force: true });
  const installed = {
    root: folder,
    program: join(folder, 'installed.cjs'),
    args: [],
    version: installedVersion,
    publicKey,
    patienceMs: 1000,
    silenceMs: SILENCE_MS,
  };
  const launcher = join(import.meta.dirname, 'launch.mjs');
  // JSON can't carry a function, so the pacer's `wait` comes as source text. The default resolves
  // at once, so a restart after a crash isn't delayed.
  const script = `import { launch } from ${JSON.stringify(launcher)};
    const pacer = { wait: ${wait} };
    process.exit(await launch({ ...${JSON.stringify(installed)}, pacer }))`;
  return startProgram(process.execPath, ['--input-type=module', '-e', script], {
    env: { ...process.env, BRIVANTA_DATA: folder },
    detached: true,
  });
}

/**
 * Rejects until a program has written its name; inside `vi.waitFor` that only means another try.
 */
const ran = async () => (await readFile(join(folder, 'ran'), 'utf8')).trim();

/** Starts Brivanta, waits for its end, and returns the names of the programs that ran, in order. */
async function start(installedVersion?: string) {
  const { exited } = await startLauncher(installedVersion);
  const { code } = await exited;
  if (code !== 0) throw new Error(`It ended with code ${code}`);
  return ran();
}

test.skipIf(process.env.LIKE_WINDOWS)(
  'when its terminal is closed, the launcher waits for the program to shut down',
  async () => {
    const program = `${runs('installed')} process.send('opened');
    process.on('SIGHUP', () => setTimeout(() => { ${runs('saved')} process.exit(); }, 300));
    setInterval(() => {}, 1e9);`;
    await writeFile(join(folder, 'installed.cjs'), program);
    const { process: launcher, exited } = await startLauncher();
    await vi.waitFor(async () => expect(await ran()).toBe('installed'));
    // A negative id signals the whole group, so launcher and program both get SIGHUP. If the
    // launcher ended at once, "ran" would be read before "saved" is written 300 ms later.
    process.kill(-(launcher.pid ?? 0), 'SIGHUP');
    expect(await exited).toMatchObject({ code: 0 });
    expect(await ran()).toBe('installed saved');
  },
);

// Version parts count as numbers: 1.10 is newer than 1.2.0, though as text it would sort before
// it. 1.10.0 equals 1.10, and an update that isn't newer than the installed program doesn't run.
test('an update runs at every start, until the same or a newer version is installed', async () => {
  publish('1.10', opens('update'));
  await install();
  expect(offers).toEqual(['1.10']);
  expect([await start(), await start()]).toEqual(['update', 'update']);
  expect(await start('1.10.0')).toBe('installed');
});

/** Source of an update that sends the launcher a message and exits. "undecided" means that it failed for no fault of its own. */
const ends = (news: string, code: number) =>
  `${runs('update')} process.send('${news}', () => process.exit(${code}));`;

// The first two fail in `hasFailed`, and the installed program follows in the same launch. Code 0
// after "opened" isn't judged yet: the trial file stays behind with the launcher's process id, and
// the next start finds that process gone and discards the update.
test.each([
  ['ends before its window opens', breaks('update'), 'update installed'],
  ['dies when its window has opened', ends('opened', 1), 'update installed'],
  ['is closed before its page works', ends('opened', 0), 'update'],
])(
  'an update that %s is discarded, and the next start runs the installed program',
  async (_, program, firstStart) => {
    publish('1.3.0', program);
    await install();
    expect(await start()).toBe(firstStart);
    expect(await start()).toBe('installed');
    const remainingFiles = await readdir(folder);
    for (const name of ['app.bundle', 'bundle-applied.json', 'programs'])
      expect(remainingFiles).not.toContain(name);
  },
);

test('an update that crashes isn’t offered again; one that exits because no version can open a window is tried again', async () => {
  publish('1.3.0', breaks('update'));
  await install();
  await start();
  // A new updater has no memory of the first offer, so the refusal has to come from what the
  // launcher noted on disk.
  await updater().checkOnce();
  expect(offers).toEqual(['1.3.0']);
  publish('1.4.0', ends('undecided', 1));
  await install();
  // The launcher returns the program's code 1, so `start` throws. "undecided" has emptied the
  // trial file, so the next start keeps the update and tries it again.
  await expect(start()).rejects.toThrow();
  await expect(start()).rejects.toThrow();
  expect(await readFile(join(folder, 'ran'), 'utf8')).toBe('update ');
});

test('an update that doesn’t work is replaced by the one before it', async () => {
  publish('1.3.0', opens('good'));
  await install();
  expect(await start()).toBe('good');
  publish('1.4.0', breaks('bad'));
  await install();
  expect([await start(), await start()]).toEqual(['bad good', 'good']);
  publish('1.5.0', breaks('worse'));
  await install();
  expect([await start(), await start()]).toEqual(['worse good', 'good']);
});

// Without bundle-applied.json, the first two pairs in `newestUpdate` have no note, and the third
// gives 1.3.0.
test.each([
  [
    'replacing the update’s bundle and writing bundle-applied.json',
    () => rm(join(folder, 'bundle-applied.json')),
  ],
  [
    'moving the previous update’s bundle and moving its bundle-applied.json',
    async () => {
      // The note of 1.3.0 becomes the applied one while its bundle is still the former one, which
      // is the second pair in `newestUpdate`.
      await rm(join(folder, 'app.bundle'));
      await rename(join(folder, 'updates/previous-applied.json'), join(folder, 'bundle-applied.json'));
    },
  ],
])(
  'if an installation is killed between %s, the last good update runs, and the next one can be installed',
  async (_, kill) => {
    publish('1.3.0', opens('good'));
    await install();
    await start();
    publish('1.4.0', opens('killed'));
    await install();
    await kill();
    await rm(join(folder, 'bundle-trial'));
    expect(await start()).toBe('good');
    publish('1.5.0', breaks('worse'));
    await install();
    expect([await start(), await start()]).toEqual(['worse good', 'good']);
  },
);

test.each([
  ['starts at once', opens('update'), 'installed update'],
  [
    'gets more time to start if the program before it was slow',
    `setTimeout(() => { ${opens('update')} }, 1000);`,
    'installed update',
  ],
  [
    'is killed when it hangs, and the program before it runs again',
    `${runs('update')} for (;;);`,
    'installed update installed',
  ],
])('an update that is installed while the program runs %s', async (_, program, ran) => {
  publish('1.3.0', program);
  await install();
  // The update is hidden until the installed program runs, as if it had been installed only then.
  const [applied, later] = ['bundle-applied.json', 'later.json'].map((name) => join(folder, name));
  await rename(`${applied}`, `${later}`);
  // "works" after at least 300 ms sets the start-up time, so the update gets 6 × 300 = 1800 ms or
  // more instead of the minimum of 1000. That leaves room for the one that waits 1000 ms, while
  // the endless loop is killed. The installed program then finds no later.json and exits for good.
  const installed = `${runs('installed')} const fs = require('fs');
    setTimeout(() => {
      const news = fs.existsSync('${later}') ? 'restart' : 'opened';
      if (news === 'restart') fs.renameSync('${later}', '${applied}');
      process.send('works');
      process.send(news, () => process.exit());
    }, 300);`;
  await writeFile(join(folder, 'installed.cjs'), installed);
  expect(await start()).toBe(ran);
});

test('a second start waits while the first one runs a new update for the first time', async () => {
  const mayEnd = join(folder, 'may-end');
  // The program writes its name only once `mayEnd` exists. By then the second start has deleted
  // "ran", so it can't take the first name away.
  publish(
    '1.3.0',
    `const timer = setInterval(() => {
      if (!require('fs').existsSync(${JSON.stringify(mayEnd)})) return;
      clearInterval(timer);
      ${opens('update')}
    }, 50);`,
  );
  await install();
  const first = start();
  await vi.waitFor(async () => expect(await readFile(join(folder, 'bundle-trial'), 'utf8')).not.toBe(''));
  const second = await startLauncher();
  await new Promise<void>((resolve) =>
    second.process.stdout?.on('data', (text) => String(text).includes('already starting') && resolve()),
  );
  // These 4.5 s exceed the 3 s of silence after which a trial counts as dead. The second launcher
  // goes on waiting only because the first one touches the trial file every 300 ms.
  await pause(1.5 * SILENCE_MS);
  await writeFile(mayEnd, '');
  await second.exited;
  expect(await ran()).toBe('update update');
  await first;
});

test('after a power cut during the first run of an update, another program with the launcher’s process id delays no start', async () => {
  publish('1.3.0', opens('update'));
  await install();
  // This test's own process is running but doesn't touch the file again. The launcher reads the
  // file's time once, finds it unchanged in six more rounds of 500 ms, and gives up after about
  // 3.5 s.
  await writeFile(join(folder, 'bundle-trial'), String(process.pid));
  expect(await start()).toBe('installed');
});

test('an update that works is kept while another program has its trial file open', async () => {
  publish('1.3.0', opens('update'));
  await install();
  const scanned = await open(join(folder, 'bundle-trial'));
  const first = start();
  await vi.waitFor(async () => expect(await ran()).toBe('update'));
  // Keeps the file open while the launcher tries to delete it. If the trial file stayed, the next
  // start would discard the update.
  await pause(500);
  await scanned.close();
  expect([await first, await start()]).toEqual(['update', 'update']);
});

test.each([
  ['signed with another key', () => publish('1.3.0', opens('x'), generateKeyPairSync('ed25519').privateKey)],
  ['of an older version', () => publish('1.1.9', opens('x'))],
  [
    'whose version was changed',
    () => {
      // Signed as 1.1.0, which is older than the installed 1.2.0, and then offered as 1.3.0.
      publish('1.1.0', opens('x'));
      manifest.version = '1.3.0';
    },
  ],
  [
    'whose version contains a path',
    () => {
      publish('1.3/../../x', opens('x'));
    },
  ],
  [
    'that needs a newer installed program',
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

test('an update with a changed byte never runs, whether it changed in transit or later on disk', async () => {
  publish('1.3.0', opens('update'));
  const intactBundle = bundle;
  bundle = Buffer.from(intactBundle);
  // 255 minus a byte never equals that byte, as 255 is odd: 100 becomes 155, for example.
  bundle.writeUInt8(255 - bundle.readUInt8(40), 40);
  await expect(install()).rejects.toThrow('Checksum mismatch');
  expect(await readdir(join(folder, 'updates'))).toEqual([]);
  expect(await start()).toBe('installed');
  bundle = intactBundle;
  await install();
  const changed = await readFile(join(folder, 'app.bundle'));
  changed.writeUInt8(255 - changed.readUInt8(40), 40);
  await writeFile(join(folder, 'app.bundle'), changed);
  // `programOf` hashes the bundle at every start, so a change after the installation is noticed
  // too.
  expect(await start()).toBe('installed');
});

test('a program that crashes during a watch is restarted, until it exits normally', async () => {
  // `starts` counts the names so far, this one included: "installed installed " splits into three
  // parts, which gives 2. From the second start on, an empty time of death would count as 0 and
  // fail the check. The third start reports "idle", so its exit ends the launcher.
  const program = `${runs('installed')}
    const { BRIVANTA_DIED_AT: diedAt } = process.env;
    const starts = require('fs').readFileSync(process.env.BRIVANTA_DATA + '/ran', 'utf8').split(' ').length - 1;
    if (starts > 1 && !(Date.now() - diedAt < 60000)) process.exit(5);
    if (starts === 3) process.send('idle', () => process.exit());
    else process.send('watching', () => process.kill(process.pid, 'SIGKILL'));`;
  await writeFile(join(folder, 'installed.cjs'), program);
  expect(await start()).toBe('installed installed installed');
});

test('after a crash during a watch, the launcher waits no longer when the sailor has started the program, and ends when he has quit it', async () => {
  const heartbeat = join(folder, 'watching');
  const program = `${runs('installed')} require('fs').appendFileSync('${heartbeat}', '.');
    process.send('watching', () => process.kill(process.pid, 'SIGKILL'));`;
  await writeFile(join(folder, 'installed.cjs'), program);
  // Ends only through the abort signal, so a second dot in "waits" proves that the launcher has
  // noticed the new heartbeat.
  const wait = `(signal) => new Promise((resolve) => {
    process.getBuiltinModule('fs').appendFileSync('${join(folder, 'waits')}', '.');
    signal.addEventListener('abort', resolve);
    setInterval(() => {}, 1e9);
  })`;
  const { exited } = await startLauncher('1.2.0', wait);
  const haveWaited = (times: number) =>
    expect.poll(() => readFile(join(folder, 'waits'), 'utf8').catch(() => '')).toHaveLength(times);
  await haveWaited(1);
  await pause(100); // until the launcher has read the file's time
  // A new time on the file ends the wait, and the program starts and crashes again. Removing the
  // file makes its time 0, which `haveWatchesEnded` takes as the end of the watches, so no third
  // start follows.
  await writeFile(heartbeat, 'by another start');
  await haveWaited(2);
  await pause(100);
  await rm(heartbeat);
  await exited;
  expect(await ran()).toBe('installed installed');
});

test('after a failed update during a watch, the restarted program gets the time when the watch was interrupted', async () => {
  publish('1.3.0', breaks('update'));
  await install();
  // The update is hidden until the installed program runs, as if it had been installed only then.
  const [applied, later] = ['bundle-applied.json', 'later.json'].map((name) => join(folder, name));
  await rename(`${applied}`, `${later}`);
  // "watching" before "restart" makes the launcher keep the time of this exit, and the "idle"
  // after it is ignored. When the update crashes, `launch` falls back to that time and passes it
  // on in BRIVANTA_DIED_AT, so the program writes "told".
  const installed = `const fs = require('fs');
    ${runs('installed')}
    if (process.env.BRIVANTA_DIED_AT) { ${runs('told')} process.exit(); }
    fs.renameSync('${later}', '${applied}');
    process.send('watching');
    process.send('restart');
    process.send('idle', () => process.exit());`;
  await writeFile(join(folder, 'installed.cjs'), installed);
  expect(await start()).toBe('installed update installed told');
});
