import { haversineNm, type LatLng, pathLengthNm } from '../../common/sphere';
import { HOUR_MS } from '../../common/utcTime';
import { formatNumber } from '../core/i18n/format';
import { contentLanguage } from '../core/i18n/language';
import { type Text, textsIn, type Values } from '../core/i18n/texts';
import { readSetting, SETTINGS_STORAGE_KEYS, typedNumber } from '../core/settings/settings';
import { ensureLandLoaded } from '../geo/land/loadLand';
import { findWaysRoundLand, isNearOpenWater } from '../geo/ways/routeAroundLand';
import type { Way } from '../geo/ways/waysRoundLand';
import { streamsAlongWays } from '../ocean/streams/streamsAlongWays';
import type { UserWaypoint } from '../planning/routes/userRoute';
import { useAlertThresholds } from '../weather/alertThresholds';
import type { GribFile } from '../weather/grib/decode/gribFile';
import { activeBarriers, type RoutingBarrier, zoneAround } from './barriers/barriers';
import { computeDepartureWindows } from './departures/departureWindows';
import { type IsochroneConfig, MOTORING_FLOOR_KTS, type SafetyLimits } from './isochroneConfig';
import { type IsochroneResult, type ParetoEntry, type RoutedRoute, withVariant } from './isochroneResult';
import { computeParetoFront } from './pareto';
import { type PassageWeather, passageWeather, type WeatherWanted } from './passageWeather';
import type { Polar } from './polar/polar';
import type { RunOptions } from './router/computeIsochroneRoute';
import type { PassageTask } from './router/computePassage';
import { computeIsochroneInWorker } from './router/isochroneWorkerPool';
import { isTooRough } from './router/sailing';
import { endNotices, seaNotices, weatherNotices } from './routingNotices';
import type { RoutingObjective } from './scores';
import { isochrone as texts } from './texts';

/** A passage longer than this is weighed in fewer trade-offs and departures. */
const LONG_HOURS = 120;
const LONG_COUNT = 3;
const LONG_SLOTS = 4;
const DEFAULT_KEEL_M = 1.8;
/** The service tells a month at a time. */
const MOST_STREAM_HOURS = 28 * 24;

/** A number that the sailor typed into the settings. */
const typed = (key: (typeof SETTINGS_STORAGE_KEYS)['keelDepth' | 'fuelLph'], fallback: number) =>
  typedNumber(readSetting(key, '')) ?? fallback;

/** Ends a run with a text for the sailor. */
class Stopped extends Error {
  constructor(text: Text, values?: Values) {
    super(textsIn(contentLanguage())(text, values));
  }
}

/** Where a passage begins, ends or is led by, with the sailor's name for it. */
type Stop = Pick<UserWaypoint, 'lat' | 'lng' | 'name'>;

/** Whole oceans are searched in less. */
const MOST_SEARCH_MS = 10_000;

/** The ways by water from one stop to the next, without the harbours at their ends; null when they take too long to find. */
async function waysBetween(
  [from, to]: readonly [Stop, Stop],
  barriers: readonly RoutingBarrier[],
  signal: AbortSignal,
): Promise<LatLng[][] | null> {
  const options = { keepOut: barriers.map(({ points }) => points), bothSides: true };
  const ends = [from, to].map(({ lat, lng }) => ({ lat, lng })) as [LatLng, LatLng];
  await ensureLandLoaded(); // that takes its own time
  const tooLong = AbortSignal.timeout(MOST_SEARCH_MS);
  const ways = await findWaysRoundLand(...ends, options, AbortSignal.any([signal, tooLong])).catch(
    (error) => {
      if (signal.aborted || !tooLong.aborted) throw error;
      return null;
    },
  );
  const withoutHarbours = ({ points, fromHarbour, toHarbour }: Way) =>
    points.slice(fromHarbour ? 1 : 0, toHarbour ? -1 : undefined);
  return ways?.map(withoutHarbours) ?? null;
}

/** For each leg the ways by water. The waypoints between the ends lead a passage only where it can't be found without them. */
async function waysOf(
  waypoints: readonly Stop[],
  barriers: readonly RoutingBarrier[],
  arrivalThresholdNm: number,
  signal: AbortSignal,
): Promise<LatLng[][][]> {
  const [first, last] = [waypoints[0] as Stop, waypoints.at(-1) as Stop];
  const nameOf = (stop: Stop) => stop.name || `WPT ${waypoints.indexOf(stop) + 1}`;
  const isRoundTrip = haversineNm(first.lat, first.lng, last.lat, last.lng) <= arrivalThresholdNm;

  async function waysBy(stops: readonly Stop[]): Promise<LatLng[][][] | null> {
    for (const stop of stops) {
      const zone = zoneAround(stop);
      if (zone !== null) throw new Stopped(texts.inZone, { waypoint: nameOf(stop), number: zone });
    }
    const legs: LatLng[][][] = [];
    for (const [i, to] of stops.slice(1).entries()) {
      const from = stops[i] as Stop;
      if (from.lat === to.lat && from.lng === to.lng) continue;
      const ways = await waysBetween([from, to], barriers, signal);
      if (!ways) return null;
      if (ways.length === 0) {
        for (const stop of [from, to])
          if (!(await isNearOpenWater(stop))) throw new Stopped(texts.farFromSea, { waypoint: nameOf(stop) });
        throw new Stopped(barriers.length > 0 ? texts.noWay : texts.noWayByWater);
      }
      legs.push(ways);
    }
    if (legs.length === 0) throw new Stopped(texts.onePlace);
    return legs;
  }

  const legs =
    (await waysBy(isRoundTrip ? waypoints : [first, last])) ??
    (waypoints.length > 2 && !isRoundTrip ? await waysBy(waypoints) : null);
  if (!legs) throw new Stopped(texts.tooLong);
  return legs;
}

