/*
 * Checks how the watches state decides about quitting and reopening windows, what it tells the
 * launcher, and how it drives the heartbeat on disk. Each test gets a new temporary folder with
 * its own heartbeat, and both are removed afterwards. The tests play the page by calling `page`
 * functions, and play the host with `interrupt`, `needWindowAfter` and `mayEnd`.
 */
import { mkdtemp, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createWatches } from './watches';
import { type WatchHeartbeat, watchHeartbeat } from './watchHeartbeat';

const launcher = process.send;
let folder: string;
let heartbeat: WatchHeartbeat;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'watches-'));
  heartbeat = watchHeartbeat(folder);
});
afterEach(async () => {
  vi.useRealTimers();
  process.send = launcher;
  await heartbeat.remove();
  await rm(folder, { recursive: true });
});

test('the launcher is told once that a watch has begun, and once that it was interrupted', () => {
  const launcherMessages: string[] = [];
  process.send = (news: string) => launcherMessages.push(news) > 0;
  const crashedAtMs = 1000; // an earlier program crashed during a watch
  const { page, interrupt } = createWatches(crashedAtMs, heartbeat);
  // Takes the interruption left by the earlier crash. While one is pending, `interrupt` sends no
  // "blind", so the message expected below would be missing.
  page.takeInterruption();
  page.report(true);
  interrupt();
  interrupt();
  expect(launcherMessages).toEqual(['watching', 'blind']);
});

test('without a watch, the window is reopened after a crash, but not after it was closed', () => {
  const { page, needWindowAfter } = createWatches(null, heartbeat);
  expect([needWindowAfter('crashed'), needWindowAfter('closed by user')]).toEqual([true, false]);
  expect(page.takeInterruption()).toBeNull();
});

test('if the sailor quits after the window has crashed, the next window asks for confirmation', () => {
  const { page, mayEnd, needWindowAfter } = createWatches(null, heartbeat);
  page.report(true);
  expect(needWindowAfter('crashed')).toBe(true);
  // This refusal also marks the pending interruption as closed. `takeInterruption` then carries
  // the open question over to the next page, which is why the second `mayEnd` agrees.
  expect(mayEnd()).toBe(false);
  expect(page.takeInterruption()).toMatchObject({ isClosed: true });
  expect(mayEnd()).toBe(true);
});

test('the last heartbeat survives a crash, and is gone after a normal end', async () => {
  const { mtimeMs } = await stat(folder); // the time by the clock that marks files
  // Only `Date` is faked: `expect.poll` below still needs real timers to retry.
  vi.useFakeTimers({ now: mtimeMs, toFake: ['Date'] });
  const { page, interrupt } = createWatches(null, heartbeat);
  page.report(true);
  interrupt();
  await expect.poll(() => watchHeartbeat(folder).lastBeatMs()).toBeGreaterThan(Date.now() - 10_000);
  await heartbeat.remove();
  expect(await watchHeartbeat(folder).lastBeatMs()).toBeNull();
});
