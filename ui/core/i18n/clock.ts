import { formatDate } from './format';
import type { ContentLanguage } from './language';

/** "UTC", "UTC+1", "UTC-3:30". */
export function formatUtcOffset(offsetMinutes: number): string {
  if (offsetMinutes === 0) return 'UTC';
  const minutes = Math.abs(offsetMinutes);
  const part = minutes % 60 ? `:${String(minutes % 60).padStart(2, '0')}` : '';
  return `UTC${offsetMinutes < 0 ? '-' : '+'}${Math.floor(minutes / 60)}${part}`;
}

/** "UTC+1": what this computer's clock shows then. */
export const localZone = (timeMs: number) => formatUtcOffset(-new Date(timeMs).getTimezoneOffset());

const CLOCK = { hour: '2-digit', minute: '2-digit' } as const;

/** By this computer's clock, which isn't the chart's: "23:41 UTC+1", with more parts "Wed 23:41 UTC+1". */
export const localTime = (
  timeMs: number,
  parts: Intl.DateTimeFormatOptions = CLOCK,
  language?: ContentLanguage,
) => `${formatDate(timeMs, parts, language)} ${localZone(timeMs)}`;

/** For a field in UTC, what the sailor's own clock shows then; null where that is UTC too. */
export const onThisClock = (timeMs: number) =>
  new Date(timeMs).getTimezoneOffset() === 0 ? null : localTime(timeMs, { weekday: 'short', ...CLOCK });
