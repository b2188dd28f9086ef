import type { ContentLanguage } from '../../core/i18n/language';
import { positionsInText } from '../positionsInText';
import { NAVTEX_ABBREVIATIONS, type Wording } from './abbreviations';
import { sayDateTimeGroups } from './dateTimeGroups';
import { isEnglishWord } from './englishWords';
import { inFrenchOrder, type Said } from './frenchOrder';
import { NAVTEX_FORECAST_ZONES } from './navtexZones';
import { FRENCH_WORDS, NAVTEX_PHRASES } from './phrases';
import { SHIP_NAME } from './shipNames';

/** A word, a blank or a sign of the message. */
interface Piece {
  raw: string;
  /** Set for what is worded by a rule of its own, and not looked up any more. */
  said?: string;
}

const splitWords = (text: string) =>
  text.match(/\bST\.? [\p{L}'’]+|[\p{L}\d*]+(?:['’]\p{L}+)*|\s+|./gu) ?? [];

/** Abbreviations and phrases by their pieces, so that "OFF STATION" is also found across the end of a line. */
const key = (pieces: readonly string[]) =>
  pieces
    .map((piece) => (/^\s/.test(piece) ? ' ' : piece))
    .join('')
    .toUpperCase();

const POINTS = [
  ['NNE', 'North-Northeast', 'Nord-Nord-Est'],
  ['ENE', 'East-Northeast', 'Est-Nord-Est'],
  ['ESE', 'East-Southeast', 'Est-Sud-Est'],
  ['SSE', 'South-Southeast', 'Sud-Sud-Est'],
  ['SSW', 'South-Southwest', 'Sud-Sud-Ouest'],
  ['WSW', 'West-Southwest', 'Ouest-Sud-Ouest'],
  ['WNW', 'West-Northwest', 'Ouest-Nord-Ouest'],
  ['NNW', 'North-Northwest', 'Nord-Nord-Ouest'],
] as const;

const BETWEEN_POINTS = ['N', 'E', 'S', 'W', 'NE', 'SE', 'SW', 'NW'].flatMap(
  (letters): [string, Wording][] => {
    const [english = '', french = ''] = NAVTEX_ABBREVIATIONS[letters] ?? [];
    const [side, frenchSide] = [english.toLowerCase(), french.toLowerCase()];
    return [
      [`${letters} OF`, [`${side} of`, `${/^[eo]/.test(frenchSide) ? 'à l’' : 'au '}${frenchSide} de`]],
      [`${letters} PART`, [`${side}ern part`, `partie ${frenchSide}`]],
      [`${letters} PARTS`, [`${side}ern parts`, `parties ${frenchSide}`]],
      [`${letters} COAST`, [`${side} coast`, `côte ${french}`]],
    ];
  },
);

const FRENCH = new Map(
  Object.entries(FRENCH_WORDS).map(([words, french]) => [words.toUpperCase(), [words, french] as Wording]),
);

const LEXICON: ReadonlyMap<string, Wording> = new Map<string, Wording>([
  ...NAVTEX_FORECAST_ZONES.flatMap(({ name }) =>
    name.map((one): [string, Wording] => [one.replaceAll('’', "'").toUpperCase(), name]),
  ),
  ...FRENCH,
  ...BETWEEN_POINTS,
  ...POINTS.map(([letters, ...wording]): [string, Wording] => [letters, wording]),
  ...Object.entries(NAVTEX_ABBREVIATIONS),
  ...Object.entries(NAVTEX_PHRASES),
]);
const LONGEST = Math.max(...Array.from(LEXICON.keys(), (words) => splitWords(words).length));

const isNumber = (word: string) => /^\d/.test(word);
const isWord = (word: string) => /^[\p{L}\d]/u.test(word);
/** "SCILLY IS.", and not "LIGHT IS UNLIT" */
const endsName = (before: string, after: string) => isWord(before) && !isWord(after);
/** "IBERIAN PEN MOV", and not "PEN DUICK" */
const endsPlace = (before: string, after: string) => isWord(before) && (!isWord(after) || LEXICON.has(after));
const nearTime = (before: string, after: string) =>
  isNumber(before) || isNumber(after) || /^(?:UTC|Z|GMT)$/.test(before) || /(?:UTC|Z)$/.test(before);
