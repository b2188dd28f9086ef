/** Coordinates and French take more tokens than plain English does. */
export const CHARS_A_TOKEN = 2.5;
const MOST_HISTORY = 3500;
const LONGEST_ANSWER = 8000;
const RESERVE_TOKENS = 100;

export interface Said {
  role: 'user' | 'assistant';
  content: string;
}

/** The newest messages that fit into so many characters. The last one is always there, if need be only its end. */
export function trimAgentHistory<T extends Said>(messages: readonly T[], most = MOST_HISTORY): T[] {
  let length = 0;
  const first = messages.findLastIndex(({ content }) => {
    length += content.length;
    return length > most;
  });
  const kept = messages.slice(first + 1);
  const last = messages.at(-1);
  return kept.length > 0 || !last ? kept : [{ ...last, content: last.content.slice(-most) }];
}

interface Told {
  systemPrompt: string;
  messages: Said[];
  maxTokens: number;
}

/**
 * Cuts what the model is told until it fits into its window together with the answer. Sections stand with the most telling
 * first, each line by line: what is cut is the end.
 */
export function fitToWindow(
  windowTokens: number,
  {
    rules,
    sections,
    end,
    messages,
  }: { rules: string; sections: readonly string[]; end: string; messages: readonly Said[] },
): Told {
  const answerTokens = Math.min(LONGEST_ANSWER, Math.round(windowTokens * 0.35));
  const room = (windowTokens - answerTokens - RESERVE_TOKENS) * CHARS_A_TOKEN - rules.length - end.length;
  const history = trimAgentHistory(messages, Math.min(MOST_HISTORY, Math.max(400, Math.round(room / 3))));
  let left = room - history.reduce((sum, { content }) => sum + content.length, 0);
  const kept: string[] = [];
  const lines = sections.filter(Boolean).join('\n\n').split('\n');
  for (const line of lines) {
    left -= line.length + 1;
    if (left < 0) break;
    kept.push(line);
  }
  if (kept.length < lines.length) kept.push('…(context trimmed)');
  return { systemPrompt: [rules, ...kept, end].join('\n'), messages: history, maxTokens: answerTokens };
}
