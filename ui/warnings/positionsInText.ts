import type { LatLng } from '../../common/sphere';
import { parseCoordinatePair } from '../core/map/coordinates';

/** A position as it is written in a warning. */
export interface WrittenPosition extends LatLng {
  /** The part of the text that was read as the position. */
  raw: string;
  /** Index of its first character. */
  start: number;
  /** Index after its last character. */
  end: number;
}

const FRACTION = String.raw`(?:[.,]\d+)?`;
const GAP = String.raw`\s?[-°º\s]\s?`;
/** The ways to write an angle: "48-23-30", "48-23.5", "4823.5", "48.4", "48.4512", "48°23.5". */
const SECONDS = (degrees: string) =>
  String.raw`${degrees}${GAP}\d{1,2}(?:${GAP}|\s?['′’]\s?)\d{1,2}${FRACTION}`;
const MINUTES = (degrees: string) => String.raw`${degrees}${GAP}\d{1,2}${FRACTION}`;
const JOINED = (degrees: string) => String.raw`${degrees}\d\d${FRACTION}`;
const DEGREES = (degrees: string) => degrees + FRACTION;
const DECIMALS = (degrees: string) => String.raw`${degrees}[.,]\d{2,}`;
const SIGNED_MINUTES = (degrees: string) => String.raw`${degrees}\s?[°º]\s?\d{1,2}${FRACTION}`;
const LAT = String.raw`\d{1,2}`;
const LNG = String.raw`\d{1,3}`;
const FULL_LNG = String.raw`\d{3}`;
/** Limited in number: a long run of blanks would make the search quadratic. */
const BLANKS = String.raw`\s{0,9}`;
const MARKS = `${BLANKS}['′’"″”°º]{0,3}${BLANKS}`;
const BETWEEN = `${BLANKS}[-,/;]?${BLANKS}`;

/**
 * "48-30N 005-00W". Latitude and longitude must be written the same way, apart from a few mixed forms: a number before a
 * position may belong to something else, as in "BUOY 2 36-27N".
 */
const LETTERS_BEHIND = new RegExp(
  [
    ...[SECONDS, MINUTES, JOINED, DEGREES].map((form) => [form(LAT), form(LNG)]),
    [MINUTES(LAT), DEGREES(LNG)],
    [DEGREES(LAT), MINUTES(LNG)],
  ]
    .map(
      ([lat, lng]) =>
        String.raw`(?<![\d.,])${lat}${MARKS}[NS](?![A-Z])${BETWEEN}(?<!\d)${lng}${MARKS}[EWO](?![A-Z\d])`,
    )
    .join('|'),
  'gi',
);
const JOINED_DECIMALS = (degrees: string) => String.raw`${degrees}\d\d[.,]\d+`;
const FULL_MINUTES = (degrees: string) => String.raw`${degrees}${GAP}\d\d${FRACTION}`;
/** Not behind "WIND", as in "WIND S 10-15, W 15-20", except in "WIND FARM" and the like. */
const NO_WIND = String.raw`(?<!\bWI?NDS?\b(?!\s+(?:FARM|PARK|TURBINE|MAST|MEASURING|ENERGY))[^.]{0,40})`;

/** "N 48-30 W 005-00". Only forms that can't be a wind or a pressure, as "N 4-5, W 5-6" and "N 1020 E 1015" are. */
const LETTERS_BEFORE = new RegExp(
  [
    [SECONDS(LAT), SECONDS(LNG)],
    [SIGNED_MINUTES(LAT), SIGNED_MINUTES(LNG)],
    [MINUTES(LAT), MINUTES(FULL_LNG)],
    [FULL_MINUTES(LAT), FULL_MINUTES(LNG), NO_WIND],
    [JOINED(LAT), JOINED(FULL_LNG)],
    [JOINED_DECIMALS(LAT), JOINED_DECIMALS(LNG)],
    [DECIMALS(LAT), DECIMALS(LNG)],
  ]
    .map(
      ([lat, lng, condition = '']) =>
        String.raw`(?<![A-Z])${condition}[NS]\s?${lat}${MARKS}${BETWEEN}[EWO]\s?${lng}(?![.,]?\d)`,
    )
    .join('|'),
  'gi',
);

interface Match {
  raw: string;
  start: number;
  end: number;
  hasLettersBefore: boolean;
}

const matchesOf = (pattern: RegExp, text: string): Match[] =>
  Array.from(text.matchAll(pattern), ({ 0: raw, index }) => {
    return { raw, start: index, end: index + raw.length, hasLettersBefore: pattern === LETTERS_BEFORE };
  });

