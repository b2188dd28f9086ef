/**
 * Parses the months of a season from an English or French text: "December to April". The program doesn't use this at present,
 * because its built-in data have the months as numbers.
 */
import { withoutAccents } from '../../../common/withoutAccents';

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

/** Returns the index, 0 to 11, of a month's name, also if it is shortened to three letters or more. -1 for any other word. */
export function monthIndexFromName(word: string): number {
  const letters = withoutAccents(word);
  if (letters.length < 3) return -1;
  const english = MONTH_NAMES_EN.findIndex((name) => name.startsWith(letters));
  return english >= 0 ? english : MONTH_NAMES_FR.findIndex((name) => name.startsWith(letters));
}

const ALL_YEAR = /\b(all|toute l)['’ -]?(year|annee)\b|\byear[ -]round\b/;
/** Words beside a month that are ignored: "mid-August", "fin juin", "1er mai", "June (Azores)". */
const IGNORED =
  /\([^)]*\)|\d+(st|nd|rd|th|er)?|[.]|\b(early|late|mid|end|beginning|start|of|the|fin|mi|debut|de|la|le|du)\b[ -]?/g;
/** A word between two months that makes them a range. */
const RANGE = /^(to|till|until|through|au?|jusqu['’ ]au?|[-–—])$/;

/** Returns the months, 1 to 12, that a text names. A range can run over the new year. */
export function parseMonthRange(text: string | null | undefined): Set<number> {
  const plain = withoutAccents(text ?? '');
  if (ALL_YEAR.test(plain)) return new Set([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]);
  const months = new Set<number>();
  let previous = { month: -1, end: 0 };
  for (const { 0: word, index } of plain.matchAll(/[a-z]+/g)) {
    const month = monthIndexFromName(word);
    if (month < 0) continue;
    const between = plain.slice(previous.end, index).replace(IGNORED, '').trim();
    if (previous.month >= 0 && RANGE.test(between))
      for (let m = previous.month; m !== month; m = (m + 1) % 12) months.add(m + 1);
    months.add(month + 1);
    previous = { month, end: index + word.length };
  }
  return months;
}
