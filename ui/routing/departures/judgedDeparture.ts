import { HOUR_MS } from '../../../common/utcTime';
import { formatDate, formatShortDay } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import type { AlertThresholds } from '../../weather/alertThresholds';
import { reachedLimits } from '../../weather/reachedLimits';
import type { Confidence, EnsembleBundle } from '../ensemble/ensembleBundle';
import {
  type IsochroneDepartureWindow,
  type IsochroneResult,
  owesTimeToUnknownStream,
  type RoutedRoute,
  type WindowReason,
} from '../isochroneResult';
import type { RoutingObjective } from '../scores';
import { departures as texts } from '../texts';
import { departureVerdict } from '../verdicts';
import { waitsOf } from '../waits';
import { waitText } from '../waitText';
import { raceOn } from './race';

/** Weights of time, safety and comfort in a departure's score. */
const BALANCED_WEIGHTS = [0.4, 0.3, 0.3] as const;
const WEIGHTS: Partial<Record<RoutingObjective, readonly [number, number, number]>> = {
  fastest: [0.7, 0.2, 0.1],
  safest: [0.2, 0.5, 0.3],
  comfortable: [0.2, 0.3, 0.5],
};

type Figures = Pick<RoutedRoute, 'totalTimeHours' | 'safetyScore' | 'comfortScore'>;

/** Score of a passage for an objective, 0 to 100. */
export function departureScore(route: Figures, objective: RoutingObjective): number {
  const [time, safety, comfort] = WEIGHTS[objective] ?? BALANCED_WEIGHTS;
  const timePoints = Math.max(0, 100 - 0.5 * route.totalTimeHours);
  return time * timePoints + safety * route.safetyScore + comfort * route.comfortScore;
}

/** "Sun 5 Jan 06:00 UTC" */
export function formatUtcSlotLabel(date: Date): string {
  const day = formatDate(date.getTime(), {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    timeZone: 'UTC',
  });
  return `${day} ${date.toISOString().slice(11, 16)} UTC`;
}

/**
 * "Sat 02:10", or "8 Jan 20:03" after six days, when the weekday would be ambiguous. To be used below a heading that
 * names UTC.
 */
export function utcEtaLabel(departure: Date, hours: number): string {
  const arrival = new Date(departure.getTime() + hours * HOUR_MS);
  const day =
    hours < 6 * 24
      ? formatDate(arrival.getTime(), { weekday: 'short', timeZone: 'UTC' })
      : formatShortDay(arrival.getTime());
  return `${day} ${arrival.toISOString().slice(11, 16)}`;
}

/** The criteria by which departures are judged. */
export interface Judging {
  objective: RoutingObjective;
  isClimate: boolean;
  /** The forecast is more than a day old. */
  isOld: boolean;
  /** The sailor's own warning limits. */
  limits: AlertThresholds;
}

/** Score of a departure; reduced if the forecast covers only a share of the way. */
export function windowScore(route: Figures, share: number, objective: RoutingObjective): number {
  const wholeRoute = { ...route, totalTimeHours: route.totalTimeHours / share };
  return share && share * departureScore(wholeRoute, objective);
}

/** Outcome of the search for a departure; null if there is no weather for it. */
export type SearchOutcome =
  | Pick<
      IsochroneResult,
      'optimizedRoute' | 'isPartialRoute' | 'partialShortfallNm' | 'weatherTruncated' | 'isBarred'
    >
  | null
  | 'failed';

/**
 * Share of the way that the forecast covers. It lowers the score: a later departure has less forecast, and must not
 * look better.
 */
function coveredShare({
  optimizedRoute,
  partialShortfallNm = 0,
}: NonNullable<Exclude<SearchOutcome, 'failed'>>) {
  const { totalDistanceNm } = optimizedRoute;
  return totalDistanceNm / Math.max(1, totalDistanceNm + partialShortfallNm);
}

