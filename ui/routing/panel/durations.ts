import { dayLetter } from '../../core/i18n/format';

/** "31h20", "5h": never "2h60". */
export function formatEtaHours(hours: number): string {
  const minutes = Math.round(hours * 60);
  const rest = minutes % 60;
  return `${Math.floor(minutes / 60)}h${rest > 0 ? String(rest).padStart(2, '0') : ''}`;
}

/** "2d 1h30" from a day up. */
export function formatDaysHoursMinutes(hours: number): string {
  if (hours < 24) return formatEtaHours(hours);
  const minutes = Math.round(hours * 60);
  return `${Math.floor(minutes / 1440)}${dayLetter()} ${formatEtaHours((minutes % 1440) / 60)}`;
}

/** "45min", and from an hour up "2h30". */
export const formatSailSegmentDuration = (hours: number) =>
  Math.round(hours * 60) < 60 ? `${Math.round(hours * 60)}min` : formatEtaHours(hours);
