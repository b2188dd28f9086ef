/*
 * Routes a passage leg by leg and joins the results into one. Each leg is searched with the
 * arrival of the one before as its departure, so the legs have to run in order, one after the
 * other. The first leg without a route, or with one that ends short of its goal, stops the loop;
 * the legs still ahead are then added at the planned speed and counted as shortfall. A passage of
 * a single leg skips the joining and is returned as the search gave it.
 */
import { maxBy } from '../../../common/maxBy';
import { pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import { type IsochroneResult, type RoutedRoute, trackOf, wayOf } from '../isochroneResult';
import { computeIsochroneRoute } from './computeIsochroneRoute';
import { atPlannedSpeed } from './restOfWay';
import { worstDangers } from './routeDangers';
import { joinLegPoints } from './routeFigures';
import type { RoutingTask, RunOptions } from './routingTask';
import { withWorstHours } from './worstHours';

/** The passage to route. It has one leg, unless it is routed from waypoint to waypoint, as a round trip is. */
export type PassageTask = Omit<RoutingTask, 'ways'> & { legs: readonly RoutingTask['ways'][] };

const sum = (routes: readonly RoutedRoute[], valueIn: (route: RoutedRoute) => number) =>
  routes.reduce((total, route) => total + valueIn(route), 0);

/** Joins the routes of consecutive legs into one. */
export function joinRoutes(routes: readonly RoutedRoute[]): RoutedRoute {
  // Needs at least one route: of an empty list the maxima would be infinite and the scores NaN.
  const totalTimeHours = sum(routes, (r) => r.totalTimeHours);
  const totalDistanceNm = sum(routes, (r) => r.totalDistanceNm);
  // Weighted by distance: 80 over 30 miles and 40 over 10 give 70. If the boat covers no distance
  // the legs count equally, which avoids a division by zero.
  const mean = (valueIn: (route: RoutedRoute) => number) =>
    Math.round(
      totalDistanceNm > 0
        ? sum(routes, (r) => valueIn(r) * r.totalDistanceNm) / totalDistanceNm
        : sum(routes, valueIn) / routes.length,
    );
  const maxOf = (valueIn: (route: RoutedRoute) => number) => Math.max(...routes.map(valueIn));
  const windUnknownHours = sum(routes, (r) => r.windUnknownHours ?? 0);
  const seaUnknownHours = sum(routes, (r) => r.seaUnknownHours ?? 0);
  const gustUnknownHours = sum(routes, (r) => r.gustUnknownHours ?? 0);
  // Taken from the last leg alone, since `computePassage` routes no further after a leg that ends
  // short.
  const { roughAfterHours, restOfWay } = routes.at(-1) ?? {};
  const hoursBeyondLimits = sum(routes, (r) => r.hoursBeyondLimits ?? 0);
  // Legs without a known pressure drop out here; an undefined value would turn the minimum into
  // NaN.
  const pressures = routes.flatMap(({ lowestPressure }) => lowestPressure ?? []);
  // Divisor of the mean wind, in which each leg weighs as much as its hours with known wind. If
  // there are none, `meanWind` is left out.
  const windHours = totalTimeHours - windUnknownHours;
  // The sets name a strait or stream that occurs on several legs once, in the order in which they
  // are first met.
  const straits = [...new Set(routes.flatMap(({ straitsCrossed }) => straitsCrossed ?? []))];
  const streams = [...new Set(routes.flatMap(({ tidalStreams }) => tidalStreams ?? []))];
  const streamsGoneRound = [...new Set(routes.flatMap((route) => route.streamsGoneRound ?? []))];
  // Comes from the leg with the highest `maxWind`, so that it belongs to the maximum returned
  // beside it.
  const windiest = maxBy(routes, ({ maxWind }) => maxWind)?.windiest;
  const fuel = sum(routes, ({ fuelLiters }) => fuelLiters ?? 0);
  // Optional figures are left out rather than set to zero or undefined, and `track` is there only
  // if every leg has one. The end of a leg and the start of the next are the same point, so the
  // point counts drop one per joint: legs of 5 and 7 points count 5 + 7 − 2 + 1 = 11.
  return {
    points: joinLegPoints(routes.map(({ points }) => points)),
    ...(routes.every(({ track }) => track) && { track: joinLegPoints(routes.map(trackOf)) }),
    totalTimeHours,
    totalDistanceNm,
    avgSpeed: totalTimeHours > 0 ? totalDistanceNm / totalTimeHours : 0,
    maxWind: maxOf((r) => r.maxWind),
    ...(windiest && { windiest }),
    ...(routes.at(-1)?.endsInGale && { endsInGale: true }),
    ...(restOfWay && { restOfWay }),
    maxWave: maxOf((r) => r.maxWave),
    maxGust: maxOf((r) => r.maxGust),
    ...(pressures.length > 0 && { lowestPressure: Math.min(...pressures) }),
    isPressureUnknown: routes.some((r) => r.isPressureUnknown),
    dangers: worstDangers(routes.map(({ dangers }) => dangers)),
    ...(windHours > 0 && {
      meanWind:
        sum(routes, (r) => (r.meanWind ?? 0) * (r.totalTimeHours - (r.windUnknownHours ?? 0))) / windHours,
    }),
    ...(windUnknownHours > 0 && { windUnknownHours }),
    ...(seaUnknownHours > 0 && { seaUnknownHours }),
    ...(gustUnknownHours > 0 && { gustUnknownHours }),
    ...(roughAfterHours !== undefined && { roughAfterHours }),
    ...(hoursBeyondLimits > 0 && { hoursBeyondLimits }),
    motoringHours: sum(routes, (r) => r.motoringHours),
    sailingHours: sum(routes, (r) => r.sailingHours),
    safetyScore: Math.min(...routes.map((r) => r.safetyScore)),
    comfortScore: mean((r) => r.comfortScore),
    rawPointCount: sum(routes, (r) => r.rawPointCount ?? r.points.length) - routes.length + 1,
    smoothedPointCount: sum(routes, (r) => r.points.length) - routes.length + 1,
    fuelScore: mean((r) => r.fuelScore ?? 0),
    ...(fuel > 0 && { fuelLiters: fuel }),
    ...(straits.length > 0 && { straitsCrossed: straits }),
    ...(streams.length > 0 && { tidalStreams: streams }),
    ...(streamsGoneRound.length > 0 && { streamsGoneRound }),
  };
}

/** Adds the legs that the boat doesn't reach within the forecast to the rest of her way. */
function withLegsAhead(
  route: RoutedRoute,
  legsAhead: PassageTask['legs'],
  { config, streams }: Omit<PassageTask, 'legs'>,
  grid: WeatherGrid,
): RoutedRoute {
  const end = wayOf(route).at(-1);
  if (!end) return route;
  // Uses the first way of each leg, without its first place, which is where the leg before ends:
  // of B–C and C–D, C and D remain.
  const places = legsAhead.flatMap(([way = []]) => way.slice(1));
  const restOfWay = [...(route.restOfWay ?? []), ...atPlannedSpeed(end, places, config.speedKn)];
  // Has to come after the legs are added, so that it is given the longer rest of the way.
  return withWorstHours({ ...route, restOfWay }, grid, { streams });
}

/**
 * Routes the legs of a passage in turn; each departs when the one before arrives. Null if cancelled or without any
 * route.
 */
export async function computePassage(
  { legs, ...task }: PassageTask,
  grid: WeatherGrid,
  { onProgress, signal }: RunOptions = {},
): Promise<IsochroneResult | null> {
  const results: IsochroneResult[] = [];
  let departure = task.config.departureTime.getTime();
  for (const [i, ways] of legs.entries()) {
    // A copy for this leg; the passage keeps the config with its original departure, which the
    // joined result returns.
    const config = { ...task.config, departureTime: new Date(departure) };
    const result = await computeIsochroneRoute({ ...task, config, ways }, grid, {
      signal,
      // Every leg gets an equal share of the progress: step 50 of 100 on the second of three legs
      // is reported as 150 of 300.
      onProgress: (step, total) => onProgress?.(i * total + step, legs.length * total),
    });
    // Must be checked before the result: a cancelled leg would otherwise pass for one without a
    // route, and the legs before it would be returned as a partial passage.
    if (signal?.aborted) return null;
    if (!result) break;
    results.push(result);
    const { points } = result.optimizedRoute;
    // Without points the arrival is reckoned from the hours of the leg.
    departure = points.at(-1)?.time ?? departure + result.optimizedRoute.totalTimeHours * HOUR_MS;
    // The partial leg is kept, but the next one can't depart from a waypoint that the boat hasn't
    // reached.
    if (result.isPartialRoute) break;
  }
  const last = results.at(-1);
  if (!last || legs.length === 1) return last ?? null;
  // A leg that ended short counts as routed, as its own missing miles are in `partialShortfallNm`.
  // So no mile is counted twice.
  const legsAhead = legs.slice(results.length);
  const sailedRoute = joinRoutes(results.map((result) => result.optimizedRoute));
  const optimizedRoute =
    legsAhead.length > 0 ? withLegsAhead(sailedRoute, legsAhead, task, grid) : sailedRoute;
  // Indices of the waypoints among the joined points, where neighbouring legs share one: legs of 5
  // and 7 points give 0, 4 and 10.
  const waypointIndices = [0];
  for (const result of results) {
    waypointIndices.push((waypointIndices.at(-1) as number) + result.optimizedRoute.points.length - 1);
  }
  const aheadNm = legsAhead.reduce((nm, [way = []]) => nm + pathLengthNm(way), 0);
  const { partialShortfallNm = 0, weatherShortfallHours } = last;
  // The leg after one on which the boat arrived was not routed: the forecast has ended by then, or has no wind there.
  const hasEnded = departure >= (grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY);
  const reason = hasEnded ? { weatherTruncated: true } : { lacksWind: true };
  // What isn't replaced below is that of the last routed leg, including why it ended short. A
  // reason is added only if that leg did arrive. The hours that the weather falls short grow by
  // the legs ahead at the mean speed of its direct route: 60 miles at 6 kn add 10 hours.
  return {
    ...last,
    config: task.config,
    optimizedRoute,
    directRoute: joinRoutes(results.map((result) => result.directRoute)),
    isochrones: results.flatMap((result) => result.isochrones),
    waypointIndices,
    ...(legsAhead.length > 0 && {
      isPartialRoute: true,
      partialShortfallNm: partialShortfallNm + aheadNm,
      ...(!last.isPartialRoute && reason),
    }),
    ...(weatherShortfallHours !== undefined && {
      weatherShortfallHours: weatherShortfallHours + aheadNm / last.directRoute.avgSpeed,
    }),
  };
}
