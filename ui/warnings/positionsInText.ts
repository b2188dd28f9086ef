import type { LatLng } from '../../common/sphere';
import { parseCoordinateComponent, parseCoordinatePair } from '../core/map/coordinates';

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
/** "LAT 38-45N, LONG: 009-30W", "38-45N AND 009-30W" */
const LATITUDE = String.raw`(?:\bLAT(?:ITUDE)?\b[:.]?${BLANKS})?`;
const BETWEEN = String.raw`(?:${BLANKS}[-,/;])?(?:${BLANKS}\b(?:AND|LON(?:G(?:ITUDE)?)?)\b[:.]?)?${BLANKS}`;
const NAMES = /\b(?:AND|LAT(?:ITUDE)?|LON(?:G(?:ITUDE)?)?)\b[:.]?/gi;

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
        String.raw`(?<![\d.,])${LATITUDE}${lat}${MARKS}[NS](?![A-Z])${BETWEEN}(?<!\d)${lng}${MARKS}[EWO](?![A-Z\d])`,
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
        String.raw`(?<![A-Z])${LATITUDE}${condition}[NS]\s?${lat}${MARKS}${BETWEEN}[EWO]\s?${lng}(?![.,]?\d)`,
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

const ANGLE = (degrees: string) =>
  `(?:${[SECONDS, MINUTES, JOINED, DEGREES].map((form) => form(degrees)).join('|')})${MARKS}`;
const PARALLEL = `(${ANGLE(LAT)}[NS])(?![A-Z])`;
const MERIDIAN = `(${ANGLE(LNG)}[EWO])(?![A-Z])`;
const NEXT = String.raw`[\s,;-]{1,9}(?:(?:AND|TO|BETWEEN|LONG(?:ITUDES?)?)\b[\s:.]{1,9}){0,3}`;
/** "54-30N AND 54-40N, 001-00E AND 002-00E" */
const BOX = new RegExp(`(?<![\\d.,])${[PARALLEL, PARALLEL, MERIDIAN, MERIDIAN].join(NEXT)}`, 'gi');

/** An area between two parallels and two meridians, as it is written in a warning. */
export interface WrittenBox extends Pick<WrittenPosition, 'raw' | 'start'> {
  corners: LatLng[];
}

/** Finds the areas between two parallels and two meridians. */
export const boxesInText = (text: string): WrittenBox[] =>
  Array.from(text.matchAll(BOX)).flatMap((match) => {
    const [raw, ...bounds] = match;
    const [lat1, lat2, lng1, lng2] = bounds.map(parseCoordinateComponent);
    if (lat1 == null || lat2 == null || lng1 == null || lng2 == null) return [];
    const corners = [
      { lat: lat1, lng: lng1 },
      { lat: lat1, lng: lng2 },
      { lat: lat2, lng: lng2 },
      { lat: lat2, lng: lng1 },
    ];
    return { raw, start: match.index, corners };
  });

/** Finds all positions in a text, from its beginning to its end. Those out of range are ignored. */
export function positionsInText(text: string): WrittenPosition[] {
  const textWithoutBoxes = text.replace(BOX, (box) => '.'.repeat(box.length));
  const matches = inOneNotation(
    [LETTERS_BEHIND, LETTERS_BEFORE].flatMap((pattern) => matchesOf(pattern, textWithoutBoxes)),
  );
  return matches.flatMap(({ raw, start, end }) => {
    const pair = raw.replace(NAMES, ' ').replace(/\s+/g, ' ');
    const position = parseCoordinatePair(pair.replace(/([NS])\s?[-,/;]\s?/i, '$1 '));
    return position ? { ...position, raw, start, end } : [];
  });
}

/** Words that introduce an area's corners, and what follows them. */
const AREA_START =
  /\b(?:BOUNDED|BOUND|ENCLOSED|D[EÉ]LIMIT[EÉ]E?S?|LIMIT[EÉ]E?S?|LIMITADA)\s+(?:BY|PAR|POR)\b(.*)$/is;
