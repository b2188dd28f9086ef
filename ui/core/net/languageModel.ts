import * as v from 'valibot';
import { TextError } from '../i18n/textError';
import { readSetting } from '../settings/settings';
import { desktopBridge } from './desktopBridge';
import { service } from './services';

const DEFAULT_MODEL = 'qwen3.5-9b';
const DEFAULT_CONTEXT_TOKENS = 8192;
const CONTEXT_SIZE_KEPT_MS = 5 * 60_000;

/** One tool call as the server gives it; `arguments` is JSON text. */
const LlmToolCall = v.looseObject({
  id: v.string(),
  function: v.looseObject({ name: v.string(), arguments: v.string() }),
});
export type LlmToolCall = v.InferOutput<typeof LlmToolCall>;

export type LlmMessage =
  | { role: 'user' | 'assistant'; content: string }
  | { role: 'assistant'; content?: string | null; tool_calls: LlmToolCall[] }
  | { role: 'tool'; tool_call_id: string; content: string };

export interface LlmChatRequest {
  systemPrompt: string;
  messages: readonly LlmMessage[];
  temperature?: number;
  maxTokens?: number;
  signal?: AbortSignal;
  /** How far a slow model has read what it is told, 0 to 1. */
  onPromptProgress?: ((share: number) => void) | undefined;
  /** An answer that is cut at its greatest length counts as one that broke off. */
  mustBeComplete?: boolean;
}

export interface LlmToolChatRequest extends LlmChatRequest {
  /** Tool definitions in the protocol's form. */
  tools: readonly object[];
}

export type LlmToolChatResult =
  { type: 'tool_calls'; toolCalls: LlmToolCall[] } | { type: 'text'; content: string };

/** The sailor's setting, else the host's own model, else the installation's; empty when there is none. */
export async function getLlmEndpoint(): Promise<string> {
  const address =
    readSetting('brivanta-llm-endpoint', '') ||
    (await desktopBridge()?.llm.getEndpoint()) ||
    service('languageModel').url;
  return address.replace(/\/+$/, '');
}

export const getLlmModel = (): string => readSetting('brivanta-llm-model', DEFAULT_MODEL);

const NOT_SET_UP = ['No language model is set up', 'Aucun modèle de langage n’est configuré'] as const;

const FELL_SILENT = ['The language model fell silent', 'Le modèle de langage ne dit plus rien'] as const;

const NO_END = ['The language model came to no end', 'Le modèle de langage n’en finissait pas'] as const;

async function endpoint(): Promise<string> {
  const address = await getLlmEndpoint();
  if (!address) throw new TextError(NOT_SET_UP);
  return address;
}

const ContextSize = v.object({
  default_generation_settings: v.object({ n_ctx: v.pipe(v.number(), v.minValue(1)) }),
});

let contextSize = { endpoint: '', nCtx: 0, measuredAt: 0 };

/** The model's context size in tokens, for prompt and answer together. */
export async function getLlmContextSize(signal?: AbortSignal): Promise<number> {
  const address = await getLlmEndpoint();
  if (contextSize.endpoint === address && Date.now() - contextSize.measuredAt < CONTEXT_SIZE_KEPT_MS) {
    return contextSize.nCtx;
  }
  let nCtx = DEFAULT_CONTEXT_TOKENS;
  try {
    const answer = await fetch(`${(await endpoint()).replace(/\/v1$/, '')}/props`, { signal });
    if (answer.ok) nCtx = v.parse(ContextSize, await answer.json()).default_generation_settings.n_ctx;
  } catch {
    if (signal?.aborted) return nCtx; // nothing was learned about the server
  }
  contextSize = { endpoint: address, nCtx, measuredAt: Date.now() };
  return nCtx;
}

async function postChat(body: object, signal: AbortSignal | undefined): Promise<Response> {
  const answer = await fetch(`${await endpoint()}/chat/completions`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    signal,
  });
  // The body may be a whole page of HTML.
  if (!answer.ok) throw new Error(`API error ${answer.status}: ${(await answer.text()).slice(0, 300)}`);
  return answer;
}

const systemFirst = ({ systemPrompt, messages }: LlmChatRequest) => [
  { role: 'system', content: systemPrompt },
  ...messages,
];

const WITHOUT_THINKING = { chat_template_kwargs: { enable_thinking: false } };

/** The lines of a body as they are completed. Chunks may end anywhere, also inside a letter. */
async function* linesOf(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let rest = '';
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      const lines = (rest + decoder.decode(piece.value, { stream: true })).split('\n');
      rest = lines.pop() ?? '';
      yield* lines;
    }
  } finally {
    await reader.cancel().catch(() => {}); // cancels the model when the reader stops
  }
}

const Delta = v.object({
  choices: v.tupleWithRest([v.object({ delta: v.object({ content: v.string() }) })], v.any()),
});
/** The model says why it stopped: it has. */
const LastEvent = v.object({
  choices: v.tupleWithRest([v.object({ finish_reason: v.string() })], v.any()),
});
const BROKE_OFF = 'The answer broke off';
/** Told by llama.cpp's server when it is asked to. */
const ReadEvent = v.object({
  prompt_progress: v.object({ processed: v.number(), total: v.pipe(v.number(), v.minValue(1)) }),
});
const StreamError = v.object({ error: v.object({ message: v.string() }) });

