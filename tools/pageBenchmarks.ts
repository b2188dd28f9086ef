import { setTimeout as pause } from 'node:timers/promises';
import { type Browser, chromium, type Page } from '@playwright/test';
import { findBrowser } from '../host/platform/findBrowser.mjs';
import { openBrivanta, type Start } from '../test/brivanta';
import { browserUse } from './processes';

// Helpers of the benchmarks that measure the page.

/** Runs `measure` with a browser of its own. */
export async function withBrowser<T>(measure: (browser: Browser) => Promise<T>): Promise<T> {
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
  try {
    return await measure(browser);
  } finally {
    await browser.close();
  }
}

export const newPage = (browser: Browser) => browser.newPage({ viewport: { width: 1400, height: 900 } });

/** Opens the built page in a browser of its own and measures it. */
export const withBrivanta = <T>(start: Start, measure: (page: Page, browser: Browser) => Promise<T>) =>
  withBrowser(async (browser) => {
    const page = await newPage(browser);
    const web = await openBrivanta(page, start);
    try {
      return await measure(page, browser);
    } finally {
      await page.close();
      await web.stop();
    }
  });

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  args?: { name?: string };
  /** CPU time of the thread in microseconds: it doesn't depend on how busy the computer is. */
  tdur?: number;
}

/** Runs `act` and returns the CPU time in milliseconds of each task on the page's main thread meanwhile. */
export async function tasksDuring(browser: Browser, page: Page, act: () => Promise<void>): Promise<number[]> {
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
  if (tasks.length === 0) throw new Error('The browser’s trace has no tasks of the main thread');
  return tasks;
}

export const sum = (values: readonly number[]) => values.reduce((a, b) => a + b, 0);

/** Runs `act` and returns the CPU time in milliseconds of the whole browser meanwhile, with all its processes and threads. */
export async function browserCpuMs(browser: Browser, act: () => Promise<void>): Promise<number> {
  const workedS = async () => sum(Object.values(await browserUse(browser)).map(({ cpuS }) => cpuS));
  const beforeS = await workedS();
  await act();
  return 1000 * ((await workedS()) - beforeS);
}

/** Number of mouse moves in `pan`, each in a frame of its own. */
export const PAN_STEPS = 60;

/** Drags the chart over most of its width in about a second. */
export async function pan(page: Page, from = 1200) {
  await page.mouse.move(from, 600);
  await page.mouse.down();
  for (let step = 1; step <= PAN_STEPS; step++) {
    // Each move waits for its frame, also on a busy computer.
    await page.mouse.move(from - (from / 75) * step, 600 - 3 * step);
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  await page.mouse.up();
}

const WHEEL = [-200, -200, 200, 200];
/** Number of steps in `zoom`. */
export const ZOOM_STEPS = WHEEL.length;

/** Zooms in and out again with the mouse wheel. */
export async function zoom(page: Page, x = 700) {
  await page.mouse.move(x, 450);
  for (const wheel of WHEEL) {
    await page.mouse.wheel(0, wheel);
    await pause(1000);
  }
}
