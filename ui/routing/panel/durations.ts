import { HOUR_MS } from '../../../common/utcTime';

/** "31h20", "5h": never "2h60". */
export function formatEtaHours(hours: number): string {
  const minutes = Math.round(hours * 60);
  const rest = minutes % 60;
  return `${Math.floor(minutes / 60)}h${rest > 0 ? String(rest).padStart(2, '0') : ''}`;
}

/** "2j 1h30" from a day up. */
export function formatDaysHoursMinutes(hours: number): string {
  if (hours < 24) return formatEtaHours(hours);
  const minutes = Math.round(hours * 60);
  return `${Math.floor(minutes / 1440)}j ${formatEtaHours((minutes % 1440) / 60)}`;
}

/** "45min", and from an hour up "2h30". */
export const formatSailSegmentDuration = (hours: number) =>
  Math.round(hours * 60) < 60 ? `${Math.round(hours * 60)}min` : formatEtaHours(hours);

/** "Sun 5 Jan 14:30" in the sailor's own time and language. */
export function localTimeLabel(at: Date, language: string): string {
  const day = at.toLocaleDateString(language, { weekday: 'short', day: 'numeric', month: 'short' });
  const time = at.toLocaleTimeString(language, { hour: '2-digit', minute: '2-digit', hour12: false });
  return `${day} ${time}`;
}

export const localEtaLabel = (departure: Date, hours: number, language: string) =>
  localTimeLabel(new Date(departure.getTime() + hours * HOUR_MS), language);