/** The heading of a list of areas: "GUNNERY IN AREAS: A) ", "DANGER AREAS. A. " */
const LETTERED_AREAS = /\b(?:AREA|ZONE|[ÁA]REA)S?\b([^\p{L}]*\b[A-Z][.):]\s*)$/isu;
/** Maximum number of characters from there to the first corner: "AREA BOUNDED BY LINES JOINING THE FOLLOWING POSITIONS:". */
const MAX_LEAD_LENGTH = 110;
/** All that may stand between two corners of an area: punctuation, numbers or letters of a list, and joining words. */
const BETWEEN_CORNERS = /^(?:[^A-ZÀ-Ý]|\b(?:AND|THENCE|THEN|TO|ET|[A-Z])\b)*$/i;
/** A coordinate in a notation that isn't read, such as "N 49 W 5". */
const UNREAD = /(?<![A-Z])[NSEWO]\s?\d\d|\d\d\s?[NSEWO](?![A-Z])/i;
/** The same as the next corner of a list. */
const UNREAD_NEXT = /^[\s,;/)-]*(?:AND\s+)?(?:[NS]\s?\d\d|\d\d[\d\s.,°'-]{0,8}[NS](?![A-Z]))/i;

/** A letter or number of a list, at the end of the text before its first corner: "B. ", "(2) ". */
const LABEL = /(?:^|[^\p{L}\d])([A-Z]|\d{1,2})[.):]\s*$/u;
const labelOf = (gap: string) => LABEL.exec(gap)?.[1];
/** Whether a label follows another: "B" after "A", "3" after "2". */
const follows = (label: string | undefined, previous: string | undefined) =>
  label !== undefined &&
  previous !== undefined &&
  (/\d/.test(label)
    ? Number(label) === Number(previous) + 1
    : label.charCodeAt(0) === previous.charCodeAt(0) + 1);

/**
 * Finds the areas in a text, each as a list of its corners, and all other positions. In a list of areas each letter is one. An area
 * with an unread corner is left out, because it would be drawn too small.
 */
export function areasAndPlaces(text: string): { areas: LatLng[][]; places: LatLng[] } {
  const positions = positionsInText(text);
  const gaps = [...positions, { start: text.length }].map(({ start }, i) =>
    text.slice(positions[i - 1]?.end ?? 0, start),
  );
  const areas: LatLng[][] = boxesInText(text).map(({ corners }) => corners);
  const places: LatLng[] = [];
  /** The label of the last area, if more areas can follow under the next ones. */
  let lastLabel: string | undefined;
  for (let first = 0, next = 0; first < positions.length; first = next) {
    next = first + 1;
    while (next < positions.length && BETWEEN_CORNERS.test(gaps[next] ?? '')) next++;
    const gapBefore = (gaps[first] ?? '').slice(-MAX_LEAD_LENGTH);
    const lead = (AREA_START.exec(gapBefore) ?? LETTERED_AREAS.exec(gapBefore))?.[1];
    const isIntroduced = lead !== undefined || follows(labelOf(gaps[first] ?? ''), lastLabel);
    lastLabel = undefined;
    for (const { start, end } of labelledParts(gaps, first, next)) {
      const part = positions.slice(start, end);
      const gapsWithin = [start === first ? (lead ?? '') : '', ...gaps.slice(start + 1, end)];
      if (end < next) gapsWithin.push(gaps[end] ?? '');
      const isRead = !gapsWithin.some((gap) => UNREAD.test(gap)) && !UNREAD_NEXT.test(gaps[end] ?? '');
      if (isIntroduced && isRead && part.length >= 3) areas.push(part);
      else places.push(...part);
      if (isIntroduced) lastLabel = labelOf(gaps[start] ?? '');
    }
  }
  return { areas, places };
}

/**
 * Splits a list of positions, from index `first` to before `next`, at its labels, if at least one of them has the corners of an
 * area. Otherwise the labels count the corners of a single one.
 */
function labelledParts(gaps: readonly string[], first: number, next: number) {
  const starts = [first];
  for (let i = first + 1; i < next; i++) if (labelOf(gaps[i] ?? '')) starts.push(i);
  const parts = starts.map((start, i) => ({ start, end: starts[i + 1] ?? next }));
  return parts.some(({ start, end }) => end - start >= 3) ? parts : [{ start: first, end: next }];
}
