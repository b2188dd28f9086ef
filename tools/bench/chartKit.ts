import { setTimeout as pause } from 'node:timers/promises';
import type { Browser, Page } from '@playwright/test';
import { serveChartKit } from '../../test/chartKit/serveChartKit';
import type { Figure } from '../bench';
import { newPage, PAN_STEPS, pan, sum, tasksDuring, withBrowser, zoom } from '../pageBenchmarks';

// Benchmarks of the chart's shared layers, on the page of `test/chartKit`.

const MEDITERRANEAN = 'lat=40&lng=8&zoom=7';

/** Serves the page of `test/chartKit` and passes `measure` a function that opens it with a query. */
async function onChartKit(
  measure: (open: (query: string) => Promise<Page>, browser: Browser) => Promise<Figure[]>,
) {
  const web = await serveChartKit();
  try {
    return await withBrowser((browser) => {
      const open = async (query: string) => {
        const page = await newPage(browser);
        await page.goto(`${web.address}/?${query}`);
        await pause(3000);
        return page;
      };
      return measure(open, browser);
    });
  } finally {
    await web.stop();
  }
}

/** CPU time for a frame of a drag, and the longest tasks, which make the chart stutter. */
export const smoothness = () =>
  onChartKit(async (open, browser) => {
    const figures: Figure[] = [];
    for (const [state, query] of Object.entries({
      'an empty chart': MEDITERRANEAN,
      '10,000 places': `${MEDITERRANEAN}&places=10000`,
      '10,000 places, no clusters': `${MEDITERRANEAN}&places=10000&single`,
      '15,000 cells, 3,750 arrows': `${MEDITERRANEAN}&cells=15000`,
    })) {
      const page = await open(query);
      await pan(page); // warm-up: the first frames of a canvas take longer
      const panned = await tasksDuring(browser, page, () => pan(page));
      const zoomed = await tasksDuring(browser, page, () => zoom(page));
      await page.close();
      figures.push(
        { label: `${state}: a frame of a pan`, measured: sum(panned) / PAN_STEPS, atMost: 20, unit: 'ms' },
        { label: `${state}: longest task of a pan`, measured: Math.max(...panned), atMost: 50, unit: 'ms' },
        { label: `${state}: longest task of a zoom`, measured: Math.max(...zoomed), atMost: 50, unit: 'ms' },
      );
    }
    return figures;
  });

/** CPU time from the click on a mark until its popup is there. */
export const firstPopup = () =>
  onChartKit(async (open, browser) => {
    const page = await open('lat=0&lng=-179.7&zoom=9&places=10000');
    const popup = page.locator('.leaflet-popup');
    await popup.count(); // warm-up: Playwright injects its selector engine at the first use
    const tasks = await tasksDuring(browser, page, async () => {
      await page.mouse.click(700, 450);
      await popup.waitFor();
    });
    return [{ label: 'first popup of 10,000 places', measured: sum(tasks), atMost: 100, unit: 'ms' }];
  });

const WATCHED_MS = 15_000;

/** Load of the page's main thread by 500 ships that all report every second. */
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
    return [{ label: 'main thread for 500 ships', measured: withShips - idle, atMost: 3.7, unit: '%' }];
  });
