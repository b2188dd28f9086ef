import { expect, type Page, test } from '@playwright/test';
import { activeRoute, openBrivanta, storedForOffline } from './brivanta';

test.use({ serviceWorkers: 'allow' });

const passage = activeRoute('Biscay', [
  { lat: 47.7, lng: -4.45, name: 'Penmarch' },
  { lat: 47.4, lng: -4.85, name: 'Biscay' },
]);

const chart = (page: Page) => page.locator('canvas.leaflet-tile');

test('after "Prepare offline mode" a route has its charts, forecast and routing without a network', async ({
  page,
}) => {
  const web = await openBrivanta(page, {
    view: { lat: 47.7, lng: -4.45, zoom: 6 },
    stored: { ...passage, 'brivanta-selected-polar': '0' },
  });
  await storedForOffline(page);
  for (const name of ['Conf', 'Offline']) await page.getByRole('tab', { name }).click();
  const route = page.getByRole('region', { name: 'Biscay' });
  await expect(route).toContainText('Incomplete coverage');
  await page.getByRole('button', { name: 'Prepare offline mode' }).click();
  await expect(route).toContainText('Ready for offline');
  await web.stop();

  await page.evaluate(() => localStorage.setItem('brivanta-overlays', '{"showIsobars":true}'));
  await page.reload();
  await expect(page.getByText(/^Isobars: .* old$/)).toBeVisible(); // from the route's forecast
  for (let zoom = 6; zoom <= 14; zoom++) {
    await expect(page.locator('.zoom-control output')).toHaveText(String(zoom));
    await expect(chart(page).and(page.locator('.leaflet-tile-loaded')).first()).toBeVisible();
    // From zoom 9 on the high seas have no tiles.
    if (zoom < 9) await expect(chart(page).and(page.locator(':not(.leaflet-tile-loaded)'))).toHaveCount(0);
    if (zoom < 14) await page.getByRole('button', { name: 'Zoom in' }).click();
  }
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Routing' }).click();
  await page.getByRole('button', { name: 'Compute' }).click();
  await expect(page.getByRole('table').first()).toContainText('Duration');
});
