import { rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { serialQueue } from '../common/serialQueue';
import { DAY_MS } from '../common/utcTime';

const INTERVAL_MS = 10_000;

export type WatchHeartbeat = ReturnType<typeof watchHeartbeat>;

/**
 * A file that is touched every few seconds while a watch is on, and removed when the watch or the program ends normally. If it
 * is still there at the next start, its modification time is the moment at which the watch was interrupted, for instance by a
 * power cut.
 */
export function watchHeartbeat(userDataFolder: string) {
  const file = join(userDataFolder, 'watching');
  const changeInTurn = serialQueue();
  let timer: ReturnType<typeof setInterval> | undefined;
  /** Changes the file, after earlier changes. Errors are ignored: at worst an interruption by a power cut isn't reported. */
  const change = (work: () => Promise<void>) => changeInTurn(work).catch(() => {});
  const beat = () => void change(() => writeFile(file, '\n'));
  return {
    /**
     * When the last watch was interrupted, in epoch milliseconds; null after a normal end, or if the interruption was over a day
     * ago.
     */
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
    /** Stops the updates when the watch is interrupted, so that the file keeps the current time. */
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
