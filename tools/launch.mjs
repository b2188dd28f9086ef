// Runs the installed program, or the newest update of it, and starts it anew after an update.
import { spawn } from 'node:child_process';
import { EventEmitter, once } from 'node:events';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { appendFile, readdir, readlink, rm, symlink } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { moveFile } from '../host/moveFile.mjs';
import { outliveOutput } from '../host/outliveOutput.mjs';
import { restartPacer } from '../host/restartPacer.mjs';
import { sha256Of } from '../host/sha256.mjs';
import { unpackZip } from '../host/unpackZip.mjs';
import { isNewer, isSigned, updateFiles } from '../host/updates/bundles.mjs';
import { userDataFolder } from '../host/userDataFolder.mjs';

/** What an update finds beside itself, as the installed program does. */
const SHARED = ['node_modules', 'resources'];

/** Timeout of a new update, as a multiple of the start-up time of the program before it. */
const SLOWER = 6;
/** How long a program takes on a slow computer, while nothing is known of this one. */
const SLOW_START_MS = 30_000;
/** When this is over, a new update that hangs was ended by its launcher. */
const LONGEST_TRIAL_MS = 10 * 60_000;
const ENDING_GRACE_MS = 10_000;

/**
 * Resolves with the exit code when the program has ended for good: one that dies while it keeps a watch is started again.
 * `patienceMs` is the least that a new update gets.
 * @param {{ root: string, program: string, args: string[], version: string, publicKey: string, patienceMs?: number, pacer?: { wait(): Promise<void> } }} installed
 */
export async function launch(installed) {
  const { root, program, args, version, publicKey, patienceMs = 60_000, pacer = restartPacer() } = installed;
  outliveOutput();
  const files = updateFiles(userDataFolder());
  let usualStartMs = SLOW_START_MS;
  /** When the program died that kept a watch; null once its successor does. */
  let diedAt = null;
  /** When a program that kept a watch ended for an update; null when none did. */
  let leftAt = null;
  let running = process.env.BRIVANTA_TAKES_OVER ? runningHost() : null;
  if (!running) await endEarlierTrial(files);
  for (;;) {
    const update = await newestUpdate(files, { root, version, publicKey });
    const trial = update?.isNew
      ? {
          file: files.trial,
          limitMs: Math.min(LONGEST_TRIAL_MS, Math.max(patienceMs, SLOWER * usualStartMs)),
        }
      : null;
    const host = running ?? startHost(update?.program ?? program, args, version, diedAt);
    running = null;
    const end = await endOf(host, trial, diedAt);
    usualStartMs = end.startMs ?? usualStartMs;
    if (end.wantsRestart) {
      diedAt = null;
      leftAt = end.isWatching ? Date.now() : null;
      continue;
    }
    const hasDied = end.isWatching && end.code !== 0 && !end.wasStopped;
    diedAt = hasDied ? (end.diedAt ?? Date.now()) : null;
    if (update && hasFailed(end, trial !== null)) {
      console.error('The update does not work. What ran before it starts instead.');
      await appendFile(files.failed, readFileSync(update.note));
      await putAside(files, update);
      if (trial) diedAt ??= leftAt;
    } else if (hasDied) await pacer.wait();
    else return end.code;
  }
}

/** Whoever closes the window ends the program with 0. Of an update that was new this says nothing good: see the next start. */
function hasFailed({ code, hasOpened, startMs, isUndecided, isOverdue, wasStopped }, wasNew) {
  if (isUndecided || wasStopped) return false;
  return isOverdue || !hasOpened || (wasNew && startMs === null && code !== 0);
}

/** A new update that was ended before it had shown that it works doesn't run again. It may be offered again. */
async function endEarlierTrial(files) {
  const launcher = () => (existsSync(files.trial) ? Number(readFileSync(files.trial, 'utf8')) : 0);
  const first = launcher();
  for (let waitedMs = 0; waitedMs < LONGEST_TRIAL_MS && launcher() && isRunning(first); waitedMs += 500) {
    if (waitedMs === 0) console.log('Brivanta is starting already, for the first time after an update.');
    await pause(500);
  }
  if (launcher() === 0) return;
  console.error('The update had not shown that it works. What ran before it starts instead.');
  await putAside(files, { note: files.applied, bundle: files.bundle });
}

function isRunning(pid) {
  try {
    return pid !== process.pid && process.kill(pid, 0);
  } catch {
    return false;
  }
}

async function putAside({ trial, unpacked }, { note, bundle }) {
  for (const path of [note, bundle, trial, unpacked]) await rm(path, { recursive: true, force: true });
}

/** The last update that can be used, or the one before it; null when the installed program is to run. */
async function newestUpdate(files, installed) {
  const updates = [
    { note: files.applied, bundle: files.bundle, isNew: existsSync(files.trial) },
    { note: files.applied, bundle: files.former, isNew: false }, // killed while it made way for the next one
    { note: files.formerApplied, bundle: files.former, isNew: false },
  ];
  for (const update of updates) {
    try {
      const program = await programOf(update, files.unpacked, installed);
      if (program) return { ...update, program };
    } catch (error) {
      console.error(`The update can't be used, and what ran before it starts: ${error.message}`);
    }
  }
  return null;
}

