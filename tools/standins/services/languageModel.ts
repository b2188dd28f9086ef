import { setTimeout as pause } from 'node:timers/promises';
import type { ModelTurn, Reply, StandIn } from '../standin';

// Stand-in for the language model, with the interface of llama.cpp's server (that of OpenAI).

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
  return_progress?: boolean;
  tools?: Tool[];
}

const SAMPLES: Record<string, unknown> = { number: 47.5, integer: 1, boolean: true, array: [], object: {} };

/** A tool call with a sample value of the right type for each argument. */
function callOf(tool: Tool) {
  const args = Object.entries(tool.function.parameters?.properties ?? {}).map(
    ([name, { type, enum: choice }]) => [name, choice?.[0] ?? SAMPLES[type ?? ''] ?? 'Brest'],
  );
  const call = { name: tool.function.name, arguments: JSON.stringify(Object.fromEntries(args)) };
  return { id: 'call_1', type: 'function', function: call };
}

function answerTo({ messages }: Chat): string {
  const last = messages.at(-1)?.content ?? '';
  const question = last.length > 120 ? `${last.slice(0, 120)}…` : last;
  return [
    '## Réponse d’essai / Trial answer',
    '**CAUTION** This text comes from the stand-in for the language model, not from a model.',
    `- ${messages.length} messages received`,
    `- Last one: ${question.replaceAll('\n', ' ')}`,
  ].join('\n');
}

/** Sends a text as a network does: in chunks that may end within a line or a multi-byte character. */
async function* inPieces(text: string, bytes = 41): AsyncGenerator<Uint8Array> {
  const encoded = new TextEncoder().encode(text);
  for (let start = 0; start < encoded.length; start += bytes) {
    yield encoded.subarray(start, start + bytes);
    await pause(2);
  }
}

/** Sends a text and then breaks the connection or hangs. */
async function* unfinished(text: string, end: ModelTurn['end']): AsyncGenerator<Uint8Array> {
  yield* inPieces(text);
  if (end === 'silent') await pause(3_600_000, undefined, { ref: false });
  throw new Error('The model was told to break off.');
}

/** Removes and returns the next prescribed reply for this request, if there is one. */
function turnFor({ messages }: Chat, turns: ModelTurn[]): ModelTurn | undefined {
  const conversation = JSON.stringify(messages);
  const index = turns.findIndex(({ to = '' }) => conversation.includes(to));
  return index < 0 ? undefined : turns.splice(index, 1)[0];
}

const callsOf = (calls: NonNullable<ModelTurn['calls']>) =>
  calls.map(([name, args], i) => ({
    id: `call_${i + 1}`,
    type: 'function',
    function: { name, arguments: JSON.stringify(args) },
  }));

/** The prescribed tool calls. Without a prescribed reply, a call of the first tool after each message of the user. */
function toolCalls({ tools = [], messages }: Chat, turn: ModelTurn | undefined) {
  if (turn) return callsOf(turn.calls ?? []);
  const isFromUser = messages.at(-1)?.role === 'user';
  return isFromUser ? tools.slice(0, 1).map(callOf) : [];
}

/** Replies to a chat request, as a stream if requested. */
function chat(request: Chat, turns: ModelTurn[]): Reply {
  const turn = turnFor(request, turns);
  if (turn?.status)
    return { status: turn.status, body: { error: { message: 'The model was told to fail.' } } };
  const head = { id: 'chatcmpl-1', created: Math.floor(Date.now() / 1000), model: request.model };
  const text = turn?.text ?? answerTo(request);
  const calls = toolCalls(request, turn);
  const message =
    calls.length > 0
      ? { role: 'assistant', content: null, tool_calls: calls }
      : { role: 'assistant', content: text };
  if (!request.stream) {
    const choice = { index: 0, message, finish_reason: calls.length > 0 ? 'tool_calls' : 'stop' };
    const body = { ...head, object: 'chat.completion', choices: [choice] };
    return turn?.end ? { type: 'application/json', body: unfinished('', turn.end) } : { body };
  }
  const event = (delta: object, finish_reason: string | null, more = {}) =>
    `data: ${JSON.stringify({ ...head, object: 'chat.completion.chunk', choices: [{ index: 0, delta, finish_reason }], ...more })}\n\n`;
  const read = request.return_progress ? (turn?.read ?? [1]) : [];
  const events = [
    ...read.map((share) => {
      const prompt_progress = { total: 1000, cache: 0, processed: 1000 * share, time_ms: 10 };
      return event({ role: 'assistant', content: null }, null, { prompt_progress });
    }),
    event({ role: 'assistant', content: '' }, null),
    ...text.split(/(?<= )/).map((content) => event({ content }, null)),
  ].join('');
  return {
    type: 'text/event-stream',
    body: turn?.end
      ? unfinished(events, turn.end)
      : inPieces(`${events}${event({}, 'stop')}data: [DONE]\n\n`),
  };
}

export const languageModel: StandIn = {
  base: '/v1',
  answer({ path, body, says = [] }) {
    if (path === '/v1/chat/completions') return chat(JSON.parse(body) as Chat, says);
    if (path === '/v1/models')
      return { body: { object: 'list', data: [{ id: 'stand-in', object: 'model' }] } };
    if (path === '/props') return { body: { default_generation_settings: { n_ctx: 16384 } } };
    return {
      status: 404,
      body: { error: { code: 404, message: 'File Not Found', type: 'not_found_error' } },
    };
  },
};
