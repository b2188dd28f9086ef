import { expect, type Page, test } from '@playwright/test';
import { activeRoute, openBrivanta } from './brivanta';

/** A sailor for whom any wind is too much. */
const limits = { windSpeedWarn: 1, windSpeedDanger: 2 };
const stored = {
  ...activeRoute('West', [
    { lat: 47.5, lng: -28 },
    { lat: 48.2, lng: -30 },
  ]),
  'brivanta-alert-thresholds': limits,
};

const watchButton = (page: Page) => page.getByRole('button', { name: /^Route weather watch/ });

test('a danger is notified once, and a cut network doesn’t end it', async ({ page }) => {
  await page.clock.install();
  await page.addInitScript(() => {
    const told: string[] = [];
    class Notification {
      static permission = 'granted';
      constructor(_: string, { body = '' }: NotificationOptions) {
        told.push(body);
      }
    }
    Object.assign(window, { Notification, told });
  });
  const told = () => page.evaluate(() => (window as unknown as { told: string[] }).told);
  const { standins } = await openBrivanta(page, { stored });
  await watchButton(page).click();
  const alert = page
    .getByText(/^WPT 1, .* UTC: Wind [\d.]+ kts/)
    .or(page.getByText(/^WPT 1 → WPT 2, .* UTC: Wind [\d.]+ kts/))
    .first();
  await expect(alert).toBeVisible();
  expect(await told()).toEqual([expect.stringMatching(/UTC: Wind [\d.]+ kts \(>2\)/)]);

  standins.setFaults({ all: { status: 503 } });
  await page.clock.fastForward('25:00:00');
  await expect(page.getByText('no forecast of today for WPT 1 → 2')).toBeVisible();
  await expect(alert).toBeVisible();
  expect(await told()).toHaveLength(1);

  await watchButton(page).click();
  await expect(alert).toBeHidden();
});

test('without a forecast nothing reads as clear', async ({ page }) => {
  const { standins } = await openBrivanta(page, { stored });
  standins.setFaults({ all: { status: 503 } });
  const clear = page.getByText(/all clear|nothing reaches|no sudden change|excellent/i);
  await page.getByRole('tab', { name: 'Intelligence' }).click();
  await expect(page.getByText('No forecast came for this area')).toBeVisible();
  await expect(clear).toHaveCount(0);
  await watchButton(page).click();
  await expect(page.getByText(/no forecast of today for WPT 1 → 2/)).toBeVisible();
  await page.getByRole('tab', { name: 'Stats' }).click();
  await page.getByRole('tablist', { name: 'Stats' }).getByRole('tab', { name: 'Weather' }).click();
  await expect(page.getByText('No forecast came for this route')).toBeVisible();
  await expect(clear).toHaveCount(0);
});
