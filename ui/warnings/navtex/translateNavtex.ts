import type { ContentLanguage } from '../../core/i18n/language';
import { isInLexicon, splitWords } from './lexicon';
import { type Piece, piecesOf } from './messageParts';
import { isWeather } from './navtexHeader';
import { withFullNames } from './navtexZones';

const MAX_HEADING = 60;
/** "SKAGERRAK AND KATTEGAT: WND SW 25 KT" */
const HEADING = /^[^\d.:\n]+:/;

/** Whether a part can belong to a heading that names waters. */
const isInName = ({ raw, kind, isUnknown }: Piece) =>
  isUnknown || /^(?:link|direction)$/.test(kind) || (kind === 'fixed' && !/\d/.test(raw)) || raw === 'SEA';

/** Whether a part can begin a statement of its own on a new line: not "OFF STATION", nor an unknown word of a warning. */
const canBegin = ({ raw, kind, isUnknown }: Piece, inWeather: boolean) =>
  isUnknown || kind === 'direction'
    ? inWeather
    : kind === 'noun' || (kind === 'fixed' && /^(?:\p{L}[^\d"]*$|\d{6})/u.test(raw));

/**
 * Splits a message into sentences. Headings and many messages have no full stops: there a line ends a sentence if it isn't full
 * and the next one can begin a statement.
 */
function sentencesOf(text: string): Piece[][] {
  const pieces = piecesOf(text);
  const inWeather = isWeather(text);
  const fullLength = text.split('\n').reduce((longest, { length }) => Math.max(longest, length), 0);
  const sentences: Piece[][] = [[]];
  let lineStart = 0;
  let beganWithLine = true;
  const isEnd = ({ raw, start }: Piece, previous: Piece | undefined, next: Piece | undefined) => {
    if (raw === '.' || !next || !previous) return raw === '.' && /^\s|^$/.test(next?.raw ?? '');
    if (raw === ':') return inWeather && sentences.at(-1)?.every(isInName);
    if (!/^\s*\n\s*$/.test(raw)) return false;
    const lineLength = start - lineStart;
    lineStart = start + raw.length;
    if (/\n\s*\n/.test(raw)) return true;
    if (inWeather && HEADING.test(text.slice(lineStart, lineStart + MAX_HEADING))) return true;
    const isFull = lineLength + 1 + (next.raw.split(/\s/, 1)[0] ?? '').length > fullLength;
    const isOpen = (inWeather ? /link/ : /link|noun/).test(previous.kind) || /[,-]$/.test(previous.raw);
    return beganWithLine && !isFull && !isOpen && canBegin(next, inWeather);
  };
  for (const [i, piece] of pieces.entries()) {
    sentences.at(-1)?.push(piece);
    if (!isEnd(piece, pieces[i - 1], pieces[i + 1])) continue;
    sentences.push([]);
    const before = text.slice(lineStart, piece.start + piece.raw.length);
    beganWithLine = /^(?:PART \d+\.)?$/.test(before) || (pieces[i + 1]?.raw.includes('\n') ?? false);
  }
  return sentences;
}

/** Whether French keeps the order of all words. It doesn't where a noun follows another or a word that describes it. */
function keepsOrder(sentence: readonly Piece[]): boolean {
  const words = sentence.filter(({ raw }) => raw.trim() !== '');
  return words.every(({ kind }, i) => {
    const before = words[i - 1]?.kind ?? 'fixed';
    return kind !== 'noun' || before === 'fixed' || before === 'link';
  });
}

const elided = (french: string) => french.replace(/(?<!\p{L})de (?=[aeiouyàâéèêîôœ])/giu, 'd’');

/** A sentence in French; null if the lexicon doesn't cover all of it. */
function inFrench(sentence: readonly Piece[]): string | null {
  const words = sentence.map(({ wording }) => wording[1]);
  return words.includes(undefined) || !keepsOrder(sentence)
    ? null
    : elided(words.join('')).replace(/(?<=\p{L}):/gu, '\u00a0:');
}

/** A sentence in English, with its abbreviations written out in capitals like its other words. */
const inEnglish = (sentence: readonly Piece[]) =>
  sentence
    .map(({ raw, wording: [english] }) =>
      english.toUpperCase() === raw.toUpperCase() ? raw : english.toUpperCase(),
    )
    .join('');

/** Words of other languages that aren't common in names of places. */
const FOREIGN_WORDS =
  /\b(?:VENT|AVIS|FEU|BOUEE|ETEINTE?|EPAVE|NAVIRES|PREVISIONS?|DANS|POUR|AVEC|SUR|PAS|VIENTO|AVISO|BOYA|FARO|APAGAD[OA]|BUQUES|PELIGRO|PARA|CON|VENTO|AVVISO|FANALE|SPENTO|NAVI|PERICOLO|NEL|FAROL|BOIA|NAVIOS|PERIGO|COM|UND|MIT|VON|BIS|TONNE|OG|FRA|TIL|VIND)\b/gi;

/** Whether a message is in English. National services use the country's language, which isn't translated. */
export function isEnglish(text: string): boolean {
  const foreign = text.match(FOREIGN_WORDS)?.length ?? 0;
  if (foreign === 0) return true;
  const english = splitWords(text).filter((word) => word.length > 3 && isInLexicon(word));
  return english.length >= foreign;
}

/**
 * Writes out the abbreviations of a NAVTEX message, and translates into French the sentences for which that is certain. Messages
 * in other languages stay as they were sent.
 */
export function translateNavtexText(text: string, language: ContentLanguage): string {
  if (!isEnglish(text)) return text;
  const sentences = sentencesOf(withFullNames(text));
  if (language === 'fr')
    return sentences.map((sentence) => inFrench(sentence) ?? inEnglish(sentence)).join('');
  const pieces = sentences.flat();
  return pieces.some(({ isUnknown }) => isUnknown)
    ? inEnglish(pieces)
    : pieces.map(({ wording }) => wording[0]).join('');
}
