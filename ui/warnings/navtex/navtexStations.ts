import { haversineNm, type LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import table from '../../../data/navtexStations.json';

/** A coast station with its letters: on 518 kHz, in English, and on 490 kHz, mostly in the country's language. */
export interface NavtexStation extends LatLng {
  name: string;
  country: string;
  /** Roman numerals. */
  navareas: readonly string[];
  international: string;
  national: string;
}

export const NAVTEX_STATIONS: readonly NavtexStation[] = table;

const SPEAK_ENGLISH = ['United Kingdom', 'Ireland', 'Canada', 'Seychelles'];

export function navtexStationsForLetter(letter: string, inEnglish = true): NavtexStation[] {
  return NAVTEX_STATIONS.filter(({ country, international, national }) =>
    inEnglish
      ? international.includes(letter) || (national.includes(letter) && SPEAK_ENGLISH.includes(country))
      : national.includes(letter),
  );
}

const ROMAN = [
  'I',
  'II',
  'III',
  'IV',
  'V',
  'VI',
  'VII',
  'VIII',
  'IX',
  'X',
  'XI',
  'XII',
  'XIII',
  'XIV',
  'XV',
  'XVI',
];
ROMAN.push('XVII', 'XVIII', 'XIX', 'XX', 'XXI');
const FIGURES = ['ONE', 'TWO', 'THREE', 'FOUR', 'FIVE', 'SIX', 'SEVEN', 'EIGHT', 'NINE', 'TEN'];

/** The first NAVAREA that a text names, as a Roman numeral: "NAVAREA II", "NAVAREA 2", "NAVAREA TWO". */
export function navareaIn(text: string): string | null {
  const [, named = ''] = /NAVAREA\s+([IVX]+|\d{1,2}|[A-Z]+)\b/i.exec(text) ?? [];
  const word = named.toUpperCase();
  if (ROMAN.includes(word)) return word;
  return ROMAN[(Number(word) || FIGURES.indexOf(word) + 1) - 1] ?? null;
}

/** Parts of stations' names that any message may have: "NEAR ROSE ISLAND" doesn't come from Easter Island. */
const COMMON =
  /^(?:cross|coastguard|netherlands|island|easter|point|marina|puerto|porto|santa|santo|thunder)$/;

/** How stations sign that the table spells another way. */
const SIGNED: Readonly<Record<string, readonly string[]>> = {
  Iraklio: ['irakleio', 'iraklion', 'heraklion'],
  Kerkyra: ['corfu'],
  Limnos: ['lemnos'],
  Oostende: ['ostend'],
};

/** In full, or by a word of its own: "CROSS Corsen" is also "CORSEN", and Split sends "SPLITRADIO". */
function isNamed({ name }: NavtexStation, words: string): boolean {
  const plain = withoutAccents(name).replace(/ \(.*\)/, '');
  const parts = plain.split(/[\s,-]+/).filter((part) => part.length > 4 && !COMMON.test(part));
  return [plain, ...parts, ...(SIGNED[name] ?? [])].some((part) =>
    new RegExp(`\\b${part}(?:radio)?\\b`).test(words),
  );
}

/** The reach of the strongest ones by day. */
const HEARD_WITHIN_NM = 450;

/**
 * The station that sent a message: up to 16 of them have the same letter. What the text names decides, then where the
 * boat is; null while more than one can be meant.
 */
export function stationOf(
  letter: string,
  text: string,
  { inEnglish, boat }: { inEnglish: boolean; boat: LatLng | null },
): NavtexStation | null {
  const navarea = navareaIn(text);
  const words = withoutAccents(text);
  const all = navtexStationsForLetter(letter, inEnglish);
  const inArea = all.filter(({ navareas }) => !navarea || navareas.includes(navarea));
  const heard = (stations: readonly NavtexStation[]) =>
    boat
      ? stations.filter(({ lat, lng }) => haversineNm(boat.lat, boat.lng, lat, lng) <= HEARD_WITHIN_NM)
      : [];
  const choices = [inArea.filter((station) => isNamed(station, words)), navarea ? inArea : [], heard(inArea)];
  return choices.find(({ length }) => length === 1)?.[0] ?? null;
}
