import { navtexMessagesIn } from './navtexMessage';

/** Longer than any message: its end was lost. */
const MOST_CHARACTERS = 20_000;

/** The messages that are complete, and what may still go on. A message ends with "NNNN", or where the next one begins. */
export function takeMessages(buffer: string): { messages: string[]; rest: string } {
  const end = Math.max(buffer.lastIndexOf('NNNN') + 4, buffer.lastIndexOf('ZCZC'));
  const isOver = buffer.includes('NNNN') || buffer.lastIndexOf('ZCZC') > 0;
  if (!isOver)
    return buffer.length > MOST_CHARACTERS
      ? { messages: navtexMessagesIn(buffer), rest: '' }
      : { messages: [], rest: buffer };
  return { messages: navtexMessagesIn(buffer.slice(0, end)), rest: buffer.slice(end) };
}
