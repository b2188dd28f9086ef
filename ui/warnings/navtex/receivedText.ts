import { navtexMessagesIn } from './navtexMessage';

/** Maximum length of a message. In a longer text its end must have been lost. */
const MAX_MESSAGE_LENGTH = 20_000;

/**
 * Splits the text from a NAVTEX receiver into the complete messages and the text of an incomplete one. A message begins with
 * "ZCZC". It ends with "NNNN", or where the next one begins.
 */
export function takeMessages(buffer: string): { messages: string[]; incompleteText: string } {
  const lastEnd = buffer.lastIndexOf('NNNN');
  const end = Math.max(lastEnd < 0 ? 0 : lastEnd + 4, buffer.lastIndexOf('ZCZC'));
  if (end > 0) return { messages: navtexMessagesIn(buffer.slice(0, end)), incompleteText: buffer.slice(end) };
  if (buffer.length > MAX_MESSAGE_LENGTH) return { messages: navtexMessagesIn(buffer), incompleteText: '' };
  return { messages: [], incompleteText: buffer };
}
