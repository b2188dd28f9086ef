import { withoutAccents } from '../../../common/withoutAccents';

/** Reads the months that a season text names, in English or French. */

export const MONTH_NAMES_EN = [
  'january',
  'february',
  'march',
  'april',
  'may',
  'june',
  'july',
  'august',
  'september',
  'october',
  'november',
  'december',
];

export const MONTH_NAMES_FR = [
  'janvier',
  'fevrier',
  'mars',
  'avril',
  'mai',
  'juin',
  'juillet',
  'aout',
  'septembre',
  'octobre',
  'novembre',
  'decembre',
];

/** The index, 0 to 11, of a month's name or of its first three letters or more; -1 for any other word. */
export function monthIndexFromName(word: string): number {
  const letters = withoutAccents(word);
  if (letters.length < 3) return -1;
  const english = MONTH_NAMES_EN.findIndex((name) => name.startsWith(letters));
  return english >= 0 ? english : MONTH_NAMES_FR.findIndex((name) => name.startsWith(letters));
}

const ALL_YEAR = /\b(all|toute l)['’ -]?(year|annee)\b|\byear[ -]round\b/;
/** What may stand beside a month without changing it: "mid-August", "fin juin", "1er mai", "June (Azores)". */
const ASIDE =
  /\([^)]*\)|\d+(st|nd|rd|th|er)?|[.]|\b(early|late|mid|end|beginning|start|of|the|fin|mi|debut|de|la|le|du)\b[ -]?/g;
/** Between two months: the season runs from one to the other. */
const RANGE = /^(to|till|until|through|au?|jusqu['’ ]au?|[-–—])$/;

/** The months, 1 to 12; none when the text names none. A range may run over the new year. */
export function parseMonthRange(text: string | null | undefined): Set<number> {
  const plain = withoutAccents(text ?? '');
  if (ALL_YEAR.test(plain)) return new Set([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]);
  const months = new Set<number>();
  let previous = { month: -1, end: 0 };
  for (const { 0: word, index } of plain.matchAll(/[a-z]+/g)) {
    const month = monthIndexFromName(word);
    if (month < 0) continue;
    const between = plain.slice(previous.end, index).replace(ASIDE, '').trim();
    if (previous.month >= 0 && RANGE.test(between))
      for (let m = previous.month; m !== month; m = (m + 1) % 12) months.add(m + 1);
    months.add(month + 1);
    previous = { month, end: index + word.length };
  }
  return months;
}
