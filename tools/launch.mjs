// The launcher: runs the installed program or its newest update, and restarts it after an update or a crash. An update that
// doesn't work is replaced by the version before it. The host reports its state over Node's IPC channel, with the messages of
// `host/updates/tellLauncher.ts`.
import { spawn } from 'node:child_process';
import { EventEmitter, once } from 'node:events';
import { existsSync, readFileSync, unwatchFile, watchFile, writeFileSync } from 'node:fs';
import { appendFile, readdir, readFile, readlink, rm, stat, symlink, utimes } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ignoreOutputErrors } from '../host/ignoreOutputErrors.mjs';
import { moveFile } from '../host/moveFile.mjs';
import { restartPacer } from '../host/restartPacer.mjs';
import { sha256Of } from '../host/sha256.mjs';
import { unpackZip } from '../host/unpackZip.mjs';
import { isNewer, isSigned, updateFiles } from '../host/updates/bundles.mjs';
import { userDataFolder } from '../host/userDataFolder.mjs';

/** Folders of the installed program that are linked into an update's folder. */
const SHARED = ['node_modules', 'resources'];

/** Timeout of a new update, as a multiple of the start-up time of the program before it. */
const TRIAL_TIMEOUT_FACTOR = 6;
/** Assumed start-up time until one has been measured: that of a slow computer. */
const SLOW_START_MS = 30_000;
/** Maximum timeout of a new update, and so also the longest wait for another launcher that is trying it. */
const MAX_TRIAL_MS = 10 * 60_000;
const ENDING_GRACE_MS = 10_000;
/** How often a launcher that tries an update touches the trial file, as a part of `silenceMs`. */
const HEARTBEAT_PART = 1 / 10;

/**
 * Runs the program until it ends for good, and resolves with its exit code. It is restarted when it crashes during a watch.
 * `patienceMs` is the minimum timeout of a new update. After `silenceMs` without a heartbeat, another launcher's trial counts as dead.
 * @param {{ root: string, program: string, args: string[], version: string, publicKey: string, patienceMs?: number, silenceMs?: number, pacer?: { wait(signal?: AbortSignal): Promise<void> } }} installed
 */
export async function launch(installed) {
  const { root, program, args, version, publicKey } = installed;
  const { patienceMs = 60_000, silenceMs = 10_000, pacer = restartPacer() } = installed;
  ignoreOutputErrors();
  const files = updateFiles(userDataFolder());
  let usualStartMs = SLOW_START_MS;
  /** When the program crashed during a watch; null once the restarted program has the watch on again. */
  let diedAt = null;
  /** When the program ended for an update during a watch; null if no watch was on. */
  let restartedAt = null;
  let running = process.env.BRIVANTA_TAKES_OVER ? runningHost() : null;
  if (!running) await endEarlierTrial(files, silenceMs);
  for (;;) {
    const update = await newestUpdate(files, { root, version, publicKey });
    const trial = update?.isNew
      ? {
          file: files.trial,
          heartbeatMs: HEARTBEAT_PART * silenceMs,
          limitMs: Math.min(MAX_TRIAL_MS, Math.max(patienceMs, TRIAL_TIMEOUT_FACTOR * usualStartMs)),
        }
      : null;
    const host = running ?? startHost(update?.program ?? program, args, version, diedAt);
    running = null;
    const end = await endOf(host, trial, diedAt);
    usualStartMs = end.startMs ?? usualStartMs;
    if (end.wantsRestart) {
      diedAt = null;
      restartedAt = end.isWatching ? Date.now() : null;
      continue;
    }
    const hasDied = end.isWatching && end.code !== 0 && !end.wasStopped;
    diedAt = hasDied ? (end.diedAt ?? Date.now()) : null;
    if (update && hasFailed(end, trial !== null)) {
      console.error('The update does not work. The previous version starts instead.');
      await appendFile(files.failed, readFileSync(update.note));
      await deleteUpdate(files, update);
      if (trial) diedAt ??= restartedAt;
    } else if (!hasDied || (await haveWatchesEnded(pacer))) return end.code;
  }
}

/** How soon an alarm ends after the program keeps its watches again. */
const ANSWER_MS = 2000;