export interface WantedPassage {
  waypoints: readonly Stop[];
  polar: Polar;
  gribFile: GribFile | null;
  config: IsochroneConfig;
  /** Epoch milliseconds. */
  now: number;
}

/** The ways that may be sailed and the weather on them: all that a search needs. */
export interface PreparedPassage {
  task: PassageTask;
  weather: PassageWeather;
  /** Asks the forecast service for more sea round the ways; null where all is known that there is. */
  moreWeather: ((signal: AbortSignal) => Promise<PassageWeather>) | null;
  /** The first and the last waypoint. */
  ends: [LatLng, LatLng];
}

/** Throws with a text for the sailor when there is no way or no weather. */
export async function preparePassage(
  { waypoints, polar, gribFile, config, now }: WantedPassage,
  signal: AbortSignal,
  onProgress: (percent: number, isWaiting: boolean) => void,
): Promise<PreparedPassage> {
  const barriers = activeBarriers();
  const legs = await waysOf(waypoints, barriers, config.arrivalThresholdNm, signal);
  signal.throwIfAborted();
  const distanceNm = legs.reduce((nm, [way = []]) => nm + pathLengthNm(way), 0);
  const wanted: WeatherWanted = {
    legs,
    gribFile,
    departure: config.departureTime.getTime(),
    hours: distanceNm / MOTORING_FLOOR_KTS,
    now,
  };
  const weather = await passageWeather(wanted, signal, ({ done, total, waitsUntilMs }) => {
    if (!signal.aborted) onProgress((100 * done) / total, waitsUntilMs !== undefined);
  });
  signal.throwIfAborted();
  if (!weather.grid.series.windSpeed) throw new Stopped(texts.noWind);
  const departure = config.departureTime.getTime();
  const until = departure + Math.min(MOST_STREAM_HOURS, 2 * wanted.hours + 7 * 24) * HOUR_MS;
  const streams = await streamsAlongWays(weather.legs.flat(), departure, until, signal);
  const task: PassageTask = {
    legs: weather.legs,
    polar,
    config,
    barriers,
    ...(streams && { streams }),
    keelDepthM: typed(SETTINGS_STORAGE_KEYS.keelDepth, DEFAULT_KEEL_M),
    fuelLph: typed(SETTINGS_STORAGE_KEYS.fuelLph, 0),
    now,
  };
  const moreWeather =
    weather.source === 'api'
      ? (signal: AbortSignal) => passageWeather({ ...wanted, room: 'wide' }, signal, () => {})
      : null;
  return { task, weather, moreWeather, ends: [waypoints[0] as LatLng, waypoints.at(-1) as LatLng] };
}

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
 * The best passage in the weather at hand. Where none arrives a storm may bar the way, and there is perhaps one round
 * it: then more weather is fetched, and what can't be fetched leaves the passage as it is.
 */
async function searchInEnoughWeather(
  { task, weather, moreWeather }: PreparedPassage,
  options: RunOptions & { signal: AbortSignal },
): Promise<{ routed: IsochroneResult | null; weather: PassageWeather }> {
  const routed = await computeIsochroneInWorker(task, weather.grid, options);
  const isBarred =
    routed?.isPartialRoute &&
    routed.optimizedRoute.points.length > 1 &&
    (routed.directRoute.points.at(-1)?.time ?? 0) < (weather.grid.timeRange?.endMs ?? 0);
  options.signal.throwIfAborted();
  if (!isBarred || !moreWeather) return { routed, weather };
  const more = await moreWeather(options.signal).catch(() => null);
  options.signal.throwIfAborted();
  const again = more && (await computeIsochroneInWorker(task, more.grid, options));
  return more && again && !again.isPartialRoute ? { routed: again, weather: more } : { routed, weather };
}

/**
 * The best passage, its trade-offs and the next departures, each told as it is found. Throws with a text for the sailor
 * when nobody gets away.
 */
export async function searchPassage(
  passage: PreparedPassage,
  { signal, onProgress, onRoute, onDepartures }: SearchOptions,
): Promise<void> {
  const { task, ends } = passage;
  const { config } = task;
  const { routed, weather } = await searchInEnoughWeather(passage, {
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
  const notices = [
    ...weatherNotices(weather),
    ...seaNotices(weather, route),
    ...(routed.isPartialRoute ? endNotices(weather, route, config.safetyLimits) : []),
  ];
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
  await computeDepartureWindows(task, weather.grid, result, {
    signal,
    slots: isLong ? LONG_SLOTS : undefined,
    isClimate: weather.source === 'climatology',
    limits: useAlertThresholds.getState().thresholds,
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
