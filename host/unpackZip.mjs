// Plain JavaScript, because the launcher needs it too.
import { createWriteStream } from 'node:fs';
import { mkdir, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { ensureRoom } from './diskRoom.mjs';
import { moveFile } from './moveFile.mjs';

/**
 * Unpacks a ZIP archive. Throws `NoRoom` before the first file if the disk can't take all of it. Each file appears only when
 * complete, in place of an older one.
 * @param {string} archivePath
 * @param {string} folder
 * @param {AbortSignal} [signal]
 */
export async function unpackZip(archivePath, folder, signal) {
  const { openPromise } = await import('yauzl');
  const archive = await openPromise(archivePath, { autoClose: false });
  try {
    const entries = [];
    for await (const entry of archive.eachEntry()) if (!entry.fileName.endsWith('/')) entries.push(entry);
    await mkdir(folder, { recursive: true });
    await ensureRoom(join(folder, 'any'), unpackedBytes(entries)); // expects the path of a file, which needn't exist
    for (const entry of entries) {
      const file = join(folder, entry.fileName); // yauzl refuses names that lead out of it
      await mkdir(dirname(file), { recursive: true });
      const part = `${file}.part`;
      try {
        await pipeline(await archive.openReadStreamPromise(entry), createWriteStream(part), { signal });
        await moveFile(part, file);
      } catch (error) {
        await rm(part, { force: true });
        throw error;
      }
    }
  } finally {
    archive.close();
  }
}

/**
 * Total size of the unpacked files. It can be trusted: yauzl refuses a file that is larger than its entry says.
 * @param {readonly { uncompressedSize: number }[]} entries
 */
export const unpackedBytes = (entries) => entries.reduce((sum, entry) => sum + entry.uncompressedSize, 0);
