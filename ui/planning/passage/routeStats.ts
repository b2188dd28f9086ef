import { DAY_MS } from '../../../common/utcTime';
import { formatDate, formatNumber } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';

/** What the sailor plans with. */
export interface Passage {
  /** "2026-12-20" */
  departure: string;
  speedKn: number;
}

/** The sailor's own date, "2026-12-20": a morning in Auckland is still yesterday's in UTC. */
export function calendarDate(timeMs: number, timeZone?: string): string {
  return new Date(timeMs).toLocaleDateString('sv', { timeZone }); // the Swedish format is year, month, day
}

const LITRES_PER_GALLON = 3.785;

/** "17 h" below a day, "3.4 d" from there on. */
export function passageTime(days: number): { value: string; unit: 'h' | 'd' } {
  if (days < 1) return { value: (days * 24).toFixed(0), unit: 'h' };
  return { value: formatNumber(days, 1), unit: 'd' };
}

/** The fuel for the whole distance under engine. */
export function fuelEstimate(litresPerHour: number, distanceNm: number, speedKn: number) {
  const litres = (litresPerHour * distanceNm) / speedKn;
  return { litres, gallons: litres / LITRES_PER_GALLON };
}

/** The month with its fraction: 16 June is 6.5. */
export function fractionalMonth(date: string): number {
  const [, month = 1, day = 1] = date.split('-').map(Number);
  return month + Math.min(day - 1, 29) / 30;
}

/** The date that many days (rounded) after another: "2025-03-30" and 3 give "2 Apr 2025". */
export function addDaysFormatted(date: string, days: number, language: ContentLanguage): string {
  const timeMs = Date.parse(date) + Math.round(days) * DAY_MS;
  return formatDate(timeMs, { dateStyle: 'medium', timeZone: 'UTC' }, language);
}
