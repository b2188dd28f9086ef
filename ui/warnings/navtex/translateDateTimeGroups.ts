import type { ContentLanguage } from '../../core/i18n/language';
import { OTHER_WORDS } from './abbreviations';
import { partOf, type TranslatedPart } from './translatedPart';

const MONTHS = 'JAN|FEB|MAR|APR|MAY|JUN|JUL|AUG|SEP|OCT|NOV|DEC';
const ZONE = String.raw`(?:\s*(UTC|Z|GMT)(?![A-Z]))`;
const MONTH = String.raw`(?:\s+(${MONTHS})[A-Z]*\b(?:\s+(\d{4}|\d\d)\b(?!\s*[-\d]))?)`;
/** One or two date-time groups: "FROM 010800 TO 011600 UTC DEC 26". Often only the last one has a zone and month. */
const DATE_TIME_GROUPS = new RegExp(
  String.raw`\b(?:(BY|UNTIL|TILL|TO|FROM|FM|AT|ON|SINCE|BETWEEN|THE)\s+)?(\d{6})${ZONE}?${MONTH}?` +
    String.raw`(?:(\s*-\s*|\s+(?:TO|UNTIL|AND)\s+)(\d{6})${ZONE}?${MONTH}?)?(?!\d)`,
  'g',
);

/** The French wording for a preposition before a date. */
const FRENCH_PREPOSITIONS: Readonly<Record<string, string>> = {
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

/** A date-time group, "251400" for the 25th at 14:00, and what follows it. */
interface Moment {
  group: string;
  zone: string | undefined;
  month: string | undefined;
  year: string | undefined;
}

const suffix = (day: number) =>
  (day > 3 && day < 21) || day % 10 > 3 || day % 10 === 0 ? 'th' : ['', 'st', 'nd', 'rd'][day % 10];

const partsOf = ({ group }: Moment) => [group.slice(0, 2), group.slice(2, 4), group.slice(4)].map(Number);

function isValid(moment: Moment): boolean {
  const [day = 0, hour = 0, minute = 0] = partsOf(moment);
  return day >= 1 && day <= 31 && hour < 24 && minute < 60;
}

/**
 * "25th 14:00 UTC March", in French "25 mars à 14h00 UTC". A two-digit year is written in full, or it could pass for a
 * day.
 */
function formatMoment(moment: Moment, language: ContentLanguage): string {
  const { group, zone, month, year } = moment;
  const [day = 0] = partsOf(moment);
  const [hour, minute] = [group.slice(2, 4), group.slice(4)];
  const name = month && OTHER_WORDS[month]?.[language === 'fr' ? 1 : 0];
  const date = [name, year?.length === 2 ? `20${year}` : year];
  const parts =
    language === 'fr'
      ? [day === 1 ? '1er' : day, ...date, 'à', `${hour}h${minute}`, zone]
      : [`${day}${suffix(day)}`, `${hour}:${minute}`, zone, ...date];
  return parts.filter(Boolean).join(' ');
}

/** A moment from the four parts that `DATE_TIME_GROUPS` captures for it; null if it is missing. */
const momentOf = ([group, zone, month, year]: (string | undefined)[]): Moment | null =>
  group ? { group, zone, month, year } : null;

/** Finds the date-time groups of a text and translates them. Ignores invalid ones, and numbers without a zone or month. */
export function translateDateTimeGroups(text: string): TranslatedPart[] {
  return Array.from(text.matchAll(DATE_TIME_GROUPS)).flatMap((match) => {
    const [, preposition = ''] = match;
    const first = momentOf(match.slice(2, 6));
    const last = momentOf(match.slice(7, 11));
    const hasZoneOrMonth = first?.zone || first?.month || last?.zone || last?.month;
    if (!first || !hasZoneOrMonth || !isValid(first) || (last && !isValid(last))) return [];
    const isLineStart = /(?:^|\n)\s*$/.test(text.slice(Math.max(0, match.index - 9), match.index));
    const hasAnd = /AND/.test(match[6] ?? ''); // between the two groups: " TO ", " AND " or "-"
    const isPeriod = preposition === 'BETWEEN' || !hasAnd; // "ON 251400 AND 261400" are two single times
    const [firstFrench, lastFrench] = [first, last].map((moment) => moment && formatMoment(moment, 'fr'));
    const english = [
      preposition === 'FM' ? 'from' : preposition.toLowerCase(),
      formatMoment(first, 'en'),
      ...(last ? [isPeriod && !hasAnd ? 'to' : 'and', formatMoment(last, 'en')] : []),
    ];
    const french =
      last && isPeriod
        ? ['du', firstFrench, 'au', lastFrench]
        : [
            FRENCH_PREPOSITIONS[preposition] ?? (isLineStart ? '' : 'le'),
            firstFrench,
            ...(last ? ['et le', lastFrench] : []),
          ];
    return partOf(match, [english.filter(Boolean).join(' '), french.filter(Boolean).join(' ')]);
  });
}
