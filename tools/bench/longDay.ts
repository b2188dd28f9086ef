import { setTimeout as pause } from 'node:timers/promises';
import { chromium, type Page } from '@playwright/test';
import { findBrowser } from '../../host/platform/findBrowser.mjs';
import { chartButton } from '../../test/brivanta';
import { serveWebApplication } from '../../test/webApplication';
import type { Figure } from '../bench';
import { sailing, startBoatStream } from '../boatStream';
import { pan, zoom } from '../mainThread';
import { browserUse } from '../processes';

/** BENCH_HOURS=48 for two days. */
const HOURS = Number(process.env.BENCH_HOURS ?? 24);
/** An hour of sailing takes 9 seconds. */
const FASTER = 400;
const HOUR_MS = 3_600_000 / FASTER;

/** Runs in the page before its own code. Timeouts keep their time: they wait for what the computer really does. */
function hurryClocks([startedAt, faster]: [number, number]) {
  const RealDate = Date;
  const now = () => Math.round(startedAt + (RealDate.now() - startedAt) * faster);
  window.Date = class extends RealDate {
    constructor(...given: []) {
      super(...(given.length > 0 ? given : ([now()] as unknown as [])));
    }
    static override now = now;
  } as DateConstructor;
  const monotonic = performance.now.bind(performance);
  performance.now = () => monotonic() * faster;
  const repeat = window.setInterval.bind(window);
  window.setInterval = ((act: () => void, ms = 0, ...rest: []) =>
    repeat(act, ms / faster, ...rest)) as typeof setInterval;
}

/** What the sailor does in an hour. */
async function anHourAtTheChart(page: Page, hour: number) {
  await pan(page, 900);
  await zoom(page, 500);
  const follow = page.getByRole('button', { name: 'Center map on vessel' });
  if ((await follow.getAttribute('aria-pressed')) === 'false') await follow.click();
  await chartButton(page, 'Forecast').click();
  if (hour % 12 === 9) await page.getByRole('button', { name: /night mode/i }).click();
}

/** A day along a coast, with the chart following the boat: what the processes hold, since the script's heap is always flat. */
export async function aDayOfSailing(): Promise<Figure[]> {
  const startedAt = Date.now();
  const clock = () => startedAt + (Date.now() - startedAt) * FASTER;
  const stream = await startBoatStream(
    (s) => sailing({ lat: 41.5 - 3.2e-5 * s, lng: -9.3 - 6e-6 * s }, s),
    clock,
  );
  const web = await serveWebApplication();
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
  try {
    const page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
    await page.addInitScript(hurryClocks, [startedAt, FASTER] as [number, number]);
    await page.addInitScript((endpoint) => {
      localStorage.setItem('brivanta-onboarded', 'true');
      localStorage.setItem('brivanta-instruments-visible', 'true');
      localStorage.setItem('brivanta-signalk-endpoint', endpoint);
      localStorage.setItem('brivanta-map-view', '{"lat":41.5,"lng":-9.3,"zoom":12}');
    }, `http://127.0.0.1:${stream.port}`);
    await page.goto(web.address);
    await page.getByRole('button', { name: 'Overlays' }).click();
    await page.getByRole('tab', { name: 'My vessel' }).click();

    const devTools = await page.context().newCDPSession(page);
    const heldMb = async () => {
      const { page, graphics } = await browserUse(browser);
      return page.memoryMb + graphics.memoryMb;
    };
    /** Without what the browser would free by itself sooner or later. */
    const keptMb = async () => {
      await devTools.send('HeapProfiler.collectGarbage');
      await pause(1000);
      return heldMb();
    };
    let [afterAnHour, most] = [0, 0];
    for (let hour = 1; hour <= HOURS; hour++) {
      const end = pause(HOUR_MS);
      await anHourAtTheChart(page, hour);
      await end;
      most = Math.max(most, await heldMb());
      if (hour === 1) afterAnHour = await keptMb();
    }
    const grown = (await keptMb()) / afterAnHour;
    return [
      { what: `memory after ${HOURS} h, by that after one`, measured: grown, atMost: 1.6, unit: 'times' },
      { what: 'the most at any hour', measured: most, atMost: 1300, unit: 'MB' },
    ];
  } finally {
    await browser.close();
    await web.stop();
    stream.close();
  }
}
