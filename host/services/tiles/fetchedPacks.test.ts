/*
 * Runs `FetchedPacks` on real files in a temporary folder that each test gets anew. The tests
 * follow a pack from its entry in the settings through removal, undo and deletion, and check the
 * result by listing the folder. Calling `open` a second time plays a restart of the program: the
 * new instance knows nothing of the deletions that the first had planned.
 */
import { mkdir, mkdtemp, readdir, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from '@photostructure/sqlite';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openSettings } from '../../store';
import { FetchedPacks } from './fetchedPacks';
import { isIndexed } from './mbtilesFile';

let folder: string;
const open = async () => new FetchedPacks(join(folder, 'charts'), await openSettings(folder));
const files = () => readdir(join(folder, 'charts'));

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'packs-'));
  await mkdir(join(folder, 'charts'));
});
afterEach(async () => {
  vi.useRealTimers();
  await rm(folder, { recursive: true });
});

test('a removed chart pack can be restored for a minute; the sailor’s own files are never deleted', async () => {
  // Only the timeouts are faked, so that a minute passes at once while file operations run as
  // usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const packs = await open();
  const fetched = packs.pathOf('noaa-ncds-03b');
  const ownFile = packs.pathOf('my bay');
  for (const path of [fetched, ownFile]) await writeFile(path, 'tiles');
  // These files aren't databases, so the check for an index fails. `add` only logs that, and has
  // saved the path before.
  await packs.add(fetched);

  await packs.remove(ownFile);
  await packs.remove(fetched);
  expect(await files()).toEqual(['my bay.mbtiles', 'noaa-ncds-03b.mbtiles.removed']);
  vi.advanceTimersByTime(59_000);
  expect(await packs.bringBack(fetched)).toBe(true);
  // Now 118 s have passed since the removal, well beyond the delay of 60 s.
  vi.advanceTimersByTime(59_000);
  expect(await files()).toEqual(['my bay.mbtiles', 'noaa-ncds-03b.mbtiles']);

  await packs.remove(fetched);
  vi.advanceTimersByTime(61_000);
  // The timer starts the deletion but nothing awaits it, so the folder is polled.
  await vi.waitFor(async () => expect(await files()).toEqual(['my bay.mbtiles']));
  // The settings still list the pack, so the answer depends on whether the file exists.
  expect(await packs.bringBack(fetched)).toBe(false);
  expect(await packs.bringBack(join(folder, 'unplugged disk.mbtiles'))).toBe(true); // the sailor's own, so never removed
});

test('a chart pack whose database has no index gets one', async () => {
  const packs = await open();
  const path = packs.pathOf('elbe');
  const pack = new DatabaseSync(path);
  pack.exec('CREATE TABLE tiles (zoom_level, tile_column, tile_row, tile_data)');
  pack.close();
  expect(isIndexed(path)).toBe(false);
  // `add` waits until the worker has ended, so the index can be checked right away.
  await packs.add(path);
  expect(isIndexed(path)).toBe(true);
});

test('a start deletes packs that were removed before it, and partial downloads after a week', async () => {
  const packs = await open();
  const path = packs.pathOf('noaa-ncds-03b');
  await writeFile(path, 'tiles');
  await packs.add(path);
  await packs.remove(path);
  const newPart = `${packs.pathOf('07a')}.part`;
  const oldPart = `${packs.pathOf('08a')}.part`;
  for (const part of [newPart, oldPart]) await writeFile(part, 'til');
  await utimes(newPart, new Date(), new Date());
  // The start of 1970, so far older than the seven days for which a partial download is kept.
  await utimes(oldPart, new Date(0), new Date(0));
  // The minute since the removal isn't over, so it is this call that deletes the pack.
  await (await open()).deleteLeftovers();
  expect(await files()).toEqual(['07a.mbtiles.part']);
});
