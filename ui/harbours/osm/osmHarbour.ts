import * as v from 'valibot';
import type { Place } from '../../core/map/places/place';

export const HARBOUR_TYPES = ['marina', 'anchorage', 'harbour', 'small_craft_facility', 'other'] as const;
export type HarbourType = (typeof HARBOUR_TYPES)[number];

type Tags = Readonly<Record<string, string>>;

/** The services that a harbour can have. One is present if any of its tags is "yes". */
export const SERVICE_TAGS = {
  fuel: ['fuel'],
  water: ['water'],
  pumpOut: ['sanitary_dump_station'],
  electricity: ['electricity'],
  showers: ['shower'],
  toilets: ['toilets'],
  laundry: ['laundry'],
  slipway: ['slipway'],
  crane: ['crane', 'boat_lift'],
  wifi: ['wifi', 'internet_access'],
} as const;
export type HarbourService = keyof typeof SERVICE_TAGS;

/** A harbour from OpenStreetMap. Null means unknown. */
export interface OsmHarbour extends Place {
  kind: HarbourType;
  /** In metres. */
  depth: number | null;
  services: readonly HarbourService[];
  vhf: string | null;
  phone: string | null;
  website: string | null;
  operator: string | null;
  /** Number of berths. */
  capacity: number | null;
  openingHours: string | null;
  category: string | null;
  description: string | null;
  rawTags: Tags;
}

/** The tags that each fact is read from. The first one with a value counts. */
const TAGS = {
  depth: ['depth', 'seamark:anchorage:depth', 'maxdepth'],
  vhf: [
    'seamark:radio_station:channel',
    'VHF',
    'vhf',
    'seamark:radio_station:vhf_channel',
    'communication:vhf',
    'contact:vhf',
  ],
  phone: ['phone', 'contact:phone'],
  website: ['website', 'contact:website'],
  operator: ['operator'],
  capacity: ['capacity', 'seamark:harbour:capacity'],
  openingHours: ['opening_hours'],
  category: ['seamark:harbour:category', 'seamark:small_craft_facility:category'],
  description: ['description'],
} as const;

const NAME_AND_TYPE = [
  'name',
  'name:en',
  'name:fr',
  'int_name',
  'seamark:name',
  'seamark:type',
  'leisure',
  'harbour',
];
const READ_TAGS: ReadonlySet<string> = new Set([
  ...NAME_AND_TYPE,
  ...Object.values(TAGS).flat(),
  ...Object.values(SERVICE_TAGS).flat(),
]);

/** Returns the tags that have no field of their own in `OsmHarbour`. */
export const otherTags = ({ rawTags }: OsmHarbour) =>
  Object.entries(rawTags).filter(([tag]) => !READ_TAGS.has(tag));

export function harbourTypeFromTags(tags: Tags): HarbourType {
  const seamark = tags['seamark:type'];
  if (seamark === 'marina' || tags.leisure === 'marina') return 'marina';
  if (seamark === 'anchorage' || seamark === 'small_craft_facility') return seamark;
  return seamark === 'harbour' || tags.harbour === 'yes' ? 'harbour' : 'other';
}

const METRES_PER_FOOT = 0.3048;
const NUMBER = String.raw`(\d+(?:[.,]\d+)?)`;
/** "3.5 m", or a range: "2-4". A number without a unit is in metres. */
const METRES = new RegExp(`^${NUMBER}(?:\\s*[-–]\\s*${NUMBER})?\\s*(?:m|met(?:er|re)s?)?$`, 'i');
const FEET = new RegExp(`^${NUMBER}\\s*(?:['′]|ft\\.?|feet|foot)\\s*(?:${NUMBER}\\s*(?:["″]|in))?$`, 'i');

const parseDecimal = (text = '0') => Number(text.replace(',', '.'));

/**
 * Parses a depth and returns it in metres. Of a range, the smaller depth counts. Null for other units, and for negative values,
 * which can mean a height above the water.
 */
function parseDepthM(text: string): number | null {
  const [, first, second] = METRES.exec(text.trim()) ?? [];
  if (first) return Math.min(parseDecimal(first), parseDecimal(second ?? first));
  const [, feet, inches] = FEET.exec(text.trim()) ?? [];
  if (!feet) return null;
  // Rounded down, so that the depth is never overstated.
  return Math.floor((parseDecimal(feet) + parseDecimal(inches) / 12) * METRES_PER_FOOT * 10) / 10;
}

/** Parses a whole number with or without thousands separators: "1,200 berths" is 1200. */
function parseCount(text: string): number | null {
  const count = Number.parseInt(text.replace(/(\d)[., ](?=\d{3}(?!\d))/g, '$1'), 10);
  return count >= 0 ? count : null;
}

const Position = { lat: v.number(), lon: v.number() };
const Element = v.object({
  type: v.string(),
  id: v.number(),
  tags: v.optional(v.record(v.string(), v.string()), {}),
  lat: v.optional(Position.lat),
  lon: v.optional(Position.lon),
  center: v.optional(v.object(Position)),
});

/** Converts an element into a harbour. An empty list if it has no position. */
function harbourOf({ type, id, tags, lat, lon, center }: v.InferOutput<typeof Element>): OsmHarbour[] {
  const position = lat !== undefined && lon !== undefined ? { lat, lon } : center;
  if (!position) return [];
  const fact = (name: keyof typeof TAGS) => TAGS[name].map((tag) => tags[tag]).find(Boolean) ?? null;
  const services = (Object.keys(SERVICE_TAGS) as HarbourService[]).filter((service) =>
    SERVICE_TAGS[service].some((tag) => tags[tag] === 'yes'),
  );
  return [
    {
      id: `${type}/${id}`,
      lat: position.lat,
      lng: position.lon,
      name: tags.name ?? tags['seamark:name'] ?? '',
      kind: harbourTypeFromTags(tags),
      depth: parseDepthM(fact('depth') ?? ''),
      services,
      vhf: fact('vhf'),
      phone: fact('phone'),
      website: fact('website'),
      operator: fact('operator'),
      capacity: parseCount(fact('capacity') ?? ''),
      openingHours: fact('openingHours'),
      category: fact('category'),
      description: fact('description'),
      rawTags: tags,
    },
  ];
}

/** A letter that isn't Latin. Many sailors can't read such names, and many plotters can't show them. */
const NON_LATIN_LETTER = /(?!\p{Script=Latin})\p{L}/u;

/** Returns a harbour's name in the sailor's language, and the same followed by the local name in brackets. */
export function harbourName({ name, rawTags }: OsmHarbour, language: 'en' | 'fr') {
  const inOtherLanguage = NON_LATIN_LETTER.test(name) && rawTags[language === 'fr' ? 'name:en' : 'name:fr'];
  const readable = rawTags[`name:${language}`] || rawTags.int_name || inOtherLanguage || name;
  return { readable, full: readable === name || !name ? readable : `${readable} (${name})` };
}

/** Validates the response to `harboursQuery`, and converts it to harbours. */
export const OsmHarbours = v.pipe(
  v.object({ elements: v.array(Element) }),
  v.transform(({ elements }) => elements.flatMap(harbourOf)),
);
