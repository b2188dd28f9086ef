import { setTimeout as pause } from 'node:timers/promises';
import type { Browser, Page } from '@playwright/test';
import type { Figure } from '../bench';
import { DELTAS_PER_SECOND, sailing, startBoatStream } from '../boatStream';
import { browserCpuMs, newPage, withBrivanta, withBrowser } from '../pageBenchmarks';

/** Period over which the growth of the heap is measured. BENCH_MINUTES=10 gives a more reliable figure. */
const MINUTES = Number(process.env.BENCH_MINUTES ?? 1);

/** The page with all instruments shown and the chart following the boat at a high zoom. */
export async function underWay(): Promise<Figure[]> {
  const stream = await startBoatStream((s) => sailing({ lat: 43.2 + 2.7e-5 * s, lng: 5.3 + 1e-5 * s }, s));
  const stored = {
    'brivanta-instruments-visible': 'true',
    'brivanta-signalk-endpoint': `http://127.0.0.1:${stream.port}`,
  };
  try {
    return await withBrivanta({ stored, view: { lat: 43.2, lng: 5.3, zoom: 16 } }, measureUnderWay);
  } finally {
    stream.close();
  }
}

/** Time after the start in which the interceptor stores the program's files. */
const SETTLES_MS = 20_000;
const WATCHED_MS = 20_000;

/**
 * The chart with a boat that moves, and no instruments. Compared with an empty page that only receives the boat's messages, because
 * a busy computer slows both.
 */
export async function positions(): Promise<Figure[]> {
  const stream = await startBoatStream((s) => sailing({ lat: 46 + 2e-4 * s, lng: -6 + 2e-4 * s }, s));
  const stored = { 'brivanta-signalk-endpoint': `http://127.0.0.1:${stream.port}` };
  const watch = (browser: Browser) => browserCpuMs(browser, () => pause(WATCHED_MS));
  try {
    const receivingMs = await withBrowser(async (browser) => {
      const page = await newPage(browser);
      await page.evaluate((port) => {
        new WebSocket(`ws://127.0.0.1:${port}`).onmessage = ({ data }) => JSON.parse(data);
      }, stream.port);
      await pause(1000);
      return watch(browser);
    });
    return await withBrivanta({ stored, view: { lat: 46, lng: -6, zoom: 7 } }, async (_, browser) => {
      await pause(SETTLES_MS);
      const workedMs = await watch(browser);
      const label = `whole browser at ${DELTAS_PER_SECOND} positions a second`;
      return [
        { label, measured: workedMs / receivingMs, atMost: 2.1, unit: 'times the work of receiving them' },
      ];
    });
  } finally {
    stream.close();
  }
}

async function measureUnderWay(page: Page): Promise<Figure[]> {
  await page.getByRole('button', { name: 'Overlays' }).click();
  await page.getByRole('tab', { name: 'My vessel' }).click();
  await page.getByRole('button', { name: 'Center map on vessel' }).click();
  await page.getByText('Bench', { exact: true }).waitFor();

  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Performance.enable');
  const readMetric = async (name: string) => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return metrics.find((metric) => metric.name === name)?.value ?? Number.NaN;
  };
  const heapMb = async () => {
    await devTools.send('HeapProfiler.collectGarbage');
    return (await readMetric('JSHeapUsedSize')) / 2 ** 20;
  };

  await pause(5000);
  const startMs = performance.now();
  const busyBeforeS = await readMetric('TaskDuration');
  await pause(20_000);
  const busyS = (await readMetric('TaskDuration')) - busyBeforeS;
  const busyPercent = (100_000 * busyS) / (performance.now() - startMs);

  const heapBeforeMb = await heapMb();
  await pause(MINUTES * 60_000);
  const grownMb = (await heapMb()) - heapBeforeMb;
  const load = `main thread busy at ${DELTAS_PER_SECOND} deltas a second`;
  return [
    { label: load, measured: busyPercent, atMost: 15, unit: '%' },
    { label: `heap grown in ${MINUTES} min`, measured: grownMb, atMost: 1, unit: 'MB' },
  ];
}
