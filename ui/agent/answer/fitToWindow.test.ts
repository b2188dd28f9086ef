import { expect, test } from 'vitest';
import { fitToWindow, trimAgentHistory } from './fitToWindow';

const message = (length: number, role: 'user' | 'assistant' = 'user') => ({
  role,
  content: 'x'.repeat(length),
});

test('only the newest messages of a long history are kept, and only the end of a single long message', () => {
  const history = [
    message(1000),
    message(1000, 'assistant'),
    message(1000),
    message(1000, 'assistant'),
    message(1000),
  ];
  expect(trimAgentHistory(history)).toHaveLength(3); // the limit is 3500 characters
  expect(trimAgentHistory([{ role: 'user', content: `${'x'.repeat(5000)}why?` }], 4)).toEqual([
    { role: 'user', content: 'why?' },
  ]);
});

test.each([2048, 4096, 16384])('prompt and answer fit into a window of %d tokens', (windowTokens) => {
  const sections = ['first', 'second'].map(
    (name) => `${name}\n${`${'43.295,5.374 '.repeat(8)}\n`.repeat(80)}`,
  );
  const prompt = fitToWindow(windowTokens, {
    rules: 'r'.repeat(2400),
    end: 'Answer in French.',
    sections,
    messages: [message(3000), message(3000, 'assistant'), message(200)],
  });
  const chars =
    prompt.systemPrompt.length + prompt.messages.reduce((sum, { content }) => sum + content.length, 0);
  expect(chars / 2.5 + prompt.maxTokens).toBeLessThanOrEqual(windowTokens); // 2.5 characters for each token
  expect(prompt.systemPrompt).toMatch(/first[\s\S]*Answer in French\.$/);
  expect(prompt.systemPrompt.includes('second')).toBe(windowTokens > 10_000); // a small window has room for one section only
  expect(prompt.messages.at(-1)?.content).toHaveLength(200);
});
