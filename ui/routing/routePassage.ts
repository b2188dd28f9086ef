import { haversineNm, type LatLng, pathLengthNm } from '../../common/sphere';
import { HOUR_MS } from '../../common/utcTime';
import { formatNumber } from '../core/i18n/format';
import { contentLanguage } from '../core/i18n/language';
import { type Text, textsIn, type Values } from '../core/i18n/texts';
import { readSetting, SETTINGS_STORAGE_KEYS, typedNumber } from '../core/settings/settings';
import { ensureLandLoaded } from '../geo/land/loadLand';
import { findWaysRoundLand } from '../geo/ways/routeAroundLand';
import { useAlertThresholds } from '../weather/alertThresholds';
import type { GribFile } from '../weather/grib/decode/gribFile';
import { activeBarriers, type RoutingBarrier } from './barriers/barriers';
import { computeDepartureWindows, type Judging } from './departures/departureWindows';
import { type IsochroneConfig, MOTORING_FLOOR_KTS, type SafetyLimits } from './isochroneConfig';
import { type IsochroneResult, type ParetoEntry, type RoutedRoute, withVariant } from './isochroneResult';
import { computeParetoFront } from './pareto';
import { type PassageWeather, passageWeather } from './passageWeather';
import type { Polar } from './polar/polar';
import type { PassageTask } from './router/computePassage';
import { computeIsochroneInWorker } from './router/isochroneWorkerPool';
import { isTooRough } from './router/sailing';
import { seaNotices, weatherNotices } from './routingNotices';
import type { RoutingObjective } from './scores';
import { isochrone as texts } from './texts';

/** A passage longer than this is weighed in fewer trade-offs and departures. */
const LONG_HOURS = 120;
const LONG_COUNT = 3;
const LONG_SLOTS = 4;
const DEFAULT_KEEL_M = 1.8;

/** A number that the sailor typed into the settings. */
const typed = (key: (typeof SETTINGS_STORAGE_KEYS)['keelDepth' | 'fuelLph'], fallback: number) =>
  typedNumber(readSetting(key, '')) ?? fallback;

/** Ends a run with a text for the sailor. */
class Stopped extends Error {
  constructor(text: Text, values?: Values) {
    super(textsIn(contentLanguage())(text, values));
  }
}

/** For each leg the ways by water, without the harbours at their ends. */
async function waysOf(
  waypoints: readonly LatLng[],
  barriers: readonly RoutingBarrier[],
  arrivalThresholdNm: number,
): Promise<LatLng[][][]> {
  const [first, last] = [waypoints[0] as LatLng, waypoints.at(-1) as LatLng];
  const isRoundTrip = haversineNm(first.lat, first.lng, last.lat, last.lng) <= arrivalThresholdNm;
  const stops = isRoundTrip ? waypoints : [first, last];
  const options = { keepOut: barriers.map(({ points }) => points), bothSides: true };
  const legs: LatLng[][][] = [];
  for (const [i, to] of stops.slice(1).entries()) {
    const from = stops[i] as LatLng;
    if (from.lat === to.lat && from.lng === to.lng) continue;
    const ways = await findWaysRoundLand(
      { lat: from.lat, lng: from.lng },
      { lat: to.lat, lng: to.lng },
      options,
    );
    if (ways.length === 0) throw new Stopped(texts.noWay);
    legs.push(
      ways.map(({ points, fromHarbour, toHarbour }) =>
        points.slice(fromHarbour ? 1 : 0, toHarbour ? -1 : undefined),
      ),
    );
  }
  if (legs.length === 0) throw new Stopped(texts.onePlace);
  return legs;
}

export interface WantedPassage {
  waypoints: readonly LatLng[];
  polar: Polar;
  gribFile: GribFile | null;
  config: IsochroneConfig;
  /** Epoch milliseconds. */
  now: number;
  /** The weather is known for who leaves so late, too. */
  lastDeparture?: number;
}

/** The ways that may be sailed and the weather on them: all that a search needs. */
export interface PreparedPassage {
  task: PassageTask;
  weather: PassageWeather;
  /** The first and the last waypoint. */
  ends: [LatLng, LatLng];
}

/** Throws with a text for the sailor when there is no way or no weather. */
export async function preparePassage(
  { waypoints, polar, gribFile, config, now, lastDeparture }: WantedPassage,
  signal: AbortSignal,
  onProgress: (percent: number, isWaiting: boolean) => void,
): Promise<PreparedPassage> {
  await ensureLandLoaded();
  const barriers = activeBarriers();
  const legs = await waysOf(waypoints, barriers, config.arrivalThresholdNm);
  signal.throwIfAborted();
  const distanceNm = legs.reduce((nm, [way = []]) => nm + pathLengthNm(way), 0);
  const departure = config.departureTime.getTime();
  const laterHours = ((lastDeparture ?? departure) - departure) / HOUR_MS;
  const hours = laterHours + distanceNm / MOTORING_FLOOR_KTS;
  const weather = await passageWeather(
    { around: legs.flat(2), gribFile, departure, hours, now },
    signal,
    ({ done, total, waitsUntilMs }) => {
      if (!signal.aborted) onProgress((100 * done) / total, waitsUntilMs !== undefined);
    },
  );
  signal.throwIfAborted();
  if (!weather.grid.series.windSpeed) throw new Stopped(texts.noWind);
  const task: PassageTask = {
    legs,
    polar,
    config,
    barriers,
    keelDepthM: typed(SETTINGS_STORAGE_KEYS.keelDepth, DEFAULT_KEEL_M),
    fuelLph: typed(SETTINGS_STORAGE_KEYS.fuelLph, 0),
    now,
  };
  return { task, weather, ends: [waypoints[0] as LatLng, waypoints.at(-1) as LatLng] };
}

