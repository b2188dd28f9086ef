import { readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';

/** Deletes the oldest files of a folder until the rest has at most `maxBytes`. */
export async function trimFolder(folder: string, maxBytes: number): Promise<void> {
  const names = await readdir(folder).catch(() => []); // the folder doesn't exist yet
  const files = await Promise.all(
    names.map(async (name) => {
      const path = join(folder, name);
      const file = await stat(path).catch(() => null); // renamed meanwhile
      return file?.isFile() ? [{ path, bytes: file.size, writtenMs: file.mtimeMs }] : [];
    }),
  );
  let bytes = 0;
  for (const file of files.flat().sort((a, b) => b.writtenMs - a.writtenMs)) {
    bytes += file.bytes;
    if (bytes > maxBytes) await rm(file.path, { force: true });
  }
}
