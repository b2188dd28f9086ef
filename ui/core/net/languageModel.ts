import * as v from 'valibot';
import { TextError } from '../i18n/textError';
import type { Text } from '../i18n/texts';
import { readSetting } from '../settings/settings';
import { desktopBridge } from './desktopBridge';
import { fetchWithStallTimeout } from './fetchWithStallTimeout';
import { service } from './services';

/** Client for a language model behind the OpenAI chat protocol, such as llama.cpp's server. */

const DEFAULT_MODEL = 'qwen3.5-9b';
const DEFAULT_CONTEXT_TOKENS = 8192;
/** Cache lifetime. */
const CONTEXT_SIZE_FRESH_MS = 5 * 60_000;

/** A tool call that the model requests; `arguments` is JSON text. */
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
  /** Called while a slow model processes the prompt, with the processed share from 0 to 1. */
  onPromptProgress?: ((share: number) => void) | undefined;
  /** Throws if the reply is cut off at `maxTokens`. */
  mustBeComplete?: boolean;
}

export interface LlmToolChatRequest extends LlmChatRequest {
  /** Tool definitions in the protocol's form. */
  tools: readonly object[];
}

export type LlmToolChatResult =
  { type: 'tool_calls'; toolCalls: LlmToolCall[] } | { type: 'text'; content: string };

/**
 * Base URL of the language model: the one in the sailor's settings, else that of the model on this computer, else the one in
 * `config/services.json`. Empty if there is none.
 */
export async function getLlmEndpoint(): Promise<string> {
  const address =
    readSetting('brivanta-llm-endpoint', '') ||
    (await desktopBridge()?.llm.getEndpoint()) ||
    service('languageModel').url;
  return address.replace(/\/+$/, '');
}

export const getLlmModel = (): string => readSetting('brivanta-llm-model', DEFAULT_MODEL);

const NOT_SET_UP = ['No language model is set up', 'Aucun modèle de langage n’est configuré'] as const;

const FELL_SILENT = ['The language model stopped responding', 'Le modèle de langage ne répond plus'] as const;

const NO_END = [
  'The language model’s answer was too long',
  'La réponse du modèle de langage était trop longue',
] as const;

async function endpoint(): Promise<string> {
  const address = await getLlmEndpoint();
  if (!address) throw new TextError(NOT_SET_UP);
  return address;
}

const ContextSize = v.object({
  default_generation_settings: v.object({ n_ctx: v.pipe(v.number(), v.minValue(1)) }),
});

/** The last known context size, cached for the whole program. */
let contextSize = { endpoint: '', nCtx: 0, measuredAt: 0 };

/** The model's context size in tokens, for prompt and reply together. */
export async function getLlmContextSize(signal?: AbortSignal): Promise<number> {
  const address = await getLlmEndpoint();
  if (contextSize.endpoint === address && Date.now() - contextSize.measuredAt < CONTEXT_SIZE_FRESH_MS) {
    return contextSize.nCtx;
  }
  let nCtx = DEFAULT_CONTEXT_TOKENS;
  try {
    const response = await fetchWithStallTimeout(`${(await endpoint()).replace(/\/v1$/, '')}/props`, {
      signal,
    });
    if (response.ok) nCtx = v.parse(ContextSize, await response.json()).default_generation_settings.n_ctx;
  } catch {
    if (signal?.aborted) return nCtx; // not cached, because the request was aborted
  }
  contextSize = { endpoint: address, nCtx, measuredAt: Date.now() };
  return nCtx;
}

/**
 * Stall timeout for a reply that arrives as a whole, and while the model processes the prompt: without a graphics card either takes
 * minutes.
 */
const THINKING_MS = 5 * 60_000;

async function postChat(body: object, signal: AbortSignal | undefined): Promise<Response> {
  const request = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    signal,
  };
  const response = await fetchWithStallTimeout(`${await endpoint()}/chat/completions`, request, THINKING_MS);
  if (!response.ok) throw await refusalOf(response);
  return response;
}

const REFUSED: Text = [
  'The language model refused: {{reason}}',
  'Le modèle de langage a refusé : {{reason}}',
];
const FAILED: Text = [
  'The language model’s server reports an error ({{status}}).',
  'Le serveur du modèle de langage signale une erreur ({{status}}).',
];

/** The server's own reason as a sentence. The body may also be a whole page of HTML, which says nothing to a sailor. */
async function refusalOf(response: Response): Promise<TextError> {
  const body = v.safeParse(StreamError, await response.json().catch(() => null));
  return body.success
    ? new TextError(REFUSED, { reason: body.output.error.message.slice(0, 300) })
    : new TextError(FAILED, { status: response.status });
}

const systemFirst = ({ systemPrompt, messages }: LlmChatRequest) => [
  { role: 'system', content: systemPrompt },
  ...messages,
];

/** Turns off the reasoning that some models write before their reply. */
const WITHOUT_THINKING = { chat_template_kwargs: { enable_thinking: false } };

const MAX_LINE_CHARS = 1e6;

