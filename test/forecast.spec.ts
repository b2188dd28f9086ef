import { expect, type Page, test } from '@playwright/test';
import { DAY_MS, HOUR_MS, utcDate } from '../common/utcTime';
import { chartButton, openBrivanta, openPanel, storedRecords } from './brivanta';
import type { WebApplication } from './webApplication';

let web: WebApplication;
test.beforeEach(async ({ page }) => {
  web = await openBrivanta(page, { view: { lat: 46, lng: -8, zoom: 6 } });
});

/** Draws a forecast area off the west coast of France and Spain. */
async function drawArea(page: Page, to = { x: 260, y: 830 }) {
  await chartButton(page, 'Forecast').click();
  await (await openPanel(page, 'Forecast')).getByRole('button', { name: 'Area' }).click();
  await page.getByRole('menuitem', { name: 'Draw zone on map' }).click();
  await page.mouse.move(60, 560);
  await page.mouse.down();
  await page.mouse.move(to.x, to.y, { steps: 4 });
  await page.mouse.up();
}

async function openMeteogram(page: Page) {
  await page.locator('.leaflet-container').click({ button: 'right', position: { x: 100, y: 600 } });
  await page.getByRole('menuitem', { name: 'Meteogram here' }).click();
}

const symbols = (page: Page) => page.locator('.weather-symbol');

test('the forecast of a drawn area is shown on the chart for the chosen time', async ({ page }) => {
  await drawArea(page, { x: 1200, y: 800 }); // released outside of the chart
  await expect(symbols(page).first()).toBeVisible();

  // The chart can be moved again.
  const before = await symbols(page).first().boundingBox();
  await page.mouse.move(300, 650);
  await page.mouse.down();
  await page.mouse.move(400, 650, { steps: 4 });
  await page.mouse.up();
  await expect
    .poll(async () => (await symbols(page).first().boundingBox())?.x)
    .toBeGreaterThan((before?.x ?? 0) + 50);

  await expect(page.getByText('Fetching the forecast')).toBeHidden(); // each part that arrives redraws the symbols
  await page.getByRole('slider', { name: 'Forecast time' }).fill('30'); // hours since midnight
  await symbols(page).first().hover({ force: true }); // the symbols ignore the pointer
  const tomorrow = utcDate(Date.now() + DAY_MS);
  await expect(page.getByRole('tooltip').last()).toContainText(`${tomorrow} 06:00 UTC`);
  const isChartPressed = page.evaluate(
    () => new Promise((resolve) => addEventListener('map-click-latlng', () => resolve(true))),
  );
  const places = await symbols(page).evaluateAll((elements) =>
    elements.map((each) => each.getBoundingClientRect().toJSON()),
  );
  const { x, y, width, height } = places.find((place) => place.x > 200 && place.x < 700 && place.y < 600);
  await page.mouse.click(x + width / 2, y + height / 2);
  expect(await isChartPressed).toBe(true);
});

test('when the marine service fails there is still wind, the failure is reported, and can be retried', async ({
  page,
}) => {
  web.standins.setFaults({ openMeteoMarine: { status: 503 } });
  await drawArea(page);
  await expect(symbols(page).first()).toBeVisible();
  const alerts = page.getByRole('alert');
  await expect(alerts.filter({ hasText: '1 service unavailable' })).toContainText('Open-Meteo Marine');
  await (await openPanel(page, 'Forecast')).getByRole('button', { name: 'Waves' }).first().click();
  await expect(symbols(page)).toHaveCount(0);
  await expect(alerts.filter({ hasText: 'The forecast could not be loaded' })).toBeVisible();

  web.standins.setFaults({ openMeteoMarine: null });
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(symbols(page).first()).toContainText('m');
});

test('after a restart without a network the cached forecast is shown with its age', async ({ page }) => {
  await drawArea(page);
  await (await openPanel(page, 'Forecast')).getByRole('button', { name: 'Waves' }).first().click();
  await expect(symbols(page).first()).toContainText('m');
  await expect.poll(() => storedRecords(page, 'weather', 'getAllKeys')).toContain('/waveHeight');

  web.standins.setFaults({ all: { cut: true } });
  await page.clock.setFixedTime(Date.now() + 54.5 * HOUR_MS);
  await page.reload();
  await expect(symbols(page).first()).toContainText('m');
  await expect(page.getByRole('region', { name: 'Forecast time' })).toContainText(/2\s?d old/);

  // Missing data are reported and not drawn as calm.
  await page.getByRole('slider', { name: 'Forecast time' }).fill('167'); // after the end of the cached forecast
  await expect(symbols(page)).toHaveCount(0);
  await expect(page.getByText('The forecast has no data for this time: Waves')).toBeVisible();

  await openMeteogram(page);
  await expect(page.getByRole('dialog')).toContainText(/Open-Meteo\s+2\s?d old/);
  await expect(page.getByRole('img', { name: 'Meteogram' })).toBeVisible();
});

test('a meteogram opens anywhere on the chart', async ({ page }) => {
  await openMeteogram(page);
  const chart = page.getByRole('img', { name: 'Meteogram' });
  await chart.press('ArrowRight');
  await expect(page.getByRole('dialog')).toContainText(/Wind \d+ kts.*Pressure \d{3,4} hPa/);
});
