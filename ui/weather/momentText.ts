import { DAY_MS, utcText } from '../../common/utcTime';
import { localTime } from '../core/i18n/clock';
import { formatDate } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { dayAndClockText, dayText } from '../core/i18n/times';
import type { Moment } from '../core/session/useShown';
import { forecast } from './texts';

const FAR_MINUTES = 3 * 60;

/** Whether the sailor's clock is over three hours from UTC. A UTC day then isn't his own, so its hours are named by his clock. */
export const isFarFromUtc = (timeMs: number) => Math.abs(new Date(timeMs).getTimezoneOffset()) > FAR_MINUTES;

const HOUR = { weekday: 'short', hour: '2-digit', minute: '2-digit' } as const;

/** "Thu 16:00 UTC-8", "Thu 16:00 UTC"; with the date where it is over a week ahead. */
export function hourText(timeMs: number, language: ContentLanguage, isLocal = isFarFromUtc(timeMs)): string {
  const isNextWeek = timeMs - Date.now() > 7 * DAY_MS;
  const parts = isNextWeek ? ({ ...HOUR, day: 'numeric', month: 'short' } as const) : HOUR;
  return isLocal
    ? localTime(timeMs, parts, language)
    : `${formatDate(timeMs, { ...parts, timeZone: 'UTC' }, language)} UTC`;
}

/**
 * What a chart shows: "Fri 1 Jan 06:00 UTC", "Fri 1 Jan — Worst of the day"; for what is left of today, and on a clock far from UTC, "Worst
 * from Thu 16:00 to Fri 16:00 UTC-8".
 */
export function momentText({ at, span, from }: Moment, language: ContentLanguage): string {
  const t = textsIn(language);
  if (span === 'hour') return dayAndClockText(at, language);
  const isFar = isFarFromUtc(at);
  if (!isFar && from === at) return `${dayText(at, language)} — ${t(forecast.worstOfDay)}`;
  const first = hourText(from, language, isFar);
  const end = hourText(at + DAY_MS, language, isFar);
  const zone = end.slice(end.lastIndexOf(' '));
  // The zone is named once, unless the clocks change in between.
  return t(forecast.worstBetween, {
    from: first.endsWith(zone) ? first.slice(0, -zone.length) : first,
    to: end,
  });
}

/** The same for a tooltip: "2026-12-31 06:00 UTC", "2026-12-31 15:00–24:00 UTC". */
export const momentStamp = ({ span, from }: Moment) =>
  `${utcText(from).replace('T', ' ')}${span === 'day' ? '–24:00' : ''} UTC`;
