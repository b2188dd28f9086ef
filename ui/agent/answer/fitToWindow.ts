/** Estimate of the characters in a token. Low, because coordinates and French take more tokens than plain English. */
export const CHARS_PER_TOKEN = 2.5;
const MAX_HISTORY_CHARS = 3500;
const MAX_ANSWER_TOKENS = 8000;
const RESERVE_TOKENS = 100;

export interface Message {
  role: 'user' | 'assistant';
  content: string;
}

/** Returns the newest messages that fit into `maxChars`. If even the last one is too long, returns its end. */
export function trimAgentHistory<T extends Message>(
  messages: readonly T[],
  maxChars = MAX_HISTORY_CHARS,
): T[] {
  let length = 0;
  const lastDropped = messages.findLastIndex(({ content }) => {
    length += content.length;
    return length > maxChars;
  });
  const keptMessages = messages.slice(lastDropped + 1);
  const last = messages.at(-1);
  return keptMessages.length > 0 || !last
    ? keptMessages
    : [{ ...last, content: last.content.slice(-maxChars) }];
}

interface FittedPrompt {
  systemPrompt: string;
  messages: Message[];
  maxTokens: number;
}

/**
 * Builds a prompt that fits into the model's context window together with the answer. If the sections are too long, their last
 * lines are dropped, so pass the most relevant section first.
 */
export function fitToWindow(
  windowTokens: number,
  {
    rules,
    sections,
    end,
    messages,
  }: { rules: string; sections: readonly string[]; end: string; messages: readonly Message[] },
): FittedPrompt {
  const answerTokens = Math.min(MAX_ANSWER_TOKENS, Math.round(windowTokens * 0.35));
  const availableChars =
    (windowTokens - answerTokens - RESERVE_TOKENS) * CHARS_PER_TOKEN - rules.length - end.length;
  const history = trimAgentHistory(
    messages,
    Math.min(MAX_HISTORY_CHARS, Math.max(400, Math.round(availableChars / 3))),
  );
  let charsLeft = availableChars - history.reduce((sum, { content }) => sum + content.length, 0);
  const keptLines: string[] = [];
  const lines = sections.filter(Boolean).join('\n\n').split('\n');
  for (const line of lines) {
    charsLeft -= line.length + 1;
    if (charsLeft < 0) break;
    keptLines.push(line);
  }
  if (keptLines.length < lines.length) keptLines.push('…(context trimmed)');
  return { systemPrompt: [rules, ...keptLines, end].join('\n'), messages: history, maxTokens: answerTokens };
}
