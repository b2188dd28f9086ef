/*
 * Runs the saved-texts store on real files in a temporary folder that is new for each test. A
 * restart is played by opening the same path again, which leaves the new instance only what is on
 * the disk, while the earlier one stays open as after a kill. Crashes in mid-write are imitated by
 * appending raw bytes behind the store's back, and a full disk by a path whose folder doesn't
 * exist yet.
 */
import { appendFile, mkdir, mkdtemp, readFile, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openSavedTexts } from './savedTexts';

let folder: string;
let file: string;
const opened: ReturnType<typeof openSavedTexts>[] = [];

/** Opens the host's copy of what the page saves. Each call opens the file anew, as a restarted program does. */
function open(path = file) {
  const saved = openSavedTexts(path);
  opened.push(saved);
  return saved;
}

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'brivanta-saved-'));
  file = join(folder, 'saved.jsonl');
});
afterEach(async () => {
  // `splice(0)` also empties the list, so the next test doesn't close these again. Closing comes
  // before the removal, because it may still write refused changes into the folder.
  for (const saved of opened.splice(0)) await saved.close();
  await rm(folder, { recursive: true });
});

/**
 * Changes are numbered from 1 here, so a page that knows change 0 is sent all texts.
 */
const readAfterRestart = () => open().read(0);

test('written texts survive a kill, and removed ones stay removed', async () => {
  const saved = open();
  expect(await saved.read(0)).toEqual({ change: 0 });
  await Promise.all([
    saved.write(1, { route: 'Brest', zone: 'Ushant' }, false),
    saved.write(2, { route: 'Horta', zone: null }, false),
  ]);
  expect(await readAfterRestart()).toEqual({ change: 2, texts: { route: 'Horta', zone: null } });
  expect(await open().read(2)).toEqual({ change: 2 });
  await saved.write(3, { polar: '4' }, true); // true: removes all other texts
  // Removed keys come back as null instead of vanishing.
  expect(await readAfterRestart()).toEqual({ change: 3, texts: { polar: '4', route: null, zone: null } });
  expect((await stat(file)).mode & 0o077).toBe(0);
});

test('a half-written change is ignored, and the next one is complete', async () => {
  await open().write(1, { route: 'Brest' }, false);
  await appendFile(file, '{"change":2,"texts":{"route":"Ho');
  expect(await readAfterRestart()).toEqual({ change: 1, texts: { route: 'Brest' } });
  // This instance hasn't read the file yet, so the write first finds the end of the last complete
  // line and cuts off the rest there.
  await open().write(2, { route: 'Pico' }, false);
  expect(await readAfterRestart()).toEqual({ change: 2, texts: { route: 'Pico' } });
});

test('a page that already has the last change isn’t sent the texts, and a half-written change after it is overwritten', async () => {
  await open().write(1, { route: 'Brest' }, false);
  await open().write(2, { zone: 'Ushant' }, false);
  await appendFile(file, '{"change":3,"texts":{"route":"Ho');
  const saved = open();
  // Answered from the file's tail alone, which must still record where the last complete line
  // ends, or the next write would continue the broken one.
  expect(await saved.read(2)).toEqual({ change: 2 });
  await saved.write(3, { route: 'Pico' }, false);
  expect(await readAfterRestart()).toEqual({ change: 3, texts: { route: 'Pico', zone: 'Ushant' } });
});

test('a failed write rejects, and a later one succeeds', async () => {
  const saved = open(join(folder, 'away/saved.jsonl'));
  await expect(saved.write(1, { route: 'Brest' }, false)).rejects.toThrow();
  await mkdir(join(folder, 'away'));
  await saved.write(2, { route: 'Horta' }, false);
  expect(await saved.read(0)).toEqual({ change: 2, texts: { route: 'Horta' } });
});

test('a page that crashes with a full disk gets back what couldn’t be written, and the disk too once it has room', async () => {
  const path = join(folder, 'away/saved.jsonl');
  const saved = open(path);
  const isRefused = async (...change: Parameters<typeof saved.write>) =>
    expect(saved.write(...change)).rejects.toThrow();
  await isRefused(4, { anchor: 'dropped', route: 'Brest' }, true);
  // Joined with refused change 4 into a single change 5, which still removes all other texts.
  await isRefused(5, { route: null }, false);
  const texts = { anchor: 'dropped', route: null };
  expect(await saved.read(3)).toEqual({ change: 5, texts });
  expect(await saved.read(5)).toEqual({ change: 5 });
  await mkdir(join(folder, 'away'));
  // Closing tries the refused change once more, now that the folder exists.
  await saved.close();
  expect(await open(path).read(0)).toEqual({ change: 5, texts });
});

test('a damaged line doesn’t affect the others, and the damaged file is kept', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await open().write(1, { route: 'Brest' }, false);
  // Ends in a newline, so it counts as a complete but damaged line and isn't cut off like a
  // half-written one.
  await appendFile(file, '{"change":2,#"texts":{}}\n');
  await open().write(3, { zone: 'Ushant' }, false);
  const undamagedTexts = { change: 3, texts: { route: 'Brest', zone: 'Ushant' } };
  expect(await readAfterRestart()).toEqual(undamagedTexts);
  expect(await readFile(`${file}.damaged`, 'utf8')).toContain('#');
  expect(await readAfterRestart()).toEqual(undamagedTexts);
});

test('the file is compacted when a text changes often', async () => {
  const saved = open();
  const long = 'x'.repeat(500_000);
  // Uncompacted, this would be 15 MB. Compaction comes at 4 MB first (change 8), then at twice the
  // compacted 0.5 MB plus 4 MB, so at about 5 MB.
  for (let change = 1; change <= 30; change++)
    await saved.write(change, { route: `${change}${long}` }, false);
  expect((await stat(file)).size).toBeLessThan(6_000_000);
  expect(await readAfterRestart()).toEqual({ change: 30, texts: { route: `30${long}` } });
});
