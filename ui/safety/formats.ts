import { localTime } from '../core/i18n/clock';
import { formatWithUnit } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';

/** "850m", "1.23km" */
export const formatShortDistance = (metres: number) =>
  metres < 1000 ? formatWithUnit(metres, 'm', 0) : formatWithUnit(metres / 1000, 'km', 2);

/** The local time in the given format, or `placeholder` for a missing or invalid time. */
function formatTimeOr(
  placeholder: string,
  time: string | number | null,
  language: ContentLanguage,
  format: Intl.DateTimeFormatOptions,
) {
  const timeMs = typeof time === 'number' ? time : Date.parse(time ?? '');
  return Number.isNaN(timeMs) ? placeholder : localTime(timeMs, format, language);
}

/** The local time of an ISO text or of epoch milliseconds: "23:41 UTC+1". */
export const formatClockTime = (time: string | number | null, language: ContentLanguage) =>
  formatTimeOr('--:--', time, language, { hour: '2-digit', minute: '2-digit' });

/** "Wed 23:41 UTC+1" */
export const formatDayAndTime = (time: number, language: ContentLanguage) =>
  localTime(time, { weekday: 'short', hour: '2-digit', minute: '2-digit' }, language);

/** "23:41:07 UTC+1" */
export const formatClockTimeSeconds = (time: string | number | null, language: ContentLanguage) =>
  formatTimeOr('--:--:--', time, language, { hour: '2-digit', minute: '2-digit', second: '2-digit' });

/** Up to this error a position counts as exact. Only a less accurate one is shown with its accuracy. */
export const FINE_ACCURACY_M = 50;

/** " ±1.20km", or "" for an exact position and an unknown accuracy. */
export const formatAccuracy = (metres: number | null) =>
  metres !== null && metres > FINE_ACCURACY_M ? ` ±${formatShortDistance(metres)}` : '';
