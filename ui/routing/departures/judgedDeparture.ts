import { HOUR_MS } from '../../../common/utcTime';
import { formatDate, formatShortDay } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import type { AlertThresholds } from '../../weather/alertThresholds';
import { passedLimits } from '../../weather/passedLimits';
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

/** The shares of time, safety and comfort. */
const BALANCED = [0.4, 0.3, 0.3] as const;
const SHARES: Partial<Record<RoutingObjective, readonly [number, number, number]>> = {
  fastest: [0.7, 0.2, 0.1],
  safest: [0.2, 0.5, 0.3],
  comfortable: [0.2, 0.3, 0.5],
};

type Figures = Pick<RoutedRoute, 'totalTimeHours' | 'safetyScore' | 'comfortScore'>;

export function departureScore(route: Figures, objective: RoutingObjective): number {
  const [time, safety, comfort] = SHARES[objective] ?? BALANCED;
  const timePoints = Math.max(0, 100 - 0.5 * route.totalTimeHours);
  return time * timePoints + safety * route.safetyScore + comfort * route.comfortScore;
}

export function formatUtcSlotLabel(date: Date): string {
  const day = formatDate(date.getTime(), {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    timeZone: 'UTC',
  });
  return `${day} ${date.toISOString().slice(11, 16)} UTC`;
}

/** "Sat 02:10", below a heading that names UTC; "8 Jan 20:03" where the weekday could be taken for another week's. */
export function utcEtaLabel(departure: Date, hours: number): string {
  const arrival = new Date(departure.getTime() + hours * HOUR_MS);
  const day =
    hours < 6 * 24
      ? formatDate(arrival.getTime(), { weekday: 'short', timeZone: 'UTC' })
      : formatShortDay(arrival.getTime());
  return `${day} ${arrival.toISOString().slice(11, 16)}`;
}

export interface Judging {
  objective: RoutingObjective;
  isClimate: boolean;
  /** The forecast is more than a day old. */
  isOld: boolean;
  /** The sailor's own. */
  limits: AlertThresholds;
}

/** The score of a departure, or of the part of it that the forecast covers. */
export function windowScore(route: Figures, share: number, objective: RoutingObjective): number {
  const whole = { ...route, totalTimeHours: route.totalTimeHours / share };
  return share && share * departureScore(whole, objective);
}

/** What the search found for a departure; null when there is no weather for it. */
export type SearchOutcome =
  | Pick<
      IsochroneResult,
      'optimizedRoute' | 'isPartialRoute' | 'partialShortfallNm' | 'weatherTruncated' | 'isBarred'
    >
  | null
  | 'failed';

/**
 * The share of the way that the forecast covers, when it ends before the arrival. Whoever leaves later is known for less
 * of it, and that must not look better.
 */
function coveredShare({
  optimizedRoute,
  partialShortfallNm = 0,
}: NonNullable<Exclude<SearchOutcome, 'failed'>>) {
  const { totalDistanceNm } = optimizedRoute;
  return totalDistanceNm / Math.max(1, totalDistanceNm + partialShortfallNm);
}

const isDangerous = ({ maxWind, maxGust, maxWave }: RoutedRoute, limits: AlertThresholds) =>
  passedLimits({ windKn: maxWind, gustKn: maxGust, wavesM: maxWave }, limits).some(
    ({ signal }) => signal === 'danger',
  );

/** Where it is still calm in the middle of a storm's low, the pressure alone tells the danger. */
const meetsDeepLow = ({ lowestPressure }: RoutedRoute, limits: AlertThresholds) =>
  passedLimits({ pressureHpa: lowestPressure }, limits).some(({ signal }) => signal === 'danger');

/** Where nothing is known but that the way is barred, a passage looks fast and calm, so it has no score. */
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

/** A departure that may have been sailed through an ensemble, too. */
export interface SailedDeparture extends IsochroneDepartureWindow {
  /** Null when the boat arrives in none of its members, or when one of low confidence was cleared. */
  ensemble?: EnsembleBundle | null;
}

/** The departures of a run. Its ensemble sailed the first; who leaves before that one arrives sails in weather as unsure. */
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

export const confidenceIn = ({ ensemble }: Pick<SailedDeparture, 'ensemble'>): Confidence | undefined =>
  ensemble === null ? 'low' : ensemble?.spread.confidence;

/** A GO holds only for the same passage, while its forecast is new, its ensemble agrees, and the sailor wants no less wind. */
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

/** What the score of a departure doesn't know, so that it ranks behind one whose score knows all. */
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
 * The best first: each GO, then who sails in known weather, who would meet what the score doesn't know, who has to wait
 * at sea, who isn't known to arrive, and whose ensemble disagrees. Who should wait stands last, however fast the passage.
 * An unknown sea scores as a flat one, a tidal race makes the passage fast that breaks in a sea, and a gale that follows
 * the arrival isn't in the score at all.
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

/**
 * Why a departure is no GO and ranks where it does, and what its judgement is about when that isn't all of the way; empty
 * for a GO.
 */
export function reasonText(window: Judged, t: TextLookup): string {
  const { reason, route, coveredShare } = window;
  const reasons = new Set([...(reason ? [reason] : []), ...doubtsOf(window)]);
  const race = raceIn(window);
  // Plans of earlier versions don't tell how strong it is.
  const textOf = (each: Exclude<WindowReason, 'waits'>) =>
    texts[each === 'race' && !race ? 'someRace' : each];
  if (coveredShare !== undefined) reasons.delete('weatherEnds');
  return [
    ...(coveredShare === undefined ? [] : [t(texts.partOnly, { percent: Math.floor(100 * coveredShare) })]),
    ...[...reasons].flatMap((each) => (each === 'waits' ? [] : t(textOf(each), { ...race }))),
    // Each tells its place and time.
    ...(route ? waitsOf(route) : []).map((wait) => waitText(wait, t)),
  ].join(' · ');
}

/** Null when the boat isn't known to arrive. */
export const arrivalOf = ({ route, score, coveredShare, departureTime }: IsochroneDepartureWindow) =>
  route && score > 0 && coveredShare === undefined
    ? departureTime.getTime() + route.totalTimeHours * HOUR_MS
    : null;

/** Who is still casting off an hour later leaves in the same weather. */
export const hasPassed = ({ departureTime }: Pick<IsochroneDepartureWindow, 'departureTime'>, now: number) =>
  departureTime.getTime() <= now - HOUR_MS;

/** The first that can still be taken, unless it should wait. */
export const bestDeparture = <Window extends IsochroneDepartureWindow>(
  ranked: readonly Window[],
  now: number,
): Window | undefined => ranked.find((window) => window.verdict !== 'WAIT' && !hasPassed(window, now));
