import type { ContentLanguage } from '../core/i18n/language';

/** Maximum length of a chunk with several sentences. Some browsers stop in the middle of a longer text. */
const SPEECH_CHUNK_MAX_CHARS = 180;

/** Splits a text into chunks of whole sentences. Removes Markdown marks, which a voice would read aloud. */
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

/** Returns the computer's best voice for a language, or null. */
export function pickSpeechVoice<T extends Voice>(voices: readonly T[], language: ContentLanguage): T | null {
  const matchingVoices = voices.filter(({ lang }) => lang.toLowerCase().startsWith(language));
  return (
    matchingVoices.find(({ name }) => /premium|enhanced|neural|siri/i.test(name)) ?? matchingVoices[0] ?? null
  );
}
