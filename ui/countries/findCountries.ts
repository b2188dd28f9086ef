/*
 * Builds the search entries of countries and their ports of entry once, when the module loads, and
 * hands out the same array on each call. Names and descriptions are worked out when read, so the
 * entries stay right after a change of language. The index of built-in harbours must be filled
 * before the entries are built, because it decides which ports get an entry of their own.
 */
import { normalisedName } from '../../common/normalisedName';
import { haversineNm } from '../../common/sphere';
import type { SearchEntry } from '../core/feature';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { otherNamesOf } from '../harbours/pilot/portNames';
import { SEASEEK_POIS } from '../harbours/pilot/seaSeekPois';
import { addPortToRoute } from './addPortToRoute';
import { searchResults as texts } from './countryTexts';
import {
  type CountryGuide,
  countryName,
  DESTINATIONS,
  namesOf,
  type PortOfEntry,
  portName,
} from './destinations';
import { destRegions } from './regions';
import { selectDestination } from './useOpenCountry';

/** A built-in harbour within this distance of a port of entry with the same name is the same port. */
const SAME_PORT_NM = 10;

/** The harbours of the built-in pilot guide ("SeaSeek" in the code), by name: "Funchal, Madeira" by "Funchal" too. */
const harboursByName = new Map<string, (typeof SEASEEK_POIS)[number][]>();
// The set keeps a harbour from being listed twice under one key, as when its name has no comma.
// Different harbours may share a key, hence the lists.
for (const poi of SEASEEK_POIS)
  for (const name of new Set([poi.name, ...poi.name.split(', '), ...poi.otherNames].map(normalisedName)))
    harboursByName.set(name, [...(harboursByName.get(name) ?? []), poi]);

/**
 * A harbour of the same name farther away is another place, so the port keeps its own entry. An
 * unknown name gives false.
 */
const isHarbour = ({ name, lat, lng }: PortOfEntry) =>
  harboursByName
    .get(normalisedName(name))
    ?.some((harbour) => haversineNm(lat, lng, harbour.lat, harbour.lng) <= SAME_PORT_NM) ?? false;

/**
 * The country's entry holds all its ports, even those that get no separate entry. `ports` must
 * stay in the order of `portsOfEntry`, since the filter pairs them by index.
 */
function entriesOf(country: CountryGuide): SearchEntry[] {
  const { portsOfEntry, region } = country;
  const [first = { lat: 0, lng: 0 }] = portsOfEntry;
  const currentName = () => countryName(country, contentLanguage());
  const ports = portsOfEntry.map((port) => ({
    ...port,
    // Replaces the name copied from `port`. Spreading the finished entry would freeze the name in
    // the language of that moment.
    get name() {
      return portName(country, port, contentLanguage());
    },
    otherNames: [port.name, ...otherNamesOf(country.code, port.name)],
    kind: 'harbour' as const,
    about: () => textsIn(contentLanguage())(texts.port, { country: currentName() }),
    choose: () => selectDestination(country, port),
    addToRoute: () => addPortToRoute(country, port),
  }));
  return [
    {
      get name() {
        return currentName();
      },
      otherNames: namesOf(country),
      lat: first.lat,
      lng: first.lng,
      regions: (['en', 'fr'] as const).map((language) => textsIn(language)(destRegions[region])),
      kind: 'country',
      about: () => {
        const t = textsIn(contentLanguage());
        return `${t(texts.country)} · ${t(destRegions[region])}`;
      },
      // Without a port, `selectDestination` takes the country's first one.
      choose: () => selectDestination(country),
      ports,
    },
    ...ports.filter((_, i) => !isHarbour(portsOfEntry[i] as PortOfEntry)),
  ];
}

const searchEntries = DESTINATIONS.flatMap(entriesOf);

/** The countries, and the ports of entry that aren't among the built-in harbours. */
export const findCountries = () => searchEntries;
