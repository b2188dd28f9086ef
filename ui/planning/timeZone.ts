import lookUpZone from '@photostructure/tz-lookup';
import { foldLongitude } from '../../common/sphere';

/** The zone that clocks keep at a position, at sea the nautical one: "Europe/Paris", "Etc/GMT+2". */
export const timeZoneAt = (lat: number, lng: number): string => lookUpZone(lat, foldLongitude(lng));

/** "+05:30" */
export function formatUtcOffsetHours(hours: number): string {
  const minutes = Math.round(Math.abs(hours) * 60);
  const [hh, mm] = [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0'));
  return `${hours >= 0 ? '+' : '-'}${hh}:${mm}`;
}
