import { DAY_MS, HOUR_MS, utcDate } from '../../../common/utcTime';
import { formatAge } from './durations';
import { formatDate } from './format';
import type { ContentLanguage } from './language';
import { defineTexts, textsIn } from './texts';

export const times = defineTexts({
  today: ['Today', 'Auj.'],
  tomorrow: ['Tom.', 'Dem.'],
  allDay: ['All day', 'Toute la journée'],
});

const formatUtc = (timeMs: number, language: ContentLanguage, parts: Intl.DateTimeFormatOptions) =>
  formatDate(timeMs, { ...parts, timeZone: 'UTC' }, language);

/** How many days a UTC day is from today. Null while the date here differs from that of UTC, whose days then can't be called so. */
export function daysFromToday(timeMs: number, nowMs: number): number | null {
  const now = new Date(nowMs);
  return now.getDate() === now.getUTCDate() ? Math.floor(timeMs / DAY_MS) - Math.floor(nowMs / DAY_MS) : null;
}

/** The name of a UTC day: "Today", "Tom." or "Fri". Always a weekday while the local date differs from that of UTC. */
export function dayLabel(timeMs: number, nowMs: number, language: ContentLanguage): string {
  const name = [times.today, times.tomorrow][daysFromToday(timeMs, nowMs) ?? -1];
  if (name) return textsIn(language)(name);
  const day = formatUtc(timeMs, language, { weekday: 'short' });
  return day.charAt(0).toUpperCase() + day.slice(1); // French weekdays have no capital, but are shown beside "Auj."
}

/** "Fri 13 Jun" */
export function dayText(timeMs: number, language: ContentLanguage): string {
  return formatUtc(timeMs, language, { weekday: 'short', day: 'numeric', month: 'short' });
}

/** "Fri 13 Jun 06:00 UTC": for times that may be of another day. */
export const dayAndClockText = (timeMs: number, language: ContentLanguage) =>
  `${dayText(timeMs, language)} ${clockText(timeMs)}`;

/** "13 June 2026, 06:00 UTC": for times that may be of another year. */
export function fullDateText(timeMs: number, language: ContentLanguage): string {
  const day = formatUtc(timeMs, language, { day: 'numeric', month: 'long', year: 'numeric' });
  return `${day}, ${clockText(timeMs)}`;
}

/** "06:00 UTC": always with the zone, because local times are shown too. */
export const clockText = (timeMs: number) => `${new Date(timeMs).toISOString().slice(11, 16)} UTC`;

/**
 * The age of something: "<1 min", "18 min", "1h30m", "7 d"; "?" for a time over an hour ahead, noted before the clock was
 * set back.
 */
export const formatUpdatedAgo = (timeMs: number, nowMs = Date.now()) =>
  timeMs > nowMs + HOUR_MS ? '?' : formatAge(nowMs - timeMs);

/** A UTC day on the ruler with which the sailor chooses the forecast's time. */
export interface RulerDay {
  /** Where the day begins and ends on the ruler, 0 to 1. */
  from: number;
  to: number;
  timeMs: number;
  /** Positions of 06:00, 12:00 and 18:00 on the ruler, 0 to 1. */
  marks: number[];
}

/** The UTC days of a ruler whose times are evenly spaced. */
export function rulerDays(timesMs: readonly number[]): RulerDay[] {
  const positionOf = (index: number) => (timesMs.length > 1 ? index / (timesMs.length - 1) : 0);
  const days: RulerDay[] = [];
  timesMs.forEach((timeMs, i) => {
    const lastDay = days.at(-1);
    if (!lastDay || utcDate(lastDay.timeMs) !== utcDate(timeMs)) {
      if (lastDay) lastDay.to = positionOf(i);
      days.push({ from: positionOf(i), to: 1, timeMs, marks: [] });
    } else if ((timeMs / HOUR_MS) % 6 === 0) lastDay.marks.push(positionOf(i));
  });
  return days;
}
