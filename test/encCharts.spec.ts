import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, type Page } from '@playwright/test';
import { box, writeCell } from '../host/services/enc/cellForTests';
import { expectSameAfterCrash, openPanel } from './brivanta';
import { makeHome, startDesktop } from './desktop';
import { test } from './ending';

async function openCharts(page: Page) {
  await page.getByRole('tab', { name: 'Conf', exact: true }).click();
  await page.getByRole('tab', { name: 'Charts', exact: true }).click();
}

/** Repeats `press` until the popup shows `text`: the cells are drawn one after another. */
async function openPopup(page: Page, text: string, press: () => Promise<void>) {
  const popup = page.locator('.chart-popup').last(); // an earlier one may still be fading out
  await expect(async () => {
    await press();
    await expect(popup).toContainText(text, { timeout: 2000 });
  }).toPass();
  return popup;
}

/** Clicks on the chart until its popup shows `text`. */
const pressChart = (page: Page, text: string) => openPopup(page, text, () => page.mouse.click(380, 440));

test('imported ENC cells become a chart whose popups show restricted areas and lights, also after a restart', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'my cells '));
  const cell = join(folder, 'XX5HARBR.000');
  // S-57 codes: RESTRN 7 is "entry prohibited", COLOUR 3 red, and LITCHR 2 a flashing light.
  await writeCell(cell, 12_000, [
    { s57: 'M_COVR', shape: box(-8.03, 46.98, -7.97, 47.02), attributes: { CATCOV: 1 } },
    { s57: 'DEPARE', shape: box(-8.03, 46.98, -7.97, 47.02), attributes: { DRVAL1: 6, DRVAL2: 12 } },
    {
      s57: 'RESARE',
      shape: box(-8.03, 46.98, -7.97, 47.02),
      attributes: { OBJNAM: 'Navy <b>pier</b>', RESTRN: ['7'] },
    },
    { s57: 'BOYLAT', shape: [-8, 47], attributes: { OBJNAM: 'Bay 2', CATLAM: 2, COLOUR: ['3'] } },
    { s57: 'LIGHTS', shape: [-8, 47], attributes: { COLOUR: ['3'], LITCHR: 2, SIGPER: 4, VALNMR: 5 } },
  ]);
  const home = await makeHome();
  const stored = { 'brivanta-overlays': { showWindRoses: false } };
  const { page, quit } = await startDesktop({ home, stored });
  await openCharts(page);
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Add cells' }).click();
  await (await chooser).setFiles(cell);
  await expect(page.getByText('Converted Charts (1)')).toBeVisible();
  await pressChart(page, 'Navy <b>pier</b>');

  await page.keyboard.press('Escape');
  await expect(page.locator('.chart-popup')).toHaveCount(0);
  await expect(page.getByText('unknown in the hatched waters')).toBeVisible();
  await expectSameAfterCrash(page);

  // A coarser chart that comes later must not cover it.
  const coarse = join(folder, 'XX1OCEAN.000');
  await writeCell(coarse, 1_000_000, [
    { s57: 'M_COVR', shape: box(-8.5, 46.5, -7.5, 47.5), attributes: { CATCOV: 1 } },
    { s57: 'DEPARE', shape: box(-8.5, 46.5, -7.5, 47.5), attributes: { DRVAL1: 100, DRVAL2: 200 } },
    { s57: 'RESARE', shape: box(-8.5, 46.5, -7.5, 47.5), attributes: { OBJNAM: 'Ocean' } },
  ]);
  const second = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Add cells' }).click();
  await (await second).setFiles(coarse);
  await expect(page.getByText('Converted Charts (2)')).toBeVisible();
  await expect(page.locator('.leaflet-control-attribution')).toContainText('XX1OCEAN'); // the view has moved there
  // A popup that opens before the harbour's cell is drawn can move the chart away from it, so each try goes there again.
  await openPopup(page, 'Navy <b>pier</b>', async () => {
    await page.getByRole('button', { name: 'Go to XX5HARBR' }).click();
    await expect(page.locator('.zoom-control output')).toHaveText('13');
    await page.waitForTimeout(3000); // a click would stop the chart's animation, whose end can't be detected
    await page.mouse.click(380, 440);
  });
  await expect(page.getByText(/Chart: 1:1,000,000, enlarged 2\d times: too coarse/)).toBeVisible();
  await page.getByRole('button', { name: 'Hide XX1OCEAN' }).click();
  await expect(page.getByText('unknown in the hatched waters')).toBeVisible();
  await page.getByRole('button', { name: 'Show XX1OCEAN' }).click();
  await page.waitForFunction(() => localStorage.getItem('brivanta-map-view')?.includes('"zoom":13'));
  await quit();

  const again = await startDesktop({ home });
  const popup = await pressChart(again.page, 'entry prohibited');
  await expect(popup).not.toContainText('Ocean');
  await again.page.getByText('FR', { exact: true }).click();
  await expect(popup).toContainText('Zone réglementée');
  await expect(popup).toContainText('entrée interdite');

  await openPanel(again.page, 'Calques');
  await again.page.getByPlaceholder('Chercher').fill('Balisage');
  await again.page.getByRole('switch', { name: 'Balisage' }).press('Space');
  await again.page.getByRole('button', { name: 'Agrandir' }).click();
  await openPopup(again.page, 'à éclats rouge 4 s 5M', () => again.page.getByLabel('Bay 2').press('Enter'));
  await rm(folder, { recursive: true });
});
