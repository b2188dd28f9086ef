import { useEffect, useMemo, useState } from 'react';
import { normalisedName } from '../../common/normalisedName';
import { haversineNm, type LatLng } from '../../common/sphere';
import type { Finder, LoadFinder, SearchEntry } from './feature';
import { positionNow, useBoat } from './session/useBoat';
import { useChartPlace } from './session/useChartPlace';

/** Names up to this score aren't listed: they lack a sixth or more of the typed letters. */
const MIN_SCORE = 0.25;
/** The score of a name that contains all typed words. */
const CONTAINS_SCORE = 0.8;

/** Queries shorter than this share of a name aren't matched letter by letter: a long name has their letters by chance. */
const MIN_LENGTH_RATIO = 0.6;

/** One in so many letters may be wrong in a mistyped name. */
const LETTERS_PER_ERROR = 4;

/** Words that an island's name may have or lack: "Île de Groix", "Isola di Capri", "Îles Shetland", "Orkney Islands". */
const ISLAND =
  /^(iles?|ilots?|isles?|islands?|islas?|illa|illes|isol[ae]|ilhas?|insel)( (de|du|d|of|di|da|do))?( (la|l|les|le))? (?=.)|(?<=.) (islands?|isles?)$/;

/** Scores a name from 0 to 1. */
type Scorer = (name: string) => number;

/** The number of letters to change, insert, leave out or swap with the next one to make one text of the other. */
function editDistance(a: string, b: string): number {
  let [beforeLast, last]: number[][] = [[], Array.from({ length: b.length + 1 }, (_, j) => j)];
  for (let i = 1; i <= a.length; i++) {
    const row = [i];
    for (let j = 1; j <= b.length; j++) {
      const changed = (last?.[j - 1] ?? 0) + Number(a[i - 1] !== b[j - 1]);
      const isSwapped = i > 1 && j > 1 && a[i - 1] === b[j - 2] && a[i - 2] === b[j - 1];
      const swapped = isSwapped ? (beforeLast?.[j - 2] ?? 0) + 1 : changed;
      row.push(Math.min(changed, swapped, (last?.[j] ?? 0) + 1, (row[j - 1] ?? 0) + 1));
    }
    [beforeLast, last] = [last, row];
  }
  return last?.at(-1) ?? 0;
}

/**
 * Scores mistyped names from 0 to 0.75: those with few wrong letters the highest, then those that contain the typed letters in their
 * order.
 */
const letterScorer =
  (typed: string): Scorer =>
  (name) => {
    const maxErrors = Math.floor(typed.length / LETTERS_PER_ERROR);
    if (Math.abs(name.length - typed.length) <= maxErrors) {
      const errors = editDistance(name, typed);
      if (errors <= maxErrors) return 0.75 - (0.3 * errors) / typed.length;
    }
    if (typed.length < MIN_LENGTH_RATIO * name.length) return 0;
    let matched = 0;
    for (const letter of name) if (letter === typed[matched]) matched++;
    return matched === typed.length ? 0.4 + (0.3 * matched) / name.length : (0.3 * matched) / typed.length;
  };

/** Whether a name has these letters, however its words are joined: "George Town". Compares lengths first, to be fast. */
const isJoined = (name: string, letters: string) =>
  name.length >= letters.length &&
  name.length < 2 * letters.length &&
  name[0] === letters[0] &&
  name.replaceAll(' ', '') === letters;

/**
 * Scores names that contain the typed words from 0.8 to 1, others 0. The name itself has 1. Lower scores have, in this order, names
 * that begin with the typed words, that begin with the typed text, that have words beginning with the typed words, and that contain
 * these words.
 */
function wordScorer(typed: string): Scorer {
  const words = typed.split(' ');
  const beginnings = words.map((word) => ` ${word}`);
  return (name) => {
    if (name === typed) return 1;
    if (name.startsWith(`${typed} `)) return 0.97;
    if (name.startsWith(typed)) return 0.95;
    if (!words.every((word) => name.includes(word))) return 0;
    return beginnings.every((beginning) => ` ${name}`.includes(beginning)) ? 0.9 : CONTAINS_SCORE;
  };
}

const normalisedNames = new WeakMap<SearchEntry, readonly string[]>();

/**
 * An entry's normalised names, followed by parts of them: "Port-Tudy" and "Groix" for "Port-Tudy, Groix", "Elbe" for "Île d'Elbe".
 * They are kept, since normalising takes longer than comparing.
 */
