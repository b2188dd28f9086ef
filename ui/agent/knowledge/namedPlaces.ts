import { haversineNm, type LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import { type AreaName, areaOf } from '../../catalogue/areas';
import { ROUTES } from '../../catalogue/passages';
import { breather } from '../../core/breather';
import { type CountryGuide, DESTINATIONS, guideFor, namesOf } from '../../countries/destinations';
import type { DestinationRegionId } from '../../countries/regions';
import type { RouteRegionId } from '../../geo/climate/routeRegions';
import { coastOf } from '../../harbours/browse/coasts';
import { type Coast, coasts } from '../../harbours/pilot/coastTexts';
import { otherNamesOf } from '../../harbours/pilot/portNames';
import { type BuiltInPoi, SEASEEK_POIS } from '../../harbours/pilot/seaSeekPois';

/** What a name in a question stands for. */
export interface NamedPlace {
  /** As harbours are found by it. */
  name: string;
  /** Where passages begin and end there. */
  areas: readonly AreaName[];
  /** The ids of guides. */
  countries: readonly string[];
  /** A whole ocean: passages lead across it. */
  oceans: readonly RouteRegionId[];
  /** The id of the catalogue's general account of a sea. */
  account?: string | undefined;
  /** Many countries. */
  isWide: boolean;
  harbour?: BuiltInPoi;
}

export interface Mention {
  place: NamedPlace;
  /** "from" or "depuis" stands before it. */
  isStart: boolean;
}

interface WideArea {
  names: string;
  areas?: readonly AreaName[];
  regions?: readonly DestinationRegionId[];
  countries?: readonly string[];
  oceans?: readonly RouteRegionId[];
  account?: string;
}

const ATLANTIC_EUROPE = ['English Channel', 'Ireland', 'Northern Spain', 'Portugal', 'Scotland'] as const;

/** Names of what is no area or country itself. The first one is the name in English. */
const WIDE_AREAS: readonly WideArea[] = [
  {
    names: 'Caribbean, West Indies, Caraïbes, Caraïbe, Antilles',
    areas: [
      ...(['Lesser Antilles', 'Virgin Islands', 'ABC Islands', 'Jamaica', 'Trinidad'] as const),
      ...(['Southern Caribbean', 'Western Caribbean', 'Western Caribbean and Mexico'] as const),
    ],
    regions: ['caribbean'],
  },
  {
    names: 'Mediterranean, Med, Méditerranée',
    areas: ['Gibraltar', 'Balearic Islands', 'Malta', 'Greece'],
    regions: ['mediterranean'],
    countries: ['france', 'spain'],
  },
  {
    names: 'Europe',
    areas: [
      ...ATLANTIC_EUROPE,
      ...(['Azores', 'Canary Islands', 'Madeira', 'Norway'] as const),
      ...(['Gibraltar', 'Balearic Islands', 'Malta', 'Greece'] as const),
    ],
    regions: ['mediterranean', 'northern-europe', 'western-europe-atlantic'],
  },
  {
    names: 'Northern Europe, North Europe, Europe du Nord',
    areas: [...ATLANTIC_EUROPE.filter((area) => area !== 'Portugal'), 'Norway'],
    regions: ['northern-europe'],
  },
  {
    names: 'Scandinavia, Scandinavie',
    areas: ['Norway'],
    countries: ['denmark', 'finland', 'norway', 'sweden'],
  },
  { names: 'South America, Amérique du Sud', areas: ['Argentina', 'Brazil'], regions: ['south-america'] },
  {
    names: 'Africa, Afrique',
    areas: ['South Africa', 'West Africa'],
    regions: ['west-africa-south-atlantic'],
    countries: ['south-africa', 'mozambique', 'tanzania', 'kenya'],
  },
  {
    names: 'South-East Asia, Southeast Asia, Asie du Sud-Est',
    areas: ['Indonesia', 'Malaysia', 'Philippines', 'Singapore', 'Thailand'],
    regions: ['southeast-east-asia'],
  },
  { names: 'Polynesia, Polynésie', countries: ['french-polynesia'] },
  { names: 'Red Sea, mer Rouge', countries: ['egypt', 'djibouti'], account: 'IN24' },
  {
    names: 'Atlantic, Atlantique, transatlantic, transatlantique, transat',
    oceans: ['north-atlantic', 'south-atlantic'],
  },
  { names: 'North Atlantic, Atlantique Nord', oceans: ['north-atlantic'] },
  { names: 'South Atlantic, Atlantique Sud', oceans: ['south-atlantic'] },
  { names: 'Pacific, Pacifique', oceans: ['south-pacific', 'north-pacific'] },
  { names: 'North Pacific, Pacifique Nord', oceans: ['north-pacific'], regions: ['north-pacific'] },
  {
    names: 'South Pacific, Pacifique Sud, South Seas, Mers du Sud',
    oceans: ['south-pacific'],
    regions: ['south-pacific'],
  },
  { names: 'Indian Ocean, océan Indien', oceans: ['indian-ocean'], regions: ['south-indian'] },
];

/** Seas that passages cross on their way to an area. */
const BEYOND: Partial<Record<Coast, readonly AreaName[]>> = { 'golfe-de-gascogne': ['Northern Spain'] };

/** Passages end in one harbour of an area, which others lie near. */
const NEAR_END_NM = 60;

const ends = ROUTES.flatMap(({ areas, variants }) =>
  variants.flatMap(({ waypoints }) => {
    const [from, to] = [waypoints[0], waypoints.at(-1)];
    return areas && from && to ? [{ area: areas[0], ...from } as const, { area: areas[1], ...to }] : [];
  }),
);

const areasNear = (places: readonly LatLng[]): AreaName[] => [
  ...new Set(
    ends
      .filter((end) =>
        places.some(
          ({ lat, lng }) =>
            Math.abs(lat - end.lat) <= NEAR_END_NM / 60 &&
            haversineNm(lat, lng, end.lat, end.lng) <= NEAR_END_NM,
        ),
      )
      .map(({ area }) => area),
  ),
];

const allAreas = [...new Set(ends.map(({ area }) => area))];

export const foldedWords = (text: string): string[] => withoutAccents(text).match(/[a-z0-9]+/g) ?? [];

/** Words that a name is also known without: "Canary Islands" as "Canary". */
const KINDS = /\b(?:islands?|iles?|archipel) ?/g;

/** Harbours whose name means something else in a question. */
const ALSO_WORDS = new Set(
  'anchorage nice split bar male hull moss cork sole pilot gan eden onne sal'.split(' '),
);

interface Vocabulary {
  places: ReadonlyMap<string, NamedPlace>;
  /** Words of the longest name. */
  longest: number;
}

let vocabulary: Promise<Vocabulary> | undefined;

async function readVocabulary(): Promise<Vocabulary> {
  const breathe = breather();
  const places = new Map<string, NamedPlace>();
  const add = (names: readonly string[], place: Omit<NamedPlace, 'name'>) => {
    for (const name of names) {
      const folded = foldedWords(name).join(' ');
      for (const key of [folded, folded.replace(KINDS, '').trim()]) {
        const known = places.get(key);
        if (key.length < 3 || known?.isWide) continue;
        // "Greece" is an area and a country.
        places.set(key, {
          ...place,
          name,
          areas: [...new Set([...(known?.areas ?? []), ...place.areas])],
          countries: [...new Set([...(known?.countries ?? []), ...place.countries])],
        });
      }
    }
  };
  for (const { names, areas = [], regions = [], countries = [], oceans = [], account } of WIDE_AREAS) {
    const held = DESTINATIONS.filter(({ region }) => regions.includes(region)).map(({ id }) => id);
    add(names.split(', '), { areas, countries: [...held, ...countries], oceans, account, isWide: true });
  }
  const rest = { oceans: [], isWide: false };
  const near = new Map(DESTINATIONS.map((guide) => [guide, areasNear(guide.portsOfEntry)]));
  await breathe();
  for (const area of allAreas) {
    const { text, country } = areaOf(area);
    const isThere = (guide: CountryGuide) => near.get(guide)?.includes(area);
    const countries = country ? [country] : DESTINATIONS.filter(isThere).map(({ id }) => id);
    add(text, { ...rest, areas: [area], countries });
  }
  for (const guide of DESTINATIONS) {
    await breathe();
    const own = allAreas.filter((area) => areaOf(area).country === guide.id);
    const areas = own.length > 0 ? own : (near.get(guide) ?? []);
    add(namesOf(guide), { ...rest, areas, countries: [guide.id] });
  }
  const harboursOn = new Map<Coast, BuiltInPoi[]>();
  for (const poi of SEASEEK_POIS) {
    await breathe();
    const coast = coastOf(poi, poi.country);
    if (coast) harboursOn.set(coast, [...(harboursOn.get(coast) ?? []), poi]);
  }
  for (const [coast, harbours] of harboursOn) {
    // "north coast" names nothing without its country.
    if (!/^[A-Z]/.test(coasts[coast][0])) continue;
    const countries = harbours.flatMap((poi) => guideFor(poi.country, poi)?.country.id ?? []);
    const names = coasts[coast].filter((name) => !places.has(foldedWords(name).join(' ')));
    const areas = BEYOND[coast] ?? areasNear(harbours);
    add(names, { ...rest, areas, countries: [...new Set(countries)] });
  }
  for (const harbour of SEASEEK_POIS) {
    await breathe();
    const names = [harbour.name, ...otherNamesOf(harbour.country, harbour.name)].filter((name) => {
      const folded = foldedWords(name).join(' ');
      return !places.has(folded) && !ALSO_WORDS.has(folded);
    });
    if (names.length === 0) continue;
    const country = guideFor(harbour.country, harbour)?.country.id;
    add(names, { ...rest, areas: [], countries: country ? [country] : [], harbour });
  }
  const longest = Math.max(...[...places.keys()].map((name) => name.split(' ').length));
  return { places, longest };
}

const FROM = new Set(['from', 'depuis', 'leaving', 'quittant']);
const ARTICLES = new Set(['the', 'la', 'le', 'les', 'l']);

/** The places that a text names, in its order, in either language. */
export async function mentionsIn(text: string): Promise<Mention[]> {
  vocabulary ??= readVocabulary();
  const { places, longest } = await vocabulary;
  const words = foldedWords(text);
  const mentions: Mention[] = [];
  for (let at = 0; at < words.length; ) {
    let length = Math.min(longest, words.length - at);
    while (length > 0 && !places.has(words.slice(at, at + length).join(' '))) length--;
    const place = places.get(words.slice(at, at + length).join(' '));
    if (place) {
      const before = words.slice(0, at).findLast((word) => !ARTICLES.has(word)) ?? '';
      // Looked for only now: there are more than a thousand harbours.
      const areas = place.harbour ? areasNear([place.harbour]) : place.areas;
      mentions.push({ place: { ...place, areas }, isStart: FROM.has(before) });
    }
    at += Math.max(1, length);
  }
  return mentions;
}
