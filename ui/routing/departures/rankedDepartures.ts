import { maxBy } from '../../../common/maxBy';
import {
  dependsOnUnknownStreams,
  type IsochroneDepartureWindow,
  ROUTE_DANGERS,
  type WindowReason,
} from '../isochroneResult';
import { hoursToLeaveLater, waitsOf } from '../waits';
import { hasPassed } from './departureTimes';

/** The dangers that neither wind nor waves of a departure show, the worst first. */
export const dangersOf = ({
  cyclone,
  route,
}: Pick<IsochroneDepartureWindow, 'cyclone' | 'route'>): WindowReason[] => [
  ...(cyclone ? [cyclone.reason] : []),
  ...ROUTE_DANGERS.filter((danger) => route?.dangers?.[danger]),
];

/** Risks that the score doesn't include. They lower a departure's rank instead. */
export function unscoredRisks(
  window: Pick<IsochroneDepartureWindow, 'verdict' | 'route' | 'cyclone'>,
): WindowReason[] {
  const { route, verdict } = window;
  const risks = dangersOf(window);
  if (!route || verdict === 'WAIT') return risks;
  if (route.roughAfterHours) risks.push('roughAfter');
  if (route.seaUnknownHours) risks.push('seaUnknown');
  if (dependsOnUnknownStreams(route)) risks.push('streamUnknown');
  return risks;
}

/** Reasons against a GO that tell of known bad weather. */
const BAD_WEATHER: readonly (WindowReason | undefined)[] = [
  'rough',
  'climateRough',
  'deepLow',
  'galeMeasured',
  'fallMeasured',
];

/** Whether a known danger lies on the way that the score doesn't include. */
const hasUnscoredDanger = ({ cyclone, route }: IsochroneDepartureWindow) =>
  cyclone?.reason === 'cyclone' ||
  Boolean(route?.roughAfterHours) ||
  ROUTE_DANGERS.some((danger) => route?.dangers?.[danger]);

/** Number of a departure's group in the ranking; 0 is the best. */
function tierOf(window: IsochroneDepartureWindow): number {
  if (window.verdict === 'WAIT') return 8;
  if (hasUnscoredDanger(window)) return 7;
  if (BAD_WEATHER.includes(window.reason)) return 6;
  if (window.reason === 'unsure') return 5;
  if (window.coveredShare !== undefined) return 4;
  if (window.route && waitsOf(window.route).length > 0) return 3;
  if (unscoredRisks(window).length > 0) return 2;
  return window.verdict === 'GO' ? 0 : 1;
}
const TIERS = [0, 1, 2, 3, 4, 5, 6, 7, 8];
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
export const rankedDepartures = <Window extends IsochroneDepartureWindow>(
  windows: readonly Window[],
): Window[] =>
  TIERS.flatMap((tier) => sortedTier(windows.filter((window) => tierOf(window) === tier))).map(
    (window, i) => ({ ...window, rank: i + 1 }),
  );

/** Whether the weather is known on the whole passage. */
const isKnownToArrival = ({ route, coveredShare, reason }: IsochroneDepartureWindow) =>
  route !== null && coveredShare === undefined && reason !== 'partial' && reason !== 'windUnknown';

const shareOf = ({ coveredShare = 1 }: IsochroneDepartureWindow) => coveredShare;

/**
 * The departures that can be recommended. None if every passage whose weather is known is a WAIT: one that only looks better
 * because its forecast ends before the bad weather is no advice. Nor is one that reaches a gale with which the forecast ends
 * still later.
 */
export function recommendable<Window extends IsochroneDepartureWindow>(windows: readonly Window[]): Window[] {
  const known = windows.filter(isKnownToArrival);
  const isWait = ({ verdict }: Window) => verdict === 'WAIT';
  if (known.length > 0 && known.every(isWait)) return [];
  const shareBeforeGale = Math.max(0, ...windows.filter(({ route }) => route?.endsInGale).map(shareOf));
  return windows.filter((window) => !isWait(window) && shareOf(window) >= shareBeforeGale);
}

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
  const known = ahead.filter(isKnownToArrival);
  // One that only looks better because its forecast ends earlier is no advice.
  const comparable = known.length > 0 && !known.some(isAdvisable) ? known : ahead;
  const best = comparable.find(isAdvisable);
  return best ? { best } : { mildest: comparable.find(isPossible) };
}
