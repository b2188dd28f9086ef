import { writeFile } from 'node:fs/promises';
import { moveFile } from './moveFile.mjs';

/** Atomic write through a temporary file: readers find either the old file or the complete new one. */
export async function replaceFile(path: string, text: string): Promise<void> {
  await writeFile(`${path}.new`, text);
  await moveFile(`${path}.new`, path);
}