function parseEvent(line: string): unknown {
  const text = line.trim();
  if (!text.startsWith('data: ')) return null;
  try {
    return JSON.parse(text.slice('data: '.length));
  } catch {
    return null; // also the closing "[DONE]"
  }
}

/** Streams the answer's text. Throws when the server refuses, or fails half-way. */
export async function* streamChatCompletion(request: LlmChatRequest): AsyncGenerator<string> {
  const { temperature = 0.6, maxTokens = 700, signal, onPromptProgress } = request;
  const { body } = await postChat(
    {
      model: getLlmModel(),
      messages: systemFirst(request),
      stream: true,
      temperature,
      max_tokens: maxTokens,
      ...(onPromptProgress && { return_progress: true }),
      ...WITHOUT_THINKING,
    },
    signal,
  );
  if (!body) throw new Error('No response body');
  let isComplete = false;
  for await (const line of linesOf(body)) {
    const event = parseEvent(line);
    isComplete ||= line.trim() === 'data: [DONE]' || v.is(LastEvent, event);
    if (request.mustBeComplete && v.is(LastEvent, event) && event.choices[0].finish_reason === 'length')
      throw new Error(BROKE_OFF);
    if (v.is(StreamError, event)) throw new Error(event.error.message);
    if (v.is(ReadEvent, event))
      onPromptProgress?.(event.prompt_progress.processed / event.prompt_progress.total);
    const content = v.is(Delta, event) ? event.choices[0].delta.content : '';
    if (content) yield content;
  }
  if (!isComplete) throw new Error(BROKE_OFF);
}

const Completion = v.object({
  choices: v.array(
    v.object({
      message: v.object({
        content: v.nullish(v.string(), ''),
        tool_calls: v.nullish(v.array(LlmToolCall), []),
      }),
    }),
  ),
});

/** One round of a conversation in which the model may ask for tools. */
export async function chatCompletion(request: LlmToolChatRequest): Promise<LlmToolChatResult> {
  const { tools, temperature = 0.3, maxTokens = 500, signal } = request;
  const answer = await postChat(
    {
      model: getLlmModel(),
      messages: systemFirst(request),
      tools,
      temperature,
      max_tokens: maxTokens,
      stream: false,
      ...WITHOUT_THINKING,
    },
    signal,
  );
  const [choice] = v.parse(Completion, await answer.json()).choices;
  if (!choice) throw new Error('No choices in response');
  const { tool_calls: toolCalls, content } = choice.message;
  return toolCalls.length > 0 ? { type: 'tool_calls', toolCalls } : { type: 'text', content };
}

export async function isLlmReachable(timeoutMs = 3000): Promise<boolean> {
  try {
    return (await fetch(`${await endpoint()}/models`, { signal: AbortSignal.timeout(timeoutMs) })).ok;
  } catch {
    return false;
  }
}

const Models = v.object({ data: v.array(v.object({ id: v.string() })) });

/** The name of the model that answers; null without one. A server may have loaded another one than is asked for. */
export async function loadedModelName(): Promise<string | null> {
  try {
    const answer = await fetch(`${await endpoint()}/models`, { signal: AbortSignal.timeout(3000) });
    if (!answer.ok) return null;
    const names = v.parse(Models, await answer.json()).data.map(({ id }) => id);
    const name = names.find((one) => one === getLlmModel()) ?? names[0];
    return name?.replace(/^.*[\\/]|\.gguf$/g, '') ?? null; // often the path of its file
  } catch {
    return null;
  }
}

/** A model that is silent for so long counts as none. */
const SILENCE_MS = 60_000;
/** Without a graphics card it can read for minutes, and tells it only now and then. */
const READING_MS = 5 * 60_000;

/** More than any answer that was asked for: the model repeats itself, and its server sets it no limit. */
const MOST_CHARS = 100_000;

/** Streams the text like `streamChatCompletion`, and throws when the model falls silent or comes to no end. */
export async function* streamUntilSilent(request: LlmChatRequest): AsyncGenerator<string> {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listenFor = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(new TextError(FELL_SILENT)), ms);
  };
  listenFor(SILENCE_MS);
  const signal = AbortSignal.any([silence.signal, request.signal ?? []].flat());
  const onPromptProgress = (share: number) => {
    listenFor(READING_MS);
    request.onPromptProgress?.(share);
  };
  let length = 0;
  try {
    for await (const piece of streamChatCompletion({ ...request, signal, onPromptProgress })) {
      listenFor(SILENCE_MS);
      length += piece.length;
      if (length > MOST_CHARS) throw new TextError(NO_END);
      yield piece;
    }
  } finally {
    clearTimeout(timer);
  }
}

/** Lets the model write, and tells the text as it grows. False when it fails or falls silent. Rejects when cancelled. */
export async function writeText(request: LlmChatRequest, onText: (text: string) => void): Promise<boolean> {
  let text = '';
  try {
    for await (const piece of streamUntilSilent(request)) {
      text += piece;
      onText(text);
    }
    return text !== '';
  } catch {
    request.signal?.throwIfAborted();
    return false;
  }
}
