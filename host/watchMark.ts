import { rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { DAY_MS } from '../common/utcTime';

const KEEP_MS = 10_000;

export type WatchMark = ReturnType<typeof watchMark>;

/**
 * A file that stands while somebody watches. Left behind, it tells the next start from when nobody did, also after a power
 * cut or when the launcher died too.
 */
export function watchMark(userDataFolder: string) {
  const file = join(userDataFolder, 'watching');
  let timer: ReturnType<typeof setInterval> | undefined;
  let writing = Promise.resolve();
  /** One after the other. On a disk that refuses, only a death of everything goes untold. */
  const then = (change: () => Promise<void>) => {
    writing = writing.then(change).catch(() => {});
    return writing;
  };
  const touch = () => void then(() => writeFile(file, '\n'));
  return {
    /** When it was last touched, in epoch milliseconds; null when the last program ended in order, or days ago. */
    async leftAt(): Promise<number | null> {
      const { mtimeMs } = await stat(file).catch(() => ({ mtimeMs: 0 }));
      return Date.now() - mtimeMs < DAY_MS ? Math.round(mtimeMs) : null;
    },
    keep() {
      clearInterval(timer);
      touch();
      timer = setInterval(touch, KEEP_MS);
      timer.unref();
    },
    /** Nobody watches from now on. */
    leave() {
      clearInterval(timer);
      touch();
    },
    remove() {
      clearInterval(timer);
      return then(() => rm(file, { force: true }));
    },
  };
}
