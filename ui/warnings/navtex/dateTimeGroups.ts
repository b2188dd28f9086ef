/*
 * Finds six-figure date-time groups in a message and words them in English or French. One regular
 * expression catches a single group or a pair, along with the word before it, the zone, the month
 * and the year. Each match is checked for a possible day and time, then returned with its start
 * and raw text, so that the caller can put the wording in its place.
 */
import type { ContentLanguage } from '../../core/i18n/language';
import { NAVTEX_ABBREVIATIONS } from './abbreviations';

const MONTHS = 'JAN|FEB|MAR|APR|MAY|JUN|JUL|AUG|SEP|OCT|NOV|DEC';
/**
 * The zone may follow directly, as in "251400Z", but the Z mustn't begin a word such as "ZONE".
 */
const ZONE = String.raw`(?:\s*(UTC|Z|GMT)(?![A-Z]))`;
/**
 * Full names match too, as in "MARCH". Figures followed by a hyphen or more figures aren't a year:
 * in "MAR 54-30N" only the month is taken.
 */
const MONTH = String.raw`(?:\s+(${MONTHS})[A-Z]*\b(?:\s+(\d{4}|\d\d)\b(?!\s*[-\d]))?)`;
/** "FROM 010800 TO 011600 UTC DEC 26": the zone and the month may stand behind the last one only. */
const GROUPS = new RegExp(
  String.raw`\b(?:(BY|UNTIL|TILL|TO|FROM|FM|AT|ON|SINCE|BETWEEN|THE)\s+)?(\d{6})${ZONE}?${MONTH}?` +
    String.raw`(?:(\s*-\s*|\s+(?:TO|UNTIL|AND)\s+)(\d{6})${ZONE}?${MONTH}?)?(?!\d)`,
  'g',
);

/** Said before a moment, in French. */
const LEADS: Readonly<Record<string, string>> = {
  BY: 'd’ici le',
  UNTIL: 'jusqu’au',
  TILL: 'jusqu’au',
  TO: 'jusqu’au',
  FROM: 'à partir du',
  FM: 'à partir du',
  AT: 'le',
  ON: 'le',
  SINCE: 'depuis le',
  THE: 'le',
};

interface Moment {
  group: string;
  zone?: string;
  month?: string;
  year?: string;
}

/**
 * The 11th to 13th fall under the first condition, while 21 leaves 1 and gets "st".
 */
const suffix = (day: number) =>
  (day > 3 && day < 21) || day % 10 > 3 || day % 10 === 0 ? 'th' : ['', 'st', 'nd', 'rd'][day % 10];

/**
 * "251400" becomes 25, 14 and 0.
 */
const partsOf = ({ group }: Moment) => [group.slice(0, 2), group.slice(2, 4), group.slice(4)].map(Number);

/**
 * The day is checked against 31 whatever the month. "251460" fails, as minutes end at 59.
 */
function isReal(moment: Moment): boolean {
  const [day = 0, hour = 0, minute = 0] = partsOf(moment);
  return day >= 1 && day <= 31 && hour < 24 && minute < 60;
}

/** "25th 14:00 UTC March", in French "25 mars à 14h00 UTC". A year of two figures could pass for a day. */
function say(moment: Moment, language: ContentLanguage): string {
  const { group, zone, month, year } = moment;
  const [day = 0] = partsOf(moment);
  const [hour, minute] = [group.slice(2, 4), group.slice(4)];
  const name = month && NAVTEX_ABBREVIATIONS[month]?.[language === 'fr' ? 1 : 0];
  const date = [name, year?.length === 2 ? `20${year}` : year];
  const parts =
    language === 'fr'
      ? [day === 1 ? '1er' : day, ...date, 'à', `${hour}h${minute}`, zone]
      : [`${day}${suffix(day)}`, `${hour}:${minute}`, zone, ...date];
  return parts.filter(Boolean).join(' ');
}

/** Every date-time group of a text, as the language says it. A number that can't be one is none. */
export function sayDateTimeGroups(text: string, language: ContentLanguage) {
  return Array.from(text.matchAll(GROUPS)).flatMap((match) => {
    // The skipped element is the joining word or hyphen between two groups.
    const [raw, lead = '', group = '', zone, month, year, , secondGroup, lastZone, lastMonth, lastYear] =
      match;
    const first = { group, zone, month, year };
    const last = secondGroup
      ? { group: secondGroup, zone: lastZone, month: lastMonth, year: lastYear }
      : null;
    // Six bare figures could be any number, so a zone or month is required. One on either group is
    // enough for both.
    const isTime = zone || month || lastZone || lastMonth;
    if (!isTime || !isReal(first) || (last && !isReal(last))) return [];
    const words = say(first, language);
    // At the start of the text or of a line, French does without "le" if no leading word was
    // found.
    const isFirst = /(?:^|\n)\s*$/.test(text.slice(0, match.index));
    const before = LEADS[lead] ?? (isFirst ? '' : 'le');
    const french = last ? `du ${words} au ${say(last, language)}` : `${before} ${words}`.trim();
    const joins = lead === 'BETWEEN' ? 'and' : 'to';
    const english = [
      lead === 'FM' ? 'from' : lead.toLowerCase(),
      words,
      ...(last ? [joins, say(last, language)] : []),
    ];
    return [
      { start: match.index, raw, said: language === 'fr' ? french : english.filter(Boolean).join(' ') },
    ];
  });
}
