import table from '../data/s57Words.json';
import type { Words } from './encObjects';

const WORDS: Readonly<Record<string, Readonly<Record<string, string[]>>>> = table;

/** What a coded value of an S-57 attribute means: `s57Words('LITCHR', 2)`. Null for a code that has no name. */
export function s57Words(attribute: string, code: string | number): Words | null {
  const [english, french] = WORDS[attribute]?.[code] ?? [];
  return english && french ? [english, french] : null;
}

/** The codes of a value: cells hold one, a list as JSON, or one separated by commas. */
export function s57Codes(value: unknown): string[] {
  if (typeof value === 'number') return [String(value)];
  if (typeof value !== 'string') return [];
  return value.split(/[^\w.+-]+/).filter(Boolean);
}

/** Several codes in one text: "anchoring restricted, trawling restricted". Null when none of them has a name. */
export function s57List(attribute: string, value: unknown): Words | null {
  const named = s57Codes(value).flatMap((code) => s57Words(attribute, code) ?? []);
  const names = named.filter((_, i) => i % 2 === 0);
  return names.length > 0 ? [names.join(', '), named.filter((_, i) => i % 2 === 1).join(', ')] : null;
}
