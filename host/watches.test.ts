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
