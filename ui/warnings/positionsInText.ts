import type { LatLng } from '../../common/sphere';
import { parseCoordinatePair } from '../core/map/coordinates';

/** A position as it is written in a warning. */
export interface WrittenPosition extends LatLng {
  /** The words that it was read from. */
  raw: string;
  start: number;
  end: number;
}

const FRACTION = String.raw`(?:[.,]\d+)?`;
const GAP = String.raw`\s?[-°º\s]\s?`;
/** "48-23-30", "48-23.5", "4823.5", "48.4": latitude and longitude are mostly written alike. */
const SECONDS = (degrees: string) =>
  String.raw`${degrees}${GAP}\d{1,2}(?:${GAP}|\s?['′’]\s?)\d{1,2}${FRACTION}`;
const MINUTES = (degrees: string) => String.raw`${degrees}${GAP}\d{1,2}${FRACTION}`;
const JOINED = (degrees: string) => String.raw`${degrees}\d\d${FRACTION}`;
const DEGREES = (degrees: string) => degrees + FRACTION;
const LAT = String.raw`\d{1,2}`;
const LNG = String.raw`\d{1,3}`;
/** A few blanks at the most: a long row of them would be searched again from each of its places. */
const BLANKS = String.raw`\s{0,9}`;
const MARKS = `${BLANKS}['′’"″”°º]{0,3}${BLANKS}`;
const BETWEEN = `${BLANKS}[-,/;]?${BLANKS}`;

const ALIKE = [SECONDS, MINUTES, JOINED, DEGREES].map((form) => [form(LAT), form(LNG)]);
const MIXED = [
  [MINUTES(LAT), DEGREES(LNG)],
  [DEGREES(LAT), MINUTES(LNG)],
];
const FORMS = [...ALIKE, ...MIXED];
/** The number before a letter may belong to another thing: "BUOY 2 36-27N". So both halves must be of one form. */
const POSITION = new RegExp(
  [
    ...FORMS.map(
      ([lat, lng]) =>
        String.raw`(?<![\d.,])${lat}${MARKS}[NS](?![A-Z])${BETWEEN}(?<!\d)${lng}${MARKS}[EWO](?![A-Z\d])`,
    ),
    // Letters first, unless they end a position that is out of range. Whole degrees would be winds, too: "N 5 W 4".
    ...ALIKE.slice(0, 3).map(
      ([lat, lng]) =>
        String.raw`(?<![A-Z]|\d['′’"″”°º\s]{0,9})[NS]\s?${lat}${MARKS}${BETWEEN}[EWO]\s?${lng}(?![\d.,]|\s?[NSEWO]\b)`,
    ),
  ].join('|'),
  'gi',
);

/** Every position of a text, in its order. What is out of range is none. */
export function positionsInText(text: string): WrittenPosition[] {
  return Array.from(text.matchAll(POSITION), ({ 0: raw, index }) => {
    const at = parseCoordinatePair(raw.replace(/\s+/g, ' ').replace(/([NS])\s?[-,/;]\s?/i, '$1 '));
    return at && { ...at, raw, start: index, end: index + raw.length };
  }).filter((position) => position !== null);
}

const BOUNDS = /\b(?:BOUNDED|BOUND|ENCLOSED|D[EÉ]LIMIT[EÉ]E?S?|LIMIT[EÉ]E?S?|LIMITADA)\s+(?:BY|PAR|POR)\b/gi;
/** Between two corners stands no more than a number or a letter in a list, or a word that joins them. */
const JOINS = /^(?:[^A-ZÀ-Ý]|\b(?:AND|THENCE|THEN|TO|ET|E|[A-Z])\b)*$/i;
/** "BOUNDED BY LINES JOINING THE FOLLOWING POSITIONS:" */
const LEAD = 90;

/** Corners of each area that a text bounds, and its other positions. */
export function areasAndPlaces(text: string): { areas: WrittenPosition[][]; places: WrittenPosition[] } {
  const positions = positionsInText(text);
  const areas = Array.from(text.matchAll(BOUNDS), ({ 0: words, index }) => {
    const end = index + words.length;
    const first = positions.findIndex(({ start }) => start >= end);
    if (first < 0 || (positions[first]?.start ?? 0) - end > LEAD) return [];
    const corners = positions.slice(first);
    const isOver = corners.findIndex(
      ({ start }, i) => i > 0 && !JOINS.test(text.slice(corners[i - 1]?.end, start)),
    );
    return isOver < 0 ? corners : corners.slice(0, isOver);
  }).filter(({ length }) => length >= 3);
  const corners = new Set(areas.flat());
  return { areas, places: positions.filter((position) => !corners.has(position)) };
}
