/*
 * Checks the translation of NAVTEX texts in two ways. The first test writes random messages and
 * notes each figure, position, direction and negation as it goes; `factsOf` then reads the same
 * facts back out of the translation, and both lists must agree. So it needs no expected wording,
 * and words added to the abbreviations are drawn as well. The other tests compare fixed texts with
 * their exact wording, and check which texts count as English.
 */
import { expect, test } from 'vitest';
import { randomNumbers } from '../../../common/randomForTests';
import { LINKS, NOUNS, OTHER_WORDS } from './abbreviations';
import { isEnglish, translateNavtexText } from './translateNavtex';
import { NAVTEX_SAMPLE_MESSAGE } from './useNavtex';

/**
 * These must come through letter for letter, since `POSITION` looks for the same strings in the
 * translation.
 */
const POSITIONS = ['48-23.5N 004-30.2W', 'N 48-30 W 005-00', 'LAT 38-45.0N LONG 009-30.0W', '45.5N 3.25W'];
/** Directions as they are written, with their letters. */
const DIRECTIONS = {
  N: 'N',
  SW: 'SW',
  NNE: 'NNE',
  "SW'LY": 'SW',
  NWD: 'N',
  'SOUTH WESTERLY': 'SW',
  'SOUTH-WESTERLY': 'SW',
  SOUTHWESTERLY: 'SW',
  'WEST NORTH WEST': 'WNW',
  EASTERN: 'E',
};
/** Units with their spellings in both languages. */
const UNITS = {
  KT: 'KNOTS?|NŒUDS?',
  M: 'M|METRES?|MÈTRES?',
  NM: 'NAUTICAL MILES?|MILLES? NAUTIQUES?',
  HPA: 'HPA',
  'M/S': 'M/S',
  FT: 'FEET|PIEDS?',
  HRS: 'HOURS?|HEURES?',
};
/**
 * None of these may contain a figure, a direction or "NOT", or `factsOf` would find a fact that
 * the test hasn't noted.
 */
const UNKNOWN_WORDS = [
  'SKERRY',
  'DEL',
  'RIG',
  'IS',
  'IF',
  'A',
  'THE',
  'WITHIN',
  'M/V',
  'YACHT',
  'ATLANTIC DAWN',
];
/** Without directions, and words that mean another thing beside a figure. */
const KNOWN_WORDS = [NOUNS, LINKS, OTHER_WORDS].flatMap((words) =>
  Object.keys(words).filter(
    (key) => !/\d|^MIN$|^(?:NOT|SN|EST|NAVAREA)$|^[NSEW]{1,3}(?:RN|D)$|^[NSEW]+-[NSEW]+$/.test(key),
  ),
);
/**
 * The blank fills four of nine places, so that words often run on into phrases instead of ending a
 * sentence or line.
 */
const SEPARATORS = [' ', ' ', ' ', ' ', ', ', '. ', ': ', '\n', '.\n'];

const POSITION = new RegExp(POSITIONS.join('|'), 'g');
/**
 * Captures the figure and then one group for each entry of `UNITS`, in the same order, so the
 * index of the filled group names the unit: "15-20 m/s" fills the fifth, "M/S". No letter or "/"
 * may follow a unit. Otherwise "5 M/S" would count as metres, and so would a bare 5 before "M/V".
 */
const FIGURE = new RegExp(
  String.raw`(\d+(?:[.-]\d+)?)(?:\s?(?:${Object.values(UNITS)
    .map((spellings) => `(${spellings})`)
    .join('|')})(?![\p{L}/]))?`,
  'giu',
);
/**
 * Finds whole words in both languages, joined or with hyphens, and abbreviations. An untranslated
 * "SOUTH WESTERLY" gives two matches and "Southwest" one, which is why `factsOf` joins the letters
 * of all matches: both become "SW".
 */
const DIRECTION =
  /(?<![\p{L}'/])(?:(?:(?:north|south|east|west|nord|sud|ouest|est)-?)+(?:erly|ern|ward)?|[NS]?[NS][EW]|[EW][NS][EW]|[NSEW]|NWD)(?![\p{L}'])/giu;
const LETTERS: Readonly<Record<string, string>> = { NORD: 'N', SUD: 'S', OUEST: 'W', EST: 'E' };

/** The letters of a written direction; empty for a French word such as "en". */
function lettersOf(direction: string): string {
  // Only capitals count in a short match: "NWD" gives "N", and "ne" gives nothing. "Est" has a
  // letter outside the set, so it goes on to the words below and gives "E".
  if (/^[nsewd]{1,3}$/i.test(direction)) return direction.replace(/[a-z]|WD/g, '');
  const words = direction.toUpperCase().match(/NORTH|SOUTH|EAST|WEST|NORD|SUD|OUEST|EST/g) ?? [];
  // "OUEST" is the word whose first letter isn't that of its direction, so "Sud-Ouest" needs the
  // table to become "SW".
  return words.map((word) => LETTERS[word] ?? word.charAt(0)).join('');
}

