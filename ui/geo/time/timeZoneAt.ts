import { useEffect, useState } from 'react';
import { polygonContains } from '../../../common/polygonContains';
import { boxContains, foldLongitude } from '../../../common/sphere';
import { loadTimeZonePolygons, type TimeZoneArea } from './timeZones';

/** The boundaries are simplified, which leaves gaps of up to this many degrees between neighbouring zones. */
const GAP_DEG = 0.02;
/** Offsets in degrees at which a zone is looked for: the position itself first, then around it, in case it lies in a gap. */
const OFFSETS = [0, GAP_DEG, -GAP_DEG].flatMap((north) =>
  [0, GAP_DEG, -GAP_DEG].map((east) => [north, east] as const),
);

/**
 * Returns the IANA time zone at a position: "Europe/Paris". Civil zones include the territorial waters; beyond them it is the
 * nautical zone: "Etc/GMT+2".
 */
export function timeZoneAt(areas: readonly TimeZoneArea[], lat: number, longitude: number): string {
  const lng = foldLongitude(longitude);
  for (const [north, east] of OFFSETS) {
    const y = lat + north;
    const x = lng + east;
    const zone = areas.find((area) => boxContains(area, y, x) && polygonContains(area.rings, [x, y]));
    if (zone) return zone.tzid;
  }
  const hoursWest = -Math.round(lng / 15);
  // In the names of these zones, a plus means west of Greenwich.
  return hoursWest === 0 ? 'Etc/GMT' : `Etc/GMT${hoursWest > 0 ? '+' : ''}${hoursWest}`;
}

/** Returns the time zone at a position, or null until the boundaries have loaded. */
export function useTimeZoneAt(lat: number, lng: number): string | null {
  const [areas, setAreas] = useState<readonly TimeZoneArea[] | null>(null);
  useEffect(() => {
    void loadTimeZonePolygons().then(setAreas);
  }, []);
  return areas && timeZoneAt(areas, lat, lng);
}

/** Formats a UTC offset in hours: "+05:30". */
export function formatUtcOffsetHours(hours: number): string {
  const minutes = Math.round(Math.abs(hours) * 60);
  const [hh, mm] = [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0'));
  return `${hours >= 0 ? '+' : '-'}${hh}:${mm}`;
}
