import { expect, type Page, test } from '@playwright/test';
import { HOUR_MS } from '../common/utcTime';
import { openBrivanta, storedForOffline } from './brivanta';

test.use({ serviceWorkers: 'allow' });

const atSea = { lat: 46, lng: -8, zoom: 6 };

async function visit(page: Page) {
  const web = await openBrivanta(page, { view: atSea });
  await storedForOffline(page);
  return web;
}

async function openMeteogram(page: Page, x: number) {
  await page.locator('.leaflet-container').click({ button: 'right', position: { x, y: 600 } });
  await page.getByRole('menuitem', { name: 'Meteogram here' }).click();
}

test('after one visit the application opens without a network, with the cached forecast and its age', async ({
  page,
}) => {
  const web = await visit(page);
  await openMeteogram(page, 100);
  await expect(page.getByRole('img', { name: 'Meteogram' })).toBeVisible();
  await web.stop();

  await page.clock.setFixedTime(Date.now() + 120.5 * HOUR_MS);
  await page.reload();
  await openMeteogram(page, 100);
  await expect(page.getByRole('img', { name: 'Meteogram' })).toBeVisible();
  await expect(page.getByRole('dialog')).toContainText(/5 d old/);

  await page.keyboard.press('Escape');
  await openMeteogram(page, 400); // a place without a cached forecast
  await expect(page.getByRole('dialog').getByRole('alert')).toBeVisible();
  await expect(page.getByRole('img', { name: 'Meteogram' })).toBeHidden();

  await page.goto(`${web.address}/docs/en.html`);
  await page.getByRole('link', { name: 'First steps' }).click();
  await expect(page.getByRole('heading', { name: 'First steps' })).toBeInViewport();
});
