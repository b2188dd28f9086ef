import { setTimeout as pause } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { findBrowser } from '../../host/platform/findBrowser.mjs';
import { serveWebApplication } from '../../test/webApplication';
import type { Figure } from '../bench';
import { DELTAS_PER_SECOND, sailing, startBoatStream } from '../boatStream';

/** How long the heap is watched: BENCH_MINUTES=10 for a whole watch. */
const MINUTES = Number(process.env.BENCH_MINUTES ?? 1);

/** The page under way: every instrument shown, the chart following the boat, close in. */
export async function underWay(): Promise<Figure[]> {
  const stream = await startBoatStream((s) => sailing({ lat: 43.2 + 2.7e-5 * s, lng: 5.3 + 1e-5 * s }, s));
  const web = await serveWebApplication();
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
  try {
    const page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
    await page.addInitScript((endpoint) => {
      localStorage.setItem('brivanta-onboarded', 'true');
      localStorage.setItem('brivanta-instruments-visible', 'true');
      localStorage.setItem('brivanta-signalk-endpoint', endpoint);
      localStorage.setItem('brivanta-map-view', '{"lat":43.2,"lng":5.3,"zoom":16}');
    }, `http://127.0.0.1:${stream.port}`);
    await page.goto(web.address);
    await page.getByRole('button', { name: 'Overlays' }).click();
    await page.getByRole('tab', { name: 'My vessel' }).click();
    await page.getByRole('button', { name: 'Center map on vessel' }).click();
    await page.getByText('Bench', { exact: true }).waitFor();

    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Performance.enable');
    const metric = async (name: string) => {
      const { metrics } = await devTools.send('Performance.getMetrics');
      return metrics.find((one) => one.name === name)?.value ?? Number.NaN;
    };
    const heapMb = async () => {
      await devTools.send('HeapProfiler.collectGarbage');
      return (await metric('JSHeapUsedSize')) / 2 ** 20;
    };

    await pause(5000);
    const [busyBefore, from] = [await metric('TaskDuration'), performance.now()];
    await pause(20_000);
    const busy = (await metric('TaskDuration')) - busyBefore;
    const busyPercent = (100_000 * busy) / (performance.now() - from);

    const heapBefore = await heapMb();
    await pause(MINUTES * 60_000);
    const grown = (await heapMb()) - heapBefore;
    return [
      {
        what: `main thread busy at ${DELTAS_PER_SECOND} deltas a second`,
        measured: busyPercent,
        atMost: 15,
        unit: '%',
      },
      { what: `heap grown in ${MINUTES} min`, measured: grown, atMost: 1, unit: 'MB' },
    ];
  } finally {
    await browser.close();
    await web.stop();
    stream.close();
  }
}
