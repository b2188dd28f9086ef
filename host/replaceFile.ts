import { rename, writeFile } from 'node:fs/promises';

/** Writes under another name first: whoever reads, also after a power cut, finds the old file or the new one whole. */
export async function replaceFile(path: string, text: string): Promise<void> {
  await writeFile(`${path}.new`, text);
  await rename(`${path}.new`, path);
}
