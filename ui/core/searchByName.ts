import { useEffect, useMemo, useState } from 'react';
import { withoutAccents } from '../../common/withoutAccents';
import type { Finder, LoadFinder, SearchEntry } from './feature';

/** Normalises a text for comparison: "L'Aber-Wrac'h" becomes "l aber wrac h". */
const normalise = (text: string) =>
  withoutAccents(text)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

/** Names up to this score aren't listed: they lack a sixth or more of the typed letters. */
const MIN_SCORE = 0.25;
/** The score of a name that contains all typed words. */
const CONTAINS_SCORE = 0.8;

/** Queries shorter than this share of a name aren't matched letter by letter: a long name has their letters by chance. */
const MIN_LENGTH_RATIO = 0.6;

/** The score of a mistyped name, 0 to 0.7: the more of the typed letters it contains in their order, the higher. */
function scoreLettersInOrder(name: string, typed: string): number {
  if (typed.length < MIN_LENGTH_RATIO * name.length) return 0;
  let matched = 0;
  for (const letter of name) if (letter === typed[matched]) matched++;
  return matched === typed.length ? 0.4 + (0.3 * matched) / name.length : (0.3 * matched) / typed.length;
}

/**
 * Scores a name from 0 to 1. The name itself has 1. Lower scores have, in this order, names that begin with the typed text, that
 * have words beginning with the typed words, that contain these words, and that have the typed letters in their order.
 */
export function fuzzyScore(name: string, typed: string): number {
  if (name === typed) return 1;
  if (name.startsWith(typed)) return 0.95;
  const words = typed.split(' ');
  if (!words.every((word) => name.includes(word))) return scoreLettersInOrder(name, typed);
  return words.every((word) => ` ${name}`.includes(` ${word}`)) ? 0.9 : CONTAINS_SCORE;
}

/** Cache of normalised names: normalising takes longer than comparing. */
const normalisedNames = new WeakMap<SearchEntry, readonly string[]>();

function namesOf(entry: SearchEntry): readonly string[] {
  const names = normalisedNames.get(entry) ?? [entry.name, ...(entry.otherNames ?? [])].map(normalise);
  normalisedNames.set(entry, names);
  return names;
}

/**
 * The entries with a name that matches the text: the best match first, equal ones in alphabetical order. Mistyped names
 * are listed only when no name contains the text.
 */
export function searchByName(entries: readonly SearchEntry[], text: string, atMost: number): SearchEntry[] {
  const typed = normalise(text);
  if (!typed) return [];
  const matches = entries.flatMap((entry) => {
    const names = namesOf(entry);
    const score = Math.max(...names.map((name) => fuzzyScore(name, typed)));
    return score > MIN_SCORE ? [{ entry, name: names[0] ?? '', score }] : [];
  });
  const isContained = matches.some(({ score }) => score >= CONTAINS_SCORE);
  return matches
    .filter(({ score }) => !isContained || score >= CONTAINS_SCORE)
    .sort((a, b) => b.score - a.score || (a.name < b.name ? -1 : a.name > b.name ? 1 : 0))
    .slice(0, atMost)
    .map(({ entry }) => entry);
}

/**
 * The second line of a search result. If the entry's name doesn't contain the text and another of its names matches better, the
 * line begins with that one: "Bora Bora" for Vaitape.
 */
export function entryDescription(entry: SearchEntry, text: string): string {
  const typed = normalise(text);
  const [nameScore = 0, ...otherScores] = namesOf(entry).map((name) => fuzzyScore(name, typed));
  const bestOther = Math.max(...otherScores);
  const isOtherBetter = nameScore < CONTAINS_SCORE && bestOther > nameScore;
  const otherName = isOtherBetter && entry.otherNames?.[otherScores.indexOf(bestOther)];
  return otherName ? `${otherName} · ${entry.about()}` : entry.about();
}

/**
 * Searches all features' entries by name. A finder that fails doesn't stop the others; `isAll` is then false, and the
 * results are incomplete.
 */
export function useSearch(load: readonly LoadFinder[], text: string, atMost: number) {
  const [finders, setFinders] = useState<readonly PromiseSettledResult<Finder>[]>([]);
  useEffect(() => {
    void Promise.allSettled(load.map((loadFinder) => loadFinder())).then(setFinders);
  }, [load]);
  return useMemo(() => {
    let isAll = true;
    const entries = finders.flatMap((finder) => {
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
    return { results: searchByName(entries, text, atMost), isAll, isLoading };
  }, [finders, load, text, atMost]);
}
