import type { Wording } from './abbreviations';
import { partOf, type TranslatedPart } from './translatedPart';

const KNOTS: Wording = ['knots', 'nœuds'];
const METRES: Wording = ['metres', 'mètres'];
const NAUTICAL_MILES: Wording = ['nautical miles', 'milles nautiques'];
const HOURS: Wording = ['hours', 'heures'];
const UNITS: Readonly<Record<string, Wording>> = {
  KT: KNOTS,
  KTS: KNOTS,
  KNOTS,
  NM: NAUTICAL_MILES,
  MILES: ['miles', 'milles'],
  M: METRES,
  METRES,
  METERS: METRES,
  CM: ['cm', 'cm'],
  KM: ['km', 'km'],
  FT: ['feet', 'pieds'],
  KMH: ['km/h', 'km/h'],
  'M/S': ['m/s', 'm/s'],
  HPA: ['hPa', 'hPa'],
  MB: ['millibars', 'millibars'],
  H: HOURS,
  HR: HOURS,
  HRS: HOURS,
  HOURS,
  MIN: ['minutes', 'minutes'],
};

/** "35 KT", "15-20M/S", "2.5 M" */
const WITH_UNIT = new RegExp(
  String.raw`(?<![\w*.,/-])(\d+(?:[.,/-]\d+)*)\s?(${Object.keys(UNITS)
    .sort((a, b) => b.length - a.length)
    .join('|')})(?![\w*/'’])`,
  'gi',
);
/** "35 KT G 50 KT", but not "BUOY 6G 8" */
const GUST = /(?<=(?:\d|KTS?|KNOTS|M\/S),?\s{1,9})G\s{0,9}(?=\d)/gi;
/** "35G50KT" */
const JOINED_GUST = /\b(\d+)G(\d+)\s?KTS?\b/gi;
/** "WARNING NR. 9" */
const NUMBER = /\b(?:NR\.?|(?<=\b(?:WARNING|WNG|MESSAGE|MSG|CHART)\s)NO\.?)\s?(?=\d)/gi;
/** "NXT 24H" */
const NEXT_HOURS = /\bNE?XT\s(\d{1,2})\s?H(?:RS?|OURS)?\b/gi;

/** A light's range is in miles: "RANGE REDUCED TO 9.5M". */
const LIGHT_RANGE = /(?<!\bTID(?:E|AL) )\b(?:RANGE|VISIBLE)\b(?:[^.]|\.\d)*$/i;
const MAX_LIGHT_RANGE_NM = 40;
/** "FL(4) 15S 23M 18M" is a light 23 metres high, which is seen for 18 miles. Often only one of the two is given. */
const AFTER_LIGHT = /\b(?:LIGHT|LT|\d+S)\s+(?:\d+\s?M\s+)?$/i;
/** "WITHIN 5 M" and "2 M EAST OF BUOY" can be miles or metres. */
const BEFORE_DISTANCE = /\b(?:WITHIN|RADIUS|DISTANCE)(?:\s+OF)?\s*$/i;
const AFTER_DISTANCE =
  /^\s+(?:(?:[NSEW]{1,3}|(?:NORTH|SOUTH)?[-\s]?(?:EAST|WEST)?)\s+)?(?:OF|OFF|FROM|FM)\b/i;
const MAX_CONTEXT = 40;

/** The unit that "M" stands for; null if that isn't certain. */
function metresOrMiles(text: string, start: number, end: number, figure: string): Wording | null {
  const before = text.slice(Math.max(0, start - MAX_CONTEXT), start);
  if (LIGHT_RANGE.test(before) && Number.parseFloat(figure) <= MAX_LIGHT_RANGE_NM) return NAUTICAL_MILES;
  if (AFTER_LIGHT.test(before)) return null;
  const isDistance = BEFORE_DISTANCE.test(before) || AFTER_DISTANCE.test(text.slice(end, end + MAX_CONTEXT));
  return isDistance && Number.parseFloat(figure) < 100 ? null : METRES;
}

/** Finds the figures with units in a text, and writes out the units. Nothing else is changed, not even a decimal point. */
export function translateFigures(text: string): TranslatedPart[] {
  return [
    ...Array.from(text.matchAll(WITH_UNIT), (match) => {
      const [raw, figure = '', unit = ''] = match;
      const isM = unit.toUpperCase() === 'M';
      const wording = isM
        ? metresOrMiles(text, match.index, match.index + raw.length, figure)
        : UNITS[unit.toUpperCase()];
      if (!wording) return partOf(match, [raw]);
      const [english, french] = wording.map((unit = '') =>
        figure === '1' ? unit.replace(/(?<=\p{L})s\b/gu, '') : unit,
      );
      return partOf(match, [`${figure} ${english}`, `${figure} ${french}`]);
    }),
    ...Array.from(text.matchAll(GUST), (match) => partOf(match, ['gusting to ', 'rafales '])),
    ...Array.from(text.matchAll(JOINED_GUST), (match) => {
      const [, wind, gust] = match;
      return partOf(match, [`${wind} gusting to ${gust} knots`, `${wind} rafales ${gust} nœuds`]);
    }),
    ...Array.from(text.matchAll(NUMBER), (match) => partOf(match, ['number ', 'numéro '])),
    ...Array.from(text.matchAll(NEXT_HOURS), (match) =>
      partOf(match, [`next ${match[1]} hours`, `prochaines ${match[1]} heures`], 'noun'),
    ),
  ];
}
