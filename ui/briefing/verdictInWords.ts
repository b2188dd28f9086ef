import type { DepartureVerdict } from '../routing/verdicts';

const word = (words: string, flags = 'u') =>
  new RegExp(`(?<![\\p{L}\\p{N}])(?:${words})(?![\\p{L}\\p{N}])`, flags);

/** The most careful first. A verdict is written in capitals, a "go" can also begin a sentence. */
const WORDS: readonly [DepartureVerdict, RegExp][] = [
  ['WAIT', word('(?:NO|NOT|PAS|PAS DE)[\\s*-]+GO', 'iu')],
  ['WAIT', word('WAIT|ATTENTE|ATTENDRE|ATTENDEZ')],
  ['CAUTION', word('CAUTION|PRUDENCE')],
  ['GO', word('G[Oo]')],
];

/** What a text advises: of several verdicts in it the most careful. Null without one. */
export const verdictInWords = (text: string): DepartureVerdict | null =>
  WORDS.find(([, pattern]) => pattern.test(text))?.[0] ?? null;

const CARE: Record<DepartureVerdict, number> = { GO: 0, CAUTION: 1, WAIT: 2 };

export const isMoreCareful = (one: DepartureVerdict, other: DepartureVerdict) => CARE[one] > CARE[other];

/** A text can make the verdict more careful, never less. */
export const shownVerdict = (judged: DepartureVerdict, advised: DepartureVerdict | null): DepartureVerdict =>
  advised && isMoreCareful(advised, judged) ? advised : judged;
