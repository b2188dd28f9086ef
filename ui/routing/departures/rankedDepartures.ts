import {
  dependsOnUnknownStreams,
  type IsochroneDepartureWindow,
  type WindowReason,
} from '../isochroneResult';
import { waitsOf } from '../waits';
import { hasPassed } from './departureTimes';
import { raceOf } from './race';

/** Risks that the score doesn't include. They lower a departure's rank instead. */
export function unscoredRisks(
  window: Pick<IsochroneDepartureWindow, 'verdict' | 'reason' | 'route' | 'race'>,
): WindowReason[] {
  const { route, verdict, reason } = window;
  if (!route || verdict === 'WAIT') return [];
  const risks: WindowReason[] = [];
  if (reason === 'race' || raceOf(window)) risks.push('race');
  if (route.roughAfterHours) risks.push('roughAfter');
  if (route.seaUnknownHours) risks.push('seaUnknown');
  if (dependsOnUnknownStreams(route)) risks.push('streamUnknown');
  return risks;
}

/** Position of a departure's group in the ranking; 0 is the best. */
function tierOf(window: IsochroneDepartureWindow): number {
  if (window.verdict === 'WAIT') return 6;
  if (window.reason === 'unsure') return 5;
  if (window.coveredShare !== undefined) return 4;
  if (window.route && waitsOf(window.route).length > 0) return 3;
  if (unscoredRisks(window).length > 0) return 2;
  return window.verdict === 'GO' ? 0 : 1;
}

/**
 * Sorts departures, the best first, by tier and then by score: GO, CAUTION, risks that the score doesn't contain, waits at sea,
 * a forecast that ends before the arrival, a disagreeing ensemble, WAIT. The score alone would mislead: unknown waves count as
 * flat water, a tidal race makes a passage fast, and a gale after the arrival doesn't lower the score.
 */
export function rankedDepartures<Window extends IsochroneDepartureWindow>(
  windows: readonly Window[],
): Window[] {
  return [...windows]
    .sort(
      (a, b) =>
        tierOf(a) - tierOf(b) || b.score - a.score || a.departureTime.getTime() - b.departureTime.getTime(),
    )
    .map((window, i) => ({ ...window, rank: i + 1 }));
}

/** The best departure that is still ahead; undefined if all that are ahead have the verdict WAIT. */
export const bestDeparture = <Window extends IsochroneDepartureWindow>(
  ranked: readonly Window[],
  now: number,
): Window | undefined => ranked.find((window) => window.verdict !== 'WAIT' && !hasPassed(window, now));
