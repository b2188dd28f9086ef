import type { Locator, Page } from '@playwright/test';
import { serveWebApplication, type WebApplication } from './webApplication';

export interface Start {
  /** What the page finds in its key-value store at the first start, by key. Texts stand as they are. */
  stored?: Record<string, unknown>;
  /** Where the chart stands. */
  view?: { lat: number; lng: number; zoom: number };
}

/** What is stored of a sailor whose one route is active. */
export const activeRoute = (
  name: string,
  places: readonly { lat: number; lng: number; name?: string }[],
) => ({
  'brivanta-saved-routes': [
    {
      id: 'r-1',
      name,
      color: '#f59e0b',
      createdAt: '',
      visible: true,
      waypoints: places.map((place, i) => ({ id: `wp-${i + 1}`, ...place })),
    },
  ],
  'brivanta-active-route': 'r-1',
});

/** What is stored of a sailor who wants the winds of each month on the chart. */
export const windRoses = { 'brivanta-overlays': { showWindRoses: true } };

/**
 * Opens the application as a sailor finds it after the first questions: a page server and the stand-ins of its own,
 * nothing stored but what the test names. Everything ends with the page.
 */
export async function openBrivanta(page: Page, { stored, view }: Start = {}): Promise<WebApplication> {
  const web = await serveWebApplication();
  page.once('close', () => void web.stop());
  const entries = { 'brivanta-onboarded': 'true', 'brivanta-map-view': view, ...stored };
  const texts = Object.entries(entries).flatMap(([key, value]) =>
    value === undefined ? [] : [[key, typeof value === 'string' ? value : JSON.stringify(value)] as const],
  );
  await page.addInitScript((known) => {
    // The script runs at every start of the page; what the sailor has changed since stays.
    for (const [key, text] of known) if (localStorage.getItem(key) === null) localStorage.setItem(key, text);
  }, texts);
  await page.goto(web.address);
  await page.locator('main').first().waitFor(); // the program loads after its page
  return web;
}

/** One of the large buttons at the chart's right edge. A panel's head can have the same name. */
export const chartButton = (page: Page, name: string) =>
  page.locator('main button[aria-pressed]').filter({ hasText: name });

/** The head of a panel over the chart, in the row at its upper left. */
export const panelHead = (page: Page, name: string) =>
  page.locator('[data-head] > [aria-expanded]').filter({ hasText: name });

/** Opens a panel over the chart, unless it is open, and returns it. It takes the place of the one before. */
export async function openPanel(page: Page, name: string): Promise<Locator> {
  const head = panelHead(page, name);
  await head.waitFor();
  if ((await head.getAttribute('aria-expanded')) === 'false') await head.click();
  return page.locator('main').getByRole('region', { name, exact: true });
}

/** Switches the forecast on if it is off, and unfolds the forecast files in its panel. */
export async function openForecastFiles(page: Page) {
  const button = chartButton(page, 'Forecast');
  if ((await button.getAttribute('aria-pressed')) === 'false') await button.click();
  const panel = await openPanel(page, 'Forecast');
  await panel.getByRole('button', { name: 'GRIB', exact: true }).click();
}

/** The weather that the active route's passage meets, in the sidebar. */
export async function openRouteWeather(page: Page): Promise<Locator> {
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Weather', exact: true }).first().click();
  await page.getByRole('button', { name: 'Route Weather', exact: true }).click();
  return page.getByRole('region', { name: 'Route Weather' });
}

/** Opens a section of the panel "Legend", and returns it. */
export async function openLegend(page: Page, name: string): Promise<Locator> {
  const legend = (await openPanel(page, 'Legend')).getByRole('region', { name });
  const title = legend.getByRole('button', { name });
  await title.waitFor();
  if ((await title.getAttribute('aria-expanded')) === 'false') await title.click();
  return legend;
}

/** Comes true once the interceptor has taken over: from then on the page opens without a network. */
export function storedForOffline(page: Page): Promise<void> {
  return page.evaluate(async () => {
    await navigator.serviceWorker.register('./sw.js');
    if (navigator.serviceWorker.controller) return;
    await new Promise((resolve) => navigator.serviceWorker.addEventListener('controllerchange', resolve));
  });
}
