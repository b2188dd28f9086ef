import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { chartButton, openBrivanta } from '../../test/brivanta';
import type { Figure } from '../bench';
import { sailing, startBoatStream } from '../boatStream';
import { newPage, pan, withBrowser, zoom } from '../pageBenchmarks';
import { browserUse } from '../processes';

/** Simulated hours. BENCH_HOURS=48 simulates two days. */
const HOURS = Number(process.env.BENCH_HOURS ?? 24);
/** Speed of the simulated clock: an hour of sailing takes 9 seconds. */
const FASTER = 400;
const REAL_MS_PER_HOUR = 3_600_000 / FASTER;

/**
 * Speeds up the page's clock and intervals. Runs in the page before its own code. Timeouts stay as they are, because they wait
 * for real events, such as HTTP responses.
 */
function speedUpClocks([startedAt, faster]: [number, number]) {
  const RealDate = Date;
  const now = () => Math.round(startedAt + (RealDate.now() - startedAt) * faster);
  window.Date = class extends RealDate {
    constructor(...args: []) {
      super(...(args.length > 0 ? args : ([now()] as unknown as [])));
    }
    static override now = now;
  } as DateConstructor;
  const monotonic = performance.now.bind(performance);
  performance.now = () => monotonic() * faster;
  const repeat = window.setInterval.bind(window);
  window.setInterval = ((act: () => void, ms = 0, ...rest: []) =>
    repeat(act, ms / faster, ...rest)) as typeof setInterval;
}

/** What the user does at the chart in each simulated hour. */
async function anHourAtTheChart(page: Page, hour: number) {
  await pan(page, 900);
  await zoom(page, 500);
  const follow = page.getByRole('button', { name: 'Center map on vessel' });
  if ((await follow.getAttribute('aria-pressed')) === 'false') await follow.click();
  await chartButton(page, 'Forecast').click();
  if (hour % 12 === 9) await page.getByRole('button', { name: /night mode/i }).click();
}

/**
 * Memory after a simulated day along a coast, with the chart following the boat. It is measured for whole processes, since leaks of
 * the browser don't show in the JavaScript heap.
 */
export async function aDayOfSailing(): Promise<Figure[]> {
  const startedAt = Date.now();
  const clock = () => startedAt + (Date.now() - startedAt) * FASTER;
  const stream = await startBoatStream((s) => sailing({ lat: 41.5 - 3.2e-5 * s, lng: -9.3 - 6e-6 * s }, s), {
    clock,
  });
  const stored = {
    'brivanta-instruments-visible': 'true',
    'brivanta-signalk-endpoint': `http://127.0.0.1:${stream.port}`,
  };
  return withBrowser(async (browser) => {
    const page = await newPage(browser);
    await page.addInitScript(speedUpClocks, [startedAt, FASTER] as [number, number]);
    await openBrivanta(page, { stored, view: { lat: 41.5, lng: -9.3, zoom: 12 } });
    await page.getByRole('button', { name: 'Overlays' }).click();
    await page.getByRole('tab', { name: 'My vessel' }).click();

    const devTools = await page.context().newCDPSession(page);
    const heldMb = async () => {
      const { page, graphics } = await browserUse(browser);
      return page.memoryMb + graphics.memoryMb;
    };
    /** The memory that is still in use after a garbage collection. */
    const keptMb = async () => {
      await devTools.send('HeapProfiler.collectGarbage');
      await pause(1000);
      return heldMb();
    };
    let afterAnHour = 0;
    let highestMb = 0;
    for (let hour = 1; hour <= HOURS; hour++) {
      const end = pause(REAL_MS_PER_HOUR);
      await anHourAtTheChart(page, hour);
      await end;
      highestMb = Math.max(highestMb, await heldMb());
      if (hour === 1) afterAnHour = await keptMb();
    }
    const grown = (await keptMb()) / afterAnHour;
    return [
      {
        label: `memory after ${HOURS} h, relative to that after 1 h`,
        measured: grown,
        atMost: 1.6,
        unit: 'times',
      },
      { label: 'highest memory', measured: highestMb, atMost: 1300, unit: 'MB' },
    ];
  }).finally(() => stream.close());
}
