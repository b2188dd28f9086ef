/*
 * Checks which files `trimFolder` keeps, and that it accepts a folder that doesn't exist.
 */
import { mkdtemp, readdir, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { trimFolder } from './trimFolder';

test('the oldest files are deleted until the others are within the size limit', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'trim-'));
  for (const day of [3, 1, 4, 2]) {
    await writeFile(join(folder, `day ${day}`), 'x'.repeat(100));
    await utimes(join(folder, `day ${day}`), day * 86_400, day * 86_400);
  }
  // Counted from the newest, days 4 and 3 make 200 bytes; day 2 would make 300, so it goes, and
  // day 1 too.
  await trimFolder(folder, 250);
  expect((await readdir(folder)).sort()).toEqual(['day 3', 'day 4']);
  await rm(folder, { recursive: true });
  await trimFolder(folder, 250);
});
