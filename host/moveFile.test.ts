/*
 * Runs `moveFile` on real files in a temporary folder: with the target held open, then released,
 * then with the source gone.
 */
import { mkdtemp, open, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { moveFile } from './moveFile.mjs';

// Only where Windows is simulated: other systems replace an open file at once.
test.runIf(process.env.LIKE_WINDOWS)(
  'replacing a file that another program has open waits until it is closed, and fails if it stays open',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'held-'));
    const from = join(folder, 'new');
    const to = join(folder, 'old');
    // Each file holds its own path, so the content shows later which one survived.
    for (const path of [from, to]) await writeFile(path, path);
    const scanner = await open(to);
    await expect(moveFile(from, to, 200)).rejects.toThrow('EPERM');
    // Not awaited yet, so that the first attempt starts before the file is closed.
    const moved = moveFile(from, to, 60_000);
    await scanner.close();
    await moved;
    expect(await readFile(to, 'utf8')).toBe(from);
    // `ENOENT` is not in `FILE_LOCKED`, so this fails without using its minute.
    await expect(moveFile(from, to, 60_000)).rejects.toThrow('ENOENT');
    await rm(folder, { recursive: true });
  },
);
