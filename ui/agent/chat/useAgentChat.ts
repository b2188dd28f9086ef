import { contentLanguage } from '../../core/i18n/language';
import { createConversation } from '../../core/kit/createConversation';
import { streamChatCompletion } from '../../core/net/languageModel';
import { findKnowledge } from '../knowledge/findKnowledge';

export const useAgentChat = createConversation(async function* ({ text, messages, signal, showFound }) {
  const asked = messages.flatMap(({ role, content }) => (role === 'user' ? [content] : []));
  const found = await findKnowledge(text, contentLanguage(), asked.slice(-3, -1).join('\n'));
  showFound(found);
  const sources = found.map(({ section, text }, i) => `[${i + 1}] ${section}\n${text}`);
  yield* streamChatCompletion({
    systemPrompt: `Answer only from these texts:\n\n${sources.join('\n\n')}`,
    messages,
    signal,
  });
});
