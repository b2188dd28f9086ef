import { LINKS, NOUNS, OTHER_WORDS, type Wording } from './abbreviations';
import { NAVTEX_FORECAST_ZONES, WATERS_AND_COUNTRIES } from './navtexZones';
import type { TranslatedPart } from './translatedPart';

type LexiconEntry = Pick<TranslatedPart, 'wording' | 'kind'>;

const ABBREVIATIONS = { ...NOUNS, ...LINKS, ...OTHER_WORDS };

/** The words of a text, and the blanks and punctuation marks between them. Receivers print "*" for a character that was lost. */
export const splitWords = (text: string) => text.match(/[\p{L}\d*]+(?:['’]\p{L}+)*|\s+|./gu) ?? [];

/** The key of a phrase. It is the same for "STRG WND" and "STRONG WIND", and across line breaks. */
const phraseKey = (words: readonly string[]) =>
  words
    .map((word) => {
      const written = ABBREVIATIONS[word.toUpperCase()]?.[0] ?? word;
      return /^\s/.test(word) ? ' ' : (written.includes(' ') ? word : written).toUpperCase();
    })
    .join('');

const entriesOf = (words: Readonly<Record<string, Wording>>, kind: TranslatedPart['kind']) =>
  Object.entries(words).map(([key, wording]): [string, LexiconEntry] => [key, { wording, kind }]);

/** Names of waters and countries, also after "IN" and "OFF". */
const NAME_ENTRIES = [...NAVTEX_FORECAST_ZONES.map(({ name }) => name), ...WATERS_AND_COUNTRIES].flatMap(
  (name) =>
    name.flatMap((key) => {
      const entry = (before: string, frenchBefore: string): [string, LexiconEntry] => [
        `${before}${key}`.replaceAll('’', "'").toUpperCase(),
        { wording: [before + name[0], frenchBefore + name[1]], kind: 'fixed' },
      ];
      return [entry('', ''), entry('in ', 'sur '), entry('off ', 'au large de ')];
    }),
);

/** The states of sea and visibility. "MOD" has another translation for each. */
const SCALES = [
  {
    nouns: ['SEA', 'SEAS', 'SEA STATE'],
    french: 'mer',
    states: {
      CALM: 'calme',
      SMOOTH: 'belle',
      SLGT: 'peu agitée',
      MOD: 'agitée',
      ROUGH: 'forte',
      'VERY ROUGH': 'très forte',
      HIGH: 'grosse',
      'VERY HIGH': 'très grosse',
      PHENOMENAL: 'énorme',
    },
  },
  {
    nouns: ['VIS'],
    french: 'visibilité',
    states: { GOOD: 'bonne', MOD: 'moyenne', POOR: 'mauvaise', 'VERY POOR': 'très mauvaise' },
  },
];
const BETWEEN_STATES = {
  ' TO ': ' à ',
  ' OR ': ' ou ',
  ' BECMG ': ' devenant ',
  ' OCNL ': ' par moments ',
  ', OCNL ': ', par moments ',
};

/** "SEA MOD", "MOD SEA", "MOD TO ROUGH", "VIS GOOD OCNL MOD" */
const SCALE_ENTRIES = SCALES.flatMap(({ nouns, french: frenchNoun, states }) => {
  const single = Object.entries(states);
  const double = single.flatMap(([state, french]) =>
    Object.entries(BETWEEN_STATES).flatMap(([between, frenchBetween]) =>
      single.map(([other, frenchOther]) => [state + between + other, french + frenchBetween + frenchOther]),
    ),
  );
  const entry = (key: string, french: string, kind: TranslatedPart['kind']): [string, LexiconEntry] => [
    key,
    { wording: [phraseKey(splitWords(key)).toLowerCase(), french], kind },
  ];
  return [
    ...single
      .filter(([state]) => !(state in ABBREVIATIONS))
      .map(([state, french]) => entry(state, french, 'word')),
    ...double.map(([states = '', french = '']) => entry(states, french, 'word')),
    ...[...single, ...double].flatMap(([states = '', french = '']) =>
      nouns.flatMap((noun) => [
        entry(`${noun} ${states}`, `${frenchNoun} ${french}`, 'noun'),
        entry(`${states} ${noun}`, `${frenchNoun} ${french}`, 'noun'),
      ]),
    ),
  ];
});

const ENTRIES = [
  ...entriesOf(OTHER_WORDS, 'word'),
  ...entriesOf(LINKS, 'link'),
  ...entriesOf(NOUNS, 'noun'),
  ...SCALE_ENTRIES,
  ...NAME_ENTRIES,
];
const LEXICON = new Map([
  ...ENTRIES.map(([key, entry]): [string, LexiconEntry] => [phraseKey(splitWords(key)), entry]),
  ...ENTRIES, // a word's own entry comes before that of an abbreviation for it: "LIGHT" isn't "LGT"
]);
const MAX_PHRASE_WORDS = Math.max(...ENTRIES.map(([key]) => splitWords(key).length));

/** The length and translation of the longest phrase of the lexicon that begins at a word. Null if there is none. */
export function longestPhrase(words: readonly string[], from: number, isAbbreviation: boolean) {
  const first = words[from] ?? '';
  let key = phraseKey([first]);
  const single = LEXICON.get(first.toUpperCase()) ?? LEXICON.get(key);
  let longest = single && isAbbreviation ? { length: 1, ...single } : null;
  for (let length = 2; length <= Math.min(MAX_PHRASE_WORDS, words.length - from); length++) {
    key += phraseKey([words[from + length - 1] ?? '']);
    const entry = LEXICON.get(key);
    if (entry) longest = { length, ...entry };
  }
  return longest;
}

/** Whether a word of a message is in the lexicon. */
export const isInLexicon = (word: string) => LEXICON.has(word.toUpperCase());
