import type { ContentLanguage } from '../../core/i18n/language';
import { streamChatCompletion } from '../../core/net/languageModel';
import type { ModelSource } from '../../core/net/useModelText';
import { cachedTranslation, keepTranslation } from '../../harbours/enrich/translation';

const PROMPTS: Record<ContentLanguage, string> = {
  en: 'You translate maritime notices. Translate this Portuguese naval notice into English. Give nothing but the translation: no preamble, no quotes. Leave coordinates as they are. Be brief.',
  fr: 'Tu traduis des avis maritimes. Traduis cet avis naval portugais en français. Ne donne que la traduction : pas de préambule, pas de guillemets. Laisse les coordonnées telles quelles. Sois bref.',
};

/** Translates a Portuguese notice with the language model, and caches the result. */
export const noticeTranslation = (title: string, language: ContentLanguage): ModelSource => ({
  read: () => cachedTranslation(title, language),
  write: (signal) =>
    streamChatCompletion({
      systemPrompt: PROMPTS[language],
      messages: [{ role: 'user', content: title }],
      temperature: 0.2,
      maxTokens: 300,
      signal,
    }),
  keep: (text) => keepTranslation(title, language, text),
});