/** What a translation says for certain, each in order. */
function factsOf(translation: string) {
  // Positions are taken out first, or their digits and their N and W would count as figures and
  // directions. The full stop keeps the words on both sides apart.
  const rest = translation.replace(POSITION, '.');
  return {
    positions: translation.match(POSITION) ?? [],
    figures: Array.from(rest.matchAll(FIGURE), ([, figure, ...units]) =>
      [figure, Object.keys(UNITS)[units.findIndex(Boolean)]].join(' ').trim(),
    ),
    directions: (rest.match(DIRECTION) ?? []).map(lettersOf).join(''),
    negations: translation.match(/\bNOT\b/gi)?.length ?? 0,
  };
}

test('figures, units, positions, directions and negations keep their meaning and order in both languages', () => {
  const random = randomNumbers(1);
  const oneOf = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)] as T;
  for (let line = 0; line < 3000; line++) {
    const facts = { positions: [] as string[], figures: [] as string[], directions: '', negations: 0 };
    // A whole number, a decimal or a range. The range "15-20" counts as one figure, as it does in
    // `FIGURE`.
    const figure = () => oneOf([`${Math.ceil(random() * 60)}`, (random() * 20).toFixed(1), '15-20']);
    // Each function returns a word and notes its fact in the same call, so it must run once for
    // each word, in the order of the text.
    const kinds = [
      () => oneOf(KNOWN_WORDS),
      () => oneOf(KNOWN_WORDS),
      () => oneOf(UNKNOWN_WORDS),
      () => {
        const [value, unit] = [figure(), oneOf(Object.keys(UNITS))];
        // Noted with a blank even where the text has "35KT", because `factsOf` puts one between
        // figure and unit.
        facts.figures.push(`${value} ${unit}`);
        return `${value}${oneOf([' ', ''])}${unit}`;
      },
      () => {
        const value = figure();
        facts.figures.push(value);
        return value;
      },
      () => {
        const [written, letters] = oneOf(Object.entries(DIRECTIONS));
        // Noted by its letters alone, so the translation may choose another spelling: "SW'LY" may
        // become "Southwest" or "Sud-Ouest".
        facts.directions += letters;
        return written;
      },
      () => {
        const position = oneOf(POSITIONS);
        facts.positions.push(position);
        // The semicolon closes the position off from the word that follows.
        return `${position};`;
      },
      () => {
        // `factsOf` looks for "NOT" in the French text too, so a sentence with a negation has to
        // keep the English word.
        facts.negations++;
        return 'NOT';
      },
    ];
    const words = Array.from(
      { length: 2 + Math.floor(random() * 9) },
      () => oneOf(kinds)() + oneOf(SEPARATORS),
    );
    // In NAVTEX the second letter is the subject: E for a weather forecast, A for a navigational
    // warning. Sentences are split differently in weather, so both are tried. The full stop on the
    // second line ends the header's sentence before the random words begin.
    const header = oneOf(['ZCZC AE00\n.', 'ZCZC AA00\n.']);
    for (const language of ['en', 'fr'] as const) {
      // The header is cut off by its length, so that its digits don't count as a figure. This
      // relies on it coming through unchanged.
      const translation = translateNavtexText(`${header}\n${words.join('')}`, language).slice(header.length);
      expect(factsOf(translation), `${words.join('')}\nbecomes\n${translation}\n`).toEqual(facts);
    }
  }
});

// The first moment stands at the start of a line, so its French has no "le". The second has no
// month, and its "BY" becomes "d’ici le".
test('the sample message is translated whole into both languages', () => {
  expect(translateNavtexText(NAVTEX_SAMPLE_MESSAGE, 'en')).toBe(`ZCZC AB12
25th 14:00 UTC March
Navigational Area II
strong wind warning
Northwest Biscay forecast wind Northwest 35-45 knots gusting to 55 knots
becoming West 25-35 knots by 25th 21:00 UTC
NNNN`);
  expect(translateNavtexText(NAVTEX_SAMPLE_MESSAGE, 'fr')).toBe(`ZCZC AB12
25 mars à 14h00 UTC
Zone de navigation II
avis de vent fort
Nord-Ouest Gascogne vent prévu Nord-Ouest 35-45 nœuds rafales 55 nœuds
devenant Ouest 25-35 nœuds d’ici le 25 à 21h00 UTC
NNNN`);
});

