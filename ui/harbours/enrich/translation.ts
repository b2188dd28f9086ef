/*
 * Translates texts between English and French with the language model and remembers the results.
 * The cache is a map in memory, filled from storage when the module loads and written back after
 * each new translation. Reading and keeping go through the same key function, so a change to it
 * would orphan the saved entries.
 */
import * as v from 'valibot';
import type { ContentLanguage } from '../../core/i18n/language';
import { streamChatCompletion } from '../../core/net/languageModel';
import { cachedValue } from '../../core/store/storedValue';

const saved = cachedValue('brivanta-translations', v.array(v.tuple([v.string(), v.string()])), []);
const translationCache = new Map(saved.read());

/** Returns the cache key: an FNV-1a hash of the whole text, because long texts often have the same beginning. */
export function translationCacheKey(text: string, target: ContentLanguage): string {
  // BigInt is needed because the products exceed what a number holds exactly; each is cut back to
  // 64 bits. An empty text skips the loop, so its key for French is "fr:cbf29ce484222325".
  let hash = 0xcbf29ce484222325n;
  for (const byte of new TextEncoder().encode(text))
    hash = BigInt.asUintN(64, (hash ^ BigInt(byte)) * 0x100000001b3n);
  return `${target}:${hash.toString(16)}`;
}

/**
 * Keyed by the target language; the source is taken to be the other one of the two.
 */
const PROMPTS: Record<ContentLanguage, string> = {
  en: `You are a professional maritime translator. Translate from French into English.
- Keep the style and tone of the text.
- Use the proper maritime terms.
- Do not translate proper names: towns, countries, islands, ports.
- Do not translate acronyms and abbreviations.
- Return only the translation, with no comment or explanation.`,
  fr: `Tu es un traducteur maritime professionnel. Traduis de l'anglais vers le français.
- Garde le style et le ton du texte.
- Emploie les termes maritimes justes.
- Ne traduis pas les noms propres : villes, pays, îles, ports.
- Ne traduis pas les sigles ni les abréviations.
- Ne renvoie que la traduction, sans commentaire ni explication.`,
};

/** Returns the saved translation of a text, or null. */
export const cachedTranslation = (text: string, target: ContentLanguage) =>
  translationCache.get(translationCacheKey(text, target)) ?? null;

export function keepTranslation(text: string, target: ContentLanguage, translation: string) {
  translationCache.set(translationCacheKey(text, target), translation.trim());
  // Storage receives the whole map as pairs, the form in which it is read at the start.
  saved.write([...translationCache]);
}

export const streamTranslation = (text: string, target: ContentLanguage, signal: AbortSignal) =>
  streamChatCompletion({
    systemPrompt: PROMPTS[target],
    messages: [{ role: 'user', content: text }],
    temperature: 0.3,
    maxTokens: 2000,
    mustBeComplete: true, // the end of a text may hold its warnings
    signal,
  });
