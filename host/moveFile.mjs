// Plain JavaScript, because the launcher needs it too.
import { rename } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';

/** Time limit for the retries. On Windows a virus scanner or the search indexer locks a new file for a moment. */
const PATIENCE_MS = process.platform === 'win32' ? 5000 : 0;
const PAUSE_MS = 100;
/** Error codes of renaming a file that another program has open. */
export const FILE_LOCKED = ['EPERM', 'EACCES', 'EBUSY'];

/**
 * Renames a file or folder, replacing an older file. Retries for up to `patienceMs` while another program has it open.
 * @param {string} from
 * @param {string} to
 * @param {number} [patienceMs]
 */
export async function moveFile(from, to, patienceMs = PATIENCE_MS) {
  const startedMs = performance.now();
  for (;;) {
    try {
      return await rename(from, to);
    } catch (error) {
      if (!FILE_LOCKED.includes(error.code) || performance.now() - startedMs >= patienceMs) throw error;
      await pause(PAUSE_MS);
    }
  }
}
