import { expect } from '@playwright/test';
import { startDesktop } from './desktop';
import { test } from './ending';

test('without a network the Strait of Gibraltar tells when to pass, and a press on it shows the tide', async () => {
  const { page } = await startDesktop();
  await page.evaluate(() => localStorage.setItem('brivanta-onboarded', 'true'));
  await page.reload();
  await page.getByRole('button', { name: 'Overlays' }).click();
  await page.getByRole('tab', { name: 'Currents' }).click();
  await page.getByRole('switch', { name: 'Tide Heights' }).press('Space');
  await page.getByRole('switch', { name: 'Strait of Gibraltar' }).press('Space');

  const strait = page.getByRole('region', { name: 'Strait of Gibraltar' });
  await expect(strait.getByText('HW Tarifa')).toBeVisible({ timeout: 200_000 }); // the tide service has started
  await expect(strait).toContainText(/Eastbound \(Atl→Med\)\d\d:\d\d → \d\d:\d\d/);

  await page.getByRole('region', { name: 'Overlays' }).getByRole('button', { name: 'Close' }).click();
  const heights = page.getByRole('region', { name: 'Tide Heights' });
  await expect(heights).toContainText(/\dm — \d/); // the chart has arrived and come to rest
  await page.mouse.click(330, 370);
  const curve = page.getByRole('dialog', { name: 'Tide curve' });
  await expect(curve).toContainText(/Algeciras|Tarifa|Gibraltar|Ceuta/);
  await expect(curve).toContainText('Heights above LAT');
});
