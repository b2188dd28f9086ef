import type { Wording } from './abbreviations';

/** A part of a message with its translation. */
export interface TranslatedPart {
  /** Index of its first character. */
  start: number;
  raw: string;
  wording: Wording;
  /** Decides whether French keeps the order. "fixed" is a figure, name, time or punctuation mark. */
  kind: 'noun' | 'link' | 'word' | 'direction' | 'fixed';
  /** A word that isn't in the lexicon: it stays as it was sent. */
  isUnknown?: boolean;
}

/** The part of a message that a rule has matched. */
export const partOf = (
  { 0: raw, index: start }: RegExpExecArray,
  wording: Wording,
  kind: TranslatedPart['kind'] = 'fixed',
): TranslatedPart => ({ start, raw, wording, kind });
