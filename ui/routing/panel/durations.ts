import { HOUR_MS } from '../../../common/utcTime';
import { dayLetter, formatDate } from '../../core/i18n/format';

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

/** "Sun 5 Jan 14:30" in the sailor's own time. */
export function localEtaLabel(departure: Date, hours: number): string {
  const arrivalMs = departure.getTime() + hours * HOUR_MS;
  const day = formatDate(arrivalMs, { weekday: 'short', day: 'numeric', month: 'short' });
  return `${day} ${localClock(arrivalMs)}`;
}

export const localClock = (timeMs: number) => formatDate(timeMs, { hour: '2-digit', minute: '2-digit' });
