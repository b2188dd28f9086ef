const MONTHS = ['JAN', 'FEB', 'MAR', 'APR', 'MAY', 'JUN', 'JUL', 'AUG', 'SEP', 'OCT', 'NOV', 'DEC'];
/** "081653Z MAY 2026", "081200 UTC Dec 26" */
const DATE_TIME_GROUP = /\b(\d\d)\s?(\d\d)(\d\d)(?:\s*(?:UTC|Z|GMT))?\s+([A-Z]{3})[A-Z]*\s+(\d{4}|\d\d)\b/i;
const ISO = /\b(\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d))?/;
/** "08.12.2026 12:00" */
const NORWEGIAN = /\b(\d\d?)\.(\d\d?)\.(\d{4})(?:\s+(\d\d):(\d\d))?/;

/**
 * Finds a date in a text, in one of the forms that the sources use. Epoch milliseconds; null without a valid date.
 */
export function dateTimeIn(text: string): number | null {
  const [, day, hour, minute, month = '', year = ''] = DATE_TIME_GROUP.exec(text) ?? [];
  if (year) return utcMs(fullYear(year), MONTHS.indexOf(month.toUpperCase()) + 1, day, hour, minute);
  const iso = ISO.exec(text);
  if (iso) return utcMs(iso[1], iso[2], iso[3], iso[4], iso[5]);
  const norwegian = NORWEGIAN.exec(text);
  return norwegian && utcMs(norwegian[3], norwegian[2], norwegian[1], norwegian[4], norwegian[5]);
}

const fullYear = (year: string) => (year.length === 2 ? `20${year}` : year);

/** Epoch milliseconds for year, month, day, hour and minute in UTC. Null for a date or time that doesn't exist. */
function utcMs(...parts: (string | number | undefined)[]): number | null {
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = parts.map((part) => Number(part ?? 0));
  const time = new Date(Date.UTC(year, month - 1, day, hour, minute));
  const isValid = time.getUTCMonth() === month - 1 && time.getUTCDate() === day && hour < 24 && minute < 60;
  return isValid ? time.getTime() : null;
}
