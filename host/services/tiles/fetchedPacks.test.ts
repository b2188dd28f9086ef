import { mkdir, mkdtemp, readdir, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from '@photostructure/sqlite';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openSettings } from '../../store';
import { FetchedPacks } from './fetchedPacks';
import { isSorted } from './mbtilesFile';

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

test('a fetched pack can be had back for a minute and then goes; a file of the sailor’s own beside it stays', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const packs = await open();
  const [fetched, own] = [packs.pathOf('noaa-ncds-03b'), packs.pathOf('my bay')];
  for (const path of [fetched, own]) await writeFile(path, 'tiles');
  await packs.add(fetched);

  await packs.remove(own);
  await packs.remove(fetched);
  expect(await files()).toEqual(['my bay.mbtiles', 'noaa-ncds-03b.mbtiles.removed']);
  vi.advanceTimersByTime(59_000);
  expect(await packs.bringBack(fetched)).toBe(true);
  vi.advanceTimersByTime(59_000);
  expect(await files()).toEqual(['my bay.mbtiles', 'noaa-ncds-03b.mbtiles']);

  await packs.remove(fetched);
  vi.advanceTimersByTime(61_000);
  await vi.waitFor(async () => expect(await files()).toEqual(['my bay.mbtiles']));
  expect(await packs.bringBack(fetched)).toBe(false);
  expect(await packs.bringBack(join(folder, 'disk that is away.mbtiles'))).toBe(true);
});

test('a pack that comes without an index gets one', async () => {
  const packs = await open();
  const path = packs.pathOf('elbe');
  const pack = new DatabaseSync(path);
  pack.exec('CREATE TABLE tiles (zoom_level, tile_column, tile_row, tile_data)');
  pack.close();
  expect(isSorted(path)).toBe(false);
  await packs.add(path);
  expect(isSorted(path)).toBe(true);
});

test('a pack that was removed just before the end goes at the next start, and half a pack after a week', async () => {
  const packs = await open();
  const path = packs.pathOf('noaa-ncds-03b');
  await writeFile(path, 'tiles');
  await packs.add(path);
  await packs.remove(path);
  const [young, old] = ['07a', '08a'].map((region) => `${packs.pathOf(region)}.part`) as [string, string];
  for (const part of [young, old]) await writeFile(part, 'til');
  await utimes(old, new Date(0), new Date(0));
  await (await open()).deleteLeftOvers();
  expect(await files()).toEqual(['07a.mbtiles.part']);
});
