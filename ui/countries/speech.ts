import type { ContentLanguage } from '../core/i18n/language';

/** Browsers fall silent in the middle of a longer text. */
const SPEECH_CHUNK_MAX_CHARS = 180;

/** The text in pieces of whole sentences, without the marks of Markdown, which a voice would read. */
export function splitSpeechChunks(text: string): string[] {
  const plain = text.replace(/[*#_`]+/g, '');
  const sentences = plain.match(/[^.!?]+[.!?]+\s?|[^.!?]+$/g) ?? [plain];
  const chunks: string[] = [];
  let chunk = '';
  for (const sentence of sentences) {
    if (chunk && chunk.length + sentence.length > SPEECH_CHUNK_MAX_CHARS) {
      chunks.push(chunk.trim());
      chunk = '';
    }
    chunk += sentence;
  }
  return [...chunks, chunk.trim()].filter(Boolean);
}

type Voice = Pick<SpeechSynthesisVoice, 'lang' | 'name'>;

/** The computer's best voice for a language; null when it has none. */
export function pickSpeechVoice<T extends Voice>(voices: readonly T[], language: ContentLanguage): T | null {
  const speaking = voices.filter(({ lang }) => lang.toLowerCase().startsWith(language));
  return speaking.find(({ name }) => /premium|enhanced|neural|siri/i.test(name)) ?? speaking[0] ?? null;
}
