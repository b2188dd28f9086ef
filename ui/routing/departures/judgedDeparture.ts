import { type AlertThresholds, limitsAt } from '../../weather/alertThresholds';
import { type CycloneAdvisories, cycloneRiskOn, isTooNear } from '../../weather/cyclones/cycloneAdvisories';
import { reachedLimits } from '../../weather/reachedLimits';
import {
  dependsOnUnknownStreams,
  type IsochroneDepartureWindow,
  type IsochroneResult,
  type RoutedRoute,
  trackOf,
  type WindowReason,
} from '../isochroneResult';
import type { Moment } from '../router/hourlyMoments';
import type { RoutingObjective } from '../scores';
import { departureVerdict } from '../verdicts';
import { waitsOf } from '../waits';
import { confidenceIn, type DepartureWithEnsemble } from './departureConfidence';
import { windowScore } from './departureScore';
import { formatUtcSlotLabel } from './departureTimes';
import { dangersOf } from './rankedDepartures';

/** The criteria by which departures are judged. */
export interface Judging {
  objective: RoutingObjective;
  isClimate: boolean;
  /** The forecast is more than a day old. */
  isOld: boolean;
  /** The sailor's own warning limits. */
  limits: AlertThresholds;
  cyclones: CycloneAdvisories;
  nowMs: number;
}

/** A passage that was found or simulated, complete or up to the end of the forecast. */
export type FoundPassage = Pick<
  IsochroneResult,
  'optimizedRoute' | 'isPartialRoute' | 'partialShortfallNm' | 'weatherTruncated' | 'isBarred' | 'lacksWind'
> & {
  /** The whole way, if the route ends with the forecast. */
  way?: readonly Moment[];
  /** Whether the forecast ends before the boat reaches a gale that may last until she is there. The figures include it. */
  isGaleAhead?: boolean;
};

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
  const { objective, isClimate, limits, cyclones, nowMs } = judging;
  const departureTime = new Date(departure);
  const window = { departureTime, label: formatUtcSlotLabel(departureTime), rank: 0 };
  const waitVerdict = (reason: WindowReason, route: RoutedRoute | null = null) =>
    ({ ...window, route, score: 0, verdict: 'WAIT', reason }) as const;
  if (outcome === 'failed') return waitVerdict('failed');
  if (!outcome) return waitVerdict('noWeather');
  const { optimizedRoute: route, isPartialRoute, weatherTruncated, isBarred, lacksWind } = outcome;
  if (route.points.length < 2)
    return waitVerdict(route.maxWind === 0 ? 'noWeather' : isClimate ? 'climateRough' : 'noStart');
  const cyclone = cycloneRiskOn(outcome.way ?? trackOf(route), cyclones, nowMs) ?? undefined;
  if (route.windUnknownHours || lacksWind) return { ...waitVerdict('windUnknown', route), cyclone };
  if (isPartialRoute && (!weatherTruncated || isBarred)) return { ...waitVerdict('partial', route), cyclone };

  const { maxWind, maxWave, safetyScore } = route;
  const share = isPartialRoute ? coveredShare(outcome) : 1;
  const judged = {
    ...window,
    route,
    score: windowScore(route, share, objective),
    ...(isPartialRoute && { coveredShare: share }),
    cyclone,
  };
  const verdict = outcome.isGaleAhead ? 'WAIT' : departureVerdict(safetyScore, maxWind, maxWave, isClimate);
  const rough = isClimate ? 'climateRough' : 'rough';
  if (verdict !== 'WAIT' && isTooNear(cyclone)) return { ...judged, verdict: 'WAIT', reason: 'cyclone' };
  if (verdict !== 'GO') return { ...judged, verdict, reason: rough };
  if (isDangerous(route, limits) || route.hoursBeyondLimits)
    return { ...judged, verdict: 'CAUTION', reason: rough };
  const reason = reasonAgainstGo(outcome, dangersOf(judged), judging);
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
  dangers: readonly WindowReason[],
  { isClimate, isOld, limits }: Judging,
): WindowReason | undefined {
  return firstReason([
    ['deepLow', meetsDeepLow(route, limits)],
    ...dangers.map((danger) => [danger, true] as const),
    ['waits', waitsOf(route).length > 0],
    ['climateOnly', isClimate],
    ['roughAfter', Boolean(route.roughAfterHours)],
    ['oldWeather', isOld],
    ['seaUnknown', Boolean(route.seaUnknownHours)],
    ['weatherEnds', isPartialRoute],
    ['gustUnknown', Boolean(route.gustUnknownHours)],
    ['pressureUnknown', Boolean(route.isPressureUnknown)],
    ['streamUnknown', dependsOnUnknownStreams(route)],
  ]);
}

const isDangerous = ({ maxWind, maxGust, maxWave }: RoutedRoute, limits: AlertThresholds) =>
  reachedLimits({ windKn: maxWind, gustKn: maxGust, wavesM: maxWave }, limits).some(
    ({ signal }) => signal === 'danger',
  );

/** Whether the pressure falls below the sailor's limit. In the calm centre of a low nothing else shows the danger. */
const meetsDeepLow = ({ lowestPressure, points }: RoutedRoute, limits: AlertThresholds) => {
  const nearestToEquator = points.reduce((least, { lat }) => Math.min(least, Math.abs(lat)), 90);
  return reachedLimits({ pressureHpa: lowestPressure }, limitsAt(limits, nearestToEquator)).some(
    ({ signal }) => signal === 'danger',
  );
};

/**
 * Judges a departure again. A gale or cyclone that is known by now makes it a WAIT. A GO becomes CAUTION if it no longer holds: the
 * weather is worse, the forecast is old, a cyclone has come, the ensemble disagrees, or boat, route or limits changed.
 */
export function rejudged<Window extends DepartureWithEnsemble>(
  window: Window,
  {
    isClimate,
    isOld,
    limits,
    cyclones,
    nowMs,
    isChanged = false,
  }: Omit<Judging, 'objective'> & { isChanged?: boolean },
): Window {
  const { route } = window;
  if (window.verdict === 'WAIT' || !route) return window;
  const verdict = departureVerdict(route.safetyScore, route.maxWind, route.maxWave, isClimate);
  if (verdict === 'WAIT') return { ...window, verdict, reason: isClimate ? 'climateRough' : 'rough' };
  const cyclone = cycloneRiskOn(trackOf(route), cyclones, nowMs);
  if (cyclone && isTooNear(cyclone)) return { ...window, verdict: 'WAIT', reason: cyclone.reason, cyclone };
  if (window.verdict !== 'GO') return cyclone ? { ...window, cyclone } : window;
  if (cyclone) return { ...window, verdict: 'CAUTION', reason: cyclone.reason, cyclone };
  const reason = firstReason([
    ['changed', isChanged],
    ['rough', verdict !== 'GO' || isDangerous(route, limits)],
    ['deepLow', meetsDeepLow(route, limits)],
    ...dangersOf(window).map((danger) => [danger, true] as const),
    ['waits', waitsOf(route).length > 0],
    ['unsure', confidenceIn(window) === 'low'],
    ['oldWeather', isOld],
  ]);
  return reason ? { ...window, verdict: 'CAUTION', reason } : window;
}
