import type { ContentLanguage } from '../../core/i18n/language';
import { positionsInText } from '../positionsInText';
import { NAVTEX_ABBREVIATIONS, type Wording } from './abbreviations';
import { isEnglishWord } from './englishWords';
import { type Fragment, inFrenchOrder } from './frenchOrder';
import { NAVTEX_FORECAST_ZONES } from './navtexZones';
import { FRENCH_WORDS, NAVTEX_PHRASES } from './phrases';
import { SHIP_NAME } from './shipNames';
import { translateDateTimeGroups } from './translateDateTimeGroups';

// A message is translated in three steps:
// 1. `tokensOf` applies the rules for times, positions, figures and the like, and splits the rest into words.
// 2. `fragmentsOf` looks up the longest phrases in the lexicon. The neighbouring words decide on ambiguous ones.
// 3. For French, `inFrenchOrder` changes the word order and makes the words agree.

/** A word, a blank or a punctuation mark of the message, or a longer part that a rule has translated. */
interface Token {
  raw: string;
  /** The rule's translation. Such a token isn't looked up in the lexicon. */
  translation?: string;
}

const inLanguage = ([english, french]: Wording, language: ContentLanguage) =>
  language === 'fr' ? french : english;

const splitTokens = (text: string) =>
  text.match(/\bST\.? [\p{L}'’]+|[\p{L}\d*]+(?:['’]\p{L}+)*|\s+|./gu) ?? [];

/**
 * The lexicon's key for some tokens. Any white space counts as a blank, so that phrases are also found across line
 * breaks.
 */
const lexiconKey = (tokens: readonly string[]) =>
  tokens
    .map((token) => (/^\s/.test(token) ? ' ' : token))
    .join('')
    .toUpperCase();

/** The compass points between the eight main ones. */
const INTERMEDIATE_POINTS = [
  ['NNE', 'North-Northeast', 'Nord-Nord-Est'],
  ['ENE', 'East-Northeast', 'Est-Nord-Est'],
  ['ESE', 'East-Southeast', 'Est-Sud-Est'],
  ['SSE', 'South-Southeast', 'Sud-Sud-Est'],
  ['SSW', 'South-Southwest', 'Sud-Sud-Ouest'],
  ['WSW', 'West-Southwest', 'Ouest-Sud-Ouest'],
  ['WNW', 'West-Northwest', 'Ouest-Nord-Ouest'],
  ['NNW', 'North-Northwest', 'Nord-Nord-Ouest'],
] as const;

/** "N OF", "SW PART" and the like. */
const DIRECTION_PHRASES = ['N', 'E', 'S', 'W', 'NE', 'SE', 'SW', 'NW'].flatMap(
  (letters): [string, Wording][] => {
    const [english = '', french = ''] = NAVTEX_ABBREVIATIONS[letters] ?? [];
    const [side, frenchSide] = [english.toLowerCase(), french.toLowerCase()];
    const toThe = /^[eo]/.test(frenchSide) ? 'à l’' : 'au ';
    return [
      [`${letters} OF`, [`${side} of`, `${toThe}${frenchSide} de`]],
      [`${letters} PART`, [`${side}ern part`, `partie ${frenchSide}`]],
      [`${letters} PARTS`, [`${side}ern parts`, `parties ${frenchSide}`]],
      [`${letters} COAST`, [`${side} coast`, `côte ${french}`]],
    ];
  },
);

/** Words and phrases that aren't abbreviated. The keys are in capitals. */
const FULL_WORDS = new Map(
  Object.entries(FRENCH_WORDS).map(([english, french]) => [
    english.toUpperCase(),
    [english, french] as Wording,
  ]),
);

