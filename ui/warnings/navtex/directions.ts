/*
 * Finds compass directions, spelled out or as letters, and gives their wording in English and
 * French. Both spellings are reduced to initials and looked up among the sixteen points, so "SOUTH
 * WESTERLY" and "SW" share one entry. A noun or "OF" right after the direction is taken into the
 * same match, because French puts it in front or changes the preposition. Lone letters are
 * accepted only if their surroundings speak for a direction.
 */
import { isDirection, wordsAround } from './abbreviationConditions';
import { NOUNS } from './abbreviations';
import { partOf, type TranslatedPart } from './translatedPart';

const ENGLISH: Readonly<Record<string, string>> = { N: 'North', E: 'East', S: 'South', W: 'West' };
const FRENCH: Readonly<Record<string, string>> = { N: 'Nord', E: 'Est', S: 'Sud', W: 'Ouest' };

/**
 * Three letters split after the first: "SSW" gives "South-" and then the name of "SW",
 * "Southwest". For a single letter the rest is empty and adds nothing.
 */
const englishName = ([first = '', ...others]: string): string => {
  const rest = others.join('');
  if (rest.length === 2) return `${ENGLISH[first]}-${englishName(rest)}`;
  return `${ENGLISH[first]}${(ENGLISH[rest] ?? '').toLowerCase()}`;
};

/** The points of the compass by their letters: "SSW" is "South-Southwest" and "Sud-Sud-Ouest". */
const POINTS = new Map(
  'N NNE NE ENE E ESE SE SSE S SSW SW WSW W WNW NW NNW'.split(' ').map((letters) => {
    const french = [...letters].map((letter) => FRENCH[letter]).join('-');
    return [letters, [englishName(letters), french]] as const;
  }),
);

/** What a direction describes, with the French before it: "vent de Sud-Ouest". */
const DESCRIBED: Readonly<Record<string, string>> = {
  WND: 'vent de',
  WIND: 'vent de',
  WINDS: 'vents de',
  SWELL: 'houle de',
  GALE: 'coup de vent de',
  GALES: 'coups de vent de',
  'NEAR GALE': 'grand frais de',
  'SEVERE GALE': 'fort coup de vent de',
  STORM: 'tempête de',
  PART: 'partie',
  PARTS: 'parties',
  COAST: 'côte',
};

const WORD = '(?:NORTH|SOUTH|EAST|WEST)';
/**
 * The checks at both ends keep letters inside longer words out: the E of "E-MAIL" isn't a
 * direction.
 */
const DIRECTION = new RegExp(
  String.raw`(?<![\w*'’])(?:(IN)\s(?:THE\s)?)?(?:(${WORD}(?:[-\s]?${WORD}){0,2})(ERLY|ERN|WARDS?)?|([NESW]{1,3})(?:-([NESW]{1,3})|['’-]?(LY))?)(?!['’]?[\w*]|-[A-Z])` +
    String.raw`(?:\s(OF|${Object.keys(DESCRIBED).join('|')})\b)?`,
  'gi',
);

/**
 * "Est" and "Ouest" begin with a vowel and need the elided article.
 */
const withArticle = (direction: string) => (/^[EO]/.test(direction) ? `l’${direction}` : `le ${direction}`);

/** The French for a direction with the words around it; undefined where it would need further words. */
function inFrench(direction: string, isInside: boolean, ending: string, described: string) {
  // "IN" can't be combined with a noun, "OF" or an ending here, so no French is given then. "IN
  // THE N" alone becomes "dans le Nord".
  if (isInside) return described || ending ? undefined : `dans ${withArticle(direction)}`;
  if (described === 'OF') return `${/^[EO]/.test(direction) ? 'à l’' : 'au '}${direction.toLowerCase()} de`;
  if (described) return `${DESCRIBED[described]} ${direction}`;
  // Only "WARD" and "WARDS" change the French. "NORTHERLY" and "NORTHERN" both stay "Nord".
  return /^WARD/.test(ending) ? `vers ${withArticle(direction)}` : direction;
}

const kindOf = (described: string) => {
  if (described === 'OF') return 'link';
  return described ? 'noun' : 'direction';
};

/**
 * Finds the directions in a text, with the words that would change places with them in French. "SOUTH WESTERLY",
 * "SOUTH-WESTERLY" and "SW'LY" are the same.
 */
export function translateDirections(text: string): TranslatedPart[] {
  return Array.from(text.matchAll(DIRECTION)).flatMap((match) => {
    const [, inside = '', words = '', ending = '', letters = '', otherLetters = '', ly = '', described = ''] =
      match.map((group) => group?.toUpperCase());
    // "SOUTH WESTERLY" is matched as the words "SOUTH WEST" and the ending "ERLY", which gives
    // "SW".
    const initials =
      letters || (words.match(/NORTH|SOUTH|EAST|WEST/g) ?? []).map(([first]) => first).join('');
    const point = POINTS.get(initials);
    const other = POINTS.get(otherLetters);
    // The expression accepts any mix of the four letters, so combinations that are no point, such
    // as "NS", drop out here.
    if (!point || (otherLetters && !other)) return [];
    const [start, end] = [match.index, match.index + match[0].length];
    // Two or more letters, a spelled word, "IN" or a following noun settle it. Otherwise the
    // neighbouring words decide.
    const isSure = initials.length > 1 || words || inside || described;
    if (!isSure && !isDirection(wordsAround(text, start, end))) return [];
    // A pair such as "SW-W" becomes "Southwest-West" and "Sud-Ouest/Ouest". French has hyphens
    // within its names, so a slash parts the two.
    const [english, french] = other ? [`${point[0]}-${other[0]}`, `${point[1]}/${other[1]}`] : point;
    const englishParts = [
      inside && 'in',
      `${english}${ly ? 'erly' : ending.toLowerCase()}`,
      described && (NOUNS[described]?.[0] ?? described.toLowerCase()),
    ];
    const wording = [
      englishParts.filter(Boolean).join(' '),
      inFrench(french, inside !== '', ending, described),
    ] as const;
    return partOf(match, wording, kindOf(described));
  });
}
