import * as v from 'valibot';
import type { Place } from '../../core/map/places/place';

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

/** The source's names, where they differ. */
const OTHER_NAMES: Readonly<Record<string, RegulationActivity>> = {
  WATER_SPORTS_AND_SEASIDE_ACTIVITIES: 'WATER_SPORTS',
};

/** What the file's list of names stands for, each activity once. */
export function parseRegulationActivities(names: string): RegulationActivity[] {
  const activities = names.split(',').map((name) => {
    const known = PING_REGULATION_ACTIVITIES.find((activity) => activity === name.trim());
    return known ?? OTHER_NAMES[name.trim()] ?? 'OTHER';
  });
  return [...new Set(activities)];
}

const text = v.fallback(v.string(), '');
/** The source writes "/-/" for none. */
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

/** One record of the file. A rule with several places has one for each. */
const RegulationRecord = v.object({
  id: text,
  title: text,
  summary: text,
  activities: v.pipe(text, v.transform(parseRegulationActivities)),
  area: text,
  temporary: v.fallback(v.boolean(), false),
  dateRange: period,
  seasonalPeriod: period,
  /** Codes, as "ANCHORING_PROHIBITED", that are shown and never interpreted. */
  restriction: text,
  link: text,
  lat: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  lon: v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  geom: text,
  coords: v.optional(v.nullable(outline)),
});

type Told = v.InferOutput<typeof RegulationRecord>;
export interface RegulationZone extends Place, Omit<Told, 'id' | 'area' | 'lon' | 'geom' | 'coords'> {
  /** "Antilles". */
  sea: string;
}

const LONGEST_NAME = 120;

/** Null for a record that tells no place, or an area without its outline. */
export function parseRegulationZone(record: unknown, i: number): RegulationZone | null {
  const read = v.safeParse(RegulationRecord, record);
  if (!read.success) return null;
  const { id, area: sea, lon, geom, coords, ...told } = read.output;
  const { title, activities } = told;
  const isPoint = geom !== 'polygon' && geom !== 'line';
  if (!isPoint && !coords?.length) return null;
  return {
    ...told,
    sea,
    id: `${id} ${i}`,
    name: title.length > LONGEST_NAME ? `${title.slice(0, LONGEST_NAME)}…` : title,
    kind: activities[0] ?? 'OTHER',
    lng: lon,
    ...(!isPoint && coords && { area: coords }),
  };
}

/** The zones with an activity that is shown, each as the first of these. */
export function shownZones(zones: readonly RegulationZone[], visible: ReadonlySet<string>): RegulationZone[] {
  return zones.flatMap((zone) => {
    const kind = zone.activities.find((activity) => visible.has(activity));
    return kind ? { ...zone, kind } : [];
  });
}
