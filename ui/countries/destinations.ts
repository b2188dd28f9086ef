import { haversineNm, type LatLng } from '../../common/sphere';
import { utcOffsetHours } from '../../common/utcOffset';
import table from '../../data/countries.json';
import { formatUtcOffset } from '../core/i18n/clock';
import type { ContentLanguage } from '../core/i18n/language';
import { isInSeason, type Season } from '../core/i18n/seasons';
import { otherNamesOf } from '../harbours/pilot/portNames';
import type { DestinationRegionId } from './regions';

/** Where yachts are known to clear in, to about a mile. */
export interface PortOfEntry extends LatLng {
  name: string;
}

export interface StormSeason {
  months: Season;
  /** Where in the country, or how often. */
  note?: string;
}

/** A country or territory as a cruising yacht needs to know it. What is empty isn't known. */
export interface CountryGuide {
  id: string;
  /** In English. */
  name: string;
  /** Two letters; islands far off have their country's. */
  code: string;
  region: DestinationRegionId;
  /** The likeliest landfall first. Not a complete list. */
  portsOfEntry: readonly PortOfEntry[];
  /** Three letters. */
  currency: string;
  /** Calling code. */
  idd: string;
  zones: readonly string[];
  buoyage: string;
  electricity: string;
  /** Telephone numbers ashore. */
  emergency: readonly string[];
  /** Telephone number for rescue at sea. */
  seaRescue: string;
  isEu: boolean;
  isSchengen: boolean;
  needsPermit: boolean;
  /** Of the authorities. */
  websites: readonly string[];
  /** Null says nothing about storms. */
  storms: StormSeason | null;
}

export const DESTINATIONS = table as readonly CountryGuide[];

const byId = new Map(DESTINATIONS.map((country) => [country.id, country]));
export const countryOf = (id: string | null): CountryGuide | null => (id && byId.get(id)) || null;

/** What the names of their two letters would not say. */
const FRENCH_NAMES: Readonly<Record<string, string>> = {
  azores: 'Açores',
  bonaire: 'Bonaire',
  'canary-islands': 'Canaries',
  chagos: 'Chagos',
  'galapagos-islands': 'Galápagos',
  hawaii: 'Hawaï',
  'hong-kong': 'Hong Kong',
  macau: 'Macao',
  madeira: 'Madère',
  'sint-maarten': 'Sint Maarten',
};

const frenchNames = new Intl.DisplayNames('fr', { type: 'region' });

export const countryName = ({ id, name, code }: CountryGuide, language: ContentLanguage): string =>
  language === 'fr' ? (FRENCH_NAMES[id] ?? frenchNames.of(code) ?? name) : name;

/** Other names that people look for, by the guide's id. */
export const COUNTRY_NAMES_FR: Readonly<Record<string, readonly string[]>> = {
  'antigua-and-barbuda': ['Antigua-et-Barbuda'],
  'cape-verde-islands': ['Cabo Verde', 'Îles du Cap-Vert'],
  'british-virgin-islands': ['BVI'],
  'canary-islands': ['Îles Canaries'],
  'falkland-islands': ['Malouines'],
  'french-polynesia': ['Tahiti'],
  'galapagos-islands': ['Îles Galápagos'],
  mauritius: ['Île Maurice'],
  netherlands: ['Holland', 'Hollande'],
  'st-vincent-and-grenadines': ['Saint-Vincent'],
  'solomon-islands': ['Salomon'],
  'st-kitts-and-nevis': ['Saint-Kitts-et-Nevis'],
  'united-kingdom': ['England', 'Angleterre', 'Scotland', 'Écosse', 'Great Britain', 'Grande-Bretagne', 'UK'],
  'united-states': ['USA'],
  'us-virgin-islands': ['USVI'],
};

export const namesOf = (country: CountryGuide): string[] => [
  country.name,
  countryName(country, 'fr'),
  ...(COUNTRY_NAMES_FR[country.id] ?? []),
];

export const portName = ({ code }: CountryGuide, { name }: PortOfEntry, language: ContentLanguage): string =>
  (language === 'fr' && otherNamesOf(code, name)[0]) || name;

/** The flag as a character: its two letters as regional indicators. */
export const flagOf = ({ code }: CountryGuide) =>
  String.fromCodePoint(...[...code].map((letter) => 0x1f1a5 + letter.charCodeAt(0)));

/** "Cape Verdean Escudo (CVE)" */
export function currencyName({ currency }: CountryGuide, language: ContentLanguage): string {
  const name = new Intl.DisplayNames(language, { type: 'currency' }).of(currency);
  return name === undefined || name === currency ? currency : `${name} (${currency})`;
}

/** "UTC-1"; of a country with several zones all, from west to east. Summer time counts. */
export function localTimeOf({ zones }: CountryGuide, now: number): string {
  const offsets = new Set(zones.map((zone) => utcOffsetHours(zone, new Date(now)) * 60));
  return [...offsets]
    .sort((a, b) => a - b)
    .map(formatUtcOffset)
    .join(', ');
}

/** Whether tropical storms can pass in a month, 1 to 12. */
export const isStormMonth = ({ months, note }: StormSeason, month: number) =>
  note === 'allYear' || isInSeason(months, month);

/** From a port of entry to the harbours and marinas of the same place. */
const MILES_OFF = 3;

/** The guide that a harbour belongs to, by its country's letters: islands far off have one of their own. */
export function guideFor(
  code: string,
  at: LatLng,
): { country: CountryGuide; port: PortOfEntry | null; isPortOfEntry: boolean } | null {
  const milesTo = (port: LatLng | undefined) =>
    port ? haversineNm(at.lat, at.lng, port.lat, port.lng) : Number.POSITIVE_INFINITY;
  const nearestOf = ({ portsOfEntry }: CountryGuide) =>
    portsOfEntry.toSorted((a, b) => milesTo(a) - milesTo(b))[0];
  const [nearest] = DESTINATIONS.filter((country) => country.code === code)
    .map((country) => ({ country, port: nearestOf(country) }))
    .sort((a, b) => milesTo(a.port) - milesTo(b.port));
  if (!nearest) return null;
  const { country, port = null } = nearest;
  return { country, port, isPortOfEntry: port !== null && milesTo(port) <= MILES_OFF };
}
