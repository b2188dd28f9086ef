import { rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { serialQueue } from '../common/serialQueue';
import { DAY_MS } from '../common/utcTime';

const INTERVAL_MS = 10_000;

export type WatchHeartbeat = ReturnType<typeof watchHeartbeat>;

/**
 * A file that is touched every few seconds while a watch is on, and removed when the program ends normally. If it is still
 * there at the next start, its time says when the watch broke off, also after a power cut.
 */
export function watchHeartbeat(userDataFolder: string) {
  const file = join(userDataFolder, 'watching');
  const changeInTurn = serialQueue();
  let timer: ReturnType<typeof setInterval> | undefined;
  /** Errors are ignored: on a full disk only the interruption after a power cut goes unreported. */
  const change = (work: () => Promise<void>) => changeInTurn(work).catch(() => {});
  const beat = () => void change(() => writeFile(file, '\n'));
  return {
    /** When the watch broke off, in epoch milliseconds; null after a normal end, or when that was over a day ago. */
    async lastBeatMs(): Promise<number | null> {
      const { mtimeMs } = await stat(file).catch(() => ({ mtimeMs: 0 }));
      return Date.now() - mtimeMs < DAY_MS ? Math.round(mtimeMs) : null;
    },
    start() {
      clearInterval(timer);
      beat();
      timer = setInterval(beat, INTERVAL_MS);
      timer.unref();
    },
    /** The watch is interrupted: the file keeps the present time. */
    freeze() {
      clearInterval(timer);
      beat();
    },
    remove() {
      clearInterval(timer);
      return change(() => rm(file, { force: true }));
    },
  };
}
