import { useEffect, useState } from 'react';
import { holds } from '../../../common/holds';
import { boxContains, foldLongitude } from '../../../common/sphere';
import { loadTimeZonePolygons, type TimeZoneArea } from './timeZones';

/** Degrees. The boundaries are simplified by so much, which leaves gaps between neighbours. */
const GAP = 0.02;
const NEARBY = [0, GAP, -GAP].flatMap((north) => [0, GAP, -GAP].map((east) => [north, east] as const));

/**
 * The zone that clocks keep at a position, at sea the nautical one: "Europe/Paris", "Etc/GMT+2". The civil zones reach to the
 * limit of territorial waters.
 */
export function timeZoneAt(areas: readonly TimeZoneArea[], lat: number, longitude: number): string {
  const lng = foldLongitude(longitude);
  for (const [north, east] of NEARBY) {
    const [y, x] = [lat + north, lng + east];
    const area = areas.find((one) => boxContains(one, y, x) && holds(one.rings, [x, y]));
    if (area) return area.tzid;
  }
  const hoursWest = -Math.round(lng / 15);
  // In these names, a plus stands for west.
  return hoursWest === 0 ? 'Etc/GMT' : `Etc/GMT${hoursWest > 0 ? '+' : ''}${hoursWest}`;
}

/** The same for a view; null until the boundaries are there. */
export function useTimeZoneAt(lat: number, lng: number): string | null {
  const [areas, setAreas] = useState<readonly TimeZoneArea[] | null>(null);
  useEffect(() => {
    void loadTimeZonePolygons().then(setAreas);
  }, []);
  return areas && timeZoneAt(areas, lat, lng);
}

/** "+05:30" */
export function formatUtcOffsetHours(hours: number): string {
  const minutes = Math.round(Math.abs(hours) * 60);
  const [hh, mm] = [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0'));
  return `${hours >= 0 ? '+' : '-'}${hh}:${mm}`;
}
