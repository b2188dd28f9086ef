import { foldedWords } from './namedPlaces';

export interface Word {
  written: string;
  folded: string;
  /** Whether it is written like a name: "is Sark safe?", "Sark, is it safe?" */
  isName: boolean;
}

export const nameOf = (words: readonly Word[]) => words.map(({ folded }) => folded).join(' ');

const CAPITALISED =
  /(?<=[^\s.?!…]\s+|['’-])\p{Lu}\p{Ll}+|^(?!Cela|Tout)\p{Lu}\p{Ll}+(?= est-|, (?:is|est|c[’']est|ça)(?!\p{L}))/gu;

export function wordsOf(question: string): Word[] {
  const text = question.normalize('NFC');
  const hasSmallWords = /(?<!\S)\p{Ll}/u.test(text); // not "Is It Safe Tomorrow?"
  const names = new Set(hasSmallWords ? text.match(CAPITALISED) : []);
  return (text.match(/[\p{L}\p{N}]+/gu) ?? []).flatMap((written) =>
    foldedWords(written).map((folded) => ({ written, folded, isName: names.has(written) })),
  );
}

/** How many words at the beginning are written like a name: three in "Land’s End". */
export function nameLength(words: readonly Word[]): number {
  const end = words.findIndex(({ isName, folded }) => !isName && folded !== 's');
  return end < 0 ? words.length : end;
}
