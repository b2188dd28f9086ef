import { maxBy } from '../../../common/maxBy';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import { factsOf } from '../reasons';
import { reasonsAgainst } from '../reasonsAgainst';
import { hoursToLeaveLater } from '../waits';
import { hasPassed } from './departureTimes';

const WAIT_TIER = 8;

/** Number of a departure's group in the ranking; 0 is the best. */
function tierOf(window: IsochroneDepartureWindow): number {
  if (window.verdict === 'WAIT') return WAIT_TIER;
  const tiers = reasonsAgainst(window).map((reason) => factsOf(reason).tier);
  return Math.max(window.verdict === 'GO' ? 0 : 1, ...tiers);
}
/** From this group on, a known danger speaks against the departure, and not only something unknown. */
const FIRST_DANGEROUS_TIER = 6;

/** Scores that differ by less are equally good: then it is better to leave soon than days later. */
const EQUAL_POINTS = 1;

/** Sorts a tier by score, but begins with the soonest of the departures that are as good as the best. */
function sortedTier<Window extends IsochroneDepartureWindow>(windows: readonly Window[]): Window[] {
  const byScore = windows.toSorted(
    (a, b) => b.score - a.score || a.departureTime.getTime() - b.departureTime.getTime(),
  );
  const equallyGood = byScore.filter(({ score }) => score > (byScore[0]?.score ?? 0) - EQUAL_POINTS);
  const soonest = maxBy(equallyGood, ({ departureTime }) => -departureTime.getTime());
  return soonest ? [soonest, ...byScore.filter((window) => window !== soonest)] : [];
}

/**
 * Sorts departures, the best first, by tier and then by score: GO, something unknown, waits at sea, a forecast that ends before the
 * arrival, a disagreeing ensemble, bad weather, dangers that the score doesn't contain, WAIT. The score alone would mislead: unknown
 * waves count as flat water, a tidal race makes a passage fast, and a gale after the arrival doesn't lower the score.
 */
export function rankedDepartures<Window extends IsochroneDepartureWindow>(
  windows: readonly Window[],
): Window[] {
  const tiers = new Map(windows.map((window) => [window, tierOf(window)]));
  return [...new Set(tiers.values())]
    .sort((a, b) => a - b)
    .flatMap((tier) => sortedTier(windows.filter((window) => tiers.get(window) === tier)))
    .map((window, i) => ({ ...window, rank: i + 1 }));
}

/** Whether the weather is known on the whole passage. */
const isKnownToArrival = ({ route, coveredShare, reason }: IsochroneDepartureWindow) =>
  route !== null && coveredShare === undefined && reason !== 'partial' && reason !== 'windUnknown';

const shareOf = ({ coveredShare = 1 }: IsochroneDepartureWindow) => coveredShare;

/** Whether a departure is possible: not through the cone of a cyclone, and not only to wait at sea. */
export const isPossible = ({ verdict, cyclone, route, departureTime }: IsochroneDepartureWindow): boolean =>
  verdict !== 'WAIT' &&
  cyclone?.reason !== 'cyclone' &&
  !(route && hoursToLeaveLater(route, departureTime.getTime()));

/**
 * Whether a departure may be advised at all: never one into known bad weather or another danger, not even as the only one. Something
 * unknown alone doesn't rule it out.
 */
export const isAdvisable = (window: IsochroneDepartureWindow): boolean =>
  isPossible(window) && tierOf(window) < FIRST_DANGEROUS_TIER;

/**
 * The departures that can be recommended. If none whose weather is known to the arrival is advisable, one that only looks better
 * because its forecast ends earlier is no advice. Nor is one that reaches a gale with which the forecast ends still later.
 */
export function recommendable<Window extends IsochroneDepartureWindow>(windows: readonly Window[]): Window[] {
  const known = windows.filter(isKnownToArrival);
  const comparable = known.length > 0 && !known.some(isAdvisable) ? known : windows;
  const shareBeforeGale = Math.max(0, ...windows.filter(({ route }) => route?.endsInGale).map(shareOf));
  return comparable.filter((window) => window.verdict !== 'WAIT' && shareOf(window) >= shareBeforeGale);
}

/** What to advise of compared departures. */
export interface Advice<Window> {
  /** The best departure that is still ahead; undefined if none can be recommended. */
  best?: Window | undefined;
  /** Without a best departure: the one with the least bad weather. Undefined if all are a WAIT. */
  mildest?: Window | undefined;
}

export function adviceOn<Window extends IsochroneDepartureWindow>(
  ranked: readonly Window[],
  now: number,
): Advice<Window> {
  const ahead = recommendable(ranked.filter((window) => !hasPassed(window, now)));
  const best = ahead.find(isAdvisable);
  return best ? { best } : { mildest: ahead.find(isPossible) };
}