/** All translations. The keys are English words or abbreviations in capitals. Later tables take precedence. */
const LEXICON: ReadonlyMap<string, Wording> = new Map<string, Wording>([
  ...NAVTEX_FORECAST_ZONES.flatMap(({ name }) =>
    name.map((zoneName): [string, Wording] => [zoneName.replaceAll('’', "'").toUpperCase(), name]),
  ),
  ...FULL_WORDS,
  ...DIRECTION_PHRASES,
  ...INTERMEDIATE_POINTS.map(([letters, ...wording]): [string, Wording] => [letters, wording]),
  ...Object.entries(NAVTEX_ABBREVIATIONS),
  ...Object.entries(NAVTEX_PHRASES),
]);
const MAX_PHRASE_TOKENS = Math.max(...Array.from(LEXICON.keys(), (phrase) => splitTokens(phrase).length));

const isNumber = (word: string) => /^\d/.test(word);
const isWord = (word: string) => /^[\p{L}\d]/u.test(word);

// The conditions below look at the words or punctuation marks before and after an ambiguous word.

/** At the end of a phrase: "SCILLY IS.", but not "LIGHT IS UNLIT". */
const isEndOfPhrase = (before: string, after: string) => isWord(before) && !isWord(after);
/** At the end of a place's name: "IBERIAN PEN MOV", but not "PEN DUICK". */
const isEndOfPlace = (before: string, after: string) =>
  isWord(before) && (!isWord(after) || LEXICON.has(after));
/** "MAY 2026", "UTC MAY", but not "WIND MAY INCREASE". */
const isNearTime = (before: string, after: string) =>
  isNumber(before) || isNumber(after) || /^(?:UTC|Z|GMT)$/.test(before) || /(?:UTC|Z)$/.test(before);
/** Words that can stand beside a day: other days, and "TO" or "EVERY". */
const BESIDE_DAY = /^(?:MON|TUE|WED|THU|FRI|SAT|SUN|TO|AND|EACH|EVERY)$/;
/** Beside a time or other days: "SAT AND SUN", but not "SUN GLARE". */
const isNearDay = (before: string, after: string) =>
  isNearTime(before, after) ||
  (BESIDE_DAY.test(before) && BESIDE_DAY.test(after)) ||
  (BESIDE_DAY.test(before) && !isWord(after));

const COMPASS = /^(?:[NESW]|[NS][EW]|NNE|ENE|ESE|SSE|SSW|WSW|WNW|NNW)$/;
const BEFORE_DIRECTION =
  /^(?:WND|WINDS?|FCST|FORECAST|VEER|VEERING|BACK|BACKING|BECMG|BECOMING|OR|TO|THEN|MOV|MOVING|FM|FROM|SWELL|SLWY|SLOWLY|RPDY|RAPIDLY|QCKY|DRIFTING)$/;
const AFTER_DIRECTION =
  /^(?:\d.*|OF|OR|TO|PARTS?|COASTS?|QUAD|WINDS?|WND|THEN|BACK|BACKING|VEER|VEERING|BECMG|BECOMING|INCR|DECR|LATER|SOON|FORCE|GALE|STORM|OCNL|LOC|SWELL)$/;
/** Things that a single letter can name: "BUOY N". */
const NAMED_BY_LETTER = /^(?:BUOY|POINT|AREA|MARK|SECTOR|BERTH|LINE|ROUTE|ZONE)$/;
/** "WND N", "N OF", but not "BUOY N". */
const isDirection = (before: string, after: string) =>
  after === 'OF' ||
  (!NAMED_BY_LETTER.test(before) &&
    (COMPASS.test(before) ||
      COMPASS.test(after) ||
      BEFORE_DIRECTION.test(before) ||
      AFTER_DIRECTION.test(after)));

/**
 * Abbreviations that can also be full words, letters or names, each with the condition under which it is the
 * abbreviation.
 */
