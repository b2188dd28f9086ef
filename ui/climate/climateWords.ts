import { formatDate, formatNumber } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';
import { MONTHS_ABBR } from '../core/i18n/months';
import type { TextLookup } from '../core/i18n/texts';

/** "January 2027", in French "janvier 2027". Months are numbered from January of year 0. */
export const monthText = (month: number, language: ContentLanguage) =>
  formatDate(
    Date.UTC(Math.floor(month / 12), month % 12, 1),
    { month: 'long', year: 'numeric', timeZone: 'UTC' },
    language,
  );

/** "Jan" */
export const shortMonthText = (month: number, t: TextLookup) => t(MONTHS_ABBR[month % 12] ?? '');

/** "+1.5", and "0.0" without a sign. */
export function signedText(value: number, language?: ContentLanguage): string {
  const tenths = Math.sign(value) * Math.round(Math.abs(10 * value)); // rounds −0.65 and 0.65 alike, away from 0
  return `${tenths > 0 ? '+' : ''}${formatNumber((tenths || 0) / 10, 1, language)}`;
}
