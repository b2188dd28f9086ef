import { afterEach, expect, test } from 'vitest';
import { watchesAtStart } from './watches';

const launcher = process.send;
afterEach(() => {
  process.send = launcher;
});

test('the launcher hears that somebody watches again after a death, or the next one would count from the first', () => {
  const told: string[] = [];
  process.send = (news: string) => told.push(news) > 0;
  watchesAtStart(1000).page.tell(true);
  expect(told).toEqual(['watching']);
});

test('who quits while the window is lost is asked by the next one', () => {
  const { page, mayEnd, needWindowAfter } = watchesAtStart(null);
  page.tell(true);
  expect(needWindowAfter('by death')).toBe(true);
  expect(mayEnd()).toBe(false);
  expect(page.takeInterruption()).toMatchObject({ isClosed: true });
  expect(mayEnd()).toBe(true);
});
