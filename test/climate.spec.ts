import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect } from '@playwright/test';
import { DAY_MS } from '../common/utcTime';
import { startStandins } from '../tools/standins/server';
import { openLegend, openPanel } from './brivanta';
import { makeHome, startDesktop } from './desktop';
import { test } from './ending';

test('without published climate files the program loads El Niño, heatwaves and the seasonal forecast itself, and keeps them offline', async () => {
  const home = await makeHome();
  const services = join(home.folder, 'services.json');
  const standins = await startStandins();
  await writeFile(services, JSON.stringify({ ...standins.services, climateData: { url: '' } }));
  const env = { BRIVANTA_SERVICES: services };
  const overlays = { showMHW: true, showClimateIndices: true, showSeasonal: true };
  const startAndCheck = async (stored?: Record<string, unknown>) => {
    const { page, quit } = await startDesktop({ home, env, stored });
    await expect(await openLegend(page, 'Climate indices')).toContainText('El Niño');
    const observed = new Date(Date.now() - 2 * DAY_MS).getUTCDate();
    await expect(await openLegend(page, 'Marine Heatwaves')).toContainText(
      new RegExp(`Observed \\w+ ${observed} `),
    );
    const seasonal = await openPanel(page, 'Seasonal Forecast');
    await expect(seasonal).toContainText(/Issued \w+ \d{4}, the newest/);
    const next = new Date();
    next.setUTCMonth(next.getUTCMonth() + 1, 1);
    const month = next.toLocaleString('en', { month: 'long', timeZone: 'UTC' });
    await expect(seasonal.getByRole('tab', { name: month })).toHaveAttribute('aria-selected', 'true');
    await quit();
  };
  await startAndCheck({ 'brivanta-overlays': overlays });
  await standins.close();
  await startAndCheck();
});
