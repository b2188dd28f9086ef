import { setTimeout as pause } from 'node:timers/promises';
import { type Browser, chromium, type Page } from '@playwright/test';
import { findBrowser } from '../../host/platform/findBrowser.mjs';
import { serveChartKit } from '../../test/chartKit/serveChartKit';
import type { Figure } from '../bench';

const MEDITERRANEAN = 'lat=40&lng=8&zoom=7';

async function onChartKit(
  measure: (open: (query: string) => Promise<Page>, browser: Browser) => Promise<Figure[]>,
) {
  const web = await serveChartKit();
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
  const open = async (query: string) => {
    const page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
    await page.goto(`${web.address}/?${query}`);
    await pause(3000);
    return page;
  };
  try {
    return await measure(open, browser);
  } finally {
    await browser.close();
    await web.stop();
  }
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  args?: { name?: string };
  /** Microseconds that the thread itself worked, whatever else the computer did meanwhile. */
  tdur?: number;
}

/** The milliseconds that each task of the page's main thread took while `act` ran. */
async function tasksDuring(browser: Browser, page: Page, act: () => Promise<void>): Promise<number[]> {
  await browser.startTracing(page, { categories: ['toplevel'] });
  await act();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse((await browser.stopTracing()).toString());
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const mainThreads = trace.traceEvents.filter(
    ({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain',
  );
  const main = new Set(mainThreads.map(threadOf));
  const tasks = trace.traceEvents.flatMap((event) =>
    event.tdur && event.name.endsWith('::RunTask') && main.has(threadOf(event)) ? [event.tdur / 1000] : [],
  );
  if (tasks.length === 0) throw new Error('The browser tells nothing of its tasks');
  return tasks;
}

const sum = (values: readonly number[]) => values.reduce((a, b) => a + b, 0);

const PAN_STEPS = 60;

/** Over most of the chart in a second, as a hand does it. */
async function pan(page: Page) {
  await page.mouse.move(1200, 600);
  await page.mouse.down();
  for (let step = 1; step <= PAN_STEPS; step++) {
    // Each move waits for its frame, also on a busy computer.
    await page.mouse.move(1200 - 16 * step, 600 - 3 * step);
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  await page.mouse.up();
}

async function zoom(page: Page) {
  await page.mouse.move(700, 450);
  for (const wheel of [-200, -200, 200, 200]) {
    await page.mouse.wheel(0, wheel);
    await pause(1000);
  }
}

/** How long the page works for a frame of a pan, and at most without a break. */
export const smoothness = () =>
  onChartKit(async (open, browser) => {
    const figures: Figure[] = [];
    for (const [what, query] of Object.entries({
      'an empty chart': MEDITERRANEAN,
      '10,000 places': `${MEDITERRANEAN}&places=10000`,
      '10,000 places, no clusters': `${MEDITERRANEAN}&places=10000&single`,
      '15,000 cells, 3,750 arrows': `${MEDITERRANEAN}&cells=15000`,
    })) {
      const page = await open(query);
      await pan(page); // the browser's first pictures of a canvas take longer
      const panned = await tasksDuring(browser, page, () => pan(page));
      const zoomed = await tasksDuring(browser, page, () => zoom(page));
      await page.close();
      figures.push(
        { what: `${what}: a frame of a pan`, measured: sum(panned) / PAN_STEPS, atMost: 20, unit: 'ms' },
        { what: `${what}: longest task of a pan`, measured: Math.max(...panned), atMost: 50, unit: 'ms' },
        { what: `${what}: longest task of a zoom`, measured: Math.max(...zoomed), atMost: 50, unit: 'ms' },
      );
    }
    return figures;
  });

/** What the page works from the press on a mark until its popup stands. */
export const firstPopup = () =>
  onChartKit(async (open, browser) => {
    const page = await open('lat=0&lng=-179.7&zoom=9&places=10000');
    const tasks = await tasksDuring(browser, page, async () => {
      await page.mouse.click(700, 450);
      await page.locator('.leaflet-popup').waitFor();
    });
    return [{ what: 'first popup of 10,000 places', measured: sum(tasks), atMost: 100, unit: 'ms' }];
  });

const WATCHED_MS = 15_000;

/** What 500 ships that all report every second take of the page's main thread. */
export const ships = () =>
  onChartKit(async (open, browser) => {
    const busyPercent = async (query: string) => {
      const page = await open(query);
      const tasks = await tasksDuring(browser, page, () => pause(WATCHED_MS));
      await page.close();
      return (100 * sum(tasks)) / WATCHED_MS;
    };
    const idle = await busyPercent(MEDITERRANEAN);
    const withShips = await busyPercent(`${MEDITERRANEAN}&ships=500`);
    return [{ what: 'main thread for 500 ships', measured: withShips - idle, atMost: 3.7, unit: '%' }];
  });