/**
 * Of overlapping matches, returns those of the notation that finds more positions. "N 48-30 W 005-00, N 49-00 W 006-00" also
 * contains "00, N 49-00 W". If both find as many, a number beside the position was taken for a part of it: before it, as in
 * "BUOY 2 N 48-30 W 005-00", or behind it, as in "54.50N 12.33E 10.50 M".
 */
function inOneNotation(matches: readonly Match[]): Match[] {
  const groups: Match[][] = [];
  let groupEnd = 0;
  for (const match of matches.toSorted((a, b) => a.start - b.start)) {
    if (match.start < groupEnd) groups.at(-1)?.push(match);
    else groups.push([match]);
    groupEnd = Math.max(groupEnd, match.end);
  }
  return groups.flatMap((group) => {
    const before = group.filter(({ hasLettersBefore }) => hasLettersBefore);
    const behind = group.filter((match) => !match.hasLettersBefore);
    const startsWithNumber = /^\d{1,2}\s+[NS]/i.test(behind[0]?.raw ?? '');
    return before.length > behind.length || (before.length === behind.length && startsWithNumber)
      ? before
      : behind;
  });
}

/** Finds all positions in a text, from its beginning to its end. Those out of range are ignored. */
export function positionsInText(text: string): WrittenPosition[] {
  const matches = inOneNotation([...matchesOf(LETTERS_BEHIND, text), ...matchesOf(LETTERS_BEFORE, text)]);
  return matches.flatMap(({ raw, start, end }) => {
    const position = parseCoordinatePair(raw.replace(/\s+/g, ' ').replace(/([NS])\s?[-,/;]\s?/i, '$1 '));
    return position ? { ...position, raw, start, end } : [];
  });
}

/** Words that introduce an area's corners. */
const AREA_START =
  /\b(?:BOUNDED|BOUND|ENCLOSED|D[EÉ]LIMIT[EÉ]E?S?|LIMIT[EÉ]E?S?|LIMITADA)\s+(?:BY|PAR|POR)\b/gi;
/** All that may stand between two corners of an area: punctuation, numbers or letters of a list, and joining words. */
const BETWEEN_CORNERS = /^(?:[^A-ZÀ-Ý]|\b(?:AND|THENCE|THEN|TO|ET|E|[A-Z])\b)*$/i;
/** A coordinate in a notation that isn't read, such as "N 49 W 5". */
const UNREAD = /(?<![A-Z])[NSEWO]\s?\d\d|\d\d\s?[NSEWO](?![A-Z])/i;
/** The same as the next corner of a list. */
const UNREAD_NEXT = /^[\s,;/)-]*(?:AND\s+)?(?:[NS]\s?\d\d|\d\d[\d\s.,°'-]{0,8}[NS](?![A-Z]))/i;
/** Maximum number of characters from "BOUNDED BY" to the first corner: "BOUNDED BY LINES JOINING THE FOLLOWING POSITIONS:". */
const MAX_LEAD_LENGTH = 90;

/**
 * Finds the areas in a text, each as a list of its corners, and all other positions. An area with an unread corner is left out,
 * because it would be drawn too small.
 */
export function areasAndPlaces(text: string): { areas: WrittenPosition[][]; places: WrittenPosition[] } {
  const positions = positionsInText(text);
  const areas = Array.from(text.matchAll(AREA_START), ({ 0: introduction, index }) => {
    const end = index + introduction.length;
    const first = positions.findIndex(({ start }) => start >= end);
    if (first < 0 || (positions[first]?.start ?? 0) - end > MAX_LEAD_LENGTH) return [];
    const following = positions.slice(first);
    const endIndex = following.findIndex(
      ({ start }, i) => i > 0 && !BETWEEN_CORNERS.test(text.slice(following[i - 1]?.end, start)),
    );
    const corners = endIndex < 0 ? following : following.slice(0, endIndex);
    const lastEnd = corners.at(-1)?.end ?? end;
    const gaps = corners.map(({ start }, i) => text.slice(corners[i - 1]?.end ?? end, start));
    const rest = text.slice(lastEnd, following[corners.length]?.start);
    const isRead = !gaps.some((gap) => UNREAD.test(gap)) && !UNREAD_NEXT.test(rest);
    return isRead ? corners : [];
  }).filter(({ length }) => length >= 3);
  const corners = new Set(areas.flat());
  return { areas, places: positions.filter((position) => !corners.has(position)) };
}
