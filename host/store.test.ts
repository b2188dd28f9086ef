/*
 * Tests the settings against real files. Each test gets its own temporary folder, and opening the
 * same folder a second time stands for the next start of the program.
 */
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openSettings } from './store';

let folder = '';
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'store-'));
});
afterEach(() => rm(folder, { recursive: true }));

test('settings are kept across starts, and missing ones have default values', async () => {
  const settings = await openSettings(folder);
  expect(settings.get('windowBounds')).toEqual({ width: 1400, height: 900 });
  // Both calls change the settings in memory before either write ends, so neither key is lost.
  await Promise.all([settings.set('llm.contextSize', 4096), settings.set('windowBounds.x', 12)]);
  const next = await openSettings(folder);
  expect(next.get('llm')).toEqual({ modelPath: '', contextSize: 4096, gpuLayers: -1 });
  // Only `x` was stored; width and height come from the defaults by the deep merge.
  expect(next.get('windowBounds')).toEqual({ x: 12, width: 1400, height: 900 });
  // `toString` is a property of every object, but no setting.
  expect([next.get('llm.none', 7), next.get('llm.none'), next.get('toString')]).toEqual([
    7,
    undefined,
    undefined,
  ]);
});

test('a damaged settings file is renamed, and the program starts with defaults', async () => {
  // JSON cut off in the middle, as after an interrupted write.
  await writeFile(join(folder, 'brivanta-config.json'), '{"llm": {"modelPath": "/my/mod');
  const settings = await openSettings(folder);
  expect(settings.get('llm.modelPath')).toBe('');
  await settings.set('llm.gpuLayers', 0);
  // The new file stands beside the renamed one, and no temporary file is left.
  expect((await readdir(folder)).sort()).toEqual(['brivanta-config.json', 'brivanta-config.json.damaged']);
  expect(await readFile(join(folder, 'brivanta-config.json.damaged'), 'utf8')).toContain('/my/mod');
});