const DAYS = /^(?:MON|TUE|WED|THU|FRI|SAT|SUN|TO|AND|EACH|EVERY)$/;
const nearDays = (before: string, after: string) =>
  nearTime(before, after) || (DAYS.test(before) && DAYS.test(after)) || (DAYS.test(before) && !isWord(after));

const COMPASS = /^(?:[NESW]|[NS][EW]|NNE|ENE|ESE|SSE|SSW|WSW|WNW|NNW)$/;
const BEFORE_WIND =
  /^(?:WND|WINDS?|FCST|FORECAST|VEER|VEERING|BACK|BACKING|BECMG|BECOMING|OR|TO|THEN|MOV|MOVING|FM|FROM|SWELL|SLWY|SLOWLY|RPDY|RAPIDLY|QCKY|DRIFTING)$/;
const AFTER_WIND =
  /^(?:\d.*|OF|OR|TO|PARTS?|COASTS?|QUAD|WINDS?|WND|THEN|BACK|BACKING|VEER|VEERING|BECMG|BECOMING|INCR|DECR|LATER|SOON|FORCE|GALE|STORM|OCNL|LOC|SWELL)$/;
/** What a letter can be the name of: "BUOY N". */
const NAMED = /^(?:BUOY|POINT|AREA|MARK|SECTOR|BERTH|LINE|ROUTE|ZONE)$/;
const isDirection = (before: string, after: string) =>
  after === 'OF' ||
  (!NAMED.test(before) &&
    (COMPASS.test(before) || COMPASS.test(after) || BEFORE_WIND.test(before) || AFTER_WIND.test(after)));

/** Abbreviations that are also plain words, letters or names: when each is the abbreviation. */
const ONLY_WHERE: Readonly<Record<string, (before: string, after: string) => boolean>> = {
  IS: endsName,
  PEN: endsPlace,
  STR: endsPlace,
  IF: endsName,
  MET: (_, after) => !/^(?:OFFICE|EIREANN|MAST)$/.test(after),
  SPLIT: (before) => /^(?:LOW|HIGH|TROUGH|FRONT)$/.test(before), // else the harbour
  LOW: (_, after) => isNumber(after),
  HIGH: (_, after) => isNumber(after),
  MAY: nearTime,
  MAR: nearTime,
  SUN: (before, after) => after === ':' || nearDays(before, after),
  BACK: (_, after) => COMPASS.test(after) || after === 'TO',
  LONG: (_, after) => isNumber(after) || after === ':',
  EST: (before) => !isNumber(before),
  FURTHER: (_, after) => COMPASS.test(after) || /^(?:NORTH|SOUTH|EAST|WEST|OFFSHORE)$/.test(after),
  N: isDirection,
  E: isDirection,
  S: isDirection,
  W: isDirection,
  G: () => false, // a rule of its own, as for metres
  M: () => false,
};

const OF_SEA = /\b(?:SEAS?|ROUGH|SLIGHT|SLGT|SMOOTH|SWELL|WAVES?)\b/;
const OF_WIND = /\b(?:WINDS?|WND|BREEZE)\b/;
/** Else a "LOW" or "HIGH" is one of the weather chart. */
const HAS_HEIGHT =
  /^(?:LEVEL|OPERATING|FLYING|VERY|TOO|BUILDINGS?|TOWER|MAST|LAND|LIGHTS?|TEMPERATURES?|SPRINGS?)$/;
/** Else "TO PORT" is a harbour. */
const STEERS = /\b(?:LEAV(?:E|ING)|LIST(?:ING)?|HEELING|KEEP|PASS|TURN|ALTER)\b/;

