import { expect, type Page, test } from '@playwright/test';
import { HOUR_MS } from '../common/utcTime';
import { activeRoute, openBrivanta, storedForOffline } from './brivanta';

test.use({ serviceWorkers: 'allow' });

/** The time from one flood to the next at the stations of the stand-in. */
const TIDE_MS = 4 * 186.3 * 60_000;

/** Opens the page with a route that meets the flood off New Jersey, in a north-easterly wind against it. */
async function openPassage(page: Page) {
  const passage = activeRoute('Jersey Shore', [
    { lat: 39.95, lng: -73.93, name: 'Barnegat' },
    { lat: 40.28, lng: -73.87, name: 'Sea Bright' },
  ]);
  const departureMs = Math.ceil((Date.now() + HOUR_MS) / TIDE_MS) * TIDE_MS;
  const routes = passage['brivanta-saved-routes'].map((route) => ({
    ...route,
    plan: { departureMs, speedKn: 6 },
  }));
  const web = await openBrivanta(page, {
    view: { lat: 40.1, lng: -73.9, zoom: 9 },
    stored: { ...passage, 'brivanta-saved-routes': routes, 'brivanta-selected-polar': '0' },
  });
  const weather = [
    { values: { windKn: 16, gustKn: 19, windFromDeg: 45, pressureHpa: 1018, waveM: 2.8, waveS: 9 } },
  ];
  web.standins.setFaults({ openMeteo: { weather }, openMeteoMarine: { weather } });
  return web;
}

test('after "Prepare offline mode" the briefing knows the tidal streams without a network', async ({
  page,
}) => {
  const web = await openPassage(page);
  await storedForOffline(page);
  for (const name of ['Conf', 'Offline']) await page.getByRole('tab', { name }).click();
  await page.getByRole('button', { name: 'Prepare offline mode' }).click();
  await expect(page.getByRole('region', { name: 'Jersey Shore' })).toContainText('Ready for offline');
  await web.stop();
  await page.reload();
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tablist', { name: 'Routes' }).getByRole('tab', { name: 'Briefing' }).click();
  const verdict = page.getByRole('status').filter({ hasText: 'Departure' });
  await expect(verdict).toContainText('CAUTIONWind against current');
});
