import { useEffect, useMemo, useState } from 'react';
import { withoutAccents } from '../../common/withoutAccents';
import type { Find, Finder, LoadFinder } from './feature';

/** "L'Aber-Wrac'h" is "l aber wrac h", however it is typed. */
const plainWords = (text: string) =>
  withoutAccents(text)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

/** Below it a name has hardly any of the letters. */
const MIN_SCORE = 0.25;
/** From here on the name holds what was typed. */
const HOLDS_IT = 0.8;

/** A much longer name holds the letters by chance. */
const MIN_MATCHED_SHARE = 0.6;

/** How many of the typed letters stand in the name in their order, and how much else does. */
function lettersInOrder(name: string, typed: string): number {
  if (typed.length < MIN_MATCHED_SHARE * name.length) return 0;
  let found = 0;
  for (const letter of name) if (letter === typed[found]) found++;
  return found === typed.length ? 0.4 + (0.3 * found) / name.length : (0.3 * found) / typed.length;
}

/** From 0 to 1: 1 for the name itself, then those that begin so, have words that do, hold it, and have its letters in order. */
export function fuzzyScore(name: string, typed: string): number {
  if (name === typed) return 1;
  if (name.startsWith(typed)) return 0.95;
  const words = typed.split(' ');
  if (!words.every((word) => name.includes(word))) return lettersInOrder(name, typed);
  return words.every((word) => ` ${name}`.includes(` ${word}`)) ? 0.9 : HOLDS_IT;
}

/** Folding names takes longer than comparing them. */
const folded = new WeakMap<Find, readonly string[]>();

function plainNames(find: Find): readonly string[] {
  const names = folded.get(find) ?? [find.name, ...(find.otherNames ?? [])].map(plainWords);
  folded.set(find, names);
  return names;
}

/** What has the typed words in one of its names, the best match first, else by the alphabet. Mistyped names only count when no other does. */
export function namedLike(finds: readonly Find[], text: string, atMost: number): Find[] {
  const typed = plainWords(text);
  if (!typed) return [];
  const matches = finds.flatMap((find) => {
    const names = plainNames(find);
    const score = Math.max(...names.map((name) => fuzzyScore(name, typed)));
    return score > MIN_SCORE ? [{ find, name: names[0] ?? '', score }] : [];
  });
  const isHeld = matches.some(({ score }) => score >= HOLDS_IT);
  return matches
    .filter(({ score }) => !isHeld || score >= HOLDS_IT)
    .sort((a, b) => b.score - a.score || (a.name < b.name ? -1 : a.name > b.name ? 1 : 0))
    .slice(0, atMost)
    .map(({ find }) => find);
}

/** A row's second line. It begins with the name that the search met, where that isn't the row's own: "Bora Bora" under Vaitape. */
export function aboutFind(find: Find, text: string): string {
  const typed = plainWords(text);
  const [own = 0, ...others] = plainNames(find).map((name) => fuzzyScore(name, typed));
  const best = Math.max(...others);
  const met = own < HOLDS_IT && best > own && find.otherNames?.[others.indexOf(best)];
  return met ? `${met} · ${find.about()}` : find.about();
}

/** What the features find by that name. One that fails takes none of the others along, but then it isn't all. */
export function useFinds(load: readonly LoadFinder[], text: string, atMost: number) {
  const [finders, setFinders] = useState<readonly PromiseSettledResult<Finder>[]>([]);
  useEffect(() => {
    void Promise.allSettled(load.map((one) => one())).then(setFinders);
  }, [load]);
  return useMemo(() => {
    let isAll = true;
    const known = finders.flatMap((finder) => {
      try {
        if (finder.status === 'fulfilled') return finder.value();
        throw finder.reason;
      } catch (error) {
        console.error(error);
        isAll = false;
        return [];
      }
    });
    const isLoading = finders.length < load.length;
    return { finds: namedLike(known, text, atMost), isAll, isLoading };
  }, [finders, load, text, atMost]);
}