/** Yields the lines of a response as they are completed. Chunks may end anywhere, even within a character. */
async function* linesOf(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let incompleteLine = '';
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      const [first = '', ...lines] = decoder.decode(piece.value, { stream: true }).split('\n');
      incompleteLine += first;
      if (incompleteLine.length > MAX_LINE_CHARS) throw new TextError(NO_END);
      if (lines.length === 0) continue;
      yield incompleteLine;
      incompleteLine = lines.pop() ?? '';
      yield* lines;
    }
  } finally {
    await reader.cancel().catch(() => {}); // makes the server stop the model
  }
}

/** A piece of the reply's text. */
const TextEvent = v.object({
  choices: v.tupleWithRest([v.object({ delta: v.object({ content: v.string() }) })], v.any()),
});
/** Sent when the model has finished, with the reason. */
const LastEvent = v.object({
  choices: v.tupleWithRest([v.object({ finish_reason: v.string() })], v.any()),
});
const BROKE_OFF = 'The answer broke off';
/** Progress of the prompt, which llama.cpp's server sends on request. */
const PromptProgressEvent = v.object({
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

/** Stall timeout between two pieces of the reply. */
const STALL_MS = 60_000;
/** Longer than any useful reply. A model can repeat itself endlessly, and not every server limits it. */
const MAX_CHARS = 100_000;

/** Streams the reply's text. Throws when the server refuses or falls silent, and when the reply breaks off or grows too long. */
export async function* streamChatCompletion(request: LlmChatRequest): AsyncGenerator<string> {
  const { temperature = 0.6, maxTokens = 700, signal = [], onPromptProgress, mustBeComplete } = request;
  const stalled = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimeout = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => stalled.abort(new TextError(FELL_SILENT)), ms);
  };
  restartTimeout(STALL_MS);
  const chat = {
    model: getLlmModel(),
    messages: systemFirst(request),
    stream: true,
    temperature,
    max_tokens: maxTokens,
    return_progress: true,
    ...WITHOUT_THINKING,
  };
  try {
    const { body } = await postChat(chat, AbortSignal.any([stalled.signal, signal].flat()));
    if (!body) throw new Error('No response body');
    let isComplete = false;
    let length = 0;
    for await (const line of linesOf(body)) {
      const event = parseEvent(line);
      isComplete ||= line.trim() === 'data: [DONE]' || v.is(LastEvent, event);
      if (mustBeComplete && v.is(LastEvent, event) && event.choices[0].finish_reason === 'length')
        throw new Error(BROKE_OFF);
      if (v.is(StreamError, event)) throw new Error(event.error.message);
      if (v.is(PromptProgressEvent, event)) {
        restartTimeout(THINKING_MS);
        onPromptProgress?.(event.prompt_progress.processed / event.prompt_progress.total);
      }
      const content = v.is(TextEvent, event) ? event.choices[0].delta.content : '';
      if (!content) continue;
      restartTimeout(STALL_MS);
      length += content.length;
      if (length > MAX_CHARS) throw new TextError(NO_END);
      yield content;
    }
    if (!isComplete) throw new Error(BROKE_OFF);
  } finally {
    clearTimeout(timer);
  }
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

/** Sends a conversation to the model, which replies with text or with tool calls. */
export async function chatCompletion(request: LlmToolChatRequest): Promise<LlmToolChatResult> {
  const { tools, temperature = 0.3, maxTokens = 500, signal } = request;
  const response = await postChat(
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
  const [choice] = v.parse(Completion, await response.json()).choices;
  if (!choice) throw new Error('No choices in response');
  const { tool_calls: toolCalls, content } = choice.message;
  return toolCalls.length > 0 ? { type: 'tool_calls', toolCalls } : { type: 'text', content };
}

/** Whether a model responds within the time limit. */
export async function isLlmReachable(timeoutMs = 3000): Promise<boolean> {
  try {
    return (await fetch(`${await endpoint()}/models`, { signal: AbortSignal.timeout(timeoutMs) })).ok;
  } catch {
    return false;
  }
}

const Models = v.object({ data: v.array(v.object({ id: v.string() })) });

/** The name of the model that the server has loaded, which may differ from the settings. Null if there is no response. */
export async function loadedModelName(): Promise<string | null> {
  try {
    const response = await fetch(`${await endpoint()}/models`, { signal: AbortSignal.timeout(3000) });
    if (!response.ok) return null;
    const names = v.parse(Models, await response.json()).data.map(({ id }) => id);
    const name = names.includes(getLlmModel()) ? getLlmModel() : names[0];
    return name?.replace(/^.*[\\/]|\.gguf$/g, '') ?? null; // often the name is a file path
  } catch {
    return null;
  }
}

/** Calls `onText` with the whole text so far, as it grows. Resolves to false if the model fails. Rejects when cancelled. */
export async function writeText(request: LlmChatRequest, onText: (text: string) => void): Promise<boolean> {
  let text = '';
  try {
    for await (const piece of streamChatCompletion(request)) {
      text += piece;
      onText(text);
    }
    return text !== '';
  } catch {
    request.signal?.throwIfAborted();
    return false;
  }
}