const isDangerous = ({ maxWind, maxGust, maxWave }: RoutedRoute, limits: AlertThresholds) =>
  reachedLimits({ windKn: maxWind, gustKn: maxGust, wavesM: maxWave }, limits).some(
    ({ signal }) => signal === 'danger',
  );

/** Whether the pressure falls below the sailor's limit. In the calm centre of a low nothing else shows the danger. */
const meetsDeepLow = ({ lowestPressure }: RoutedRoute, limits: AlertThresholds) =>
  reachedLimits({ pressureHpa: lowestPressure }, limits).some(({ signal }) => signal === 'danger');

/**
 * Judges a departure: GO, CAUTION or WAIT, with the main reason. A passage that is blocked or has hours without known wind
 * scores 0: its figures cover only a part of it and would look fast and calm.
 */
export function judgedDeparture(
  outcome: SearchOutcome,
  departure: number,
  { objective, isClimate, isOld, limits }: Judging,
): IsochroneDepartureWindow {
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
  const race = raceOn(route);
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
  const doubts: [WindowReason, unknown][] = [
    ['deepLow', meetsDeepLow(route, limits)],
    ['race', race],
    ['waits', waitsOf(route).length > 0],
    ['weatherEnds', isPartialRoute],
    ['climateOnly', isClimate],
    ['roughAfter', route.roughAfterHours],
    ['oldWeather', isOld],
    ['seaUnknown', route.seaUnknownHours],
    ['gustUnknown', route.gustUnknownHours],
    ['streamUnknown', owesTimeToUnknownStream(route)],
  ];
  const reason = doubts.find(([, holds]) => holds)?.[0];
  return reason ? { ...judged, verdict: 'CAUTION', reason } : { ...judged, verdict };
}

/** A departure with the result of its ensemble routing. */
export interface SailedDeparture extends IsochroneDepartureWindow {
  /** Null if the boat arrives in no member, or if an ensemble of low confidence was deleted. */
  ensemble?: EnsembleBundle | null;
}

/**
 * Adds the ensemble of a run to its departures. It was computed for the first one. If it has low confidence, it also
 * counts for departures before that passage's arrival, because they meet the same uncertain weather.
 */
export function sailedDepartures<Window extends SailedDeparture>(
  { windowsParetoIndex, ensemble: ensembleOfRun, unsureParetoIndex, config, optimizedRoute }: IsochroneResult,
  windows: readonly Window[],
): Window[] {
  const isUnsure = unsureParetoIndex !== undefined && unsureParetoIndex === windowsParetoIndex;
  const ensemble =
    ensembleOfRun?.paretoIndex === windowsParetoIndex ? ensembleOfRun : isUnsure ? null : undefined;
  if (ensemble === undefined) return [...windows];
  const departure = config.departureTime.getTime();
  const unsureUntil =
    confidenceIn({ ensemble }) === 'low' ? departure + optimizedRoute.totalTimeHours * HOUR_MS : departure;
  return windows.map((window) =>
    window.ensemble === undefined && window.departureTime.getTime() <= unsureUntil
      ? { ...window, ensemble }
      : window,
  );
}

/** Confidence of a departure's ensemble; undefined without one. */
export const confidenceIn = ({ ensemble }: Pick<SailedDeparture, 'ensemble'>): Confidence | undefined =>
  ensemble === null ? 'low' : ensemble?.spread.confidence;

/**
 * Turns a GO into CAUTION if it no longer holds: the forecast is old, the ensemble disagrees, or boat, route or limits
 * changed.
 */
export function rejudged<Window extends SailedDeparture>(
  window: Window,
  { isOld, limits, isChanged = false }: Pick<Judging, 'isOld' | 'limits'> & { isChanged?: boolean },
): Window {
  if (window.verdict !== 'GO' || !window.route) return window;
  const doubts: [WindowReason, boolean][] = [
    ['changed', isChanged],
    ['rough', isDangerous(window.route, limits)],
    ['deepLow', meetsDeepLow(window.route, limits)],
    ['waits', waitsOf(window.route).length > 0],
    ['unsure', confidenceIn(window) === 'low'],
    ['oldWeather', isOld],
  ];
  const reason = doubts.find(([, holds]) => holds)?.[0];
  return reason ? { ...window, verdict: 'CAUTION', reason } : window;
}