// In the cases with "SKERRY" a line break or a heading's colon ends a sentence, so the unknown
// name keeps only its own part in English. The break in "FURTHER\nNOTICE" is inside a phrase and
// must not split it. "GALE OVER" stays as it is, while "OVER" before a place becomes "sur".
test.each([
  // Only a sentence of which every word is certain becomes French.
  [
    'BUOY OFF STATION. BUOY SUNK. WIDE BERTH REQUESTED.',
    'bouée hors position. BUOY SUNK. passer à bonne distance.',
  ],
  ['ROCK AT 1.8 M UNTIL FURTHER\nNOTICE.', 'roche à 1.8 mètres jusqu’à nouvel ordre.'],
  ['DANGER\nAREA. WRECK BUOY UNLIT.', 'DANGER\nAREA. WRECK BUOY UNLIT.'], // would change places
  [
    'GALE WNG\nSKERRY\nSW GALE FORCE 8 SOON',
    'avis de coup de vent\nSKERRY\ncoup de vent de Sud-Ouest force 8 bientôt',
  ],
  [
    'GALE WARNING FOR LION\nSKERRY SEA: WND W 5, VIS MOD IN RA',
    'avis de coup de vent pour Golfe du Lion\nSKERRY SEA: vent Ouest 5, visibilité moyenne sous la pluie',
  ],
  [
    'ZCZC EE01\nGALE OVER. GALE OVER SOON. GUSTS OVER 40 KT. LOW 985 OVER BISCAY.\nGALE OVER\nBISCAY: SW 5',
    'ZCZC EE01\nGALE OVER. GALE OVER SOON. GUSTS OVER 40 KNOTS. basse pression 985 sur Gascogne.\nGALE OVER\nGascogne\u00a0: Sud-Ouest 5',
  ],
  [
    'ZCZC EE01\nGALE WARNING IN FORCE. NW 9 GUSTING 11. VIS LESS THAN 1 NM.',
    'ZCZC EE01\navis de coup de vent en vigueur. Nord-Ouest 9 rafales 11. visibilité moins de 1 mille nautique.',
  ],
  ['ZCZC EE01\nSW NEAR GALE 7.', 'ZCZC EE01\ngrand frais de Sud-Ouest 7.'],
  ['ZCZC EE01\nSAT: SW 5. SUN NW 6.', 'ZCZC EE01\nsamedi\u00a0: Sud-Ouest 5. dimanche Nord-Ouest 6.'],
])('French of "%s"', (text, french) => {
  expect(translateNavtexText(text, 'fr')).toBe(french);
});

// In English each word is translated by itself, so known words change even beside unknown ones,
// but the neighbours decide the meaning. "SAT" is a day after "ON" and not before "PHONE"; "M"
// becomes nautical miles for a light's range, metres in "200 M N OF", and stays "M" where both are
// possible.
test.each([
  ['LIGHT IS UNLIT IF SEAS MAY RISE', 'LIGHT IS UNLIT IF SEAS MAY RISE'],
  ['SCILLY IS. ON SAT AND SUN. SAT PHONE.', 'SCILLY ISLAND. ON SATURDAY AND SUNDAY. SAT PHONE.'],
  ['M/S ATLANTIC DAWN. GUSTS 15-20 M/S.', 'M/S ATLANTIC DAWN. gusts 15-20 m/s.'],
  [
    'RANGE REDUCED FROM 15M TO 9.5M. 2 M E OF BUOY.',
    'RANGE REDUCED FROM 15 NAUTICAL MILES TO 9.5 NAUTICAL MILES. 2 M EAST OF BUOY.',
  ],
  ['LIGHT 16M. LIGHT FL(4) 15S 23M 18M.', 'light 16M. light FL(4) 15S 23M 18M.'], // metres or miles
  [
    'BUOY 6G 8 UNLIT. WND W 35G50KT, G 60 KT',
    'buoy 6G 8 unlit. wind West 35 gusting to 50 knots, gusting to 60 knots',
  ],
  ['ROUGH SE*. SE* 3*5 KT.', 'ROUGH SE*. SE* 3*5 KT.'], // characters that the receiver has lost
  ['ZCZC EE01\nLOW SWELL. SWELL LOW.', 'ZCZC EE01\nLOW SWELL. SWELL LOW.'], // no low pressure
  ['DO NOT PASS 200 M N OF PIER', 'DO NOT PASS 200 METRES NORTH OF PIER'],
])('English of "%s"', (text, english) => {
  expect(translateNavtexText(text, 'en')).toBe(english);
});

// "CABO DE GATA" is in a text that counts as English and in one that doesn't, so place names alone
// must not decide. Nor may single words that English shares, such as "WIND" and "SEE" in the last
// text.
test.each([
  ['PUNTA DE LA MONA LIGHT UNLIT. CABO DE GATA AND PUNTA DE LOS BAÑOS', true],
  ['ILE DE SEIN AND POINTE DU RAZ: LIGHTS UNLIT. VILLEFRANCHE SUR MER', true],
  ['SANTA MARIA DI LEUCA AND ISOLA DELLE FEMMINE. WRECK', true],
  ["VENT D'EST SUR LA MANCHE, NE PAS SORTIR LE SOIR", false],
  ['AVISO A LOS NAVEGANTES. FARO DE CABO DE GATA APAGADO 36-43N 002-11W', false],
  ['AVVISO DI BURRASCA. MARE LIGURE: VENTO SW 8', false],
  ['WIND SW 5 BIS 6, SEE 2 M UND REGEN', false],
])('"%s" is in English: %s', (text, expected) => expect(isEnglish(text)).toBe(expected));
