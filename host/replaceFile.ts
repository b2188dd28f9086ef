import { writeFile } from 'node:fs/promises';
import { moveFile } from './moveFile.mjs';

/** Atomic write through a temporary file: readers find the old file or the new one whole, also after a power cut. */
export async function replaceFile(path: string, text: string): Promise<void> {
  await writeFile(`${path}.new`, text);
  await moveFile(`${path}.new`, path);
}
