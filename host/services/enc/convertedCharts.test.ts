/*
 * Runs `ConvertedCharts` on real temporary folders and checks which files are shown after
 * removing, restoring, replacing and cleaning up. Renames go through a mocked `moveFile` whose
 * fault counters are shared by the whole module, so the replacement test sets them just before the
 * faulty call and switches them off right after. `chartIdFor` is checked on plain maps, without
 * files.
 */
import { mkdir, mkdtemp, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, test, vi } from 'vitest';
import { ConvertedCharts, chartIdFor } from './convertedCharts';

test('a chart is removed together with its objects, and can be restored until the next start', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'converted-'));
  const charts = new ConvertedCharts(join(folder, 'charts'));
  expect(await charts.list()).toEqual([]);
  await charts.ensureFolder();
  await writeFile(charts.pathOf('bay'), Buffer.alloc(1024 ** 2));
  await writeFile(join(charts.folder, 'bay.objects.json'), '{}');
  // Lies one level above the charts folder, so the null for `../secret` comes from the id check,
  // not from a missing file.
  await writeFile(join(folder, 'secret.objects.json'), '{}');
  expect(charts.objects('../secret')).toBeNull();
  const listed = await charts.list();
  expect(listed).toMatchObject([{ id: 'bay', sizeMb: 1, unread: [] }]);

  await charts.remove('bay');
  await charts.remove('bay'); // has no further effect
  expect(await charts.list()).toEqual([]);
  expect(charts.objects('bay')).toBeNull();
  await charts.restore('bay');
  // Equal including `convertedAt`, since a rename keeps the modification time.
  expect(await charts.list()).toEqual(listed);
  await text(charts.objects('bay') as Readable);

  await charts.remove('bay');
  await writeFile(`${charts.pathOf('killed')}.part-journal`, '');
  await charts.cleanUp();
  expect(await readdir(charts.folder)).toEqual([]);
  await rm(folder, { recursive: true });
});

/**
 * Makes `moveFile` fail, beginning with call number `from`, counted from 0. A locked file fails once; a killed program makes no further call,
 * which is simulated by `times` failures in a row.
 */
const failing = vi.hoisted(() => ({ from: Number.POSITIVE_INFINITY, times: 0 }));
vi.mock('../../moveFile.mjs', () => ({
  async moveFile(from: string, to: string) {
    await stat(from); // throws for a missing file, which doesn't count
    // With `from` 2, two calls pass (1, 0) and the third fails (-1); `times` then limits the
    // failures. Infinity minus 1 stays Infinity, so by default none fail.
    if (--failing.from < 0 && failing.times-- > 0) throw new Error('locked');
    await rename(from, to);
  },
}));

// The four renames of `replace` in order: old chart aside, old objects aside, new objects in, new
// chart in. Nine failures outlast these and the renames of the rollback.
test.each(
  [0, 1, 2, 3].flatMap((from) => [
    { from, times: 1, why: 'a file is locked' },
    { from, times: 9, why: 'the program is killed' },
  ]),
)(
  'a chart and its objects are replaced together or not at all, also if $why at rename $from',
  async (fault) => {
    const folder = await mkdtemp(join(tmpdir(), 'replaced-'));
    const charts = new ConvertedCharts(folder);
    const objects = join(folder, 'bay.objects.json');
    const convert = async (edition: string) => {
      // Not recursive, so this also fails if an earlier replacement has left its folder behind.
      await mkdir(charts.newFolderOf('bay'));
      for (const file of ['bay.mbtiles', 'bay.objects.json']) {
        await writeFile(join(charts.newFolderOf('bay'), file), edition);
      }
    };
    const shownEditions = () =>
      Promise.all([charts.pathOf('bay'), objects].map((path) => readFile(path, 'utf8')));
    await convert('2025');
    await charts.replace('bay');
    expect(await shownEditions()).toEqual(['2025', '2025']);

    await convert('2026');
    Object.assign(failing, fault);
    await expect(charts.replace('bay')).rejects.toThrow('locked');
    Object.assign(failing, { from: Number.POSITIVE_INFINITY });
    // After a single failure `replace` has already rolled back by itself; with repeated ones its
    // rollback can fail too, which leaves the work to the next start.
    if (fault.times > 1) await charts.cleanUp();
    expect(await shownEditions()).toEqual(['2025', '2025']);

    await convert('2026');
    await charts.replace('bay');
    await charts.cleanUp();
    expect(await shownEditions()).toEqual(['2026', '2026']);
    expect(await readdir(folder)).toHaveLength(2); // the chart and its objects
    expect(await charts.restoreReplaced('bay')).toBe(false); // `cleanUp` has deleted it

    await convert('2025');
    await charts.replace('bay');
    expect(await charts.restoreReplaced('bay')).toBe(true);
    expect(await shownEditions()).toEqual(['2026', '2026']);
    await rm(folder, { recursive: true });
  },
);

test.each([
  { why: 'all cells of the chart ENC_ROOT and a new one', cells: ['US5A', 'US5B', 'US5C'], id: 'ENC_ROOT' },
  { why: 'the cells of the chart ENC_ROOT-2', cells: ['GB5A'], id: 'ENC_ROOT-2' },
  { why: 'cells that no chart has', cells: ['FR5A'], id: 'ENC_ROOT-3' },
  {
    why: 'one of the two cells of the chart ENC_ROOT and a new one',
    cells: ['US5A', 'US5C'],
    id: 'ENC_ROOT-3',
  },
])('a file ENC_ROOT.zip with $why becomes the chart $id', ({ cells, id }) => {
  const charts = new Map([
    ['ENC_ROOT', ['US5A', 'US5B']],
    ['ENC_ROOT-2', ['GB5A']],
  ]);
  // An id is taken over if at most a tenth of its chart's cells are missing. For US5A and US5C,
  // ENC_ROOT lacks 1 of 2 (1 > 0.2) and ENC_ROOT-2 lacks 1 of 1, so the unused ENC_ROOT-3 is next.
  expect(chartIdFor(['/home/me/ENC_ROOT.zip'], cells, charts)).toBe(id);
});
