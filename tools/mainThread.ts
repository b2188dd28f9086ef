import { setTimeout as pause } from 'node:timers/promises';
import type { Browser, Page } from '@playwright/test';

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  args?: { name?: string };
  /** Microseconds that the thread itself worked, whatever else the computer did meanwhile. */
  tdur?: number;
}

/** The milliseconds that each task of the page's main thread took while `act` ran. */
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
  if (tasks.length === 0) throw new Error('The browser tells nothing of its tasks');
  return tasks;
}

export const sum = (values: readonly number[]) => values.reduce((a, b) => a + b, 0);

export const PAN_STEPS = 60;

/** Over most of the chart in a second, as a hand does it. */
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

export async function zoom(page: Page, x = 700) {
  await page.mouse.move(x, 450);
  for (const wheel of [-200, -200, 200, 200]) {
    await page.mouse.wheel(0, wheel);
    await pause(1000);
  }
}
