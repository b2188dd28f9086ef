import { expect, type Page, test } from '@playwright/test';
import { forecastQuery } from '../common/pointForecastRequests';
import { openBrivanta } from './brivanta';

/** The first visit lasts until the interceptor has taken over. */
async function visit(page: Page) {
  const web = await openBrivanta(page);
  await page.evaluate(async () => {
    await navigator.serviceWorker.register('./sw.js');
    if (navigator.serviceWorker.controller) return;
    await new Promise((resolve) => navigator.serviceWorker.addEventListener('controllerchange', resolve));
  });
  return web;
}

const ask = (page: Page, address: string) =>
  page.evaluate(async (url) => {
    const answer = await fetch(url);
    const cachedAt = answer.headers.get('sw-cached-at');
    return { status: answer.status, cachedAt: cachedAt && Number(cachedAt), body: await answer.json() };
  }, address);

test('after one visit the application opens without a network, with its forecast and how old it is', async ({
  page,
}) => {
  const web = await visit(page);
  const forecast = `${web.standins.services.openMeteo?.url}/v1/forecast${forecastQuery(47, -8)}`;
  const before = Date.now();
  const fresh = await ask(page, forecast);
  expect(fresh).toMatchObject({ status: 200, cachedAt: null });
  await web.stop();

  await page.reload();
  await expect(page.locator('.leaflet-container')).toBeVisible();
  const stored = await ask(page, forecast);
  expect(stored.body).toEqual(fresh.body);
  expect(stored.cachedAt).toBeGreaterThanOrEqual(before);
  expect(await ask(page, forecast.replace('latitude=47', 'latitude=20'))).toMatchObject({
    status: 503,
    body: { error: 'Offline' },
  });
});
