import { chromium, type Page } from '@playwright/test';
import { findBrowser } from '../../host/platform/findBrowser.mjs';
import { serveWebApplication } from '../../test/webApplication';
import type { Figure } from '../bench';
import { PAN_STEPS, pan, sum, tasksDuring, zoom } from '../mainThread';

/** A route that winds through the Atlantic off Europe. */
function winding(number: number, count: number) {
  const waypoints = Array.from({ length: count }, (_, i) => ({
    id: `wp-${number}-${i}`,
    lat: 38 + 10 * (i / count) + Math.sin(i / 5 + number),
    lng: -22 + (number % 10) + Math.cos(i / 7 + number),
    name: `Mark ${i + 1}`,
  }));
  return {
    id: `r-${number}`,
    name: `Passage ${number}`,
    color: '#f59e0b',
    createdAt: '',
    visible: true,
    waypoints,
  };
}

async function withRoutes<T>(routes: readonly object[], measure: (page: Page) => Promise<T>): Promise<T> {
  const web = await serveWebApplication();
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
  try {
    const page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
    await page.addInitScript((saved) => {
      localStorage.setItem('brivanta-onboarded', 'true');
      localStorage.setItem('brivanta-saved-routes', saved);
      localStorage.setItem('brivanta-active-route', 'r-0');
      localStorage.setItem('brivanta-map-view', '{"lat":43,"lng":-18,"zoom":6}');
    }, JSON.stringify(routes));
    await page.goto(web.address);
    await page.getByRole('tab', { name: 'Routes' }).click();
    await page.getByRole('button', { name: /^Passage 0/ }).waitFor();
    await page.getByRole('button', { name: 'WPT 1', exact: true }).waitFor();
    return await measure(page);
  } finally {
    await browser.close();
    await web.stop();
  }
}

/** A drag and a zoom of the chart beside the open Routes tab. */
export async function chartWithRoutes(): Promise<Figure[]> {
  const measure = (what: string) => async (page: Page) => {
    const browser = page.context().browser();
    if (!browser) throw new Error('The browser is gone');
    await pan(page, 700); // the first pictures take longer
    const panned = await tasksDuring(browser, page, () => pan(page, 700));
    const zoomed = await tasksDuring(browser, page, () => zoom(page, 400));
    return [
      { what: `${what}: a frame of a drag`, measured: sum(panned) / PAN_STEPS, atMost: 20, unit: 'ms' },
      { what: `${what}: longest task of a drag`, measured: Math.max(...panned), atMost: 50, unit: 'ms' },
      { what: `${what}: longest task of a zoom`, measured: Math.max(...zoomed), atMost: 50, unit: 'ms' },
    ];
  };
  const fifty = Array.from({ length: 50 }, (_, i) => winding(i, 10));
  return [
    ...(await withRoutes(fifty, measure('50 routes'))),
    ...(await withRoutes([winding(0, 500)], measure('500 waypoints'))),
  ];
}