/**
 * Waits after a crash until the program has to restart. The wait and its alarm also end when the sailor has started the program himself:
 * that touches the heartbeat file of its watches (`host/watchHeartbeat.ts`), or removes it when he ends them. Returns whether he has.
 */
async function haveWatchesEnded(pacer) {
  const heartbeat = join(userDataFolder(), 'watching');
  const answered = new AbortController();
  let haveEnded = false;
  watchFile(heartbeat, { interval: ANSWER_MS }, (now, before) => {
    if (now.mtimeMs === before.mtimeMs) return; // there has never been one
    haveEnded = now.mtimeMs === 0;
    answered.abort();
  });
  await pacer.wait(answered.signal);
  unwatchFile(heartbeat);
  return haveEnded;
}

/**
 * Whether an update has to be given up. A new one that has opened its window and ends with code 0 before its page has worked
 * isn't judged yet: the user may have closed the window. The next start then gives it up, see `endEarlierTrial`.
 */
function hasFailed({ code, hasOpened, startMs, isUndecided, isOverdue, wasStopped }, wasNew) {
  if (isUndecided || wasStopped) return false;
  return isOverdue || !hasOpened || (wasNew && startMs === null && code !== 0);
}

/**
 * Discards a new update whose first run ended before its page had worked. It may be offered again. If another launcher is trying
 * it right now, waits for the result. Its process id alone doesn't prove that: after a power cut, another program may have it.
 */
async function endEarlierTrial(files, silenceMs) {
  const launcherPid = () => readFile(files.trial, 'utf8').then(Number, () => 0); // the other launcher may be removing it
  const firstPid = await launcherPid();
  let heartbeat = Number.NaN;
  let silentMs = 0;
  for (let waitedMs = 0; waitedMs < MAX_TRIAL_MS && silentMs < silenceMs; waitedMs += 500) {
    if (!(await launcherPid()) || !isRunning(firstPid)) break;
    const lastHeartbeat = heartbeat;
    heartbeat = await stat(files.trial).then(
      ({ mtimeMs }) => mtimeMs,
      () => Number.NaN,
    );
    silentMs = heartbeat === lastHeartbeat ? silentMs + 500 : 0;
    if (waitedMs === 0) console.log('Brivanta is already starting, for the first time after an update.');
    await pause(500);
  }
  if ((await launcherPid()) === 0) return;
  console.error('The update never finished its first start. The previous version starts instead.');
  await deleteUpdate(files, { note: files.applied, bundle: files.bundle });
}

function isRunning(pid) {
  try {
    return pid !== process.pid && process.kill(pid, 0);
  } catch {
    return false;
  }
}

/** Deletes an update with its trial file and its unpacked folders. */
async function deleteUpdate({ trial, unpacked }, { note, bundle }) {
  for (const path of [note, bundle, trial, unpacked]) await remove(path);
}

/** Deletes a file or folder. Retries for some seconds: another launcher or a virus scanner may have it open. */
const remove = (path) => rm(path, { recursive: true, force: true, maxRetries: 10 });

/** The newest usable update; null when the installed program has to run. */
async function newestUpdate(files, installed) {
  const updates = [
    { note: files.applied, bundle: files.bundle, isNew: existsSync(files.trial) },
    { note: files.applied, bundle: files.former, isNew: false }, // the program was killed while it installed the next one
    { note: files.formerApplied, bundle: files.former, isNew: false },
  ];
  for (const update of updates) {
    try {
      const program = await programOf(update, files.unpacked, installed);
      if (program) return { ...update, program };
    } catch (error) {
      console.error(`The update can't be used, and the previous version starts instead: ${error.message}`);
    }
  }
  return null;
}

/**
 * Unpacks an update and returns the path of its program. Null when it isn't signed by the publisher or isn't newer than the
 * installed program.
 */
