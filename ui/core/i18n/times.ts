import { DAY_MS, HOUR_MS, utcDate } from '../../../common/utcTime';
import { formatAge } from './durations';
import { formatDate } from './format';
import type { ContentLanguage } from './language';
import { defineTexts, type Text, textsIn } from './texts';

export const times = defineTexts({
  today: ['Today', 'Auj.'],
  tomorrow: ['Tom.', 'Dem.'],
  allDay: ['All day', 'Toute la journée'],
});

const formatUtc = (timeMs: number, language: ContentLanguage, parts: Intl.DateTimeFormatOptions) =>
  formatDate(timeMs, { ...parts, timeZone: 'UTC' }, language);

/** Whether this computer's date is that of UTC. Else "Today" would name another day than the sailor's own. */
export function isSameDayInUtc(nowMs: number): boolean {
  const now = new Date(nowMs);
  return now.getDate() === now.getUTCDate();
}

/** The name of a UTC day: "Today" and "Tom." while the sailor's day is the same, else "Fri". */
export function dayLabel(timeMs: number, nowMs: number, language: ContentLanguage): string {
  const names: Partial<Record<number, Text>> = { 0: times.today, 1: times.tomorrow };
  const name = names[Math.floor(timeMs / DAY_MS) - Math.floor(nowMs / DAY_MS)];
  if (name && isSameDayInUtc(nowMs)) return textsIn(language)(name);
  const day = formatUtc(timeMs, language, { weekday: 'short' });
  return day.charAt(0).toUpperCase() + day.slice(1); // French writes it small, "Auj." beside it not
}

/** "Fri 13 Jun" */
export function dayText(timeMs: number, language: ContentLanguage): string {
  return formatUtc(timeMs, language, { weekday: 'short', day: 'numeric', month: 'short' });
}

/** "Fri 13 Jun 06:00 UTC": for what may be of yesterday. */
export const dayAndClockText = (timeMs: number, language: ContentLanguage) =>
  `${dayText(timeMs, language)} ${clockText(timeMs)}`;

/** "13 June 2026, 06:00 UTC": for what may be long past. */
export function fullDateText(timeMs: number, language: ContentLanguage): string {
  const day = formatUtc(timeMs, language, { day: 'numeric', month: 'long', year: 'numeric' });
  return `${day}, ${clockText(timeMs)}`;
}

/** "06:00 UTC": a time without its zone is a trap. */
export const clockText = (timeMs: number) => `${new Date(timeMs).toISOString().slice(11, 16)} UTC`;

/** Since a time: "<1 min", "18 min", "1h30m", "7 d"; "?" where it was noted before the clock was set back. */
export const formatUpdatedAgo = (timeMs: number, nowMs = Date.now()) =>
  timeMs > nowMs + HOUR_MS ? '?' : formatAge(nowMs - timeMs);

export interface RulerDay {
  /** Places on the ruler, from 0 to 1. */
  from: number;
  to: number;
  timeMs: number;
  /** Every sixth hour within the day. */
  marks: number[];
}

/** The UTC days of a list of times, which stand at even distances on the ruler. */
export function rulerDays(timesMs: readonly number[]): RulerDay[] {
  const place = (index: number) => (timesMs.length > 1 ? index / (timesMs.length - 1) : 0);
  const days: RulerDay[] = [];
  timesMs.forEach((timeMs, i) => {
    const last = days.at(-1);
    if (!last || utcDate(last.timeMs) !== utcDate(timeMs)) {
      if (last) last.to = place(i);
      days.push({ from: place(i), to: 1, timeMs, marks: [] });
    } else if ((timeMs / HOUR_MS) % 6 === 0) last.marks.push(place(i));
  });
  return days;
}
