import { useEffect, useMemo, useState } from 'react';
import { withoutAccents } from '../../common/withoutAccents';
import type { Find, Finder, LoadFinder } from './feature';

/** "L'Aber-Wrac'h" is "l aber wrac h", however it is typed. */
const plainWords = (text: string) =>
  withoutAccents(text)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

/**
 * Rank of a match: 0 when the name begins with what was typed, 1 when words of it do, 2 when it is within, null for
 * no match.
 */
function rankOf(name: string, typed: string, words: readonly string[]): number | null {
  if (name.startsWith(typed)) return 0;
  if (!words.every((word) => name.includes(word))) return null;
  return words.every((word) => ` ${name}`.includes(` ${word}`)) ? 1 : 2;
}

/** What has the typed words in its name, the best match first, else by the alphabet. */
export function namedLike(finds: readonly Find[], text: string, atMost: number): Find[] {
  const typed = plainWords(text);
  if (!typed) return [];
  const words = typed.split(' ');
  return finds
    .flatMap((find) => {
      const name = plainWords(find.name);
      const rank = rankOf(name, typed, words);
      return rank === null ? [] : [{ find, name, rank }];
    })
    .sort((a, b) => a.rank - b.rank || (a.name < b.name ? -1 : a.name > b.name ? 1 : 0))
    .slice(0, atMost)
    .map(({ find }) => find);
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
    return { finds: namedLike(known, text, atMost), isAll };
  }, [finders, text, atMost]);
}
