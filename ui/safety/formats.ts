import { localTime } from '../core/i18n/clock';
import { formatNumber } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';

/** "850m", "1.23km" */
export const formatShortDistance = (metres: number) =>
  metres < 1000 ? `${metres.toFixed(0)}m` : `${formatNumber(metres / 1000, 2)}km`;

function clock(
  time: string | number | null,
  language: ContentLanguage,
  parts: Intl.DateTimeFormatOptions,
  unknown: string,
) {
  const at = typeof time === 'number' ? time : Date.parse(time ?? '');
  return Number.isNaN(at) ? unknown : localTime(at, parts, language);
}

/** The local time of an ISO text or of epoch milliseconds: "23:41 UTC+1". */
export const formatClockTime = (time: string | number | null, language: ContentLanguage) =>
  clock(time, language, { hour: '2-digit', minute: '2-digit' }, '--:--');

/** "Wed 23:41 UTC+1" */
export const formatDayAndTime = (time: number, language: ContentLanguage) =>
  localTime(time, { weekday: 'short', hour: '2-digit', minute: '2-digit' }, language);

/** "23:41:07 UTC+1" */
export const formatClockTimeSeconds = (time: string | number | null, language: ContentLanguage) =>
  clock(time, language, { hour: '2-digit', minute: '2-digit', second: '2-digit' }, '--:--:--');

/** A position that may be this far off shows it; a receiver's own few metres don't count. */
export const FINE_M = 50;

/** " ±1.20km" */
export const formatAccuracy = (metres: number | null) =>
  metres !== null && metres > FINE_M ? ` ±${formatShortDistance(metres)}` : '';