/** What other departures are searched with, so that the same departure takes the same time everywhere. */
export const shownWeights = ({ paretoFront, selectedParetoIndex }: IsochroneResult) =>
  paretoFront[selectedParetoIndex]?.weights;

export const judgingIn = ({ source }: PassageWeather, { objective }: IsochroneConfig): Judging => ({
  objective,
  isClimate: source === 'climatology',
  limits: useAlertThresholds.getState().thresholds,
});

/** Why nobody gets away from the start. */
function noStart({ maxWind, maxGust, maxWave }: RoutedRoute, limits: SafetyLimits): Stopped {
  const [wind, waves] = [{ speed: maxWind, gust: maxGust }, { height: maxWave }];
  if (!isTooRough({ wind, waves }, limits)) return new Stopped(texts.noWindAtStart);
  const values = { wind: Math.round(maxWind), gust: Math.round(maxGust), wave: formatNumber(maxWave, 1) };
  return new Stopped(maxGust > maxWind ? texts.noStartGusts : texts.noStart, values);
}

export interface SearchOptions {
  signal: AbortSignal;
  onProgress(percent: number): void;
  /** The passage is known; then again with its trade-offs. */
  onRoute(result: IsochroneResult): void;
  /** The departures searched so far, the best first. */
  onDepartures(found: Pick<IsochroneResult, 'departureWindows' | 'windowsParetoIndex'>): void;
}

/** How far the whole work is after the search and after the trade-offs; other departures have the rest. */
const SEARCH_PERCENT = 35;
const PARETO_PERCENT = 65;

/**
 * The best passage, its trade-offs and the next departures, each told as it is found. Throws with a text for the sailor
 * when nobody gets away.
 */
export async function searchPassage(
  { task, weather, ends }: PreparedPassage,
  { signal, onProgress, onRoute, onDepartures }: SearchOptions,
): Promise<void> {
  const { config } = task;
  const routed = await computeIsochroneInWorker(task, weather.grid, {
    signal,
    onProgress: (step, total) => onProgress((SEARCH_PERCENT * step) / total),
  });
  signal.throwIfAborted();
  const { timeRange } = weather.grid;
  if (!routed) {
    const hasEnded = timeRange && timeRange.endMs <= config.departureTime.getTime();
    throw new Stopped(hasEnded ? texts.noWeather : texts.noWindAtStart);
  }
  const { optimizedRoute: route } = routed;
  if (route.points.length < 2) throw noStart(route, config.safetyLimits);
  const notices = [...weatherNotices(weather), ...seaNotices(weather, route)];
  const base: IsochroneResult = { ...routed, ends, notices };
  onRoute(base);
  const progressFrom = (from: number, to: number) => (done: number, total: number) => {
    if (!signal.aborted) onProgress(from + ((to - from) * done) / total);
  };
  const isLong = route.totalTimeHours > LONG_HOURS;
  const pareto = base.isPartialRoute
    ? null
    : await computeParetoFront(task, weather.grid, base, {
        signal,
        count: isLong ? LONG_COUNT : undefined,
        onProgress: progressFrom(SEARCH_PERCENT, PARETO_PERCENT),
      });
  signal.throwIfAborted();
  const result = pareto ? withBestVariant(base, pareto) : base;
  if (pareto) onRoute(result);
  onRoute(result);
  const weights = shownWeights(result) ?? task.weights;
  await computeDepartureWindows({ ...task, weights }, weather.grid, result, {
    ...judgingIn(weather, config),
    signal,
    slots: isLong ? LONG_SLOTS : undefined,
    onWindows(departureWindows, total) {
      onDepartures({ departureWindows, windowsParetoIndex: result.selectedParetoIndex });
      progressFrom(PARETO_PERCENT, 100)(departureWindows.length, total);
    },
  });
  signal.throwIfAborted();
}

/**
 * Who wants a balanced passage gets the best compromise, and who wants the fastest gets it, whatever weights found it;
 * who asked for more of another thing gets the route made for that.
 */
function withBestVariant(
  base: IsochroneResult,
  { paretoFront, kneeIndex }: { paretoFront: ParetoEntry[]; kneeIndex: number },
): IsochroneResult {
  const own = paretoFront.findIndex((entry) => entry.route === base.optimizedRoute);
  const chosen: Partial<Record<RoutingObjective, number>> = { balanced: kneeIndex, fastest: 0 };
  return withVariant({ ...base, paretoFront }, chosen[base.config.objective] ?? own);
}
