import type { LatLng } from '../../../common/sphere';
import { contentLanguage } from './language';

/**
 * Numbers, dates and positions in the user's language. A view that shows them also calls `useText`, which redraws it
 * when the language changes.
 */

/** "3.2", in French "3,2". A small negative number that rounds to zero loses its sign. */
export function formatNumber(value: number, decimals?: number, language = contentLanguage()): string {
  const text = decimals === undefined ? String(value) : value.toFixed(decimals).replace(/^-(?=[0.]+$)/, '');
  return language === 'fr' ? text.replace('.', ',') : text;
}

/** A figure with its unit: "4.5m", "80%"; in French a no-break blank stands between them: "4,5 m". */
export const formatWithUnit = (
  value: number,
  unit: string,
  decimals?: number,
  language = contentLanguage(),
): string => `${formatNumber(value, decimals, language)}${language === 'fr' ? '\u00a0' : ''}${unit}`;

/** Rounds to a whole number, and separates its thousands: "21,200", in French "21 200". */
export const formatCount = (count: number, language = contentLanguage()) =>
  Math.round(count).toLocaleString(language);

/** Compass letters: "NW", in French "NO". */
export function formatLetters(letters: string, language = contentLanguage()): string {
  return language === 'fr' ? letters.replaceAll('W', 'O') : letters;
}

/** Locales for dates. British English, because it puts the day before the month. */
const DATE_LOCALES = { en: 'en-GB', fr: 'fr-FR' };

/** Cache: creating a format takes a hundred times as long as using it. */
const dateFormats = new Map<string, Intl.DateTimeFormat>();

/**
 * A date or time with the given parts, without commas: "Wed 6 Jan 14:30". Without a `timeZone` it is local time. For that the time
 * is shifted by the UTC offset and formatted as UTC: a cached format would keep the zone in which it was created, and boats cross
 * zones.
 */
export function formatDate(
  timeMs: number,
  parts: Intl.DateTimeFormatOptions,
  language = contentLanguage(),
): string {
  const shiftedMs = parts.timeZone ? timeMs : timeMs - new Date(timeMs).getTimezoneOffset() * 60_000;
  const key = language + JSON.stringify(parts);
  const format =
    dateFormats.get(key) ??
    new Intl.DateTimeFormat(DATE_LOCALES[language], { hourCycle: 'h23', timeZone: 'UTC', ...parts });
  dateFormats.set(key, format);
  return format.format(shiftedMs).replaceAll(',', '');
}

/** A short UTC date: "6 Jan", in French "6/1". */
export function formatShortDay(timeMs: number, language = contentLanguage()): string {
  const date = new Date(timeMs);
  if (language === 'fr') return `${date.getUTCDate()}/${date.getUTCMonth() + 1}`;
  return formatDate(timeMs, { day: 'numeric', month: 'short', timeZone: 'UTC' }, language);
}

/** The unit "day" after a number: "d", in French "j". */
export const dayLetter = (language = contentLanguage()) => (language === 'fr' ? 'j' : 'd');

/** Formats a position as "43.12345N" and "5.67890W". */
export function hemisphereTexts({ lat, lng }: LatLng): { lat: string; lng: string } {
  return {
    lat: `${formatNumber(Math.abs(lat), 5)}${lat >= 0 ? 'N' : 'S'}`,
    lng: `${formatNumber(Math.abs(lng), 5)}${formatLetters(lng >= 0 ? 'E' : 'W')}`,
  };
}

/** "43.2950°N 5.3700°E" */
export function formatLatLng(lat: number, lng: number, decimals: number): string {
  const part = (degrees: number, letters: string) =>
    `${formatNumber(Math.abs(degrees), decimals)}°${formatLetters(letters.charAt(degrees >= 0 ? 0 : 1))}`;
  return `${part(lat, 'NS')} ${part(lng, 'EW')}`;
}

export const formatLatLng2 = (lat: number, lng: number) => formatLatLng(lat, lng, 2);

/** "45.6 NM", from 100 up "1,230 NM" */
export function formatLegNm(distanceNm: number): string {
  return `${distanceNm >= 100 ? formatCount(distanceNm) : formatNumber(distanceNm, 1)} NM`;
}

/** "004°" */
export const formatBearing3 = (degrees: number) => `${String(Math.round(degrees) % 360).padStart(3, '0')}°`;

/** Degrees and minutes: "43°30.00′N", in French "43°30,00′N"; without decimals "43°30′N". */
export function formatDegMin(
  value: number,
  isLatitude: boolean,
  language: 'en' | 'fr' = 'en',
  decimals = 2,
): string {
  // Rounded before it is split, or 43.99999° would read 43°60.00′.
  const parts = 60 * 10 ** decimals;
  const rounded = Math.round(Math.abs(value) * parts);
  const minutes = formatNumber((rounded % parts) / 10 ** decimals, decimals, language).padStart(
    decimals ? decimals + 3 : 2,
    '0',
  );
  const west = language === 'fr' ? 'O' : 'W';
  const letter = isLatitude ? (value < 0 ? 'S' : 'N') : value < 0 ? west : 'E';
  return `${Math.floor(rounded / parts)}°${minutes}′${letter}`;
}

/** A position as it is read out on the radio: "43°30.000′N 5°22.200′E". */
export const formatPosition = (lat: number, lng: number, language = contentLanguage()) =>
  `${formatDegMin(lat, true, language, 3)} ${formatDegMin(lng, false, language, 3)}`;
