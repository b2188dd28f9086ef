import * as v from 'valibot';
import type { Place } from '../../core/map/places/place';

/** The activities that are regulated, as in the data of PING, a service of the French hydrographic office. */
export const PING_REGULATION_ACTIVITIES = [
  'ANCHORING',
  'DIVING',
  'FISHING',
  'NAVIGATION',
  'WATER_SPORTS',
  'PILOTAGE',
  'OTHER',
] as const;
export type RegulationActivity = (typeof PING_REGULATION_ACTIVITIES)[number];

/** Names of activities in the file with the regulations (see `useRegulationZones`) that differ from ours. */
const OTHER_NAMES: Readonly<Record<string, RegulationActivity>> = {
  WATER_SPORTS_AND_SEASIDE_ACTIVITIES: 'WATER_SPORTS',
};

/** Parses a comma-separated list of activities, without duplicates. Unknown ones become OTHER. */
export function parseRegulationActivities(names: string): RegulationActivity[] {
  const activities = names.split(',').map((part) => {
    const name = part.trim();
    return PING_REGULATION_ACTIVITIES.find((activity) => activity === name) ?? OTHER_NAMES[name] ?? 'OTHER';
  });
  return [...new Set(activities)];
}

const text = v.fallback(v.string(), '');
/** The file has "/-/" where there is no period. */
const period = v.pipe(
  text,
  v.transform((dates) => (dates === '/-/' ? '' : dates)),
);
const latLng = v.pipe(
  v.array(v.number()),
  v.minLength(2),
  v.transform(([lat = 0, lng = 0]): [number, number] => [lat, lng]),
);
const outline = v.array(v.array(latLng));

/** A record of the file. A regulation that applies to several places has one record for each. */
const RegulationRecord = v.object({
  id: text,
  title: text,
  summary: text,
  activities: v.pipe(text, v.transform(parseRegulationActivities)),
  area: text,
  temporary: v.fallback(v.boolean(), false),
  dateRange: period,
  seasonalPeriod: period,
  /** Codes such as "ANCHORING_PROHIBITED". Shown as text, never interpreted. */
  restriction: text,
  link: text,
  lat: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  lon: v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  geom: text,
  coords: v.optional(v.nullable(outline)),
});

type ParsedRecord = v.InferOutput<typeof RegulationRecord>;
/** A place with a regulation, ready to be drawn. */
export interface RegulationZone extends Place, Omit<ParsedRecord, 'id' | 'area' | 'lon' | 'geom' | 'coords'> {
  /** The region, such as "Antilles". */
  sea: string;
}

const MAX_NAME_LETTERS = 120;

/** Parses a record of the file. `i` makes the id unique. Null without a position, and for a line or area without coordinates. */
export function parseRegulationZone(record: unknown, i: number): RegulationZone | null {
  const parsed = v.safeParse(RegulationRecord, record);
  if (!parsed.success) return null;
  const { id, area: sea, lon, geom, coords, ...details } = parsed.output;
  const { title, activities } = details;
  const isPoint = geom !== 'polygon' && geom !== 'line';
  if (!isPoint && !coords?.length) return null;
  return {
    ...details,
    sea,
    id: `${id} ${i}`,
    name: title.length > MAX_NAME_LETTERS ? `${title.slice(0, MAX_NAME_LETTERS)}…` : title,
    kind: activities[0] ?? 'OTHER',
    lng: lon,
    ...(!isPoint && coords && { area: coords }),
  };
}

/** Returns the zones with a visible activity. The first such activity is the zone's kind. */
export function shownZones(zones: readonly RegulationZone[], visible: ReadonlySet<string>): RegulationZone[] {
  return zones.flatMap((zone) => {
    const kind = zone.activities.find((activity) => visible.has(activity));
    return kind ? { ...zone, kind } : [];
  });
}
