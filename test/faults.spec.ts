import { expect, type Page, test } from '@playwright/test';
import { launchBoat } from './boat';
import { openBrivanta, panelHead, windRoses } from './brivanta';

test.use({ serviceWorkers: 'block' }); // a test stands between the page and its files

const instrument = (page: Page, name: string) =>
  page.getByRole('region', { name: 'Instruments' }).getByRole('region', { name, exact: true });

const route = {
  id: 'r-1',
  name: 'Home',
  color: '#f59e0b',
  createdAt: '',
  visible: true,
  waypoints: [
    { id: 'wp-1', lat: 43.1, lng: 5.3, name: 'Frioul' },
    { id: 'wp-2', lat: 43, lng: 5.6, name: 'Cassis' },
  ],
};

/** Gives the page a view that throws in place of the one it asks for. */
const breakView = (page: Page, name: string) =>
  page.route(`**/assets/${name}-*.js`, (asked) =>
    asked.fulfill({
      contentType: 'text/javascript',
      body: `export const ${name} = () => { throw new Error('${name} sank'); };`,
    }),
  );

test('a layer, a panel and a tab that fail leave chart, instruments and autopilot standing', async ({
  page,
}) => {
  const boat = await launchBoat();
  for (const name of ['BarriersLayer', 'BarriersPanel', 'PassageSummary']) await breakView(page, name);
  await openBrivanta(page, {
    stored: {
      'brivanta-signalk-endpoint': boat.address,
      'brivanta-instruments-visible': 'true',
      'brivanta-saved-routes': [route],
      'brivanta-active-route': 'r-1',
      'brivanta-overlays': { showBarriers: true },
    },
    view: { lat: 43.05, lng: 5.45, zoom: 10 },
  });
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Stats' }).click();
  await panelHead(page, 'Forbidden zones').click();
  for (const name of ['BarriersPanel', 'PassageSummary'])
    await expect(page.getByRole('alert').filter({ hasText: `${name} sank` })).toBeVisible();
  await expect(page.getByText('Barriers: unavailable')).toBeVisible();

  boat.says({ 'navigation.speedOverGround': 3.2, 'steering.autopilot.state': 'standby' });
  await expect(instrument(page, 'Navigation')).toContainText('6.2');
  const pilot = instrument(page, 'Autopilot');
  await pilot.getByRole('button', { name: 'Auto' }).click();
  await pilot.getByRole('button', { name: 'Confirm' }).click();
  await expect(pilot.getByRole('img', { name: 'Carried out', exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Zoom in' }).click();
  await expect(page.locator('.zoom-control output')).toHaveText('11');
  await boat.stop();
});

test('a view whose program file did not come is there once it can be had', async ({ page }) => {
  const file = '**/assets/PassageSummary-*.js';
  await page.route(file, (asked) => asked.abort());
  await openBrivanta(page, {
    stored: { 'brivanta-saved-routes': [route], 'brivanta-active-route': 'r-1' },
  });
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Stats' }).click();
  await expect(page.getByRole('alert').filter({ hasText: 'could not be loaded' })).toBeVisible();
  await page.unroute(file);
  await page.evaluate(() => window.dispatchEvent(new Event('online')));
  await expect(page.getByText(/^Time at 6 kt/)).toBeVisible();
});

test('what a region is like stands in the interface’s language, once its file can be had', async ({
  page,
}) => {
  await page.route('**/assets/fr-*.js', (asked) => asked.abort());
  await openBrivanta(page, { view: { lat: 20, lng: -45, zoom: 4 }, stored: windRoses });
  await page.getByRole('button', { name: 'North Atlantic Trades' }).click();
  const panel = page.getByRole('tabpanel').filter({ visible: true });
  await expect(panel).toContainText('carry yachts');

  await page.getByRole('button', { name: 'Français' }).click();
  await expect(panel.getByRole('alert')).toContainText("n'a pas pu être chargé");
  await page.unroute('**/assets/fr-*.js');
  await panel.getByRole('button', { name: 'Réessayer' }).click();
  await expect(panel).toContainText('Les alizés de NE portent les voiliers vers les Caraïbes');
});

test('a window that never got through its last starts can open with nothing open, and has lost nothing', async ({
  page,
}) => {
  await openBrivanta(page);
  await page.evaluate(
    (routes) => {
      localStorage.setItem('brivanta-saved-routes', routes);
      localStorage.setItem('brivanta-active-route', 'r-1');
      localStorage.setItem('brivanta-overlays', '{"showBarriers":true}');
      // As if the page had stood still twice: leaving it now would count as a start that went well.
      window.addEventListener('pagehide', () => localStorage.setItem('brivanta-failed-starts', '2'));
    },
    JSON.stringify([route]),
  );
  await page.reload();
  await page.getByRole('button', { name: 'Start with no layer, file or route open' }).click();
  await page.getByRole('tab', { name: 'Routes' }).click();
  await expect(page.getByRole('button', { name: /^Home/ })).toHaveAttribute('aria-pressed', 'false');
  await expect(panelHead(page, 'Overlays')).toBeVisible();
  await expect(panelHead(page, 'Forbidden zones')).toBeHidden();
});

test('a window that fails is drawn again without loading the page, and offers another way when that fails too', async ({
  page,
}) => {
  await page.addInitScript(() => {
    Object.defineProperty(HTMLElement.prototype, 'lang', {
      configurable: true,
      set() {
        throw new Error('The mast came down');
      },
    });
  });
  await openBrivanta(page);
  const reload = page.getByRole('button', { name: 'Reload' });
  const withNothingOpen = page.getByRole('button', { name: 'Start with no layer, file or route open' });
  await expect(page.getByText('The mast came down')).toBeVisible();
  await expect(withNothingOpen).toBeHidden();
  await reload.click();
  await expect(withNothingOpen).toBeVisible();
});

test('a fault outside of any view is told once, however often it comes back', async ({ page }) => {
  await openBrivanta(page);
  const fail = (second: number) =>
    page.evaluate((n) => {
      setTimeout(() => {
        throw new Error(`No fix for ${n} s`);
      });
      return new Promise((resolve) => setTimeout(resolve, 50));
    }, second);
  await fail(1);
  const told = page.getByRole('status').filter({ hasText: 'No fix for 1 s' });
  await told.getByRole('button', { name: 'Close' }).click();
  await fail(2);
  await expect(page.getByText('No fix for')).toHaveCount(0);
});
