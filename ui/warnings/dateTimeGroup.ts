const MONTHS = ['JAN', 'FEB', 'MAR', 'APR', 'MAY', 'JUN', 'JUL', 'AUG', 'SEP', 'OCT', 'NOV', 'DEC'];
/** "081653Z MAY 2026", "081200 UTC Dec 26" */
const GROUP = /\b(\d\d)\s?(\d\d)(\d\d)\s*(?:UTC|Z|GMT)?\s+([A-Z]{3})[A-Z]*\s+(\d{4}|\d\d)\b/i;
const ISO = /\b(\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d))?/;
/** "08.12.2026 12:00" */
const NORWEGIAN = /\b(\d\d?)\.(\d\d?)\.(\d{4})(?:\s+(\d\d):(\d\d))?/;

/** A time in UTC as the sources write it, in epoch milliseconds; null where there is none. */
export function dateTimeIn(text: string): number | null {
  const [, day, hour, minute, month = '', year = ''] = GROUP.exec(text) ?? [];
  if (year) return utc(century(year), MONTHS.indexOf(month.toUpperCase()) + 1, day, hour, minute);
  const iso = ISO.exec(text);
  if (iso) return utc(iso[1], iso[2], iso[3], iso[4], iso[5]);
  const norwegian = NORWEGIAN.exec(text);
  return norwegian && utc(norwegian[3], norwegian[2], norwegian[1], norwegian[4], norwegian[5]);
}

const century = (year: string) => (year.length === 2 ? `20${year}` : year);

/** Null for a day or an hour that doesn't exist. */
function utc(...parts: (string | number | undefined)[]): number | null {
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = parts.map((part) => Number(part ?? 0));
  const time = new Date(Date.UTC(year, month - 1, day, hour, minute));
  const isReal = time.getUTCMonth() === month - 1 && time.getUTCDate() === day && hour < 24 && minute < 60;
  return isReal ? time.getTime() : null;
}