const ABBREVIATION_CONDITIONS: Readonly<Record<string, (before: string, after: string) => boolean>> = {
  IS: isEndOfPhrase,
  PEN: isEndOfPlace,
  STR: isEndOfPlace,
  IF: isEndOfPhrase, // "ice free"
  MET: (_, after) => !/^(?:OFFICE|EIREANN|MAST)$/.test(after),
  SPLIT: (before) => /^(?:LOW|HIGH|TROUGH|FRONT)$/.test(before), // otherwise the harbour in Croatia
  LOW: (_, after) => isNumber(after),
  HIGH: (_, after) => isNumber(after),
  MAY: isNearTime,
  MAR: isNearTime,
  SUN: (before, after) => after === ':' || isNearDay(before, after),
  BACK: (_, after) => COMPASS.test(after) || after === 'TO',
  LONG: (_, after) => isNumber(after) || after === ':',
  EST: (before) => !isNumber(before),
  FURTHER: (_, after) => COMPASS.test(after) || /^(?:NORTH|SOUTH|EAST|WEST|OFFSHORE)$/.test(after),
  N: isDirection,
  E: isDirection,
  S: isDirection,
  W: isDirection,
  G: () => false, // gusts and metres have their own rules
  M: () => false,
};

const SEA_WORDS = /\b(?:SEAS?|ROUGH|SLIGHT|SLGT|SMOOTH|SWELL|WAVES?)\b/;
const WIND_WORDS = /\b(?:WINDS?|WND|BREEZE)\b/;
/** Beside these words "LOW" and "HIGH" are adjectives, not pressure areas. */
const HIGH_THINGS =
  /^(?:LEVEL|OPERATING|FLYING|VERY|TOO|BUILDINGS?|TOWER|MAST|LAND|LIGHTS?|TEMPERATURES?|SPRINGS?)$/;
/** With one of these in the sentence, "TO PORT" is a side, not a harbour. */
const STEERING_WORDS = /\b(?:LEAV(?:E|ING)|LIST(?:ING)?|HEELING|KEEP|PASS|TURN|ALTER)\b/;

/** The surroundings of a word or phrase in the message, in capitals. */
interface Context {
  /** The word or punctuation mark before it. */
  before: string;
  after: string;
  sentenceText: () => string;
}

/** A translation that holds in a certain context. */
interface ContextWording {
  when: (context: Context) => boolean;
  wording: Wording;
}

const ANYWHERE = () => true;

const MODERATE: readonly ContextWording[] = [
  { when: ({ after }) => after === 'SWELL' || /ERLY$/.test(after), wording: ['moderate', 'modéré'] },
  { when: ({ sentenceText }) => SEA_WORDS.test(sentenceText()), wording: ['moderate', 'agitée'] },
  { when: ({ sentenceText }) => WIND_WORDS.test(sentenceText()), wording: ['moderate', 'modéré'] },
  { when: ANYWHERE, wording: ['moderate', 'moyenne'] }, // visibility
];

const isBesideHighThing = ({ before, after }: Context) => HIGH_THINGS.test(before) || HIGH_THINGS.test(after);

/** French says "coup de vent" for "GALE FORCE", and "force" only before a number: "GALE FORCE 8". */
const forceWording = (strength: string): readonly ContextWording[] => [
  {
    when: ({ after }) => !isNumber(after),
    wording: [`${strength.toLowerCase()} force`, FULL_WORDS.get(strength)?.[1] ?? ''],
  },
];

