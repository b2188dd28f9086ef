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
/** The ways to write an angle: "48-23-30", "48-23.5", "4823.5", "48.4". */
const SECONDS = (degrees: string) =>
  String.raw`${degrees}${GAP}\d{1,2}(?:${GAP}|\s?['′’]\s?)\d{1,2}${FRACTION}`;
const MINUTES = (degrees: string) => String.raw`${degrees}${GAP}\d{1,2}${FRACTION}`;
const JOINED = (degrees: string) => String.raw`${degrees}\d\d${FRACTION}`;
const DEGREES = (degrees: string) => degrees + FRACTION;
const DECIMALS = (degrees: string) => String.raw`${degrees}[.,]\d{2,}`;
const LAT = String.raw`\d{1,2}`;
const LNG = String.raw`\d{1,3}`;
/** Limited in number: a long run of blanks would make the search quadratic. */
const BLANKS = String.raw`\s{0,9}`;
const MARKS = `${BLANKS}['′’"″”°º]{0,3}${BLANKS}`;
const BETWEEN = `${BLANKS}[-,/;]?${BLANKS}`;

const SAME_FORMS = [SECONDS, MINUTES, JOINED, DEGREES].map((form) => [form(LAT), form(LNG)]);
const MIXED_FORMS = [
  [MINUTES(LAT), DEGREES(LNG)],
  [DEGREES(LAT), MINUTES(LNG)],
];
const FORMS = [...SAME_FORMS, ...MIXED_FORMS];
/**
 * Latitude and longitude must be written the same way, apart from a few mixed forms: a number before a position may
 * belong to something else, as in "BUOY 2 36-27N".
 */
const POSITION = new RegExp(
  [
    ...FORMS.map(
      ([lat, lng]) =>
        String.raw`(?<![\d.,])${lat}${MARKS}[NS](?![A-Z])${BETWEEN}(?<!\d)${lng}${MARKS}[EWO](?![A-Z\d])`,
    ),
    // Letters before the numbers, unless they belong to a position before. Degrees alone need
    // decimals: "N 5 W 4" is a wind.
    ...[...SAME_FORMS.slice(0, 3), [DECIMALS(LAT), DECIMALS(LNG)]].map(
      ([lat, lng]) =>
        String.raw`(?<![A-Z]|\d['′’"″”°º\s]{0,9})[NS]\s?${lat}${MARKS}${BETWEEN}[EWO]\s?${lng}(?![.,]?\d|\s?[NSEWO]\b)`,
    ),
  ].join('|'),
  'gi',
);

/** Finds all positions in a text, from its beginning to its end. Those out of range are ignored. */
export function positionsInText(text: string): WrittenPosition[] {
  return Array.from(text.matchAll(POSITION), ({ 0: raw, index }) => {
    const position = parseCoordinatePair(raw.replace(/\s+/g, ' ').replace(/([NS])\s?[-,/;]\s?/i, '$1 '));
    return position && { ...position, raw, start: index, end: index + raw.length };
  }).filter((position) => position !== null);
}

/** Words that introduce an area's corners. */
const AREA_START =
  /\b(?:BOUNDED|BOUND|ENCLOSED|D[EÉ]LIMIT[EÉ]E?S?|LIMIT[EÉ]E?S?|LIMITADA)\s+(?:BY|PAR|POR)\b/gi;
/** All that may stand between two corners of an area: punctuation, numbers or letters of a list, and joining words. */
const BETWEEN_CORNERS = /^(?:[^A-ZÀ-Ý]|\b(?:AND|THENCE|THEN|TO|ET|E|[A-Z])\b)*$/i;
/** Maximum number of characters from "BOUNDED BY" to the first corner: "BOUNDED BY LINES JOINING THE FOLLOWING POSITIONS:". */
const MAX_LEAD_LENGTH = 90;

/** Finds the areas in a text, each as a list of its corners, and all other positions. */
export function areasAndPlaces(text: string): { areas: WrittenPosition[][]; places: WrittenPosition[] } {
  const positions = positionsInText(text);
  const areas = Array.from(text.matchAll(AREA_START), ({ 0: introduction, index }) => {
    const end = index + introduction.length;
    const first = positions.findIndex(({ start }) => start >= end);
    if (first < 0 || (positions[first]?.start ?? 0) - end > MAX_LEAD_LENGTH) return [];
    const corners = positions.slice(first);
    const endIndex = corners.findIndex(
      ({ start }, i) => i > 0 && !BETWEEN_CORNERS.test(text.slice(corners[i - 1]?.end, start)),
    );
    return endIndex < 0 ? corners : corners.slice(0, endIndex);
  }).filter(({ length }) => length >= 3);
  const corners = new Set(areas.flat());
  return { areas, places: positions.filter((position) => !corners.has(position)) };
}