/** Words that mean another thing beside a number, at the end, or by what their sentence tells of. */
function special(word: string, before: string, after: string, sentence: () => string): Wording | null {
  if (word === 'MODERATE' || word === 'MOD') {
    if (after === 'SWELL' || /ERLY$/.test(after)) return ['moderate', 'modéré'];
    const words = sentence();
    return ['moderate', OF_SEA.test(words) ? 'agitée' : OF_WIND.test(words) ? 'modéré' : 'moyenne'];
  }
  if (word === 'A' && (!isWord(after) || NAMED.test(before))) return ['A', 'A']; // "BUOY A", or the first of a list
  if (word === 'LIGHT' && (/^(?:WINDS?|WND|ICING|ACCRETION|RAIN|SNOW)$/.test(before) || after === 'VARIABLE'))
    return ['light', 'faible'];
  if (word === 'HIGH' && /^(?:M|METRES|METERS|FT|FEET)$/.test(before)) return ['high', 'de haut'];
  if (word === 'OVER' && /^\d+(?:[.,]\d+)?$/.test(after)) return ['over', 'de plus de'];
  if (word === 'BY' && /^(?:\d{4}|MIDNIGHT|NOON|TOMORROW|TONIGHT)$/.test(after)) return ['by', 'd’ici'];
  if (word === 'BY' && /^(?:REDUCED|INCREASED|DECREASED|RAISED|LOWERED)$/.test(before)) return ['by', 'de'];
  if ((word === 'LOW' || word === 'HIGH') && (HAS_HEIGHT.test(before) || HAS_HEIGHT.test(after)))
    return word === 'LOW' ? ['low', 'bas'] : ['high', 'haut'];
  // Without a number "force" is no word of the French scale.
  const [, strength] = /^(GALE|STORM|HURRICANE) FORCE$/.exec(word) ?? [];
  if (strength && !isNumber(after)) return [word.toLowerCase(), FRENCH.get(strength)?.[1] ?? ''];
  if (word === 'TO PORT' && STEERS.test(sentence())) return ['to port', 'à bâbord'];
  if (word === 'LEAVE' && /\bTO (?:PORT|STARBOARD)\b/.test(sentence())) return ['leave', 'laisser'];
  if (word === 'CHANNEL' && isNumber(after)) return ['channel', 'canal'];
  if (word === 'MIN' && isNumber(before)) return ['minutes', 'minutes'];
  if (/ERLY$/.test(word) && /^(?:VEER|BACK|BECOM|BECMG)/.test(before))
    return [word.toLowerCase(), FRENCH.get(word.slice(0, -4))?.[1] ?? word];
  if (word === 'OFF' && !isWord(after)) return ['off', 'au large'];
  if (word === 'LONG' && /^(?:M|NM|METRES|MILES)$/.test(before)) return ['long', 'de long'];
  return null;
}

interface Rule {
  pattern: RegExp;
  say: (match: RegExpMatchArray, language: ContentLanguage) => string;
}

const asSent: Rule['say'] = ([words]) => words;
const number = (text = '', language: ContentLanguage) => (language === 'fr' ? text.replace('.', ',') : text);

