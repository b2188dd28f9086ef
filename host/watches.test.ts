import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { watchesAtStart } from './watches';
import { type WatchMark, watchMark } from './watchMark';

const launcher = process.send;
let folder: string;
let mark: WatchMark;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'watches-'));
  mark = watchMark(folder);
});
afterEach(async () => {
  process.send = launcher;
  await mark.remove();
  await rm(folder, { recursive: true });
});

test('the launcher hears when the window is lost and when somebody watches again: a death counts from there', () => {
  const told: string[] = [];
  process.send = (news: string) => told.push(news) > 0;
  const { page, interrupt } = watchesAtStart(1000, mark);
  page.takeInterruption();
  page.tell(true);
  interrupt();
  interrupt();
  expect(told).toEqual(['watching', 'blind']);
});

test('who quits while the window is lost is asked by the next one', () => {
  const { page, mayEnd, needWindowAfter } = watchesAtStart(null, mark);
  page.tell(true);
  expect(needWindowAfter('by death')).toBe(true);
  expect(mayEnd()).toBe(false);
  expect(page.takeInterruption()).toMatchObject({ isClosed: true });
  expect(mayEnd()).toBe(true);
});

test('a start after the death of everything knows from when nobody watched, and one after a proper end of nothing', async () => {
  const { page, interrupt } = watchesAtStart(null, mark);
  page.tell(true);
  interrupt();
  await expect.poll(() => watchMark(folder).leftAt()).toBeGreaterThan(Date.now() - 10_000);
  await mark.remove();
  expect(await watchMark(folder).leftAt()).toBeNull();
});
