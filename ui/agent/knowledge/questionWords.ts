import { withoutAccents } from '../../../common/withoutAccents';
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

const DETERMINERS = 'an?|the|this|that|my|our|any|some|no|every|each|another|which|what|one';
/** What stands before or after a name, but in none. */
const SMALL_WORDS = `${DETERMINERS}|is|are|be|was|will|would|could|should|can|does|do|did|in|on|off|at|to|from|for|of|by|near|round|around|past|through|across|over|about|and|or|if|with|s|we|i|it|est|sont|sera|a|au|aux|le|la|les|l|en|sur|vers|et|ou|demain|ce|c|ca|pour|par|y|il|elle|on|nous|je|que|qu|se|va|noon|morning|afternoon|evening|am|pm|vhf`;

/**
 * Names that are ones also in small letters. English tells them by the missing article: "is lyme bay rough?", but "is the whole bay rough?"
 */
const NAMED_BY_KIND = new RegExp(
  [
    `(?<!\\b(?:${DETERMINERS}) (?:(?!(?:${SMALL_WORDS})\\b)\\w+ )?)\\b(?!(?:${SMALL_WORDS})\\b)[a-z]+ (?:bay|sound|straits?|firth|narrows|channel|gulf|race|head|point|rock|sands|island|bight)`,
    '(?:cape|loch|lough|lake|st|mull of|isles? of|sound of|bay of|gulf of) \\w+\\b(?! s day)(?: (?:bay|sound))?',
    `(?:baie|cap|pointe|golfe|anse|rade|iles?|raz|chenal|pertuis|phare|detroit|goulet|bouches)(?: de la| de l| du| des| de| d)? (?!(?:${SMALL_WORDS})\\b)\\w+`,
  ]
    .map((name) => `\\b${name}\\b`)
    .join('|'),
  'g',
);

export const isNamedByKind = (name: string) => name.search(NAMED_BY_KIND) >= 0;

export function wordsOf(question: string): Word[] {
  const text = question.normalize('NFC');
  const hasSmallWords = /(?<!\S)\p{Ll}/u.test(text); // not "Is It Safe Tomorrow?"
  const names = new Set(hasSmallWords ? text.match(CAPITALISED) : []);
  const words = (text.match(/[\p{L}\p{N}]+/gu) ?? []).flatMap((written) =>
    foldedWords(written).map((folded) => ({ written, folded, isName: names.has(written) })),
  );
  const plain = withoutAccents(text).replace(/[’'-]/g, ' ');
  for (const { index, 0: name } of plain.matchAll(NAMED_BY_KIND)) {
    const start = foldedWords(plain.slice(0, index)).length;
    for (const word of words.slice(start, start + foldedWords(name).length)) word.isName = true;
  }
  return words;
}

/** How many words at the beginning are written like a name: three in "Land’s End". */
export function nameLength(words: readonly Word[]): number {
  const end = words.findIndex(({ isName, folded }) => !isName && folded !== 's');
  return end < 0 ? words.length : end;
}