/** The program of an update that is newer than the installed one and comes unchanged from the publisher, else null. */
async function programOf({ note: file, bundle }, unpacked, { root, version, publicKey }) {
  const note = readNote(file);
  if (!note || !isSigned(note, publicKey) || !isNewer(note.version, version)) return null;
  if ((await sha256Of(bundle)) !== note.sha256.toLowerCase()) throw new Error('its file has changed');
  const folder = join(unpacked, note.sha256.toLowerCase());
  const isThere = await readdir(folder).catch(() => null);
  if (!isThere) await unpack(bundle, folder);
  for (const name of SHARED) await link(join(root, name), join(folder, name));
  await deleteOthers(unpacked, folder);
  return join(folder, 'dist/host/main.js');
}

function readNote(file) {
  try {
    const { version, sha256, signature } = JSON.parse(readFileSync(file, 'utf8'));
    return [version, sha256, signature].every((text) => typeof text === 'string')
      ? { version, sha256, signature }
      : null;
  } catch {
    return null;
  }
}

/** The folder appears when all of it is there. */
async function unpack(bundle, folder) {
  const part = `${folder}.${process.pid}.part`;
  try {
    await unpackZip(bundle, part);
    await moveFile(part, folder);
  } finally {
    await rm(part, { recursive: true, force: true });
  }
}

async function link(target, path) {
  if ((await readlink(path).catch(() => null)) === target) return;
  await rm(path, { force: true });
  await symlink(target, path, 'junction');
}

/** Earlier updates. None of them runs: a program has ended before the next one is unpacked. */
async function deleteOthers(unpacked, folder) {
  for (const name of await readdir(unpacked)) {
    const other = join(unpacked, name);
    if (other !== folder) await rm(other, { recursive: true, force: true });
  }
}

function startHost(program, args, version, diedAt) {
  return spawn(process.execPath, [program, ...args], {
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
    env: {
      ...process.env,
      BRIVANTA_INSTALLED_VERSION: version,
      BRIVANTA_DIED_AT: diedAt ?? '',
      BRIVANTA_LAUNCHER: process.argv[1] ?? '',
      BRIVANTA_TAKES_OVER: '',
    },
  });
}

/**
 * The program that has started this launcher, because its own one had died. Its end shows as that of the channel. What comes
 * before anybody listens is kept for them.
 */
function runningHost() {
  const pid = process.ppid;
  const host = Object.assign(new EventEmitter(), {
    connected: false,
    kill: (signal) => isRunning(pid) && process.kill(pid, signal),
  });
  let early = [];
  const tell = (...event) => (early ? early.push(event) : host.emit(...event));
  process.on('message', (news) => tell('message', news));
  if (process.connected) process.once('disconnect', () => tell('exit', null, null));
  else tell('exit', null, null);
  host.once('newListener', () =>
    setImmediate(() => {
      for (const event of early) host.emit(...event);
      early = null;
    }),
  );
  return host;
}

/** How the program has ended. A trial has a limit, and its file tells the next start how far it came. */
async function endOf(host, trial, diedAt) {
  const startedAt = performance.now();
  const end = {
    hasOpened: false,
    /** How long it took until it worked; null when it never did. */
    startMs: null,
    isUndecided: false,
    isOverdue: false,
    wantsRestart: false,
    wasStopped: false,
    isWatching: diedAt !== null,
    diedAt,
  };
  if (trial) writeFileSync(trial.file, String(process.pid));
  const limit = trial && setTimeout(onOverdue, trial.limitMs);
  let grace;
  function onOverdue() {
    end.isOverdue = true;
    host.kill('SIGTERM');
    grace = setTimeout(() => host.kill('SIGKILL'), ENDING_GRACE_MS);
  }
  host.on('message', (news) => {
    if (news === 'opened') end.hasOpened = true;
    if (news === 'restart') end.wantsRestart = true;
    if ((news === 'watching' || news === 'idle') && !end.wantsRestart) {
      end.isWatching = news === 'watching';
      end.diedAt = null;
    }
    if (news === 'blind') end.diedAt ??= Date.now();
    if (news === 'works') {
      end.startMs ??= performance.now() - startedAt;
      if (trial) rmSync(trial.file, { force: true });
    }
    if (news === 'undecided') {
      end.isUndecided = true;
      if (trial) writeFileSync(trial.file, '');
    }
    if (news === 'works' || news === 'undecided') clearTimeout(limit);
  });
  // The terminal tells the host as well of Ctrl+C and of its own end; it ends in its own time, and this program with it.
  const onInterrupt = () => {
    end.wasStopped = true;
  };
  const onTerminate = () => {
    end.wasStopped = true;
    host.kill('SIGTERM');
  };
  process.on('SIGINT', onInterrupt).on('SIGHUP', onInterrupt).on('SIGTERM', onTerminate);
  const [code, signal] = await once(host, 'exit');
  if (host.connected) await once(host, 'disconnect'); // its last words may still be on their way
  clearTimeout(limit);
  clearTimeout(grace);
  process.off('SIGINT', onInterrupt).off('SIGHUP', onInterrupt).off('SIGTERM', onTerminate);
  return { ...end, code: code ?? (signal === 'SIGINT' ? 130 : 1) };
}
