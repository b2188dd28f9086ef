import { chatCompletion, type LlmMessage, type LlmToolCall, type LlmToolChatRequest } from './languageModel';

/** A tool as the protocol describes it to the model. */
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

/** One call that was answered. */
export interface ToolStep {
  name: string;
  /** JSON text, as the model wrote it. */
  args: string;
  result: string;
}

export interface RoundsEnd {
  /** The model's own words; null when it still wanted tools after the last round. */
  text: string | null;
  /** All that was said, with the calls and their answers, for whoever asks on. */
  messages: readonly LlmMessage[];
}

/**
 * Lets the model ask for tools, in up to so many rounds, and yields each answered call. `run` must not fail: what went
 * wrong is an answer that the model can read. Rejects when the model can't be asked.
 */
export async function* runToolRounds(
  request: LlmToolChatRequest,
  rounds: number,
  run: (call: LlmToolCall) => Promise<string>,
): AsyncGenerator<ToolStep, RoundsEnd> {
  const messages: LlmMessage[] = [...request.messages];
  for (let round = 0; round < rounds; round++) {
    const answer = await chatCompletion({ ...request, messages });
    if (answer.type === 'text') return { text: answer.content, messages };
    messages.push({ role: 'assistant', tool_calls: answer.toolCalls });
    for (const call of answer.toolCalls) {
      request.signal?.throwIfAborted();
      const result = await run(call);
      messages.push({ role: 'tool', tool_call_id: call.id, content: result });
      yield { name: call.function.name, args: call.function.arguments, result };
    }
  }
  return { text: null, messages };
}
