// Plain JavaScript, because the launcher needs it too.
import { rename } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';

/** On Windows a virus scanner or the search indexer holds a new file for a moment, and nobody can rename it meanwhile. */
const PATIENCE_MS = process.platform === 'win32' ? 5000 : 0;
const PAUSE_MS = 100;
/** What a rename fails with while somebody has the file open. */
export const HELD = ['EPERM', 'EACCES', 'EBUSY'];

/**
 * Renames a file or folder, in place of an older file.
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
      if (!HELD.includes(error.code) || performance.now() - startedMs >= patienceMs) throw error;
      await pause(PAUSE_MS);
    }
  }
}