/** Words and phrases whose meaning depends on the context. The first translation whose condition holds is used. */
const CONTEXT_WORDINGS: Readonly<Record<string, readonly ContextWording[]>> = {
  MODERATE,
  MOD: MODERATE,
  A: [
    // "BUOY A", or the first of a list
    { when: ({ before, after }) => !isWord(after) || NAMED_BY_LETTER.test(before), wording: ['A', 'A'] },
  ],
  LIGHT: [
    {
      when: ({ before, after }) =>
        /^(?:WINDS?|WND|ICING|ACCRETION|RAIN|SNOW)$/.test(before) || after === 'VARIABLE',
      wording: ['light', 'faible'],
    },
  ],
  HIGH: [
    { when: ({ before }) => /^(?:M|METRES|METERS|FT|FEET)$/.test(before), wording: ['high', 'de haut'] },
    { when: isBesideHighThing, wording: ['high', 'haut'] },
  ],
  LOW: [{ when: isBesideHighThing, wording: ['low', 'bas'] }],
  OVER: [{ when: ({ after }) => /^\d+(?:[.,]\d+)?$/.test(after), wording: ['over', 'de plus de'] }],
  BY: [
    {
      when: ({ after }) => /^(?:\d{4}|MIDNIGHT|NOON|TOMORROW|TONIGHT)$/.test(after),
      wording: ['by', 'd’ici'],
    },
    {
      when: ({ before }) => /^(?:REDUCED|INCREASED|DECREASED|RAISED|LOWERED)$/.test(before),
      wording: ['by', 'de'],
    },
  ],
  'GALE FORCE': forceWording('GALE'),
  'STORM FORCE': forceWording('STORM'),
  'HURRICANE FORCE': forceWording('HURRICANE'),
  'TO PORT': [
    { when: ({ sentenceText }) => STEERING_WORDS.test(sentenceText()), wording: ['to port', 'à bâbord'] },
  ],
  LEAVE: [
    {
      when: ({ sentenceText }) => /\bTO (?:PORT|STARBOARD)\b/.test(sentenceText()),
      wording: ['leave', 'laisser'],
    },
  ],
  CHANNEL: [{ when: ({ after }) => isNumber(after), wording: ['channel', 'canal'] }],
  MIN: [{ when: ({ before }) => isNumber(before), wording: ['minutes', 'minutes'] }],
  OFF: [{ when: ({ after }) => !isWord(after), wording: ['off', 'au large'] }],
  LONG: [{ when: ({ before }) => /^(?:M|NM|METRES|MILES)$/.test(before), wording: ['long', 'de long'] }],
};

/** The special translation of a word or phrase in its context; null if the usual one holds. */
function wordingInContext(phrase: string, context: Context): Wording | null {
  const contextWording = CONTEXT_WORDINGS[phrase]?.find(({ when }) => when(context));
  if (contextWording) return contextWording.wording;
  // "BACKING NORTHERLY" is a new direction, not a northerly wind.
  if (/ERLY$/.test(phrase) && /^(?:VEER|BACK|BECOM|BECMG)/.test(context.before))
    return [phrase.toLowerCase(), FULL_WORDS.get(phrase.slice(0, -4))?.[1] ?? phrase];
  return null;
}

/** Translates a pattern that the lexicon can't hold, such as a number with its unit. */
interface Rule {
  pattern: RegExp;
  translate: (match: RegExpMatchArray, language: ContentLanguage) => string;
}

const unchanged: Rule['translate'] = ([matchedText]) => matchedText;
const decimal = (text = '', language: ContentLanguage) => (language === 'fr' ? text.replace('.', ',') : text);

