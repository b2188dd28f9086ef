import { expect, type Page, test } from '@playwright/test';
import { serveChartKit } from './chartKit/serveChartKit';
import type { WebApplication } from './webApplication';

test.describe.configure({ mode: 'default' }); // the tests share a built page, which takes a while to build

let web: WebApplication;
test.beforeAll(async () => {
  web = await serveChartKit();
});
test.afterAll(() => web.stop());

const MIDDLE = { x: 700, y: 450 };

/** Opens the chart kit, a page with only a chart and sample places, at a view whose centre is the tested place. */
async function openChart(page: Page, view: string) {
  await page.goto(`${web.address}/?${view}`);
  await page
    .locator('.chart')
    .getByRole('button', { name: /Harbour|Light/ })
    .waitFor();
}

test('a popup stays open while the chart moves and its content changes, and adds its place to the route', async ({
  page,
}) => {
  await openChart(page, 'lat=0&lng=-179.7&zoom=9');
  await page.mouse.move(MIDDLE.x, MIDDLE.y, { steps: 2 });
  await expect(page.getByRole('tooltip')).toHaveText('East Harbour · Port0.0° N');
  await page.mouse.click(MIDDLE.x, MIDDLE.y);
  const popup = page.locator('.leaflet-popup');
  await popup.getByRole('button', { name: 'Ask again' }).click();
  await page.mouse.move(200, 700);
  await page.mouse.down();
  await page.mouse.move(500, 600, { steps: 5 });
  await page.waitForTimeout(200); // otherwise the chart glides on, on a busy computer so far that the next click misses
  await page.mouse.up();
  await popup.getByRole('button', { name: 'Add to route' }).click();
  await expect(popup).toContainText('Added to route');
  await expect(page.getByLabel('Route')).toHaveText('East Harbour');
});

test('an open popup doesn’t keep the chart from flying to another place', async ({ page }) => {
  await openChart(page, 'lat=0&lng=-179.7&zoom=12');
  await page.mouse.click(MIDDLE.x, MIDDLE.y);
  await expect(page.locator('.leaflet-popup')).toBeVisible();
  await page.getByRole('button', { name: 'Go far' }).click();
  await expect(page.getByRole('button', { name: '2 close together' })).toBeInViewport();
});

test('the popup of places at the same position steps from one to the next', async ({ page }) => {
  await openChart(page, 'lat=1&lng=179&zoom=14');
  await page.mouse.click(MIDDLE.x, MIDDLE.y);
  const popup = page.locator('.leaflet-popup');
  await expect(popup).toContainText('1 of 2 here');
  const first = await popup.locator('header').textContent();
  await popup.getByRole('button', { name: 'Next at this place' }).click();
  await expect(popup.locator('header')).not.toHaveText(first ?? '');
});

test('the keyboard reaches places, and a danger can’t be added to the route', async ({ page }) => {
  await openChart(page, 'lat=0&lng=-179.7&zoom=9');
  await page.getByRole('button', { name: 'East Harbour' }).press('ArrowLeft');
  await page.getByRole('button', { name: 'Middle Rock' }).press('Enter');
  const popup = page.locator('.leaflet-popup');
  await expect(popup).toContainText('Middle Rock · Rock');
  await expect(popup.getByRole('button', { name: 'Ask again' })).toBeVisible();
  await expect(popup.getByRole('button', { name: 'Add to route' })).toBeHidden();
  await popup.getByRole('dialog', { name: 'Middle Rock' }).press('Escape');
  await expect(popup).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Middle Rock' })).toBeFocused();
});

test('an active tool gets the clicks on places', async ({ page }) => {
  await openChart(page, 'lat=0&lng=-179.7&zoom=9');
  await page.getByRole('button', { name: 'Pick' }).click();
  await page.mouse.click(MIDDLE.x, MIDDLE.y);
  await expect(page.getByLabel('Picked')).toHaveText('1');
  await expect(page.locator('.leaflet-popup')).toHaveCount(0);
});

test.describe('on a touch screen', () => {
  test.use({ hasTouch: true });

  test('a tap on an arrow shows its tooltip, and a tap beside it hides that', async ({ page }) => {
    await page.goto(`${web.address}/?cells=15000&lat=40&lng=8&zoom=7`);
    const tooltip = page.locator('.leaflet-tooltip');
    await expect(async () => {
      await page.touchscreen.tap(MIDDLE.x, MIDDLE.y);
      await page.waitForTimeout(500); // it must stay, not only flash up
      await expect(tooltip).toHaveText(/^-?\d\.\d$/, { timeout: 100 });
    }).toPass(); // the arrows appear a moment after the chart
    await page.touchscreen.tap(MIDDLE.x + 20, MIDDLE.y);
    await expect(tooltip).toHaveCount(0);
  });
});
