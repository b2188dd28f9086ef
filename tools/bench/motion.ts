import { setTimeout as pause } from 'node:timers/promises';
import { chromium, type Page } from '@playwright/test';
import { findBrowser } from '../../host/platform/findBrowser.mjs';
import { serveWebApplication } from '../../test/webApplication';
import type { Figure } from '../bench';
import { sum, tasksDuring } from '../mainThread';

const WATCHED_S = 5;

const framesASecond = (page: Page) =>
  page.evaluate(
    (seconds) =>
      new Promise<number>((resolve) => {
        const began = performance.now();
        let frames = 0;
        const count = (now: number) => {
          frames++;
          if (now - began < 1000 * seconds) requestAnimationFrame(count);
          else resolve((1000 * frames) / (now - began));
        };
        requestAnimationFrame(count);
      }),
    WATCHED_S,
  );

/** The browser draws without a graphics card here. */
export async function particles(): Promise<Figure[]> {
  const web = await serveWebApplication();
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
  const figures: Figure[] = [];
  try {
    for (const [what, style] of Object.entries({
      'nothing in motion': 'barbs',
      '1,500 particles with trails': 'particles',
      '8,000 particles': 'windgl',
    })) {
      const page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
      await page.addInitScript((chosen) => {
        localStorage.setItem('brivanta-onboarded', 'true');
        localStorage.setItem('brivanta-overlays', '{"showForecast":true,"showWindRoses":false}');
        localStorage.setItem('brivanta-wind-styles', JSON.stringify([chosen]));
        localStorage.setItem('brivanta-map-view', '{"lat":45,"lng":-35,"zoom":4}');
      }, style);
      await page.goto(web.address);
      if (style !== 'barbs') await page.locator('.chart-canvas:visible').first().waitFor();
      await pause(8000); // a start still has much to do
      const rate = await framesASecond(page);
      const tasks = await tasksDuring(browser, page, () => pause(1000 * WATCHED_S));
      await page.close();
      const work = sum(tasks) / WATCHED_S;
      figures.push(
        { what: `${what}: frames`, measured: rate, atLeast: 55, unit: 'a second' },
        { what: `${what}: the page's work`, measured: work, atMost: 160, unit: 'ms a second' },
      );
    }
    return figures;
  } finally {
    await browser.close();
    await web.stop();
  }
}
