import { mkdir, mkdtemp, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, test, vi } from 'vitest';
import { ConvertedCharts, chartIdFor } from './convertedCharts';

test('a deleted chart goes with what it says of the sea, and can be had back until the next start', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'converted-'));
  const charts = new ConvertedCharts(join(folder, 'charts'));
  expect(await charts.list()).toEqual([]);
  await charts.ensureFolder();
  await writeFile(charts.pathOf('bay'), Buffer.alloc(1024 ** 2));
  await writeFile(join(charts.folder, 'bay.objects.json'), '{}');
  await writeFile(join(folder, 'secret.objects.json'), '{}');
  expect(charts.objects('../secret')).toBeNull();
  const listed = await charts.list();
  expect(listed).toMatchObject([{ id: 'bay', sizeMb: 1, unread: [] }]);

  await charts.remove('bay');
  await charts.remove('bay');
  expect(await charts.list()).toEqual([]);
  expect(charts.objects('bay')).toBeNull();
  await charts.restore('bay');
  expect(await charts.list()).toEqual(listed);
  await text(charts.objects('bay') as Readable);

  await charts.remove('bay');
  await writeFile(`${charts.pathOf('killed')}.part-journal`, '');
  await charts.deleteRemoved();
  expect(await readdir(charts.folder)).toEqual([]);
  await rm(folder, { recursive: true });
});

/** Fails from this rename on: once, as with a file that another program holds, or always, as after a kill. */
const failing = vi.hoisted(() => ({ from: Number.POSITIVE_INFINITY, times: 0 }));
vi.mock('../../moveFile.mjs', () => ({
  async moveFile(from: string, to: string) {
    await stat(from); // a missing one has no turn
    if (--failing.from < 0 && failing.times-- > 0) throw new Error('held');
    await rename(from, to);
  },
}));

test.each(
  [0, 1, 2, 3].flatMap((from) => [
    { from, times: 1, why: 'a file is held' },
    { from, times: 9, why: 'the program is killed' },
  ]),
)('when $why at rename $from of a replacement, depths and marks are of one edition', async (fault) => {
  const folder = await mkdtemp(join(tmpdir(), 'replaced-'));
  const charts = new ConvertedCharts(folder);
  const objects = join(folder, 'bay.objects.json');
  const make = async (edition: string) => {
    await mkdir(charts.madeFolderOf('bay'));
    for (const file of ['bay.mbtiles', 'bay.objects.json']) {
      await writeFile(join(charts.madeFolderOf('bay'), file), edition);
    }
  };
  const shown = () => Promise.all([charts.pathOf('bay'), objects].map((path) => readFile(path, 'utf8')));
  await make('2025');
  await charts.replace('bay');
  expect(await shown()).toEqual(['2025', '2025']);

  await make('2026');
  Object.assign(failing, fault);
  await expect(charts.replace('bay')).rejects.toThrow('held');
  Object.assign(failing, { from: Number.POSITIVE_INFINITY });
  if (fault.times > 1) await charts.deleteRemoved();
  expect(await shown()).toEqual(['2025', '2025']);

  await make('2026');
  await charts.replace('bay');
  await charts.deleteRemoved();
  expect(await shown()).toEqual(['2026', '2026']);
  expect(await readdir(folder)).toHaveLength(2);
  expect(await charts.takeBack('bay')).toBe(false); // the earlier one was deleted with the next start

  await make('2025');
  await charts.replace('bay');
  expect(await charts.takeBack('bay')).toBe(true);
  expect(await shown()).toEqual(['2026', '2026']);
  await rm(folder, { recursive: true });
});

test.each([
  { why: 'the same waters again', cells: ['US5A', 'US5B', 'US5C'], id: 'ENC_ROOT' },
  { why: 'other waters', cells: ['FR5A'], id: 'ENC_ROOT-3' },
  { why: 'only some of them', cells: ['US5A', 'US5C'], id: 'ENC_ROOT-3' },
  { why: 'the second chart’s waters again', cells: ['GB5A'], id: 'ENC_ROOT-2' },
])('an archive with $why becomes the chart $id', ({ cells, id }) => {
  const charts = new Map([
    ['ENC_ROOT', ['US5A', 'US5B']],
    ['ENC_ROOT-2', ['GB5A']],
  ]);
  expect(chartIdFor(['/home/me/ENC_ROOT.zip'], cells, charts)).toBe(id);
});
