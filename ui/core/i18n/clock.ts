import { formatDate } from './format';
import type { ContentLanguage } from './language';

/** "UTC", "UTC+1", "UTC-3:30". */
export function formatUtcOffset(offsetMinutes: number): string {
  if (offsetMinutes === 0) return 'UTC';
  const minutes = Math.abs(offsetMinutes);
  const minutesPart = minutes % 60 ? `:${String(minutes % 60).padStart(2, '0')}` : '';
  return `UTC${offsetMinutes < 0 ? '-' : '+'}${Math.floor(minutes / 60)}${minutesPart}`;
}

/** The UTC offset of this computer's time zone at that time: "UTC+1". */
export const localZone = (timeMs: number) => formatUtcOffset(-new Date(timeMs).getTimezoneOffset());

const CLOCK = { hour: '2-digit', minute: '2-digit' } as const;

/** A time in this computer's time zone, not the chart's UTC: "23:41 UTC+1", with more parts "Wed 23:41 UTC+1". */
export const localTime = (
  timeMs: number,
  parts: Intl.DateTimeFormatOptions = CLOCK,
  language?: ContentLanguage,
) => `${formatDate(timeMs, parts, language)} ${localZone(timeMs)}`;

/** The local time to show beside a UTC field: "Fri 00:10 UTC+1"; null if this computer's zone is UTC. */
export const onThisClock = (timeMs: number) =>
  new Date(timeMs).getTimezoneOffset() === 0 ? null : localTime(timeMs, { weekday: 'short', ...CLOCK });
