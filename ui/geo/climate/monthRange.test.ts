/*
 * Checks which months are read from English and French season texts, including accents, shortened
 * names, ranges over the new year and words that merely resemble months.
 */
import { expect, test } from 'vitest';
import { monthIndexFromName, parseMonthRange } from './monthRange';

const ALL = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];

// A range steps modulo 12: "December to April" starts at index 11, goes on to 0 and stops at 3,
// which gives 12, 1, 2, 3, 4.
test.each<[text: string, months: number[]]>([
  ['December to April', [12, 1, 2, 3, 4]],
  ['Décembre à avril', [12, 1, 2, 3, 4]],
  ['Decembre a Avril', [12, 1, 2, 3, 4]],
  ['May', [5]],
  ['Juin à novembre', [6, 7, 8, 9, 10, 11]],
  ['Juillet', [7]],
  ['juin-juillet', [6, 7]],
  ['nov–mars', [11, 12, 1, 2, 3]],
  ['Late May to mid-August', [5, 6, 7, 8]],
  ['Fin mai à mi-août', [5, 6, 7, 8]],
  ["De début juin jusqu'à la mi-août", [6, 7, 8]],
  ['June, September to October', [6, 9, 10]],
  ['Nov. (offshore) - 1st Feb.', [11, 12, 1, 2]],
  ['January to April, November to December', [1, 2, 3, 4, 11, 12]],
  ['April (Azores) and July, mid-September', [4, 7, 9]],
  ['May to May', [5]],
  ['All year', ALL],
  ['Year-round', ALL],
  ["Toute l'année", ALL],
  ['Toute l’année (août à éviter)', ALL],
  ['None', []],
  ['Aucun', []],
  ['From the marina to a marked buoy, decidedly', []], // its words only begin like months
  ['', []],
])('"%s" covers the months %j', (text, months) => {
  // Order doesn't matter, so both sides are sorted, with a comparator because the default sort
  // would put 10 before 2.
  expect([...parseMonthRange(text)].sort((a, b) => a - b)).toEqual([...months].sort((a, b) => a - b));
});

test.each([
  ['juillet', 6],
  ['Août', 7],
  ['sept', 8],
  ['ma', -1], // can be March ("mars") or May ("mai")
  ['marina', -1],
])('the word "%s" has the month index %i', (word, index) => expect(monthIndexFromName(word)).toBe(index));
