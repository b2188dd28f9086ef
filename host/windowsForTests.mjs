// Makes Linux behave like Windows in this process and its children, to test the file handling:
// an open file can't be renamed or deleted, an append handle can't truncate, and each signal kills at once.
import { ChildProcess } from 'node:child_process';
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { resolve, sep } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

const O_APPEND = 0o2000;
const RETRY_MS = 50;
const TRIES = 40;
const CACHE_LIFETIME_MS = 1000;

const permissionError = (call, path) =>
  Object.assign(new Error(`EPERM: operation not permitted, ${call} '${path}'`), {
    code: 'EPERM',
    syscall: call,
    path,
  });

const list = (path) => {
  try {
    return fs.readdirSync(path);
  } catch {
    return []; // the process has ended meanwhile
  }
};
const target = (path) => {
  try {
    return fs.readlinkSync(path);
  } catch {
    return '';
  }
};
const filesOf = (pid) => list(`/proc/${pid}/fd`).map((fd) => target(`/proc/${pid}/fd/${fd}`));

/** Cache of the files that other Node processes have open. */
let otherFiles = { readAtMs: Number.NEGATIVE_INFINITY, paths: [] };

/** The files that Node processes have open. Reading those of all programs would take long on a busy computer. */
function openFiles() {
  if (performance.now() - otherFiles.readAtMs > CACHE_LIFETIME_MS) {
    const isOther = (pid) => /^\d+$/.test(pid) && Number(pid) !== process.pid;
    const pids = list('/proc').filter(
      (pid) => isOther(pid) && target(`/proc/${pid}/exe`) === process.execPath,
    );
    otherFiles = { paths: pids.flatMap(filesOf), readAtMs: performance.now() };
  }
  return [...filesOf('self'), ...otherFiles.paths];
}

/** Throws when one of the paths is open, or is a folder that contains an open file. */
function refuseOpen(call, paths) {
  const open = openFiles();
  for (const path of paths.map((path) => resolve(String(path)))) {
    if (open.some((file) => file === path || file.startsWith(path + sep))) throw permissionError(call, path);
  }
}

/** Like `refuseOpen`, but first waits for a file that is just being closed. */
async function refuseKeptOpen(call, paths) {
  for (let tries = 1; ; tries++) {
    try {
      return refuseOpen(call, paths);
    } catch (error) {
      if (tries === TRIES) throw error;
      await pause(RETRY_MS);
    }
  }
}

const { rename, rm, unlink } = fs.promises;
const { renameSync, rmSync, unlinkSync } = fs;
Object.assign(fs.promises, {
  async rename(from, to) {
    await refuseKeptOpen('rename', [from, to]);
    return rename(from, to);
  },
  async unlink(path) {
    await refuseKeptOpen('unlink', [path]);
    return unlink(path);
  },
  async rm(path, options) {
    await refuseKeptOpen('rm', [path]);
    return rm(path, options);
  },
});
Object.assign(fs, {
  renameSync(from, to) {
    refuseOpen('rename', [from, to]);
    return renameSync(from, to);
  },
  unlinkSync(path) {
    refuseOpen('unlink', [path]);
    return unlinkSync(path);
  },
  rmSync(path, options) {
    refuseOpen('rm', [path]);
    return rmSync(path, options);
  },
});

const handle = await fs.promises.open(process.execPath);
const FileHandle = Object.getPrototypeOf(handle);
await handle.close();
const { truncate } = FileHandle;
FileHandle.truncate = async function (length) {
  const [, flags = ''] =
    /^flags:\s*(\d+)/m.exec(fs.readFileSync(`/proc/self/fdinfo/${this.fd}`, 'utf8')) ?? [];
  if (Number.parseInt(flags, 8) & O_APPEND) throw permissionError('ftruncate', this.fd);
  return truncate.call(this, length);
};

const { kill } = process;
process.kill = (pid, signal) => kill.call(process, pid, signal === 0 ? 0 : 'SIGKILL');
const killChild = ChildProcess.prototype.kill;
ChildProcess.prototype.kill = function (signal) {
  return killChild.call(this, signal === 0 ? 0 : 'SIGKILL');
};

syncBuiltinESMExports();
