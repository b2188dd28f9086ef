import type { Feature, FeatureCollection, MultiPolygon, Polygon } from 'geojson';
import * as v from 'valibot';
import type { Box } from '../../../common/sphere';
import { utcOffsetHours } from '../../../common/utcOffset';
import { HOUR_MS } from '../../../common/utcTime';
import { formatUtcOffset } from '../../core/i18n/clock';

const TIME_ZONES_URL = 'timezones/timezones.json';

const TIME_ZONE_PALETTE =
  '#ef4444 #f97316 #f59e0b #eab308 #84cc16 #22c55e #10b981 #14b8a6 #06b6d4 #0ea5e9 #3b82f6 #6366f1 #8b5cf6 #a855f7 #d946ef #ec4899 #f43f5e #fb7185 #fbbf24 #a3e635 #34d399 #22d3ee #60a5fa #c084fc'.split(
    ' ',
  );

/** Zones on opposite sides of the date line share a colour. */
export function timeZoneOffsetColor(offsetHours: number): string {
  return TIME_ZONE_PALETTE[(Math.round(offsetHours) + 12 + 24) % 24] as string;
}

/** What a clock at that offset shows: "14:05". */
export function localTimeAtOffset(offsetHours: number, time: number): string {
  return new Date(time + offsetHours * HOUR_MS).toISOString().slice(11, 16);
}

/** The offset of an IANA zone, 0 when this computer doesn't know the zone. */
export function timeZoneOffsetMinutes(timeZone: string, time: number): number {
  try {
    return Math.round(utcOffsetHours(timeZone, new Date(time)) * 60);
  } catch {
    return 0;
  }
}

/** A band of 15 degrees of longitude whose ships keep the same time. */
export interface NauticalTimeZone {
  offsetHours: number;
  label: string;
  west: number;
  east: number;
}

export const NAUTICAL_TIME_ZONES: readonly NauticalTimeZone[] = Array.from({ length: 25 }, (_, index) => {
  const offsetHours = index - 12;
  return {
    offsetHours,
    label: formatUtcOffset(offsetHours * 60),
    west: Math.max(-180, 15 * offsetHours - 7.5),
    east: Math.min(180, 15 * offsetHours + 7.5),
  };
});

type ZoneShape = Feature<Polygon | MultiPolygon, { tzid: string }>;

/** A civil time zone, each of its areas with the box around it. */
export interface TimeZoneArea extends Box {
  tzid: string;
  rings: [lng: number, lat: number][][];
}

function areasOf({ geometry, properties }: ZoneShape): TimeZoneArea[] {
  const polygons = geometry.type === 'Polygon' ? [geometry.coordinates] : geometry.coordinates;
  return polygons.map((rings) => {
    const outline = rings[0] ?? [];
    const lngs = outline.map(([lng]) => lng ?? 0);
    const lats = outline.map(([, lat]) => lat ?? 0);
    return {
      tzid: properties.tzid,
      rings: rings as TimeZoneArea['rings'],
      west: Math.min(...lngs),
      south: Math.min(...lats),
      east: Math.max(...lngs),
      north: Math.max(...lats),
    };
  });
}

const IsZone = v.object({ properties: v.object({ tzid: v.string() }), geometry: v.object({}) });

let loading: Promise<TimeZoneArea[] | null> | null = null;

/** The civil time zones, which come with the program; null when they can't be read, and the next call tries again. */
export function loadTimeZonePolygons(): Promise<TimeZoneArea[] | null> {
  loading ??= fetch(TIME_ZONES_URL)
    .then((answer) => (answer.ok ? answer.json() : Promise.reject(new Error(`HTTP ${answer.status}`))))
    .then(({ features }: FeatureCollection) =>
      features.filter((feature): feature is ZoneShape => v.is(IsZone, feature)).flatMap(areasOf),
    )
    .catch(() => {
      loading = null;
      return null;
    });
  return loading;
}
