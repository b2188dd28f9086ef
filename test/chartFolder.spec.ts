import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from '@photostructure/sqlite';
import { expect } from '@playwright/test';
import { makeHome, startDesktop } from './desktop';
import { test } from './ending';

test('the charts of a chosen folder are linked, and served again after a restart', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'my charts '));
  await mkdir(join(folder, 'brittany'));
  const chart = new DatabaseSync(join(folder, 'brittany', 'Ushant.mbtiles'));
  chart.exec(
    'CREATE TABLE tiles (zoom_level INTEGER, tile_column INTEGER, tile_row INTEGER, tile_data BLOB)',
  );
  chart.close();

  const home = await makeHome();
  const first = await startDesktop({ home });
  const chooser = first.page.waitForEvent('filechooser');
  const scanResult = first.page.evaluate(() => window.desktopBridge?.tileServer.scanFolder());
  await (await chooser).setFiles(folder);
  expect(await scanResult).toMatchObject({ root: folder, scanned: 1, charts: [{ chart: { id: 'Ushant' } }] });
  await first.quit();

  const second = await startDesktop({ home });
  await expect
    .poll(() => second.page.evaluate(() => window.desktopBridge?.tileServer.getMountedCharts()))
    .toMatchObject([{ id: 'Ushant' }]);
  await rm(folder, { recursive: true });
});
