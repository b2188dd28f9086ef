import { rm, writeFile } from 'node:fs/promises';
import { moveFile } from './moveFile.mjs';

/**
 * Atomic write through a temporary file: readers find either the old file or the complete new one, also after a power cut.
 */
export async function replaceFile(path: string, content: string | Uint8Array): Promise<void> {
  const temporaryFile = `${path}.new`;
  try {
    await writeFile(temporaryFile, content, { flush: true }); // otherwise the new name may reach the disk before the content
    await moveFile(temporaryFile, path);
  } catch (error) {
    await rm(temporaryFile, { force: true }).catch(() => {}); // on a full disk its beginning would take up space
    throw error;
  }
}
