// Lets Linux refuse what Windows refuses, for this process and those that it starts:
// renaming or deleting what another program or a handle has open, truncating an append handle, and asking a program to end.
import { ChildProcess } from 'node:child_process';
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { resolve, sep } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

const APPENDS = 0o2000;
const RETRY_MS = 50;
const TRIES = 40;
const OTHERS_MS = 1000;

const refused = (call, path) =>
  Object.assign(new Error(`EPERM: operation not permitted, ${call} '${path}'`), {
    code: 'EPERM',
    syscall: call,
    path,
  });

const list = (path) => {
  try {
    return fs.readdirSync(path);
  } catch {
    return []; // it has ended meanwhile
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

let others = { at: Number.NEGATIVE_INFINITY, files: [] };

/** The files that Node programs have open. Looking through all others takes long on a busy computer. */
function openFiles() {
  if (performance.now() - others.at > OTHERS_MS) {
    const isOther = (pid) => /^\d+$/.test(pid) && Number(pid) !== process.pid;
    const pids = list('/proc').filter(
      (pid) => isOther(pid) && target(`/proc/${pid}/exe`) === process.execPath,
    );
    others = { files: pids.flatMap(filesOf), at: performance.now() };
  }
  return [...filesOf('self'), ...others.files];
}

/** Also for a folder with such a file in it. */
function refuseOpen(call, paths) {
  const open = openFiles();
  for (const path of paths.map((path) => resolve(String(path)))) {
    if (open.some((file) => file === path || file.startsWith(path + sep))) throw refused(call, path);
  }
}

/** What is just being closed may take a moment, as `moveFile` allows for. */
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
  if (Number.parseInt(flags, 8) & APPENDS) throw refused('ftruncate', this.fd);
  return truncate.call(this, length);
};

const { kill } = process;
process.kill = (pid, signal) => kill.call(process, pid, signal === 0 ? 0 : 'SIGKILL');
const killChild = ChildProcess.prototype.kill;
ChildProcess.prototype.kill = function (signal) {
  return killChild.call(this, signal === 0 ? 0 : 'SIGKILL');
};

syncBuiltinESMExports();
