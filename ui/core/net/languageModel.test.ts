import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

let standins: StandInServer;
let llm: typeof import('./languageModel');

beforeEach(async () => {
  // The module caches the context size in a variable, so without a reset one test's value would
  // reach the next.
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

/** Stubs `fetch` with a server that sends a text in chunks of this size. */
function replyInChunks(text: string, chunkSize: number) {
  const bytes = new TextEncoder().encode(text);
  const body = new ReadableStream({
    start(controller) {
      // Cuts by bytes, not characters: with a size of 1, "É" arrives in two chunks and "🌊" in
      // four.
      for (let i = 0; i < bytes.length; i += chunkSize) controller.enqueue(bytes.subarray(i, i + chunkSize));
      controller.close();
    },
  });
  vi.stubGlobal('fetch', async () => new Response(body));
}

const event = (delta: object) => `data: ${JSON.stringify({ choices: [{ delta }] })}\r\n\r\n`;

test.each([1, 2, 7, 1000])('a reply in chunks of %d bytes is read correctly', async (chunkSize) => {
  // Only the two pieces with text may come through; the empty one, the reasoning, the keep-alive
  // and the broken JSON are skipped without ending the reply.
  const stream = [
    event({ role: 'assistant', content: '' }),
    event({ reasoning_content: 'hm' }),
    ': keep-alive\n\ndata: {broken\n',
    event({ content: 'Éclaircies à ' }),
    event({ content: 'l’ouest 🌊' }),
    'data: [DONE]\n\n',
  ];
  replyInChunks(stream.join(''), chunkSize);
  expect(await readAll(llm.streamChatCompletion(question))).toBe('Éclaircies à l’ouest 🌊');
});

// The second reply simply stops: with neither `[DONE]` nor a `finish_reason`, the end of the
// stream counts as a failure.
test.each([
  { end: 'data: {"error":{"code":500,"message":"out of memory"}}\n\n', message: 'out of memory' },
  { end: '', message: 'The answer broke off' },
])('an incomplete reply is an error: $message', async ({ end, message }) => {
  replyInChunks(event({ content: 'Wind ' }) + end, 9);
  await expect(readAll(llm.streamChatCompletion(question))).rejects.toThrow(message);
});

test('a server returns texts, tool calls and its context size, and its errors are thrown', async () => {
  expect(await llm.isLlmReachable()).toBe(true);
  // Differs from the client's default of 8192, so the size must have come from the server.
  expect(await llm.getLlmContextSize()).toBe(16384);
  expect(await readAll(llm.streamChatCompletion(question))).toContain('Où est la houle ?');
  const parameters = { type: 'object', properties: { lat: { type: 'number' } } };
  const tools = [{ type: 'function', function: { name: 'get_forecast', parameters } }];
  const reply = await llm.chatCompletion({ ...question, tools });
  expect(reply).toMatchObject({ type: 'tool_calls', toolCalls: [{ function: { name: 'get_forecast' } }] });
  expect(await llm.chatCompletion({ ...question, tools: [] })).toMatchObject({ type: 'text' });
  standins.setFaults({ languageModel: { status: 503 } });
  await expect(readAll(llm.streamChatCompletion(question))).rejects.toThrow(
    /reports an error \(503\)|refused/,
  );
  standins.setFaults({ languageModel: { delayMs: 1000 } });
  expect(await llm.isLlmReachable(50)).toBe(false);
});

test('the address of the language model comes from the settings, else from the host, else from the list of services', async () => {
  // Sources are added from the lowest rank to the highest, and each must win over those already
  // there.
  const installed = standins.services.languageModel?.url;
  expect(await llm.getLlmEndpoint()).toBe(installed);
  const host = { isDesktop: true, llm: { getEndpoint: async () => 'http://127.0.0.1:8081/v1' } };
  vi.stubGlobal('desktopBridge', host);
  expect(await llm.getLlmEndpoint()).toBe('http://127.0.0.1:8081/v1');
  localStorage.setItem('brivanta-llm-endpoint', 'http://boat.local/v1/');
  expect(await llm.getLlmEndpoint()).toBe('http://boat.local/v1');
});

test('a model that sends nothing for a minute has failed', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Never answers and rejects only on abort, so the timeout alone can end the request.
  const silent = (_: string, { signal }: RequestInit) =>
    new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
  vi.stubGlobal('fetch', silent);
  const written = llm.writeText(question, () => {});
  // The limit is 60 s: 59 s stay within it, and the 2 s added below pass it.
  await vi.advanceTimersByTimeAsync(59_000);
  // If `written` had already settled, it would win the race, because it comes first.
  expect(await Promise.race([written, 'still waiting'])).toBe('still waiting');
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  expect(await written).toBe(false);
});

test('while a slow model reads the prompt, its progress is reported', async () => {
  standins.setFaults({ languageModel: { says: [{ read: [0.25, 0.5, 1], text: 'At last.' }] } });
  const shares: number[] = [];
  const onPromptProgress = (share: number) => shares.push(share);
  expect(await readAll(llm.streamChatCompletion({ ...question, onPromptProgress }))).toBe('At last.');
  expect(shares).toEqual([0.25, 0.5, 1]);
});

// Each event has 40,000 characters, so the third passes the limit of 100,000 for a reply. The
// second text has no line break and passes the limit of 1,000,000 for a line.
test.each([
  ['reply', event({ content: 'and so on '.repeat(4000) }).repeat(5)],
  ['line', 'x'.repeat(2e6)],
])('an endless %s is aborted', async (_, text) => {
  replyInChunks(text, 10_000);
  await expect(readAll(llm.streamChatCompletion(question))).rejects.toThrow('too long');
});

test('with `mustBeComplete` a reply that is cut off at its maximum length is an error', async () => {
  // A `finish_reason` otherwise counts as a proper end, so without `mustBeComplete` this text
  // would pass as whole.
  const end = 'data: {"choices":[{"delta":{},"finish_reason":"length"}]}\n\ndata: [DONE]\n\n';
  replyInChunks(event({ content: 'Ajaccio | 41.9 | 8.' }) + end, 99);
  const pieces = llm.streamChatCompletion({ ...question, mustBeComplete: true });
  await expect(readAll(pieces)).rejects.toThrow('broke off');
});