export function namesOf(entry: SearchEntry): readonly string[] {
  const known = normalisedNames.get(entry);
  if (known) return known;
  const { name, otherNames = [] } = entry;
  const parts = name.includes(', ') ? name.split(', ') : [];
  const names = [name, ...otherNames, ...parts].map(normalisedName);
  for (const island of names.filter((other) => ISLAND.test(other))) names.push(island.replace(ISLAND, ''));
  normalisedNames.set(entry, names);
  return names;
}

/** A harbour is what a sailor looks for: it counts as a town of this size, and as nearer than a mere town of its name. */
const HARBOUR = { population: 100_000, nearerBy: 5 };

/**
 * A part of a name scores this much less, so "Antigua" finds Antigua & Barbuda before "Falmouth Harbour, Antigua". But "Coll" finds
 * "Arinagour, Coll" before College Point.
 */
const PART_SCORE = 0.96;

/** Places this near come first if they have the typed words: after Guernsey, "Carteret" isn't the one in New Jersey. */
const NEAR_NM = 100;

interface Match {
  entry: SearchEntry;
  /** The normalised name that matches best. */
  name: string;
  score: number;
}

/** Whether the typed words are those of a region of the entry: "mediterranean", but not "med". */
const isInRegion = ({ regions = [] }: SearchEntry, typed: string) =>
  regions.some((region) => ` ${normalisedName(region)} `.includes(` ${typed} `));

/** The entries of which a name has more than the lowest score, or that lie in a region of this name. */
function matchesBy(score: Scorer, entries: readonly SearchEntry[], typed: string): Match[] {
  const matches: Match[] = [];
  for (const entry of entries) {
    const firstPart = 1 + (entry.otherNames?.length ?? 0);
    let best = { entry, name: '', score: MIN_SCORE };
    for (const [i, name] of namesOf(entry).entries()) {
      const nameScore = score(name) * (i < firstPart ? 1 : PART_SCORE);
      if (nameScore > best.score) best = { entry, name, score: nameScore };
    }
    if (best.name) matches.push(best);
    else if (isInRegion(entry, typed)) matches.push({ entry, name: typed, score: CONTAINS_SCORE });
  }
  return matches;
}

/**
 * Entries with a name at the beginning or end of the text, and the text's other words in their description: "Falmouth Massachusetts",
 * "Antigua English Harbour".
 */
function matchesWithPlace(entries: readonly SearchEntry[], typed: string): Match[] {
  const words = typed.split(' ');
  const matches: Match[] = [];
  for (let count = words.length - 1; count > 0 && matches.length === 0; count--) {
    const splits = [
      { part: words.slice(0, count).join(''), others: words.slice(count) },
      { part: words.slice(-count).join(''), others: words.slice(0, -count) },
    ];
    for (const entry of entries)
      for (const { part, others } of splits) {
        const name = namesOf(entry).find((other) => isJoined(other, part));
        if (name === undefined) continue;
        const about = ` ${normalisedName(entry.about())} `;
        if (others.every((word) => about.includes(` ${word} `)))
          matches.push({ entry, name, score: CONTAINS_SCORE });
      }
  }
  return matches;
}

/**
 * The entries with a name that matches the text, places before passages. First come the harbours near a place that have the typed words,
 * then towns near it that do. Among these and the others the best match is first, of equally good names that of the largest place, of
 * equally large places the nearest. Mistyped names are listed only when no name contains the text, and not while
 * entries are missing: the name may be among them.
 */
