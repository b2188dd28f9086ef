import { expect, type Locator, type Page, test } from '@playwright/test';
import { chartButton, openBrivanta, openPanel, panelHead } from './brivanta';

const box = async (element: Locator) => (await element.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };

async function drag(page: Page, element: Locator, dx: number, dy: number) {
  const { x, y, height } = await box(element);
  await page.mouse.move(x + 20, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + 20 + dx, y + height / 2 + dy, { steps: 4 });
  await page.mouse.up();
}

test('only one panel is open at a time unless one was dragged out, and a folded panel keeps the text typed in it', async ({
  page,
}) => {
  await openBrivanta(page, { stored: { 'brivanta-overlays': { showBarriers: true, showSeaMarks: true } } });
  const zones = page.getByRole('region', { name: 'Forbidden zones' });
  await expect(panelHead(page, 'Forbidden zones')).toBeVisible();
  await expect(zones).toBeHidden(); // only a click opens it

  await chartButton(page, 'Go to').click();
  const goTo = page.getByRole('region', { name: 'Go to' });
  await goTo.getByRole('textbox', { name: 'Coordinates' }).fill('48');
  const place = await box(goTo);
  await openPanel(page, 'Forbidden zones');
  await expect(goTo).toBeHidden();
  expect(await box(zones)).toMatchObject({ x: place.x, y: place.y });

  await drag(page, panelHead(page, 'Forbidden zones'), 100, 400);
  const draggedTo = await box(zones);
  expect(draggedTo.y).toBeGreaterThan(place.y + 300);
  await openPanel(page, 'Go to');
  await expect(goTo.getByRole('textbox', { name: 'Coordinates' })).toHaveValue('48');
  expect(await box(zones)).toEqual(draggedTo);

  await page.setViewportSize({ width: 1024, height: 700 });
  await expect.poll(async () => (await box(zones)).y + draggedTo.height).toBeLessThan(700);
  await zones.getByRole('button', { name: 'Close' }).click();
  await expect(panelHead(page, 'Forbidden zones')).toBeHidden();
});

test('a double click on a panel’s head or the theme button counts as a single click', async ({ page }) => {
  await openBrivanta(page);
  await panelHead(page, 'Overlays').dblclick();
  await page.getByRole('button', { name: 'Light mode' }).dblclick();
  await expect(page.getByRole('button', { name: 'Dark mode' })).toBeVisible();
  await expect(panelHead(page, 'Overlays')).toHaveAttribute('aria-expanded', 'true');
});

test('ten panel heads fit into one line of a small window as icons with tooltips', async ({ page }) => {
  await page.setViewportSize({ width: 1024, height: 700 });
  const switches = [
    'Barriers',
    'SeaMarks',
    'Forecast',
    'Satellite',
    'GribEstimate',
    'Isobars',
    'SplitScreen',
  ];
  const on = Object.fromEntries(switches.map((name) => [`show${name}`, true]));
  await openBrivanta(page, { stored: { 'brivanta-overlays': { ...on, showWindRoses: false } } });
  await page.getByRole('button', { name: 'Toggle anchor alarm' }).click();
  await chartButton(page, 'Go to').click();
  await chartButton(page, 'Measure').click();
  await expect(panelHead(page, '')).toHaveCount(10);
  const tops = () =>
    panelHead(page, '').evaluateAll((heads) => heads.map((head) => head.getBoundingClientRect().top));
  await expect.poll(async () => new Set(await tops()).size).toBe(1);

  await panelHead(page, 'Satellite').focus();
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('tooltip')).toHaveText('Satellite');
});

test('Tab leads from a panel’s head into the panel, and each Escape closes one thing', async ({ page }) => {
  await openBrivanta(page);
  await chartButton(page, 'Measure').click();
  const head = panelHead(page, 'Overlays');
  await head.press('Enter');
  const overlays = page.getByRole('region', { name: 'Overlays' });
  await expect(overlays.getByRole('searchbox')).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(overlays.locator(':focus')).toHaveCount(1);
  await page.keyboard.press('Escape');
  await expect(overlays).toBeHidden();
  await expect(head).toBeFocused();
  await expect(page.locator('[data-tool=measure]')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.locator('[data-tool=measure]')).toBeHidden();
});
