import { rename, writeFile } from 'node:fs/promises';

/** Atomic write through a temporary file: readers find the old file or the new one whole, also after a power cut. */
export async function replaceFile(path: string, text: string): Promise<void> {
  await writeFile(`${path}.new`, text);
  await rename(`${path}.new`, path);
}
