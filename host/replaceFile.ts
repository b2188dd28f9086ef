import { writeFile } from 'node:fs/promises';
import { moveFile } from './moveFile.mjs';

/**
 * Atomic write through a temporary file: readers find either the old file or the complete new one, also after a power cut.
 */
export async function replaceFile(path: string, text: string): Promise<void> {
  await writeFile(`${path}.new`, text, { flush: true }); // otherwise the new name may reach the disk before the text
  await moveFile(`${path}.new`, path);
}
