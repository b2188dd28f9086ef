import lookUpZone from '@photostructure/tz-lookup';
import { foldLongitude } from '../../common/sphere';

/** The zone that clocks keep at a position, at sea the nautical one: "Europe/Paris", "Etc/GMT+2". */
export const timeZoneAt = (lat: number, lng: number): string => lookUpZone(lat, foldLongitude(lng));

const clocks = new Map<string, Intl.DateTimeFormat>();

function clockOf(timeZone: string): Intl.DateTimeFormat {
  const clock =
    clocks.get(timeZone) ?? new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' });
  clocks.set(timeZone, clock);
  return clock;
}

/** Hours from UTC on that date, summer time included: 5.75, -3.5. */
export function utcOffsetHours(timeZone: string, moment: Date): number {
  const name = clockOf(timeZone)
    .formatToParts(moment)
    .find(({ type }) => type === 'timeZoneName')?.value;
  const [, sign, hours, minutes] = /GMT([+-])(\d+):(\d+)/.exec(name ?? '') ?? [];
  return Number(`${sign ?? '+'}1`) * (Number(hours ?? 0) + Number(minutes ?? 0) / 60);
}

/** "+05:30" */
export function formatUtcOffsetHours(hours: number): string {
  const minutes = Math.round(Math.abs(hours) * 60);
  const [hh, mm] = [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0'));
  return `${hours >= 0 ? '+' : '-'}${hh}:${mm}`;
}
