import { setTimeout as pause } from 'node:timers/promises';
import type { Reply, StandIn } from '../standin';

interface Message {
  role: string;
  content?: string | null;
}

interface Tool {
  function: {
    name: string;
    parameters?: { properties?: Record<string, { type?: string; enum?: unknown[] }> };
  };
}

interface Chat {
  model: string;
  messages: Message[];
  stream?: boolean;
  tools?: Tool[];
}

const SAMPLES: Record<string, unknown> = { number: 47.5, integer: 1, boolean: true, array: [], object: {} };

/** Calls the first tool with a value of the right kind for each of its arguments. */
function callOf(tool: Tool) {
  const args = Object.entries(tool.function.parameters?.properties ?? {}).map(
    ([name, { type, enum: choice }]) => [name, choice?.[0] ?? SAMPLES[type ?? ''] ?? 'Brest'],
  );
  const call = { name: tool.function.name, arguments: JSON.stringify(Object.fromEntries(args)) };
  return { id: 'call_1', type: 'function', function: call };
}

function answerTo({ messages }: Chat): string {
  const last = messages.at(-1)?.content ?? '';
  const asked = last.length > 120 ? `${last.slice(0, 120)}…` : last;
  return [
    '## Réponse d’essai / Trial answer',
    '**CAUTION** This text comes from the stand-in for the language model, not from a model.',
    `- ${messages.length} messages received`,
    `- Last one: ${asked.replaceAll('\n', ' ')}`,
  ].join('\n');
}

/** As a network delivers it: in pieces that end anywhere, also inside a letter or a line. */
async function* inPieces(text: string, bytes = 41): AsyncGenerator<Uint8Array> {
  const all = new TextEncoder().encode(text);
  for (let at = 0; at < all.length; at += bytes) {
    yield all.subarray(at, at + bytes);
    await pause(2);
  }
}

function chat(request: Chat): Reply {
  const head = { id: 'chatcmpl-1', created: Math.floor(Date.now() / 1000), model: request.model };
  const usesTool = request.tools?.length && request.messages.at(-1)?.role === 'user';
  const message = usesTool
    ? { role: 'assistant', content: null, tool_calls: [callOf(request.tools?.[0] as Tool)] }
    : { role: 'assistant', content: answerTo(request) };
  const end = usesTool ? 'tool_calls' : 'stop';
  if (!request.stream) {
    return {
      body: { ...head, object: 'chat.completion', choices: [{ index: 0, message, finish_reason: end }] },
    };
  }
  const deltas = [
    { role: 'assistant', content: '' },
    ...answerTo(request)
      .split(/(?<= )/)
      .map((content) => ({ content })),
  ];
  const event = (delta: object, finish_reason: string | null) =>
    `data: ${JSON.stringify({ ...head, object: 'chat.completion.chunk', choices: [{ index: 0, delta, finish_reason }] })}\n\n`;
  const events = [...deltas.map((delta) => event(delta, null)), event({}, 'stop'), 'data: [DONE]\n\n'];
  return { type: 'text/event-stream', body: inPieces(events.join('')) };
}

export const languageModel: StandIn = {
  base: '/v1',
  answer({ path, body }) {
    if (path === '/v1/chat/completions') return chat(JSON.parse(body) as Chat);
    if (path === '/v1/models')
      return { body: { object: 'list', data: [{ id: 'stand-in', object: 'model' }] } };
    if (path === '/props') return { body: { default_generation_settings: { n_ctx: 16384 } } };
    return {
      status: 404,
      body: { error: { code: 404, message: 'File Not Found', type: 'not_found_error' } },
    };
  },
};
