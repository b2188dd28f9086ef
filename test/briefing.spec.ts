import { expect, type Page, test } from '@playwright/test';
import { openBrivanta, roundBrittany, storedForOffline } from './brivanta';

test.use({ serviceWorkers: 'allow' });

async function openBriefing(page: Page) {
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tablist', { name: 'Routes' }).getByRole('tab', { name: 'Briefing' }).click();
  return page.getByRole('tabpanel').last();
}

test('after "Prepare offline mode" the briefing has its weather and harbours of refuge without a network, and ticked boxes stay ticked', async ({
  page,
}) => {
  const web = await openBrivanta(page, { view: { lat: 48, lng: -4.7, zoom: 8 }, stored: roundBrittany });
  await storedForOffline(page);
  for (const name of ['Conf', 'Offline']) await page.getByRole('tab', { name }).click();
  await page.getByRole('button', { name: 'Prepare offline mode' }).click();
  await expect(page.getByRole('region', { name: 'Round Brittany' })).toContainText('Ready for offline');
  const briefing = await openBriefing(page);
  await briefing.getByText('Safety', { exact: true }).click();
  await briefing.getByRole('checkbox', { name: 'Flares in date' }).click();
  await web.stop();

  await page.reload();
  await openBriefing(page);
  await expect(briefing.getByText(/^Strongest wind that you meet: \d+ kts/)).toBeVisible();
  await expect(briefing.getByRole('button', { name: /^Port Vauban/ })).toContainText('NM'); // fetched from OpenStreetMap
  await expect(briefing.getByRole('button', { name: /^Camaret/ })).toBeVisible(); // built in
  await briefing.getByText('Safety', { exact: true }).click();
  await expect(briefing.getByRole('checkbox', { name: 'Flares in date' })).toBeChecked();
});

test('without any forecast the briefing recommends to wait and says why, on paper too', async ({ page }) => {
  const web = await openBrivanta(page, { stored: roundBrittany });
  web.standins.setFaults({ all: { status: 503 } });
  const briefing = await openBriefing(page);
  const verdict = briefing.getByRole('alert').filter({ hasText: 'No weather known for this departure' });
  await expect(verdict).toContainText('WAIT');
  await expect(briefing).not.toContainText(/\bGO\b|Favou?rable/);
  await page.evaluate(() => {
    window.print = () => {}; // the printed document stays in the page until the dialog is closed
  });
  await briefing.getByRole('button', { name: 'Print / PDF' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Print' }).click();
  const paper = page.locator('article.printed');
  await expect(paper).toContainText('WAITNo weather known for this departure');
  await expect(paper).toContainText('No forecast');
  await expect(paper).not.toContainText(/\bGO\b|Favou?rable/);
  await expect(paper).not.toContainText('No refuge is known'); // also while the harbours are still being looked for
});