async function programOf({ note: file, bundle }, unpacked, { root, version, publicKey }) {
  const note = readNote(file);
  if (!note || !isSigned(note, publicKey) || !isNewer(note.version, version)) return null;
  if ((await sha256Of(bundle)) !== note.sha256.toLowerCase()) throw new Error('its file has changed');
  const folder = join(unpacked, note.sha256.toLowerCase());
  const isUnpacked = await readdir(folder).catch(() => null);
  if (!isUnpacked) await unpack(bundle, folder);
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

/** Unpacks into a temporary folder and renames it, so that the folder is always complete. */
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

/** Deletes earlier updates. None of them can be running: a program ends before the next one is unpacked. */
async function deleteOthers(unpacked, folder) {
  for (const name of await readdir(unpacked)) {
    const earlier = join(unpacked, name);
    if (earlier !== folder) await remove(earlier);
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
 * Takes over a running host, which has started this launcher because the previous launcher had died. The host is this process's
 * parent, so it is wrapped to look like a child process; a closed IPC channel counts as its exit. BRIVANTA_TAKES_OVER holds the
 * host's earlier messages. Events that arrive before the first listener are buffered.
 */
function runningHost() {
  const pid = process.ppid;
  const host = Object.assign(new EventEmitter(), {
    connected: false,
    kill: (signal) => isRunning(pid) && process.kill(pid, signal),
  });
  let buffered = [];
  const emit = (...event) => (buffered ? buffered.push(event) : host.emit(...event));
  for (const message of process.env.BRIVANTA_TAKES_OVER.split(',')) emit('message', message);
  process.on('message', (message) => emit('message', message));
  if (process.connected) process.once('disconnect', () => emit('exit', null, null));
  else emit('exit', null, null);
  host.once('newListener', () =>
    setImmediate(() => {
      for (const event of buffered) host.emit(...event);
      buffered = null;
    }),
  );
  return host;
}

/**
 * Waits for the program's exit. Returns its exit code and what it has reported by messages. A trial is the first run of an
 * update. It has a timeout, and a file that exists until the page has worked: the next start checks it.
 */
async function endOf(host, trial, diedAt) {
  const startedAt = performance.now();
  const end = {
    hasOpened: false,
    /** Start-up time until the page worked; null when it never did. */
    startMs: null,
    /** No version of the program could open a window here, so this says nothing about the update. */
    isUndecided: false,
    isOverdue: false,
    wantsRestart: false,
    wasStopped: false,
    isWatching: diedAt !== null,
    /** When the present interruption of a watch began; null if there is none. */
    diedAt,
  };
  if (trial) writeFileSync(trial.file, String(process.pid));
  let removal = Promise.resolve();
  const limit = trial && setTimeout(onOverdue, trial.limitMs);
  const heartbeat = trial && setInterval(touch, trial.heartbeatMs);
  function touch() {
    const now = new Date();
    utimes(trial.file, now, now).catch(() => {}); // the file may be gone already
  }
  let grace;
  function onOverdue() {
    end.isOverdue = true;
    host.kill('SIGTERM');
    grace = setTimeout(() => host.kill('SIGKILL'), ENDING_GRACE_MS);
  }
  host.on('message', (message) => {
    if (message === 'opened') end.hasOpened = true;
    if (message === 'restart') end.wantsRestart = true;
    if ((message === 'watching' || message === 'idle') && !end.wantsRestart) {
      end.isWatching = message === 'watching';
      end.diedAt = null;
    }
    if (message === 'blind') end.diedAt ??= Date.now();
    if (message === 'works') {
      end.startMs ??= performance.now() - startedAt;
      if (trial)
        removal = remove(trial.file).then(
          () => clearInterval(heartbeat),
          (error) => console.error(error.message),
        );
    }
    if (message === 'undecided') {
      end.isUndecided = true;
      if (trial) writeFileSync(trial.file, '');
    }
    if (message === 'works' || message === 'undecided') clearTimeout(limit);
  });
  // The terminal sends SIGINT and SIGHUP to the host too, which then shuts down by itself. This process waits for it.
  const onInterrupt = () => {
    end.wasStopped = true;
  };
  const onTerminate = () => {
    end.wasStopped = true;
    host.kill('SIGTERM');
  };
  process.on('SIGINT', onInterrupt).on('SIGHUP', onInterrupt).on('SIGTERM', onTerminate);
  const [code, signal] = await once(host, 'exit');
  if (host.connected) await once(host, 'disconnect'); // messages may still be in the channel
  await removal;
  clearInterval(heartbeat);
  clearTimeout(limit);
  clearTimeout(grace);
  process.off('SIGINT', onInterrupt).off('SIGHUP', onInterrupt).off('SIGTERM', onTerminate);
  return { ...end, code: code ?? (signal === 'SIGINT' ? 130 : 1) };
}
