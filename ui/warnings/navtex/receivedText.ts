import { navtexMessagesIn } from './navtexMessage';

/** Longer than any message: its end was lost. */
const MOST_CHARACTERS = 20_000;

/** The messages that are complete, and what may still go on. A message ends with "NNNN", or where the next one begins. */
export function takeMessages(buffer: string): { messages: string[]; rest: string } {
  const lastEnd = buffer.lastIndexOf('NNNN');
  const end = Math.max(lastEnd < 0 ? 0 : lastEnd + 4, buffer.lastIndexOf('ZCZC'));
  if (end > 0) return { messages: navtexMessagesIn(buffer.slice(0, end)), rest: buffer.slice(end) };
  if (buffer.length > MOST_CHARACTERS) return { messages: navtexMessagesIn(buffer), rest: '' };
  return { messages: [], rest: buffer };
}
