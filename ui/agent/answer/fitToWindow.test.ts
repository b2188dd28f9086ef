import { expect, test } from 'vitest';
import { fitToWindow, trimAgentHistory } from './fitToWindow';

const say = (length: number, role: 'user' | 'assistant' = 'user') => ({ role, content: 'x'.repeat(length) });

test('the newest messages are sent, and of one that is too long its end', () => {
  const talk = [say(1000), say(1000, 'assistant'), say(1000), say(1000, 'assistant'), say(1000)];
  expect(trimAgentHistory(talk)).toHaveLength(3);
  expect(trimAgentHistory([{ role: 'user', content: `${'x'.repeat(5000)}why?` }], 4)).toEqual([
    { role: 'user', content: 'why?' },
  ]);
});

test.each([2048, 4096, 16384])('prompt and answer fit into a window of %d tokens', (windowTokens) => {
  const sections = ['first', 'second'].map(
    (name) => `${name}\n${`${'43.295,5.374 '.repeat(8)}\n`.repeat(80)}`,
  );
  const told = fitToWindow(windowTokens, {
    rules: 'r'.repeat(2400),
    end: 'Answer in French.',
    sections,
    messages: [say(3000), say(3000, 'assistant'), say(200)],
  });
  const chars =
    told.systemPrompt.length + told.messages.reduce((sum, { content }) => sum + content.length, 0);
  expect(chars / 2.5 + told.maxTokens).toBeLessThanOrEqual(windowTokens);
  expect(told.systemPrompt).toMatch(/first[\s\S]*Answer in French\.$/);
  expect(told.systemPrompt.includes('second')).toBe(windowTokens > 10_000);
  expect(told.messages.at(-1)?.content).toHaveLength(200);
});
