import { maxBy } from '../../../common/maxBy';
import { HOUR_MS } from '../../../common/utcTime';
import type { StreamTable } from '../../ocean/streams/streamField';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import { type Moment, type RoutedRoute, trackOf, wayOf } from '../isochroneResult';
import { NO_SEA, routeComfortScore, safetyScore } from '../scores';
import { cappedSafety, departureVerdict } from '../verdicts';
import { hourlyMoments } from './hourlyMoments';
import { dangersIn, GALE_MARGINS_HOURS, type WeatherMoment, worstDangers } from './routeDangers';
import { streamAt } from './tidalStreams';

/** A gale doesn't end with its forecast: the last values known for a place hold for another day. */
export const HOLDS_HOURS = 24;
/** They are looked for so many hours before, because a short forecast may have begun since yesterday. */
const LAST_KNOWN_HOURS = [HOLDS_HOURS, 18, 12, 6];

function valueOrLast<T>(
  lookUp: (lat: number, lng: number, timeMs: number) => T | null,
  { lat, lng, time }: Moment,
): T | null {
  const value = lookUp(lat, lng, time);
  if (value !== null) return value;
  const hoursSince = LAST_KNOWN_HOURS.find((hours) => lookUp(lat, lng, time - hours * HOUR_MS) !== null);
  if (hoursSince === undefined) return null;
  let knownMs = time - hoursSince * HOUR_MS;
  let unknownMs = time;
  while (unknownMs - knownMs > HOUR_MS) {
    const middleMs = (knownMs + unknownMs) / 2;
    if (lookUp(lat, lng, middleMs) === null) unknownMs = middleMs;
    else knownMs = middleMs;
  }
  return lookUp(lat, lng, knownMs);
}

/** The six hours before a departure, at its place: a fall of the pressure is measured over that time. */
const hoursBefore = ({ lat, lng, time }: Moment): Moment[] =>
  [6, 5, 4, 3, 2, 1].map((hours) => ({ lat, lng, time: (Math.ceil(time / HOUR_MS) - hours) * HOUR_MS }));

/** Whether the weather of an hour alone makes a departure a WAIT. */
const isWaitIn = ({ wind, waves }: Pick<WeatherMoment, 'wind' | 'waves'>) =>
  departureVerdict(wind ? safetyScore(wind, waves ?? NO_SEA) : 100, wind?.speed ?? 0, waves?.height ?? 0) ===
  'WAIT';

/**
 * Adds to a route what the weather of every hour on its way says: extremes, dangers, and a safety score that agrees with them. The
 * search itself looks up only the middle of each step. The rest of the way counts too, if the route ends at sea.
 */
export function withWorstHours(
  route: RoutedRoute,
  weather: WeatherLookUps,
  { streams = null }: { streams?: StreamTable | null | undefined } = {},
): RoutedRoute {
  const way = wayOf(route);
  const [start] = way;
  if (!start) return route;
  const pressuresAt = ({ lat, lng, time }: Moment): Readonly<Record<string, number>> => {
    const hPa = weather.getPressureAt(lat, lng, time);
    return weather.getPressuresAt?.(lat, lng, time) ?? (hPa === null ? {} : { hPa });
  };
  const pressures = new Map(hoursBefore(start).map((moment) => [moment.time, pressuresAt(moment)]));
  /** When the weather of each hour was made. Where none is on board any more, that of before counts. */
  const madeAtMs: number[] = [];
  const moments = Array.from(hourlyMoments(way, streams), (moment): WeatherMoment => {
    const { lat, lng, time } = moment;
    const hourMadeAtMs = weather.getMadeAtMs?.(lat, lng, time) ?? route.weatherMadeAtMs;
    if (hourMadeAtMs !== undefined) madeAtMs.push(hourMadeAtMs);
    const stream = streams && streamAt(streams, lat, lng, time);
    pressures.set(time, pressuresAt(moment));
    return {
      ...moment,
      wind: valueOrLast(weather.getWindAt, moment),
      waves: valueOrLast(weather.getWavesAt, moment),
      current: stream
        ? { velocity: stream.speed, direction: stream.direction }
        : weather.getCurrentAt(lat, lng, time),
      isTidal: stream !== null,
      pressure: weather.getPressureAt(lat, lng, time),
      // Last, because the weather on board is remembered for one place and hour.
      ifLate: GALE_MARGINS_HOURS.map((hours) => ({
        hours,
        wind: valueOrLast(weather.getWindAt, { ...moment, time: time + hours * HOUR_MS }),
      })),
      before: GALE_MARGINS_HOURS.map((hours) => {
        const beforeMs = time - hours * HOUR_MS;
        return { hours, wind: beforeMs < start.time ? null : weather.getWindAt(lat, lng, beforeMs) };
      }),
    };
  });
  const lowestPressure = Math.min(...moments.flatMap(({ pressure }) => pressure ?? []));
  const windiest = maxBy(moments, ({ wind }) => wind?.speed);
  const maxWind = Math.max(route.maxWind, windiest?.wind?.speed ?? 0);
  // The route may have been told in other weather before, in which the wind was stronger elsewhere.
  const isWindiest = windiest && (!route.windiest || windiest.wind?.speed === maxWind);
  const maxWave = Math.max(route.maxWave, ...moments.map(({ waves }) => waves?.height ?? 0));
  const worstHour = Math.min(
    route.safetyScore,
    ...moments.flatMap(({ wind, waves }) => (wind ? safetyScore(wind, waves ?? NO_SEA) : [])),
  );
  const dangers = worstDangers([route.dangers, dangersIn(moments, pressures)]);
  const endMs = trackOf(route).at(-1)?.time ?? Number.POSITIVE_INFINITY;
  const endsInGale = moments.some((moment) => moment.time > endMs && isWaitIn(moment));
  const sailed = moments.filter(({ time, wind, waves }) => time <= endMs && wind && waves);
  const comfort = routeComfortScore(
    sailed.flatMap(({ wind }) => wind ?? []),
    sailed.map(({ waves }) => waves),
  );
  return {
    ...route,
    ...(endsInGale && { endsInGale }),
    maxWind,
    maxGust: Math.max(route.maxGust, ...moments.map(({ wind }) => wind?.gust ?? 0)),
    maxWave,
    safetyScore: cappedSafety(
      route.safetyScore,
      maxWind,
      Math.max(maxWave, dangers.race?.wave ?? 0),
      worstHour,
    ),
    comfortScore: sailed.length > 0 ? Math.min(route.comfortScore, comfort) : route.comfortScore,
    ...(isWindiest && { windiest: { lat: windiest.lat, lng: windiest.lng, time: windiest.time } }),
    ...(Number.isFinite(lowestPressure) && { lowestPressure }),
    // A route is read in several forecasts. What one of them knows is known.
    isPressureUnknown:
      route.isPressureUnknown !== false &&
      moments.some(
        ({ lat, lng, time, pressure }) => pressure === null && weather.getWindAt(lat, lng, time) !== null,
      ),
    dangers,
    ...(madeAtMs.length > 0 && { weatherMadeAtMs: Math.min(...madeAtMs) }),
    ...(moments.some(({ lat, lng, time }) => weather.mayBeInOpenGale?.(lat, lng, time)) && {
      isNearOpenGale: true,
    }),
  };
}