const RULES: readonly Rule[] = [
  // The station's own name: "MALIN HEAD RADIO".
  { pattern: /^[A-Z][A-Z .'-]{0,30}\bRADIO(?=\s*$|\s+NAV|\.)/gm, translate: unchanged },
  { pattern: SHIP_NAME, translate: unchanged },
  // The marks of beginning and end: "ZCZC AB12", "NNNN".
  { pattern: /ZCZC(?:\s*[A-Z]\s?[A-Z]\s?\d\d)?|\bNNNN\b/gi, translate: unchanged },
  // "WARNING NR. 9"
  {
    pattern: /\bN[RO]\.?\s*(?=\d)/g,
    translate: (_, language) => inLanguage(['number ', 'numéro '], language),
  },
  // "ON 12 MAY"
  {
    pattern: /\bON(?=\s+\d{1,2}\s+(?:JAN|FEB|MAR|APR|MAY|JUN|JUL|AUG|SEP|OCT|NOV|DEC))/g,
    translate: (_, language) => inLanguage(['on', 'le'], language),
  },
  // "N/W 811" is a navigational warning, not a direction, and a ship's name may be a common word.
  { pattern: /\bN\/W\b|\b(?:[MFSRC]\/[VTYS]|MV|MT|FV|SV|RV|SY)\s+[A-Z]+\b/g, translate: unchanged },
  // A light's character: "FL(2) 10S 25M 18M".
  {
    pattern: /\b(?:L?FL|V?Q|OC|ISO|MO)\s?(?:\([\w+]+\)\s?)?[WRGY]*\.?\s?\d+(?:\.\d+)?S(?:\s?\d+M)*\b/g,
    translate: unchanged,
  },
  // Gusts: "35 KT G 50".
  {
    pattern: /(?<=(?:\d|KTS?|KNOTS)\s{1,9})G\s*(?=\d)/g,
    translate: (_, language) => inLanguage(['gusting to ', 'rafales '], language),
  },
  // "35G50KT"
  {
    pattern: /\b(\d+)G(\d+)\s?KTS?\b/g,
    translate: ([, wind, gust], language) =>
      inLanguage([`${wind} gusting to ${gust} knots`, `${wind} rafales ${gust} nœuds`], language),
  },
  // A time, unlike the distance in "WITHIN 5 MILES": "WITHIN 6 TO 12 HOURS", "WITHIN THE NEXT 24 HRS".
  {
    pattern:
      /\bWITHIN(?:\s+THE)?(?:\s+(?:NEXT|(LAST)))?(?=\s+(?:[\d.,/-]+|(?!THE|NEXT|LAST)[A-Z]+)(?:\s+(?:TO|OR)\s+\w+)?\s?(?:H|HRS?|HOURS?|MINS?|MINUTES?|DAYS?)\b)/gi,
    translate: ([matchedText, last], language) =>
      inLanguage([matchedText.toLowerCase(), last ? 'depuis moins de' : 'd’ici'], language),
  },
  // A figure joined with its unit: "35KT".
  {
    pattern: /\b(\d+(?:\.\d+)?)(KTS?|NM|HPA|MB|KMH|CM|HRS?)\b/g,
    translate: ([, figure, unit = ''], language) =>
      `${decimal(figure, language)} ${inLanguage(LEXICON.get(unit) ?? [unit, unit], language)}`,
  },
  // A light's range is in miles: "RANGE REDUCED TO 9M".
  {
    pattern: /(?<=(?<!TID(?:E|AL) )\b(?:RANGE|VISIBLE)\b[^.\d]{0,20})\b(\d{1,2})\s?M\b/g,
    translate: ([, miles], language) =>
      `${miles} ${inLanguage(['nautical miles', 'milles nautiques'], language)}`,
  },
  // "2 M EAST OF BUOY", "WITHIN 5 M": this can be miles or metres, so it stays as it was sent.
  {
    pattern:
      /\b\d{1,2}(?:\.\d+)?\s?M(?=\s+(?:(?:[NSEW]{1,3}|(?:NORTH|SOUTH)?(?:EAST|WEST)?)\s+)?(?:OF|OFF|FROM|FM)\b)|(?<=\b(?:WITHIN|RADIUS|DISTANCE)(?:\s{1,9}OF)?\s{1,9})\d{1,2}(?:\.\d+)?\s?M\b/g,
    translate: unchanged,
  },
  // Any other figure with "M" is in metres: "SWELL 2.5 M".
  {
    pattern: /\b(\d+(?:\.\d+)?)\s?M\b(?![/'’])/g,
    translate: ([, height], language) =>
      `${decimal(height, language)} ${inLanguage(['metres', 'mètres'], language)}`,
  },
  // "SW'LY"
  {
    pattern: /\b([NESW]{1,3})['’-]?LY\b/g,
    translate([matchedText, letters = ''], language) {
      const direction = LEXICON.get(letters);
      if (!direction) return matchedText;
      return inLanguage([`${direction[0]}erly`, `de ${direction[1]}`], language);
    },
  },
];

/** Splits a text into tokens: the parts that rules have translated, and the single words between them. */
function tokensOf(text: string, language: ContentLanguage): Token[] {
  const translatedParts = [
    ...positionsInText(text).map(({ raw, start }) => ({ start, raw, translation: raw })),
    ...translateDateTimeGroups(text, language),
    ...RULES.flatMap(({ pattern, translate }) =>
      Array.from(text.matchAll(pattern), (match) => ({
        start: match.index,
        raw: match[0],
        translation: translate(match, language),
      })),
    ),
  ].sort((a, b) => a.start - b.start || b.raw.length - a.raw.length); // of overlapping parts the first and longest counts
  const tokens: Token[] = [];
  let end = 0;
  const addWords = (until: number) =>
    tokens.push(...splitTokens(text.slice(end, until)).map((raw) => ({ raw })));
  for (const { start, raw, translation } of translatedParts) {
    if (start < end) continue;
    addWords(start);
    tokens.push({ raw, translation });
    end = start + raw.length;
  }
  addWords(text.length);
  return tokens;
}

/** The next word or punctuation mark in a direction. Blanks, hyphens and slashes are skipped. */
function neighbourWord(tokens: readonly Token[], from: number, step: 1 | -1): string {
  let i = from + step;
  while (/^(?:\s+|[-/])$/.test(tokens[i]?.raw ?? '')) i += step;
  const neighbour = tokens[i]?.raw.toUpperCase().trim().split(/\s+/) ?? [];
  return neighbour.at(step === 1 ? 0 : -1) ?? '';
}

/** Maximum number of tokens on either side in which the ends of a sentence are searched for. */
const MAX_SENTENCE_TOKENS = 80;

/** The sentence around a token, in capitals. */
function sentenceAt(tokens: readonly Token[], index: number): string {
  const isEnd = ({ raw }: Token) => raw === '.';
  const before = tokens.slice(Math.max(0, index - MAX_SENTENCE_TOKENS), index);
  const after = tokens.slice(index, index + MAX_SENTENCE_TOKENS);
  const end = after.findIndex(isEnd);
  const sentence = [
    ...before.slice(before.findLastIndex(isEnd) + 1),
    ...(end < 0 ? after : after.slice(0, end)),
  ];
  return lexiconKey(sentence.map(({ raw }) => raw));
}

interface LexiconMatch {
  wording: Wording;
  /** The number of tokens that it translates. */
  length: number;
}

/** Finds the longest phrase of the lexicon that begins at a token. */
function longestMatch(tokens: readonly Token[], from: number): LexiconMatch | null {
  const ahead = tokens.slice(from, from + MAX_PHRASE_TOKENS);
  const firstTranslated = ahead.findIndex(({ translation }) => translation !== undefined);
  const maxLength = firstTranslated < 0 ? ahead.length : firstTranslated;
  for (let length = maxLength; length > 0; length--) {
    const phrase = lexiconKey(ahead.slice(0, length).map(({ raw }) => raw));
    const wording = LEXICON.get(phrase);
    if (!wording) continue;
    const context: Context = {
      before: neighbourWord(tokens, from, -1),
      after: neighbourWord(tokens, from + length - 1, 1),
      sentenceText: () => sentenceAt(tokens, from),
    };
    const contextWording = wordingInContext(phrase, context);
    if (contextWording) return { wording: contextWording, length };
    const isAbbreviation = ABBREVIATION_CONDITIONS[phrase]?.(context.before, context.after) ?? true;
    const isSmallLetter = phrase.length === 1 && ahead[0]?.raw !== phrase; // "e" isn't "East"
    if (isAbbreviation && !isSmallLetter) return { wording, length };
    const fullWord = FULL_WORDS.get(phrase);
    if (fullWord) return { wording: fullWord, length };
  }
  return null;
}

const ENGLISH_WORDS =
  /\b(?:THE|AND|OF|IN|IS|TO|BY|AT|FROM|WITH|UNTIL|BETWEEN|WARNING|WNG|VESSELS|REQUESTED|POSITION|LIGHT|BUOY|WIND|WND|FCST|FORECAST|SEA|GOOD|AREA|CANCEL)\b/gi;
const FOREIGN_WORDS =
  /\b(?:DE|DU|DES|LA|LE|LES|ET|AU|AUX|SUR|PAR|POUR|DANS|VENT|MER|EL|LOS|LAS|DEL|EN|CON|VIENTO|MAR|DI|DELLA|NEL|VENTO|DO|DA|NA|DER|DIE|UND|IM|MIT|WIND AUS|OG|FRA|TIL|VIND|AVIS|AVISO|AVVISO)\b/gi;
const countOf = (text: string, wordPattern: RegExp) => text.match(wordPattern)?.length ?? 0;

/** Whether a message is in English. National services use the country's language, which isn't translated. */
export const isEnglish = (text: string) =>
  countOf(text, FOREIGN_WORDS) < 3 || countOf(text, ENGLISH_WORDS) >= countOf(text, FOREIGN_WORDS);

/** Contracts "de" and "à" with the next word: "de le feu" becomes "du feu", "de île" becomes "d’île". */
const withContractions = (french: string) =>
  french
    .replace(/\bdans (?:la |l’)(?=(?:mer|Manche|Méditerranée|Baltique|Adriatique)\b)/g, 'en ')
    .replace(/\bde les (?=\p{L})/gu, 'des ')
    .replace(/(?<!\p{L})à les (?=\p{L})/gu, 'aux ')
    .replace(/\b([dD])e (?=[aeiouyéèêâîôœ]|h(?!aut|ors|uit))/gi, '$1’')
    .replace(/\bde le (?=\p{L})/gu, 'du ')
    .replace(/(?<!\p{L})à le (?=\p{L})/gu, 'au ')
    .replace(/(?<=\p{Ll}):/gu, '\u00a0:');

/** Translates the tokens with the lexicon. A word that it doesn't have keeps its text. */
function fragmentsOf(tokens: readonly Token[], language: ContentLanguage): Fragment[] {
  const fragments: Fragment[] = [];
  let hasPostponedBreak = false; // a line break within a translated phrase moves behind it
  for (let i = 0; i < tokens.length; ) {
    const { raw, translation } = tokens[i] as Token;
    const isTranslated = translation !== undefined;
    const match = !isTranslated && isWord(raw) ? longestMatch(tokens, i) : null;
    if (match) {
      const text = inLanguage(match.wording, language);
      const source = tokens.slice(i, i + match.length).map((token) => token.raw);
      hasPostponedBreak ||= source.some((token) => token.includes('\n'));
      if (text) fragments.push({ text, kind: 'word', source: source.join('') });
      i += match.length;
      // Where French omits a word, the blank after it is omitted too.
      if (!text && /^[^\S\n]+$/.test(tokens[i]?.raw ?? '')) i++;
      continue;
    }
    const isBlank = !isTranslated && /^\s+$/.test(raw);
    const isName = !isTranslated && /^\p{Lu}/u.test(raw) && !isEnglishWord(raw);
    fragments.push({
      text: isBlank && hasPostponedBreak ? '\n' : (translation ?? raw),
      kind: isName ? 'name' : 'other',
    });
    if (isBlank) hasPostponedBreak = false;
    i++;
  }
  return fragments;
}

/**
 * Translates a NAVTEX message into plain English or French, with its line breaks. Unknown words, and messages that
 * aren't in English, stay as they were sent.
 */
export function translateNavtexText(text: string, language: ContentLanguage): string {
  if (!isEnglish(text)) return text;
  const fragments = fragmentsOf(tokensOf(text, language), language);
  return language === 'fr'
    ? withContractions(inFrenchOrder(fragments))
    : fragments.map((fragment) => fragment.text).join('');
}
