import { chatCompletion, type LlmMessage, type LlmToolCall, type LlmToolChatRequest } from './languageModel';

/** Describes a tool to the model, in the form of the chat protocol. */
export interface LlmToolDefinition {
  type: 'function';
  function: {
    name: string;
    description: string;
    parameters: {
      type: 'object';
      properties: Readonly<Record<string, { type: 'number'; description?: string }>>;
      required: readonly string[];
    };
  };
}

/** A tool call and its result. */
export interface ToolStep {
  name: string;
  /** The arguments as JSON text. */
  args: string;
  result: string;
}

/** The outcome of `runToolRounds`. */
export interface RoundsEnd {
  /** The model's final reply; null if it still called tools in the last round. */
  text: string | null;
  /** The request's messages and all tool calls with their results, to continue from. */
  messages: readonly LlmMessage[];
}

/**
 * Lets the model call tools in up to `rounds` rounds, and yields each call with its result. `run` executes a call. It must not
 * throw: an error is a result that the model can read. Throws when the model can't be reached.
 */
export async function* runToolRounds(
  request: LlmToolChatRequest,
  rounds: number,
  run: (call: LlmToolCall) => Promise<string>,
): AsyncGenerator<ToolStep, RoundsEnd> {
  const messages: LlmMessage[] = [...request.messages];
  for (let round = 0; round < rounds; round++) {
    const reply = await chatCompletion({ ...request, messages });
    if (reply.type === 'text') return { text: reply.content, messages };
    messages.push({ role: 'assistant', tool_calls: reply.toolCalls });
    for (const call of reply.toolCalls) {
      request.signal?.throwIfAborted();
      const result = await run(call);
      messages.push({ role: 'tool', tool_call_id: call.id, content: result });
      yield { name: call.function.name, args: call.function.arguments, result };
    }
  }
  return { text: null, messages };
}
