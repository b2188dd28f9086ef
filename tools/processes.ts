import { readFile } from 'node:fs/promises';
import type { Browser } from '@playwright/test';

/** Memory of a process, and its CPU time since it started. */
export interface ProcessUse {
  /** Memory without mapped files, which all processes of a browser share. */
  memoryMb: number;
  cpuS: number;
}

const TICKS_PER_SECOND = 100;

/** Reads /proc, so it works on Linux only. Rejects when the process has ended. */
export async function processUse(pid: number): Promise<ProcessUse> {
  const read = (file: string) => readFile(`/proc/${pid}/${file}`, 'utf8');
  const [status, stat] = await Promise.all([read('status'), read('stat')]);
  const kb = (name: string) => Number(new RegExp(`^${name}:\\s*(\\d+)`, 'm').exec(status)?.[1] ?? 0);
  // The second field is the name in parentheses, which may contain spaces.
  const fields = stat.slice(stat.lastIndexOf(')') + 2).split(' ');
  const [userTicks = 0, systemTicks = 0] = fields.slice(11, 13).map(Number);
  return {
    memoryMb: (kb('RssAnon') + kb('RssShmem')) / 1024,
    cpuS: (userTicks + systemTicks) / TICKS_PER_SECOND,
  };
}

const KINDS: Record<string, keyof BrowserUse> = { renderer: 'page', GPU: 'graphics' };

export interface BrowserUse {
  /** The pages with their workers. */
  page: ProcessUse;
  graphics: ProcessUse;
  /** The browser itself with its helpers. */
  rest: ProcessUse;
}

/** Adds up memory and CPU time of the browser's processes by kind. */
export async function browserUse(browser: Browser): Promise<BrowserUse> {
  if (process.platform !== 'linux') throw new Error('works on Linux only');
  const devTools = await browser.newBrowserCDPSession();
  const { processInfo } = await devTools.send('SystemInfo.getProcessInfo');
  await devTools.detach();
  const noUse = () => ({ memoryMb: 0, cpuS: 0 });
  const use: BrowserUse = { page: noUse(), graphics: noUse(), rest: noUse() };
  for (const { type, id } of processInfo) {
    const { memoryMb, cpuS } = await processUse(id);
    const sum = use[KINDS[type] ?? 'rest'];
    sum.memoryMb += memoryMb;
    sum.cpuS += cpuS;
  }
  return use;
}
