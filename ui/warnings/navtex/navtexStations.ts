import { haversineNm, type LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import table from '../../../data/navtexStations.json';
import type { ContentLanguage } from '../../core/i18n/language';
import { countryNames } from '../../harbours/card/countryNames';

/** A coast station that sends NAVTEX messages. */
export interface NavtexStation extends LatLng {
  name: string;
  /** As a two-letter code. */
  country: string;
  /** As Roman numerals. */
  navareas: readonly string[];
  /** The station's letters on 518 kHz, where it sends in English. */
  international: string;
  /** The station's letters on 490 kHz, where it mostly sends in the country's language. */
  national: string;
}

export const NAVTEX_STATIONS: readonly NavtexStation[] = table;

/** Countries whose national service is in English too. */
const ENGLISH_SPEAKING = ['GB', 'IE', 'CA', 'SC'];

/**
 * "Niton (United Kingdom)", in the given language. Earlier versions stored the station's name with its country in English.
 */
export function stationLabel(storedName: string, language: ContentLanguage): string {
  const station = NAVTEX_STATIONS.find(
    ({ name }) => storedName === name || storedName.startsWith(`${name} (`),
  );
  return station ? `${station.name} (${countryNames(language).of(station.country)})` : storedName;
}

/** The stations that send under a letter, in English or in their country's language. */
export function navtexStationsForLetter(letter: string, inEnglish = true): NavtexStation[] {
  return NAVTEX_STATIONS.filter(({ country, international, national }) =>
    inEnglish
      ? international.includes(letter) || (national.includes(letter) && ENGLISH_SPEAKING.includes(country))
      : national.includes(letter),
  );
}

const ROMAN = 'I II III IV V VI VII VIII IX X XI XII XIII XIV XV XVI XVII XVIII XIX XX XXI'.split(' ');
const NUMBER_WORDS = ['ONE', 'TWO', 'THREE', 'FOUR', 'FIVE', 'SIX', 'SEVEN', 'EIGHT', 'NINE', 'TEN'];

/** Finds the first NAVAREA in a text ("NAVAREA II", "NAVAREA 2" or "NAVAREA TWO") and returns its Roman numeral. */
export function navareaIn(text: string): string | null {
  const [, areaName = ''] = /NAVAREA\s+([IVX]+|\d{1,2}|[A-Z]+)\b/i.exec(text) ?? [];
  const word = areaName.toUpperCase();
  if (ROMAN.includes(word)) return word;
  return ROMAN[(Number(word) || NUMBER_WORDS.indexOf(word) + 1) - 1] ?? null;
}

/** Words of stations' names that don't identify them: "NEAR ROSE ISLAND" doesn't come from Easter Island. */
const COMMON_WORDS =
  /^(?:cross|coastguard|netherlands|island|easter|point|marina|puerto|porto|santa|santo|thunder)$/;

/** Other spellings of stations' names in their messages. */
const OTHER_SPELLINGS: Readonly<Record<string, readonly string[]>> = {
  Iraklio: ['irakleio', 'iraklion', 'heraklion'],
  Kerkyra: ['corfu'],
  Limnos: ['lemnos'],
  Oostende: ['ostend'],
};

/** Whether a text has a station's name or a distinctive word of it: "CORSEN" for CROSS Corsen, "SPLITRADIO" for Split. */
function isNamed({ name }: NavtexStation, plainText: string): boolean {
  const plainName = withoutAccents(name).replace(/ \(.*\)/, '');
  const parts = plainName.split(/[\s,-]+/).filter((part) => part.length > 4 && !COMMON_WORDS.test(part));
  return [plainName, ...parts, ...(OTHER_SPELLINGS[name] ?? [])].some((part) =>
    new RegExp(`\\b${part}(?:radio)?\\b`).test(plainText),
  );
}

/** Range of the strongest stations by day. */
const RANGE_NM = 450;

/**
 * Finds the station that sent a message. Several stations share a letter. They are narrowed down by a station's name
 * in the text, then by the NAVAREA in it, then by the boat's position. Null if none of these leaves a single one.
 */
export function stationOf(
  letter: string,
  text: string,
  { inEnglish, boat }: { inEnglish: boolean; boat: LatLng | null },
): NavtexStation | null {
  const navarea = navareaIn(text);
  const plainText = withoutAccents(text);
  const candidates = navtexStationsForLetter(letter, inEnglish);
  const inArea = candidates.filter(({ navareas }) => !navarea || navareas.includes(navarea));
  const inRange = (stations: readonly NavtexStation[]) =>
    boat ? stations.filter(({ lat, lng }) => haversineNm(boat.lat, boat.lng, lat, lng) <= RANGE_NM) : [];
  const shortlists = [
    inArea.filter((station) => isNamed(station, plainText)),
    navarea ? inArea : [],
    inRange(inArea),
  ];
  return shortlists.find(({ length }) => length === 1)?.[0] ?? null;
}