const RULES: readonly Rule[] = [
  // The station's own name: "MALIN HEAD RADIO"
  { pattern: /^[A-Z][A-Z .'-]{0,30}\bRADIO(?=\s*$|\s+NAV|\.)/gm, say: asSent },
  { pattern: SHIP_NAME, say: asSent },
  { pattern: /ZCZC(?:\s*[A-Z]\s?[A-Z]\s?\d\d)?|\bNNNN\b/gi, say: asSent },
  { pattern: /\bN[RO]\.?\s*(?=\d)/g, say: (_, language) => (language === 'fr' ? 'numéro ' : 'number ') },
  {
    pattern: /\bON(?=\s+\d{1,2}\s+(?:JAN|FEB|MAR|APR|MAY|JUN|JUL|AUG|SEP|OCT|NOV|DEC))/g,
    say: (_, language) => (language === 'fr' ? 'le' : 'on'),
  },
  // "N/W 811" is a navigational warning, and a ship's name may be of plain words.
  { pattern: /\bN\/W\b|\b(?:[MFSRC]\/[VTYS]|MV|MT|FV|SV|RV|SY)\s+[A-Z]+\b/g, say: asSent },
  // A light's character: "FL(2) 10S 25M 18M"
  {
    pattern: /\b(?:L?FL|V?Q|OC|ISO|MO)\s?(?:\([\w+]+\)\s?)?[WRGY]*\.?\s?\d+(?:\.\d+)?S(?:\s?\d+M)*\b/g,
    say: asSent,
  },
  {
    pattern: /(?<=(?:\d|KTS?|KNOTS)\s{1,9})G\s*(?=\d)/g,
    say: (_, language) => (language === 'fr' ? 'rafales ' : 'gusting to '),
  },
  {
    pattern: /\b(\d+)G(\d+)\s?KTS?\b/g,
    say: ([, wind, gust], language) =>
      language === 'fr' ? `${wind} rafales ${gust} nœuds` : `${wind} gusting to ${gust} knots`,
  },
  {
    pattern: /\b(\d+(?:\.\d+)?)(KTS?|NM|HPA|MB|KMH|CM)\b/g,
    say: ([, figure, unit = ''], language) =>
      `${number(figure, language)} ${LEXICON.get(unit)?.[language === 'fr' ? 1 : 0]}`,
  },
  // A light's range is in miles.
  {
    pattern: /(?<=(?<!TID(?:E|AL) )\b(?:RANGE|VISIBLE)\b[^.\d]{0,20})\b(\d{1,2})\s?M\b/g,
    say: ([, miles], language) => `${miles} ${language === 'fr' ? 'milles nautiques' : 'nautical miles'}`,
  },
  // "2 M EAST OF BUOY", "WITHIN 5 M": miles or metres, the message alone doesn't tell.
  {
    pattern:
      /\b\d{1,2}(?:\.\d+)?\s?M(?=\s+(?:(?:[NSEW]{1,3}|(?:NORTH|SOUTH)?(?:EAST|WEST)?)\s+)?(?:OF|OFF|FROM|FM)\b)|(?<=\b(?:WITHIN|RADIUS|DISTANCE)(?:\s{1,9}OF)?\s{1,9})\d{1,2}(?:\.\d+)?\s?M\b/g,
    say: asSent,
  },
  {
    pattern: /\b(\d+(?:\.\d+)?)\s?M\b(?![/'’])/g,
    say: ([, height], language) => `${number(height, language)} ${language === 'fr' ? 'mètres' : 'metres'}`,
  },
  {
    pattern: /\b([NESW]{1,3})['’-]?LY\b/g,
    say([words, letters = ''], language) {
      const wording = LEXICON.get(letters);
      if (!wording) return words;
      return language === 'fr' ? `de ${wording[1]}` : `${wording[0]}erly`;
    },
  },
];

/** What a rule has worded, and between it the single words. */
function piecesOf(text: string, language: ContentLanguage): Piece[] {
  const worded = [
    ...positionsInText(text).map(({ raw, start }) => ({ start, raw, said: raw })),
    ...sayDateTimeGroups(text, language),
    ...RULES.flatMap(({ pattern, say }) =>
      Array.from(text.matchAll(pattern), (match) => ({
        start: match.index,
        raw: match[0],
        said: say(match, language),
      })),
    ),
  ].sort((a, b) => a.start - b.start || b.raw.length - a.raw.length);
  const pieces: Piece[] = [];
  let end = 0;
  const words = (until: number) => pieces.push(...splitWords(text.slice(end, until)).map((raw) => ({ raw })));
  for (const { start, raw, said } of worded) {
    if (start < end) continue;
    words(start);
    pieces.push({ raw, said });
    end = start + raw.length;
  }
  words(text.length);
  return pieces;
}

/** The next word or sign that way; a line between two directions joins them. */
function neighbour(pieces: readonly Piece[], from: number, step: 1 | -1): string {
  let i = from + step;
  while (/^(?:\s+|[-/])$/.test(pieces[i]?.raw ?? '')) i += step;
  const words = pieces[i]?.raw.toUpperCase().trim().split(/\s+/) ?? [];
  return words.at(step === 1 ? 0 : -1) ?? '';
}

/** Pieces on either side; a sentence of a message is shorter. */
const SENTENCE = 80;

function sentenceAt(pieces: readonly Piece[], at: number): string {
  const isEnd = ({ raw }: Piece) => raw === '.';
  const before = pieces.slice(Math.max(0, at - SENTENCE), at);
  const after = pieces.slice(at, at + SENTENCE);
  const end = after.findIndex(isEnd);
  const words = [
    ...before.slice(before.findLastIndex(isEnd) + 1),
    ...(end < 0 ? after : after.slice(0, end)),
  ];
  return key(words.map(({ raw }) => raw));
}

interface Found {
  wording: Wording;
  /** Pieces that it stands for. */
  length: number;
}

function lookUp(pieces: readonly Piece[], from: number): Found | null {
  const ahead = pieces.slice(from, from + LONGEST);
  const worded = ahead.findIndex(({ said }) => said !== undefined);
  const room = worded < 0 ? ahead.length : worded;
  for (let length = room; length > 0; length--) {
    const raw = pieces.slice(from, from + length).map((piece) => piece.raw);
    const words = key(raw);
    const wording = LEXICON.get(words);
    if (!wording) continue;
    const before = neighbour(pieces, from, -1);
    const after = neighbour(pieces, from + length - 1, 1);
    const meant = special(words, before, after, () => sentenceAt(pieces, from));
    if (meant) return { wording: meant, length };
    const isMeant = ONLY_WHERE[words]?.(before, after) ?? true;
    if (isMeant && (words.length > 1 || raw[0] === words)) return { wording, length };
    const plain = FRENCH.get(words);
    if (plain) return { wording: plain, length };
  }
  return null;
}

const ENGLISH =
  /\b(?:THE|AND|OF|IN|IS|TO|BY|AT|FROM|WITH|UNTIL|BETWEEN|WARNING|WNG|VESSELS|REQUESTED|POSITION|LIGHT|BUOY|WIND|WND|FCST|FORECAST|SEA|GOOD|AREA|CANCEL)\b/gi;
const OTHERS =
  /\b(?:DE|DU|DES|LA|LE|LES|ET|AU|AUX|SUR|PAR|POUR|DANS|VENT|MER|EL|LOS|LAS|DEL|EN|CON|VIENTO|MAR|DI|DELLA|NEL|VENTO|DO|DA|NA|DER|DIE|UND|IM|MIT|WIND AUS|OG|FRA|TIL|VIND|AVIS|AVISO|AVVISO)\b/gi;
const countOf = (text: string, words: RegExp) => text.match(words)?.length ?? 0;

/** The national service speaks the country's language, whose words aren't English abbreviations. */
export const isEnglish = (text: string) =>
  countOf(text, OTHERS) < 3 || countOf(text, ENGLISH) >= countOf(text, OTHERS);

/** "de" and "à" as they are said before the next word. */
const joined = (french: string) =>
  french
    .replace(/\bdans (?:la |l’)(?=(?:mer|Manche|Méditerranée|Baltique|Adriatique)\b)/g, 'en ')
    .replace(/\bde les (?=\p{L})/gu, 'des ')
    .replace(/(?<!\p{L})à les (?=\p{L})/gu, 'aux ')
    .replace(/\b([dD])e (?=[aeiouyéèêâîôœ]|h(?!aut|ors|uit))/gi, '$1’')
    .replace(/\bde le (?=\p{L})/gu, 'du ')
    .replace(/(?<!\p{L})à le (?=\p{L})/gu, 'au ')
    .replace(/(?<=\p{Ll}):/gu, '\u00a0:');

/**
 * A message in plain words, with its line breaks. What is worded once isn't searched again; what isn't known stays as it
 * was sent.
 */
export function translateNavtexText(text: string, language: ContentLanguage): string {
  if (!isEnglish(text)) return text;
  const pieces = piecesOf(text, language);
  const said: Said[] = [];
  let breaks = false; // after a phrase that went on in the next line
  for (let i = 0; i < pieces.length; ) {
    const { raw, said: worded } = pieces[i] as Piece;
    const found = worded === undefined && /[\p{L}\d]/u.test(raw) ? lookUp(pieces, i) : null;
    if (found) {
      const words = found.wording[language === 'fr' ? 1 : 0];
      const sent = pieces
        .slice(i, i + found.length)
        .map((piece) => piece.raw)
        .join('');
      breaks ||= sent.includes('\n');
      if (words) said.push({ text: words, kind: 'word', sent });
      i += found.length;
      // A French sentence without its article has no blank in that place either.
      if (!words && /^[^\S\n]+$/.test(pieces[i]?.raw ?? '')) i++;
      continue;
    }
    const isBlank = worded === undefined && /^\s+$/.test(raw);
    const isName = worded === undefined && /^\p{Lu}/u.test(raw) && !isEnglishWord(raw);
    said.push({ text: isBlank && breaks ? '\n' : (worded ?? raw), kind: isName ? 'name' : 'other' });
    if (isBlank) breaks = false;
    i++;
  }
  return language === 'fr' ? joined(inFrenchOrder(said)) : said.map((one) => one.text).join('');
}
