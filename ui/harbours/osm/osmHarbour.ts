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

const NAME_AND_TYPE = ['name', 'seamark:name', 'seamark:type', 'leisure', 'harbour'];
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

/** Metres, or a count. */
function numberIn(text: string | null): number | null {
  const number = Number.parseFloat((text ?? '').replace(',', '.'));
  return Number.isFinite(number) ? number : null;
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
  const capacity = numberIn(fact('capacity'));
  return [
    {
      id: `${type}/${id}`,
      lat: at.lat,
      lng: at.lon,
      name: tags.name ?? tags['seamark:name'] ?? '',
      kind: harbourTypeFromTags(tags),
      depth: numberIn(fact('depth')),
      services,
      vhf: fact('vhf'),
      phone: fact('phone'),
      website: fact('website'),
      operator: fact('operator'),
      capacity: capacity && Math.trunc(capacity),
      openingHours: fact('openingHours'),
      category: fact('category'),
      description: fact('description'),
      rawTags: tags,
    },
  ];
}

/** What the service answers for a square. */
export const OsmHarbours = v.pipe(
  v.object({ elements: v.array(Element) }),
  v.transform(({ elements }) => elements.flatMap(harbourOf)),
);
