import { haversineNm, type LatLng } from '../../common/sphere';
import { utcOffsetHours } from '../../common/utcOffset';
import table from '../../data/countries.json';
import { formatUtcOffset } from '../core/i18n/clock';
import type { ContentLanguage } from '../core/i18n/language';
import { isInSeason, type Season } from '../core/i18n/seasons';
import { otherNamesOf } from '../harbours/pilot/portNames';
import type { DestinationRegionId } from './regions';

/** A port where yachts are known to clear in. Its position is good to about a mile. */
export interface PortOfEntry extends LatLng {
  name: string;
}

export interface StormSeason {
  months: Season;
  /** A key of `stormNotes`: in which part of the country storms occur, or how often. */
  note?: string;
}

/** Facts about a country or territory for a cruising yacht. An empty field means unknown. */
export interface CountryGuide {
  id: string;
  /** In English. */
  name: string;
  /** ISO 3166 country code, two letters. Remote islands with a guide of their own have that of their country. */
  code: string;
  region: DestinationRegionId;
  /** The likeliest landfall first. Not a complete list. */
  portsOfEntry: readonly PortOfEntry[];
  /** ISO 4217 currency code. */
  currency: string;
  /** Calling code. */
  idd: string;
  /** IANA time zones. */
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
  /** Websites of the authorities. */
  websites: readonly string[];
  /** Null means that no season is known, not that there are no storms. */
  storms: StormSeason | null;
}

export const DESTINATIONS = table as readonly CountryGuide[];

const byId = new Map(DESTINATIONS.map((country) => [country.id, country]));
export const countryOf = (id: string | null): CountryGuide | null => (id && byId.get(id)) || null;

/**
 * French names by the country's id. All others are derived from the country code, which for these gives the name of a larger country
 * or a long official one.
 */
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

/** Other names to search for, English and French, by the country's id. */
export const OTHER_COUNTRY_NAMES: Readonly<Record<string, readonly string[]>> = {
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

/** Returns all names of a country, in both languages. */
export const namesOf = (country: CountryGuide): string[] => [
  country.name,
  ...(country.name.startsWith('St ') ? [country.name.replace('St', 'Saint')] : []),
  countryName(country, 'fr'),
  ...(OTHER_COUNTRY_NAMES[country.id] ?? []),
];

export const portName = ({ code }: CountryGuide, { name }: PortOfEntry, language: ContentLanguage): string =>
  (language === 'fr' && otherNamesOf(code, name)[0]) || name;

/** Returns the flag emoji: the two letters of the country code as regional indicator symbols. */
export const flagOf = ({ code }: CountryGuide) =>
  String.fromCodePoint(...[...code].map((letter) => 0x1f1a5 + letter.charCodeAt(0)));

/** Returns name and code: "Cape Verdean Escudo (CVE)". */
export function currencyName({ currency }: CountryGuide, language: ContentLanguage): string {
  const name = new Intl.DisplayNames(language, { type: 'currency' }).of(currency);
  return name === undefined || name === currency ? currency : `${name} (${currency})`;
}

/** Returns the present offset from UTC: "UTC-1". For a country with several zones it lists all, from west to east. */
export function utcOffsetsOf({ zones }: CountryGuide, now: number): string {
  const offsets = new Set(zones.map((zone) => utcOffsetHours(zone, new Date(now)) * 60));
  return [...offsets]
    .sort((a, b) => a - b)
    .map(formatUtcOffset)
    .join(', ');
}

/** Whether tropical storms can occur in a month, 1 to 12. */
export const isStormMonth = ({ months, note }: StormSeason, month: number) =>
  note === 'allYear' || isInSeason(months, month);

/** A harbour within this distance of a port of entry belongs to the same place. */
const PORT_OF_ENTRY_NM = 3;

/**
 * Returns the guide that a harbour belongs to, and the guide's nearest port of entry. Several guides can share a country
 * code (Portugal, Madeira and the Azores): the one with the nearest port counts.
 */
export function guideFor(
  code: string,
  position: LatLng,
): { country: CountryGuide; port: PortOfEntry | null; isPortOfEntry: boolean } | null {
  const milesTo = (port: LatLng | undefined) =>
    port ? haversineNm(position.lat, position.lng, port.lat, port.lng) : Number.POSITIVE_INFINITY;
  const nearestOf = ({ portsOfEntry }: CountryGuide) =>
    portsOfEntry.toSorted((a, b) => milesTo(a) - milesTo(b))[0];
  const [nearest] = DESTINATIONS.filter((country) => country.code === code)
    .map((country) => ({ country, port: nearestOf(country) }))
    .sort((a, b) => milesTo(a.port) - milesTo(b.port));
  if (!nearest) return null;
  const { country, port = null } = nearest;
  return { country, port, isPortOfEntry: port !== null && milesTo(port) <= PORT_OF_ENTRY_NM };
}
