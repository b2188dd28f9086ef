import table from '../data/s57Words.json';
import type { Words } from './encObjects';

/** English and French names of the coded values in S-57, the format of electronic charts, by attribute and code. */
const WORDS: Readonly<Record<string, Readonly<Record<string, string[]>>>> = table;

/** What a coded value of an S-57 attribute means: `s57Words('LITCHR', 2)`. Null for a code that has no name. */
export function s57Words(attribute: string, code: string | number): Words | null {
  const [english, french] = WORDS[attribute]?.[code] ?? [];
  return english && french ? [english, french] : null;
}

/** The codes of a value: a chart cell stores a single code, a JSON list, or codes separated by commas. */
export function s57Codes(value: unknown): string[] {
  if (typeof value === 'number') return [String(value)];
  if (typeof value !== 'string') return [];
  return value.split(/[^\w.+-]+/).filter(Boolean);
}

/** Several codes in one text: "anchoring restricted, trawling restricted". Null when none of them has a name. */
export function s57List(attribute: string, value: unknown): Words | null {
  const names = s57Codes(value)
    .map((code) => s57Words(attribute, code))
    .filter((words) => words !== null);
  if (names.length === 0) return null;
  return [names.map(([english]) => english).join(', '), names.map(([, french]) => french).join(', ')];
}
