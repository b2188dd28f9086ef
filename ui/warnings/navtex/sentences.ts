import { partsOf } from './messageParts';
import type { TranslatedPart } from './translatedPart';

const MAX_HEADING = 60;
/** "SKAGERRAK AND KATTEGAT: WND SW 25 KT" */
const HEADING = /^[^\d.:\n]+:/;

/** The first lines of a message, each of which stands alone: "ZCZC AB12", "251400 UTC MAR", "NITON RADIO". */
const HEADER = /^(?:ZCZC|\d{6})|RADIO$/;

/** Whether a part can belong to a heading that names waters. */
const isInName = ({ raw, wording, kind }: TranslatedPart) =>
  wording[1] === undefined ||
  /^(?:link|direction)$/.test(kind) ||
  (kind === 'fixed' && !/\d/.test(raw)) ||
  raw === 'SEA';

/** Whether a part can begin a statement of its own on a new line: not "OFF STATION", nor an unknown word of a warning. */
const canBegin = ({ raw, kind, isUnknown }: TranslatedPart, inWeather: boolean) =>
  isUnknown || kind === 'direction'
    ? inWeather
    : kind === 'noun' || (kind === 'fixed' && /^(?:\p{L}[^\d"]*$|\d{6})/u.test(raw));

/**
 * Splits a message into sentences. Headings and many messages have no full stops: there a line ends a sentence if it isn't full
 * and the next one can begin a statement.
 */
export function sentencesOf(text: string, inWeather: boolean): TranslatedPart[][] {
  const parts = partsOf(text, inWeather);
  const fullLength = text.split('\n').reduce((longest, { length }) => Math.max(longest, length), 0);
  const sentences: TranslatedPart[][] = [[]];
  let lineStart = 0;
  /** Whether the sentence began at the start of a line. Otherwise the message has full stops, and the line is only full. */
  let beganWithLine = true;
  const isEnd = (
    { raw, start }: TranslatedPart,
    previous: TranslatedPart | undefined,
    next: TranslatedPart | undefined,
  ) => {
    if (raw === '.' || !next || !previous) return raw === '.' && /^\s|^$/.test(next?.raw ?? '');
    if (raw === ':') return inWeather && sentences.at(-1)?.every(isInName);
    if (!/^\s*\n\s*$/.test(raw)) return false;
    const lineLength = start - lineStart;
    lineStart = start + raw.length;
    const isHeader = sentences.at(-1)?.length === 2 && HEADER.test(previous.raw);
    if (isHeader || /\n\s*\n/.test(raw)) return true;
    if (inWeather && HEADING.test(text.slice(lineStart, lineStart + MAX_HEADING))) return true;
    const isFull = lineLength + 1 + (next.raw.split(/\s/, 1)[0] ?? '').length > fullLength;
    // "GALE WNG FOR", "DANGER" before "AREA"
    const isOpen = (inWeather ? /link/ : /link|noun/).test(previous.kind) || /[,-]$/.test(previous.raw);
    return beganWithLine && !isFull && !isOpen && canBegin(next, inWeather);
  };
  for (const [i, part] of parts.entries()) {
    sentences.at(-1)?.push(part);
    if (!isEnd(part, parts[i - 1], parts[i + 1])) continue;
    sentences.push([]);
    const before = text.slice(lineStart, part.start + part.raw.length);
    beganWithLine = /^(?:PART \d+\.)?$/.test(before) || (parts[i + 1]?.raw.includes('\n') ?? false);
  }
  return sentences;
}
