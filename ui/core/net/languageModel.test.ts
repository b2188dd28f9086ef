import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

let standins: StandInServer;
let llm: typeof import('./languageModel');

beforeEach(async () => {
  vi.resetModules();
  standins = await openPageWithStandins();
  llm = await import('./languageModel');
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await standins.close();
});

const question = {
  systemPrompt: 'Be brief.',
  messages: [{ role: 'user' as const, content: 'Où est la houle ?' }],
};

async function readAll(pieces: AsyncIterable<string>) {
  let text = '';
  for await (const piece of pieces) text += piece;
  return text;
}

/** A server that sends its bytes in pieces of this size. */
function answerInPieces(text: string, bytes: number) {
  const all = new TextEncoder().encode(text);
  const body = new ReadableStream({
    start(controller) {
      for (let at = 0; at < all.length; at += bytes) controller.enqueue(all.subarray(at, at + bytes));
      controller.close();
    },
  });
  vi.stubGlobal('fetch', async () => new Response(body));
}

const event = (delta: object) => `data: ${JSON.stringify({ choices: [{ delta }] })}\r\n\r\n`;

test.each([1, 2, 7, 1000])('an answer cut every %d bytes is read whole', async (bytes) => {
  const stream = [
    event({ role: 'assistant', content: '' }),
    event({ reasoning_content: 'hm' }),
    ': keep-alive\n\ndata: {broken\n',
    event({ content: 'Éclaircies à ' }),
    event({ content: 'l’ouest 🌊' }),
    'data: [DONE]\n\n',
  ];
  answerInPieces(stream.join(''), bytes);
  expect(await readAll(llm.streamChatCompletion(question))).toBe('Éclaircies à l’ouest 🌊');
});

test.each([
  { end: 'data: {"error":{"code":500,"message":"out of memory"}}\n\n', message: 'out of memory' },
  { end: '', message: 'The answer broke off' },
])(
  'a model that stops half-way does not pass for one that has finished: $message',
  async ({ end, message }) => {
    answerInPieces(event({ content: 'Wind ' }) + end, 9);
    await expect(readAll(llm.streamChatCompletion(question))).rejects.toThrow(message);
  },
);

test('talks to a server: text, tools, context size, refusal', async () => {
  expect(await llm.isLlmReachable()).toBe(true);
  expect(await llm.getLlmContextSize()).toBe(16384);
  expect(await readAll(llm.streamChatCompletion(question))).toContain('Où est la houle ?');
  const parameters = { type: 'object', properties: { lat: { type: 'number' } } };
  const tools = [{ type: 'function', function: { name: 'get_forecast', parameters } }];
  const asked = await llm.chatCompletion({ ...question, tools });
  expect(asked).toMatchObject({ type: 'tool_calls', toolCalls: [{ function: { name: 'get_forecast' } }] });
  expect(await llm.chatCompletion({ ...question, tools: [] })).toMatchObject({ type: 'text' });
  standins.setFaults({ languageModel: { status: 503 } });
  await expect(readAll(llm.streamChatCompletion(question))).rejects.toThrow(/^API error 503: \{/);
  standins.setFaults({ languageModel: { delayMs: 1000 } });
  expect(await llm.isLlmReachable(50)).toBe(false);
});

test('the setting comes before the host, the host before the installation', async () => {
  const installed = standins.services.languageModel?.url;
  expect(await llm.getLlmEndpoint()).toBe(installed);
  const host = { isDesktop: true, llm: { getEndpoint: async () => 'http://127.0.0.1:8081/v1' } };
  vi.stubGlobal('desktopBridge', host);
  expect(await llm.getLlmEndpoint()).toBe('http://127.0.0.1:8081/v1');
  localStorage.setItem('brivanta-llm-endpoint', 'http://boat.local/v1/');
  expect(await llm.getLlmEndpoint()).toBe('http://boat.local/v1');
});

test('a model that stays silent for a minute counts as none, and keeps nobody from asking the next thing', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const silent = (_: string, { signal }: RequestInit) =>
    new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
  vi.stubGlobal('fetch', silent);
  const written = llm.writeText(question, () => {});
  await vi.advanceTimersByTimeAsync(59_000);
  expect(await Promise.race([written, 'still waiting'])).toBe('still waiting');
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  expect(await written).toBe(false);
});

test('a model that reads slowly tells how far it is, and is waited for', async () => {
  standins.setFaults({ languageModel: { says: [{ read: [0.25, 0.5, 1], text: 'At last.' }] } });
  const read: number[] = [];
  const onPromptProgress = (share: number) => read.push(share);
  expect(await readAll(llm.streamUntilSilent({ ...question, onPromptProgress }))).toBe('At last.');
  expect(read).toEqual([0.25, 0.5, 1]);
});

test('a model that comes to no end is not listened to for ever', async () => {
  answerInPieces(event({ content: 'and so on '.repeat(4000) }).repeat(5), 10_000);
  await expect(readAll(llm.streamUntilSilent(question))).rejects.toThrow('came to no end');
});

test('an answer cut at its greatest length breaks off where it is wanted whole', async () => {
  const end = 'data: {"choices":[{"delta":{},"finish_reason":"length"}]}\n\ndata: [DONE]\n\n';
  answerInPieces(event({ content: 'Ajaccio | 41.9 | 8.' }) + end, 99);
  const asked = llm.streamChatCompletion({ ...question, mustBeComplete: true });
  await expect(readAll(asked)).rejects.toThrow('broke off');
});