type Judged = Pick<IsochroneDepartureWindow, 'verdict' | 'reason' | 'route' | 'coveredShare' | 'race'>;

const raceIn = ({ race, route }: Judged) => race ?? raceOn(route);

/** Risks that the score doesn't include. A departure with such a risk ranks behind those without. */
function doubtsOf(window: Judged): WindowReason[] {
  const { route } = window;
  if (!route || window.verdict === 'WAIT') return [];
  const doubts: [WindowReason, unknown][] = [
    ['race', window.reason === 'race' || raceIn(window)],
    ['roughAfter', route.roughAfterHours],
    ['seaUnknown', route.seaUnknownHours],
    ['streamUnknown', owesTimeToUnknownStream(route)],
  ];
  return doubts.flatMap(([doubt, holds]) => (holds ? [doubt] : []));
}

/**
 * Sorts departures, the best first, by tier and then by score: GO, CAUTION, risks that the score doesn't contain, waits
 * at sea, a forecast that ends before the arrival, a disagreeing ensemble, WAIT. The score alone would mislead: an
 * unknown sea counts as a flat one, a tidal race makes a passage fast, and a gale after the arrival isn't in it.
 */
export function rankedDepartures<Window extends IsochroneDepartureWindow>(
  windows: readonly Window[],
): Window[] {
  const tier = (window: Window) => {
    if (window.verdict === 'WAIT') return 6;
    if (window.reason === 'unsure') return 5;
    if (window.coveredShare !== undefined) return 4;
    if (window.route && waitsOf(window.route).length > 0) return 3;
    if (doubtsOf(window).length > 0) return 2;
    return window.verdict === 'GO' ? 0 : 1;
  };
  return [...windows]
    .sort(
      (a, b) =>
        tier(a) - tier(b) || b.score - a.score || a.departureTime.getTime() - b.departureTime.getTime(),
    )
    .map((window, i) => ({ ...window, rank: i + 1 }));
}

/** Explains a verdict and rank: the reasons against a GO, and the share of the way that was judged. Empty for a GO. */
export function reasonText(window: Judged, t: TextLookup): string {
  const { reason, route, coveredShare } = window;
  const reasons = new Set([...(reason ? [reason] : []), ...doubtsOf(window)]);
  const race = raceIn(window);
  // Plans of earlier versions have no figures for the race.
  const textOf = (key: Exclude<WindowReason, 'waits'>) => texts[key === 'race' && !race ? 'someRace' : key];
  if (coveredShare !== undefined) reasons.delete('weatherEnds');
  return [
    ...(coveredShare === undefined ? [] : [t(texts.partOnly, { percent: Math.floor(100 * coveredShare) })]),
    ...[...reasons].flatMap((key) => (key === 'waits' ? [] : t(textOf(key), { ...race }))),
    // Waits are listed one by one, with place and time.
    ...(route ? waitsOf(route) : []).map((wait) => waitText(wait, t)),
  ].join(' · ');
}

/** Arrival in epoch milliseconds; null if it is unknown. */
export const arrivalOf = ({ route, score, coveredShare, departureTime }: IsochroneDepartureWindow) =>
  route && score > 0 && coveredShare === undefined
    ? departureTime.getTime() + route.totalTimeHours * HOUR_MS
    : null;

/** Whether a departure is more than an hour ago. A boat that leaves up to an hour late still meets the same weather. */
export const hasPassed = ({ departureTime }: Pick<IsochroneDepartureWindow, 'departureTime'>, now: number) =>
  departureTime.getTime() <= now - HOUR_MS;

/** The best departure that is still ahead; undefined if all of them should wait. */
export const bestDeparture = <Window extends IsochroneDepartureWindow>(
  ranked: readonly Window[],
  now: number,
): Window | undefined => ranked.find((window) => window.verdict !== 'WAIT' && !hasPassed(window, now));
