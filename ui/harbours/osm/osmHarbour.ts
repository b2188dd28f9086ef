import * as v from 'valibot';
import type { Place } from '../../core/map/places/place';

export const HARBOUR_TYPES = ['marina', 'anchorage', 'harbour', 'small_craft_facility', 'other'] as const;
export type HarbourType = (typeof HARBOUR_TYPES)[number];

type Tags = Readonly<Record<string, string>>;

/** The services that a harbour can have, with the tags that tell of them. */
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

/** A harbour as OpenStreetMap knows it. What isn't there is not known. */
export interface OsmHarbour extends Place {
  kind: HarbourType;
  depth: number | null;
  services: readonly HarbourService[];
  vhf: string | null;
  phone: string | null;
  website: string | null;
  operator: string | null;
  capacity: number | null;
  openingHours: string | null;
  category: string | null;
  description: string | null;
  rawTags: Tags;
}

/** The tags of each fact; the first that is there counts. */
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

/** What a harbour's record says beyond what the program reads of it. */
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
/** Without a unit, metres are meant. Of a range, the lesser depth counts. */
const METRES = new RegExp(`^${NUMBER}(?:\\s*[-–]\\s*${NUMBER})?\\s*(?:m|met(?:er|re)s?)?$`, 'i');
const FEET = new RegExp(`^${NUMBER}\\s*(?:['′]|ft\\.?|feet|foot)\\s*(?:${NUMBER}\\s*(?:["″]|in))?$`, 'i');

const numberIn = (text = '0') => Number(text.replace(',', '.'));

/** A depth in metres; null in a unit that isn't known here, and below zero: that can mean a height above the water. */
function depthIn(text: string): number | null {
  const [, least, most] = METRES.exec(text.trim()) ?? [];
  if (least) return Math.min(numberIn(least), numberIn(most ?? least));
  const [, feet, inches] = FEET.exec(text.trim()) ?? [];
  if (!feet) return null;
  // Rounded down: there isn't more water than was measured.
  return Math.floor((numberIn(feet) + numberIn(inches) / 12) * METRES_PER_FOOT * 10) / 10;
}

/** "1,200 berths" are twelve hundred. */
function countIn(text: string): number | null {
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

function harbourOf({ type, id, tags, lat, lon, center }: v.InferOutput<typeof Element>): OsmHarbour[] {
  const at = lat !== undefined && lon !== undefined ? { lat, lon } : center;
  if (!at) return [];
  const fact = (name: keyof typeof TAGS) => TAGS[name].map((tag) => tags[tag]).find(Boolean) ?? null;
  const services = (Object.keys(SERVICE_TAGS) as HarbourService[]).filter((service) =>
    SERVICE_TAGS[service].some((tag) => tags[tag] === 'yes'),
  );
  return [
    {
      id: `${type}/${id}`,
      lat: at.lat,
      lng: at.lon,
      name: tags.name ?? tags['seamark:name'] ?? '',
      kind: harbourTypeFromTags(tags),
      depth: depthIn(fact('depth') ?? ''),
      services,
      vhf: fact('vhf'),
      phone: fact('phone'),
      website: fact('website'),
      operator: fact('operator'),
      capacity: countIn(fact('capacity') ?? ''),
      openingHours: fact('openingHours'),
      category: fact('category'),
      description: fact('description'),
      rawTags: tags,
    },
  ];
}

/** Letters of other scripts than the Latin one: neither every sailor nor a plotter can read them. */
const FOREIGN_LETTER = /(?!\p{Script=Latin})\p{L}/u;

/** The name that the sailor can read, and in brackets the local one, which stands on the quay. */
export function harbourName({ name, rawTags }: OsmHarbour, language: 'en' | 'fr') {
  const other = FOREIGN_LETTER.test(name) && rawTags[language === 'fr' ? 'name:en' : 'name:fr'];
  const readable = rawTags[`name:${language}`] || rawTags.int_name || other || name;
  return { readable, full: readable === name || !name ? readable : `${readable} (${name})` };
}

/** What the service answers for a square. */
export const OsmHarbours = v.pipe(
  v.object({ elements: v.array(Element) }),
  v.transform(({ elements }) => elements.flatMap(harbourOf)),
);
