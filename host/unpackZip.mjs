// Plain JavaScript, because the launcher needs it too.
import { createWriteStream } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { moveFile } from './moveFile.mjs';

/**
 * Unpacks an archive. Each file appears when it is whole, in place of an older one.
 * @param {string} archivePath
 * @param {string} folder
 * @param {AbortSignal} [signal]
 */
export async function unpackZip(archivePath, folder, signal) {
  const { openPromise } = await import('yauzl');
  const archive = await openPromise(archivePath, { autoClose: false });
  try {
    for await (const entry of archive.eachEntry()) {
      if (entry.fileName.endsWith('/')) continue;
      const file = join(folder, entry.fileName); // yauzl refuses names that lead out of it
      await mkdir(dirname(file), { recursive: true });
      await pipeline(await archive.openReadStreamPromise(entry), createWriteStream(`${file}.part`), {
        signal,
      });
      await moveFile(`${file}.part`, file);
    }
  } finally {
    archive.close();
  }
}
