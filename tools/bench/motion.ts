import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import type { Figure } from '../bench';
import { sum, tasksDuring, withBrivanta } from '../pageBenchmarks';

const MEASURED_S = 5;

const framesASecond = (page: Page) =>
  page.evaluate(
    (seconds) =>
      new Promise<number>((resolve) => {
        const startMs = performance.now();
        let frames = 0;
        const count = (now: number) => {
          frames++;
          if (now - startMs < 1000 * seconds) requestAnimationFrame(count);
          else resolve((1000 * frames) / (now - startMs));
        };
        requestAnimationFrame(count);
      }),
    MEASURED_S,
  );

/** Benchmark of the animated wind: frame rate and load. Without a graphics card the browser draws on the CPU. */
export async function particles(): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [state, style] of Object.entries({
    'nothing in motion': 'barbs',
    '1,500 particles with trails': 'particles',
    '8,000 particles': 'windgl',
  })) {
    const stored = {
      'brivanta-overlays': { showForecast: true, showWindRoses: false },
      'brivanta-wind-styles': [style],
    };
    await withBrivanta({ stored, view: { lat: 45, lng: -35, zoom: 4 } }, async (page, browser) => {
      if (style !== 'barbs') await page.locator('.chart-canvas:visible').first().waitFor();
      await pause(8000); // the page is still busy after its start
      const rate = await framesASecond(page);
      const tasks = await tasksDuring(browser, page, () => pause(1000 * MEASURED_S));
      const work = sum(tasks) / MEASURED_S;
      figures.push(
        { label: `${state}: frames`, measured: rate, atLeast: 55, unit: 'a second' },
        { label: `${state}: CPU time of the page`, measured: work, atMost: 160, unit: 'ms a second' },
      );
    });
  }
  return figures;
}
