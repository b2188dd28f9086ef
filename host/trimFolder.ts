import { readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';

/** Deletes the files that were written longest ago, until the rest has no more than this many bytes. */
export async function trimFolder(folder: string, mostBytes: number): Promise<void> {
  const names = await readdir(folder).catch(() => []); // nothing has been kept there yet
  const found = await Promise.all(
    names.map(async (name) => {
      const path = join(folder, name);
      const file = await stat(path).catch(() => null); // it has been renamed meanwhile
      return file?.isFile() ? [{ path, bytes: file.size, writtenMs: file.mtimeMs }] : [];
    }),
  );
  let bytes = 0;
  for (const file of found.flat().sort((a, b) => b.writtenMs - a.writtenMs)) {
    bytes += file.bytes;
    if (bytes > mostBytes) await rm(file.path, { force: true });
  }
}
