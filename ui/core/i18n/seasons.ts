import type { ContentLanguage } from './language';
import { MONTHS } from './months';
import { defineTexts, textsIn } from './texts';

/** First and last month of each part of a season, 1 to 12. A part can run across the new year. */
export type Season = readonly (readonly number[])[];

const texts = defineTexts({
  range: ['{{from}} to {{to}}', '{{from}} à {{to}}'],
  allYear: ['all year', 'toute l’année'],
});

export const isInSeason = (season: Season, month: number): boolean =>
  season.some(([first = 1, last = 12]) =>
    first <= last ? first <= month && month <= last : month >= first || month <= last,
  );

const YEAR = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];

/** The months for which `holds` returns true, as a season. */
export function seasonWhere(holds: (month: number) => boolean): Season {
  const months = YEAR.filter(holds);
  if (months.length === YEAR.length) return [[1, 12]];
  const nextMonth = (month: number) => (month % 12) + 1;
  const previousMonth = (month: number) => ((month + 10) % 12) + 1;
  const firstMonths = months.filter((month) => !months.includes(previousMonth(month)));
  return firstMonths.map((first) => {
    let last = first;
    while (months.includes(nextMonth(last))) last = nextMonth(last);
    return [first, last];
  });
}

/** A month's name within a sentence, where French uses no capital. */
export function monthName(month: number, language: ContentLanguage): string {
  const name = textsIn(language)(MONTHS[month - 1] ?? ['', '']);
  return language === 'fr' ? name.toLowerCase() : name;
}

/** "April to June and September", "all year" */
export function seasonText(season: Season, language: ContentLanguage): string {
  const t = textsIn(language);
  const parts = season.map(([first = 1, last = first]) => {
    if (first === last) return monthName(first, language);
    if (last % 12 === first - 1) return t(texts.allYear);
    return t(texts.range, { from: monthName(first, language), to: monthName(last, language) });
  });
  return new Intl.ListFormat(language).format(parts);
}
