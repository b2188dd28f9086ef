import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect } from '@playwright/test';
import { DAY_MS } from '../common/utcTime';
import { startStandins } from '../tools/standins/server';
import { openLegend } from './brivanta';
import { makeHome, startDesktop } from './desktop';
import { test } from './ending';

test('where nobody publishes climate files, El Niño and heatwaves come from NOAA, and stay without a network', async () => {
  const home = await makeHome();
  const services = join(home.folder, 'services.json');
  const standins = await startStandins();
  await writeFile(services, JSON.stringify({ ...standins.services, climateData: { url: '' } }));
  const env = { BRIVANTA_SERVICES: services };
  const look = async (isFirst: boolean) => {
    const { page, quit } = await startDesktop({ home, env });
    if (isFirst) {
      await page.evaluate(() => {
        localStorage.setItem('brivanta-onboarded', 'true');
        localStorage.setItem(
          'brivanta-overlays',
          JSON.stringify({ showMHW: true, showClimateIndices: true }),
        );
      });
      await page.reload();
    }
    await expect(await openLegend(page, 'Climate indices')).toContainText('El Niño');
    const observed = new Date(Date.now() - 2 * DAY_MS).getUTCDate();
    await expect(await openLegend(page, 'Marine Heatwaves')).toContainText(
      new RegExp(`Observed \\w+ ${observed} `),
    );
    await quit();
  };
  await look(true);
  await standins.close();
  await look(false);
});
