import { boxesInText, positionsInText } from '../positionsInText';
import { ABBREVIATION_CONDITIONS, wordsAround } from './abbreviationConditions';
import type { Wording } from './abbreviations';
import { translateDirections } from './directions';
import { translateFigures } from './figures';
import { longestPhrase, splitWords } from './lexicon';
import { navareaIn } from './navtexStations';
import { translateDateTimeGroups } from './translateDateTimeGroups';
import { partOf, type TranslatedPart } from './translatedPart';

const SHIP =
  'VESSEL|SHIP|YACHT|TUG|BARGE|TRAWLER|TANKER|FERRY|BOAT|RIG|PLATFORM|[MFSRC]/[VTYS]|MV|MT|FV|SV|RV|SY';
/** A ship's name. It may end earlier or go on. */
const SHIP_NAME = new RegExp(`\\b(?:${SHIP})(?:\\s(?![NESW]{1,3}\\b)[A-Z]+){1,2}\\b`, 'g');
const QUOTED_NAME = /"[^"\n]{1,40}"/g;

/** Removes the names of ships and marks from a text: "VIKING" may be one. */
export const withoutNames = (text: string) => text.replace(QUOTED_NAME, '.').replace(SHIP_NAME, '.');

/** Parts that stay as they were sent. After a ship it isn't certain where its name ends, so its sentence stays English. */
const UNCHANGED: readonly { pattern: RegExp; isCertain: boolean }[] = [
  { pattern: /ZCZC(?:\s*[A-Z]\s?[A-Z]\s?\d\d)?|\bNNNN\b/gi, isCertain: true },
  { pattern: QUOTED_NAME, isCertain: true },
  { pattern: /^[A-Z][A-Z .'-]{0,30}\bRADIO$/gm, isCertain: true },
  { pattern: /\b\d{4}\s?(?:UTC|GMT|Z)\b/g, isCertain: true },
  { pattern: /\bN\/W\b/g, isCertain: true }, // a navigational warning, not a direction
  {
    // A light's character: "FL(2) 10S 25M 18M".
    pattern: /\b(?:L?FL|V?Q|OC|ISO|MO)\s?(?:\([\w+]+\)\s?)?[WRGY]*\.?\s?\d+(?:\.\d+)?S(?:\s?\d+M)*\b/g,
    isCertain: true,
  },
  { pattern: SHIP_NAME, isCertain: false },
];

/** Stands for the characters of a position in a text, so that no rule reads a part of it. */
const MASK = '\uE000';

/** The parts that rules recognise, in the text's order. Of overlapping ones the first and longest counts. */
function recognisedParts(text: string): TranslatedPart[] {
  const positions = [...positionsInText(text), ...boxesInText(text)]
    .map(({ raw, start }): TranslatedPart => ({ raw, start, wording: [raw, raw], kind: 'fixed' }))
    .sort((a, b) => a.start - b.start);
  let rest = '';
  for (const { start, raw } of positions) rest += text.slice(rest.length, start) + MASK.repeat(raw.length);
  rest += text.slice(rest.length);
  const parts = [
    ...positions,
    ...UNCHANGED.flatMap(({ pattern, isCertain }) =>
      Array.from(rest.matchAll(pattern), (match) =>
        partOf(match, isCertain ? [match[0], match[0]] : [match[0]]),
      ),
    ),
    ...Array.from(rest.matchAll(/\bNAVAREA\s(\d+|[A-Z]+)\b/gi)).flatMap((match) => {
      const number = Number(match[1]) || navareaIn(match[0]);
      const wording = [`Navigational Area ${number}`, `Zone de navigation ${number}`] as const;
      return number ? partOf(match, wording, 'noun') : [];
    }),
    ...translateDateTimeGroups(rest),
    ...translateFigures(rest),
    ...translateDirections(rest),
  ].sort((a, b) => a.start - b.start || b.raw.length - a.raw.length);
  let end = 0;
  return parts.filter(({ start, raw }) => {
    const isFree = start >= end;
    if (isFree) end = start + raw.length;
    return isFree;
  });
}

/** Moves a line break within a translated phrase to the next blank. */
function withLineBreaks(parts: readonly TranslatedPart[]): TranslatedPart[] {
  let isBreakMissing = false;
  return parts.map((part) => {
    if (/\S/.test(part.raw)) {
      isBreakMissing ||= part.raw.includes('\n') && !part.wording[0].includes('\n');
      return part;
    }
    const wording: Wording = isBreakMissing ? ['\n', '\n'] : part.wording;
    isBreakMissing = false;
    return { ...part, wording };
  });
}

/** Splits a text into its parts, each with its translation. */
export function partsOf(text: string, inWeather: boolean): TranslatedPart[] {
  const parts: TranslatedPart[] = [];
  let end = 0;
  const addWords = (until: number) => {
    const words = splitWords(text.slice(end, until));
    for (let i = 0; i < words.length; ) {
      const word = words[i] as string;
      const isWord = /^\*?\p{L}/u.test(word);
      const context = () => ({ ...wordsAround(text, end, end + word.length), isWeather: inWeather });
      const isAbbreviation = ABBREVIATION_CONDITIONS[word.toUpperCase()]?.(context()) ?? true;
      const phrase = isWord ? longestPhrase(words, i, isAbbreviation) : null;
      const raw = words.slice(i, i + (phrase?.length ?? 1)).join('');
      const { wording, kind } = phrase ?? { wording: isWord ? [raw] : [raw, raw], kind: 'fixed' };
      parts.push({ start: end, raw, wording, kind, isUnknown: isWord && !phrase });
      i += phrase?.length ?? 1;
      end += raw.length;
    }
  };
  for (const part of recognisedParts(text)) {
    addWords(part.start);
    parts.push(part);
    end = part.start + part.raw.length;
  }
  addWords(text.length);
  return withLineBreaks(parts);
}
