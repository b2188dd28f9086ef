import type { Feature, FeatureCollection, MultiPolygon, Polygon } from 'geojson';
import * as v from 'valibot';
import type { Box } from '../../../common/sphere';
import { utcOffsetHours } from '../../../common/utcOffset';
import { HOUR_MS } from '../../../common/utcTime';
import { formatUtcOffset } from '../../core/i18n/clock';
import { loadOnce } from '../../core/loadOnce';

const TIME_ZONES_URL = 'timezones/timezones.json';

const TIME_ZONE_PALETTE =
  '#ef4444 #f97316 #f59e0b #eab308 #84cc16 #22c55e #10b981 #14b8a6 #06b6d4 #0ea5e9 #3b82f6 #6366f1 #8b5cf6 #a855f7 #d946ef #ec4899 #f43f5e #fb7185 #fbbf24 #a3e635 #34d399 #22d3ee #60a5fa #c084fc'.split(
    ' ',
  );

/** Returns the colour of a UTC offset. +12 and -12 hours share one, because they meet at the date line. */
export function timeZoneOffsetColor(offsetHours: number): string {
  return TIME_ZONE_PALETTE[(Math.round(offsetHours) + 12 + 24) % 24] as string;
}

/** Formats the local time at a UTC offset: "14:05". */
export function localTimeAtOffset(offsetHours: number, timeMs: number): string {
  return new Date(timeMs + offsetHours * HOUR_MS).toISOString().slice(11, 16);
}

/** Returns the UTC offset of an IANA zone, or 0 if this computer doesn't know the zone. */
export function timeZoneOffsetMinutes(timeZone: string, timeMs: number): number {
  try {
    return Math.round(utcOffsetHours(timeZone, new Date(timeMs)) * 60);
  } catch {
    return 0;
  }
}

/** A band of 15° of longitude in which ships at sea keep the same time. */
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

/** One area of a civil time zone, with its bounding box. A zone can have several. */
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

async function fetchAreas(): Promise<TimeZoneArea[] | null> {
  try {
    const response = await fetch(TIME_ZONES_URL);
    if (!response.ok) return null;
    const { features }: FeatureCollection = await response.json();
    return features.filter((feature): feature is ZoneShape => v.is(IsZone, feature)).flatMap(areasOf);
  } catch {
    return null;
  }
}

/** Loads the built-in boundaries of the civil time zones. Null if they can't be read; the next call then tries again. */
export const loadTimeZonePolygons = loadOnce(fetchAreas, (areas) => areas !== null);
