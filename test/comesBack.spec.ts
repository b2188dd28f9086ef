import { execFile } from 'node:child_process';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, type Page } from '@playwright/test';
import { makeHome, startDesktop } from './desktop';
import { test } from './ending';

/** The first process started with this text on its command line. */
async function processWith(text: string): Promise<number> {
  const { stdout } = await promisify(execFile)('ps', ['axww', '--sort=start_time', '-o', 'pid,args']);
  const line = stdout.split('\n').find((one) => one.includes(text));
  if (!line) throw new Error(`Nothing runs with ${text}`);
  return Number.parseInt(line, 10);
}

async function childOf(pid: number | undefined): Promise<number> {
  const { stdout } = await promisify(execFile)('ps', ['--ppid', String(pid), '-o', 'pid=']);
  return Number.parseInt(stdout, 10);
}

test('a watch outlives browser, program and the closed window, and ends when the sailor says so', async () => {
  const home = await makeHome();
  const { page, host, nextWindow } = await startDesktop({ home, isLaunched: true });
  const afterThis = async (loseWindow: () => Promise<unknown>): Promise<Page> => {
    await rm(join(home.folder, 'data/window/DevToolsActivePort')); // of the browser that goes
    await loseWindow();
    return nextWindow();
  };
  const unwatched = (now: Page) => now.getByText(/Nobody watched from .* to /);
  const question = (now: Page) => now.getByRole('dialog', { name: 'Stop watching?' });

  await page.getByRole('button', { name: 'Skip' }).click();
  await page.getByRole('tab', { name: 'Safety' }).click();
  await page.getByRole('button', { name: 'Arm', exact: true }).click();
  await page.keyboard.press('Control+q');
  await expect(question(page)).toContainText('Watchkeeping timer');
  await question(page).getByRole('button', { name: 'Keep watching' }).click();

  const second = await afterThis(async () =>
    process.kill(await processWith(`--user-data-dir=${home.folder}`), 'SIGKILL'),
  );
  await expect(unwatched(second)).toBeVisible();
  const third = await afterThis(async () => process.kill(await childOf(host.process.pid), 'SIGKILL'));
  await expect(unwatched(third)).toBeVisible();
  const fourth = await afterThis(() => third.close());
  await expect(unwatched(fourth)).toBeHidden();
  const end = question(fourth).getByRole('button', { name: 'Stop and quit' });
  await end.click().catch(() => {}); // the window goes first
  expect(await host.exited).toMatchObject({ code: 0 });
});
