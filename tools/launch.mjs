// Runs the installed program, or the newest update of it, and starts it anew after an update.
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { readdir, readlink, rename, rm, symlink } from 'node:fs/promises';
import { join } from 'node:path';
import { sha256Of } from '../host/sha256.mjs';
import { unpackZip } from '../host/unpackZip.mjs';
import { isNewer, isSigned, updateFiles } from '../host/updates/bundles.mjs';
import { userDataFolder } from '../host/userDataFolder.mjs';

/** What an update finds beside itself, as the installed program does. */
const SHARED = ['node_modules', 'resources'];

/**
 * Resolves with the exit code when the program has ended for good.
 * @param {{ root: string, program: string, args: string[], version: string, publicKey: string }} installed
 */
export async function launch({ root, program, args, version, publicKey }) {
  const files = updateFiles(userDataFolder());
  for (;;) {
    const update = await newestUpdate(files, { root, version, publicKey }).catch((error) => {
      console.error(`The update can't be used, and the installed program starts: ${error.message}`);
      return null;
    });
    const end = await run(update ?? program, args, version);
    if (end.wantsRestart) continue;
    if (!update || end.hasStarted || end.wasStopped) return end.code;
    console.error('The update did not start. The installed program starts instead.');
    await rename(files.applied, files.failed);
  }
}

/** The program of an update that is newer than the installed one and comes unchanged from the publisher, else null. */
async function newestUpdate({ bundle, applied, unpacked }, { root, version, publicKey }) {
  const note = readNote(applied);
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
    await rename(part, folder);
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

function run(program, args, version) {
  const host = spawn(process.execPath, [program, ...args], {
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
    env: { ...process.env, BRIVANTA_INSTALLED_VERSION: version },
  });
  const end = { code: 1, hasStarted: false, wantsRestart: false, wasStopped: false };
  host.on('message', (message) => {
    if (message === 'started') end.hasStarted = true;
    if (message === 'restart') end.wantsRestart = true;
  });
  // The terminal sends Ctrl+C to the host as well; it ends in its own time, and this program with it.
  const onInterrupt = () => {
    end.wasStopped = true;
  };
  const onTerminate = () => {
    end.wasStopped = true;
    host.kill('SIGTERM');
  };
  process.on('SIGINT', onInterrupt).on('SIGTERM', onTerminate);
  return new Promise((resolve) => {
    host.once('exit', (code, signal) => {
      process.off('SIGINT', onInterrupt).off('SIGTERM', onTerminate);
      resolve({ ...end, code: code ?? (signal === 'SIGINT' ? 130 : 1) });
    });
  });
}