export function searchByName(
  entries: readonly SearchEntry[],
  text: string,
  atMost: number,
  near: LatLng,
  isLoading = false,
): SearchEntry[] {
  const typed = normalisedName(text);
  if (!typed) return [];
  let contained = matchesBy(wordScorer(typed), entries, typed);
  const island = typed.replace(ISLAND, '');
  if (contained.length === 0 && island !== typed) contained = matchesBy(wordScorer(island), entries, island);
  if (contained.length === 0) contained = matchesWithPlace(entries, typed);
  const matches =
    contained.length > 0 || isLoading ? contained : matchesBy(letterScorer(typed), entries, typed);
  const largest = new Map<string, number>();
  for (const { name, entry } of matches)
    largest.set(
      name,
      Math.max(largest.get(name) ?? 0, entry.isHarbour ? HARBOUR.population : (entry.population ?? 0)),
    );
  const words = typed.split(' ');
  /** 2 for a harbour near the place that has the typed words, 1 for a town, 0 for all others. */
  const nearnessOf = ({ name, entry: { lat, lng, population } }: Match) => {
    const isNear =
      words.every((word) => ` ${name} `.includes(` ${word} `)) &&
      haversineNm(near.lat, near.lng, lat, lng) <= NEAR_NM;
    const isTown = Number.isFinite(population);
    return isNear ? (isTown ? 1 : 2) : 0;
  };
  const nearness = new Map(matches.map((match) => [match, nearnessOf(match)]));
  const sizeOf = ({ name }: Match) => largest.get(name) ?? 0;
  const distanceTo = ({ entry: { lat, lng, isHarbour, population } }: Match) => {
    const isCountry = population === Number.POSITIVE_INFINITY;
    return isCountry ? 0 : haversineNm(near.lat, near.lng, lat, lng) / (isHarbour ? HARBOUR.nearerBy : 1);
  };
  return matches
    .sort(
      (a, b) =>
        Number(a.entry.isPassage ?? false) - Number(b.entry.isPassage ?? false) ||
        (nearness.get(b) ?? 0) - (nearness.get(a) ?? 0) ||
        b.score - a.score ||
        sizeOf(b) - sizeOf(a) ||
        distanceTo(a) - distanceTo(b),
    )
    .slice(0, atMost)
    .map(({ entry }) => entry);
}

/** Whether an entry has the searched name, or one that begins with it. Others are guesses: "Manjakollai" for "Mallaig". */
export function hasSearchedName(entry: SearchEntry, text: string): boolean {
  const typed = normalisedName(text);
  const scores = [typed, typed.replace(ISLAND, '')].map(wordScorer);
  const isName = (name: string) => scores.some((score) => score(name) > CONTAINS_SCORE);
  return (
    isInRegion(entry, typed) || namesOf(entry).some(isName) || matchesWithPlace([entry], typed).length > 0
  );
}

/**
 * The second line of a search result. If the entry's name doesn't contain the text and another of its names matches better, the
 * line begins with that one: "Bora Bora" for Vaitape.
 */
export function entryDescription(entry: SearchEntry, text: string): string {
  const typed = normalisedName(text);
  const withoutIsland = (name: string) => name.replace(ISLAND, '');
  const scorers = [wordScorer(typed), wordScorer(withoutIsland(typed)), letterScorer(typed)];
  const scoreOf = (name: string) => {
    const forms = [normalisedName(name), withoutIsland(normalisedName(name))];
    return Math.max(...scorers.flatMap((score) => forms.map(score)));
  };
  const { name, otherNames = [] } = entry;
  const nameScore = scoreOf(name);
  const otherScores = otherNames.map(scoreOf);
  const bestOther = Math.max(...otherScores);
  const isOtherBetter = nameScore < CONTAINS_SCORE && bestOther > nameScore;
  const otherName = isOtherBetter && otherNames[otherScores.indexOf(bestOther)];
  return otherName ? `${otherName} · ${entry.about()}` : entry.about();
}

/** Where the sailor looks for places, unless the search is told otherwise: the boat's position, or the chart's centre. */
const searchPlace = (): LatLng =>
  positionNow(useBoat.getState(), Date.now()) ?? useChartPlace.getState().center;

/**
 * Returns a search by name in the entries of all features that have loaded. A finder that fails doesn't stop the others; `isAll` is
 * then false, and the results are incomplete.
 */
export function useSearch(load: readonly LoadFinder[]) {
  const [finders, setFinders] = useState<readonly (Finder | 'failed')[]>([]);
  useEffect(() => {
    let isCurrent = true;
    setFinders([]);
    for (const loadFinder of load) {
      loadFinder()
        .catch((error): 'failed' => {
          console.error(error);
          return 'failed';
        })
        .then((finder) => isCurrent && setFinders((loaded) => [...loaded, finder]));
    }
    return () => {
      isCurrent = false;
    };
  }, [load]);
  return useMemo(() => {
    const entriesOf = (finder: Finder | 'failed') => {
      try {
        return finder === 'failed' ? null : finder();
      } catch (error) {
        console.error(error);
        return null;
      }
    };
    const isLoading = finders.length < load.length;
    return {
      search: (text: string, atMost: number, near = searchPlace()) =>
        searchByName(
          finders.flatMap((finder) => entriesOf(finder) ?? []),
          text,
          atMost,
          near,
          isLoading,
        ),
      isAll: finders.every((finder) => entriesOf(finder) !== null),
      isLoading,
    };
  }, [finders, load]);
}
