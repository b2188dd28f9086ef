import { mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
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
  charts.objects('bay')?.destroy();

  await charts.remove('bay');
  await writeFile(`${charts.pathOf('killed')}.part-journal`, '');
  await charts.deleteRemoved();
  expect(await readdir(charts.folder)).toEqual([]);
  await rm(folder, { recursive: true });
});

test('a chart that was replaced can be taken back, with its objects', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'converted-'));
  const charts = new ConvertedCharts(folder);
  const objects = join(folder, 'bay.objects.json');
  const write = async (text: string) => {
    for (const path of [charts.pathOf('bay'), objects]) {
      await writeFile(`${path}.part`, text);
      await rename(`${path}.part`, path); // as the converter does
    }
  };
  await write('newer');
  await charts.keepBeside('bay');
  await write('older');
  expect(await charts.takeBack('bay')).toBe(true);
  expect([await readFile(charts.pathOf('bay'), 'utf8'), await readFile(objects, 'utf8')]).toEqual([
    'newer',
    'newer',
  ]);
  expect(await charts.takeBack('bay')).toBe(false);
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
