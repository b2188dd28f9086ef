import type { AlertThresholds } from '../../weather/alertThresholds';
import { reachedLimits } from '../../weather/reachedLimits';
import {
  dependsOnUnknownStreams,
  type IsochroneDepartureWindow,
  type IsochroneResult,
  type RoutedRoute,
  type WindowReason,
} from '../isochroneResult';
import type { RoutingObjective } from '../scores';
import { departureVerdict } from '../verdicts';
import { waitsOf } from '../waits';
import { confidenceIn, type DepartureWithEnsemble } from './departureConfidence';
import { windowScore } from './departureScore';
import { formatUtcSlotLabel } from './departureTimes';
import { raceOn } from './race';

/** The criteria by which departures are judged. */
export interface Judging {
  objective: RoutingObjective;
  isClimate: boolean;
  /** The forecast is more than a day old. */
  isOld: boolean;
  /** The sailor's own warning limits. */
  limits: AlertThresholds;
}

type FoundPassage = Pick<
  IsochroneResult,
  'optimizedRoute' | 'isPartialRoute' | 'partialShortfallNm' | 'weatherTruncated' | 'isBarred'
>;

/** Outcome of the route search for one departure time; null if there is no weather for it. */
export type SearchOutcome = FoundPassage | null | 'failed';

/**
 * Judges a departure: GO, CAUTION or WAIT, with the main reason. A passage that is blocked or has hours without known wind
 * scores 0: its figures cover only a part of it and would look fast and calm.
 */
export function judgedDeparture(
  outcome: SearchOutcome,
  departure: number,
  judging: Judging,
): IsochroneDepartureWindow {
  const { objective, isClimate, limits } = judging;
  const departureTime = new Date(departure);
  const window = { departureTime, label: formatUtcSlotLabel(departureTime), rank: 0 };
  const waitVerdict = (reason: WindowReason, route: RoutedRoute | null = null) =>
    ({ ...window, route, score: 0, verdict: 'WAIT', reason }) as const;
  if (outcome === 'failed') return waitVerdict('failed');
  if (!outcome) return waitVerdict('noWeather');
  const { optimizedRoute: route, isPartialRoute, weatherTruncated, isBarred } = outcome;
  if (route.points.length < 2)
    return waitVerdict(route.maxWind === 0 ? 'noWeather' : isClimate ? 'climateRough' : 'noStart');
  if (isPartialRoute && (!weatherTruncated || isBarred)) return waitVerdict('partial', route);
  if (route.windUnknownHours) return waitVerdict('windUnknown', route);

  const { maxWind, maxWave, safetyScore } = route;
  const share = isPartialRoute ? coveredShare(outcome) : 1;
  const race = raceOn(route); // a tidal race
  const judged = {
    ...window,
    route,
    score: windowScore(route, share, objective),
    ...(isPartialRoute && { coveredShare: share }),
    ...(race && { race }),
  };
  const verdict = departureVerdict(safetyScore, maxWind, maxWave, isClimate);
  const rough = isClimate ? 'climateRough' : 'rough';
  if (verdict === 'WAIT') return { ...judged, verdict, reason: rough };
  if (verdict !== 'GO' || isDangerous(route, limits))
    return { ...judged, verdict: 'CAUTION', reason: race ? 'race' : rough };
  const reason = reasonAgainstGo(outcome, judging);
  return reason ? { ...judged, verdict: 'CAUTION', reason } : { ...judged, verdict };
}

/**
 * Share of the way that the forecast covers. It lowers the score: a later departure has less forecast, and must not
 * look better.
 */
function coveredShare({ optimizedRoute, partialShortfallNm = 0 }: FoundPassage) {
  const { totalDistanceNm } = optimizedRoute;
  return totalDistanceNm / Math.max(1, totalDistanceNm + partialShortfallNm);
}

/** A reason against a GO, and whether it applies. */
type PossibleReason = readonly [reason: WindowReason, applies: boolean];

/** Returns the first reason that applies. */
export const firstReason = (reasons: readonly PossibleReason[]): WindowReason | undefined =>
  reasons.find(([, applies]) => applies)?.[0];

/** The main reason for CAUTION on a passage whose wind and waves would allow a GO; undefined if there is none. */
function reasonAgainstGo(
  { optimizedRoute: route, isPartialRoute = false }: FoundPassage,
  { isClimate, isOld, limits }: Judging,
): WindowReason | undefined {
  return firstReason([
    ['deepLow', meetsDeepLow(route, limits)],
    ['race', raceOn(route) !== null],
    ['waits', waitsOf(route).length > 0],
    ['weatherEnds', isPartialRoute],
    ['climateOnly', isClimate],
    ['roughAfter', Boolean(route.roughAfterHours)],
    ['oldWeather', isOld],
    ['seaUnknown', Boolean(route.seaUnknownHours)],
    ['gustUnknown', Boolean(route.gustUnknownHours)],
    ['streamUnknown', dependsOnUnknownStreams(route)],
  ]);
}

const isDangerous = ({ maxWind, maxGust, maxWave }: RoutedRoute, limits: AlertThresholds) =>
  reachedLimits({ windKn: maxWind, gustKn: maxGust, wavesM: maxWave }, limits).some(
    ({ signal }) => signal === 'danger',
  );

/** Whether the pressure falls below the sailor's limit. In the calm centre of a low nothing else shows the danger. */
const meetsDeepLow = ({ lowestPressure }: RoutedRoute, limits: AlertThresholds) =>
  reachedLimits({ pressureHpa: lowestPressure }, limits).some(({ signal }) => signal === 'danger');

/**
 * Turns a GO into CAUTION if it no longer holds: the forecast is old, the ensemble disagrees, or boat, route or limits
 * changed.
 */
export function rejudged<Window extends DepartureWithEnsemble>(
  window: Window,
  { isOld, limits, isChanged = false }: Pick<Judging, 'isOld' | 'limits'> & { isChanged?: boolean },
): Window {
  if (window.verdict !== 'GO' || !window.route) return window;
  const reason = firstReason([
    ['changed', isChanged],
    ['rough', isDangerous(window.route, limits)],
    ['deepLow', meetsDeepLow(window.route, limits)],
    ['waits', waitsOf(window.route).length > 0],
    ['unsure', confidenceIn(window) === 'low'],
    ['oldWeather', isOld],
  ]);
  return reason ? { ...window, verdict: 'CAUTION', reason } : window;
}
