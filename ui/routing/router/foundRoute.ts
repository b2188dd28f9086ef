import { isThroughCanal } from '../../../common/land/canals';
import { pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import type { SafetyLimits } from '../isochroneConfig';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import type { Polar } from '../polar/polar';
import { liesStill, waitsOf } from '../waits';
import { sailedAlong } from './directRoute';
import { streamsMet } from './hourlyMoments';
import { joinLegPoints, routeFigures, type SailedPoint } from './routeFigures';
import { type IsBlocked, straightened, straitsNear } from './routeGeometry';
import type { RoutingTask } from './routingTask';
import { isTooRough, speedFactorInWaves } from './sailing';
import { pathTo, type SearchNode } from './searchNode';
import { conditionsInStream, streamsGoneRound } from './tidalStreams';

/**
 * The path to a node as a track. A node holds the leg that led to it, but a point of the track holds the leg that
 * begins there, so each leg moves back by one point. The corners that were rounded within a leg become points of their
 * own.
 */
function sailedTrack(
  end: SearchNode,
  { polar, streams }: Pick<RoutingTask, 'polar' | 'streams'>,
): SailedPoint[] {
  const path = pathTo(end);
  const track = path.flatMap((node, i) => {
    const next = path[i + 1];
    return next ? pointsOfLeg(node, next, polar, streams) : [];
  });
  const { lat, lng, time, conditions } = end;
  const { speed = 0, twa = 0, motoring = false, waveSpeedFactor = 1 } = track.at(-1) ?? {};
  return [...track, { lat, lng, time, conditions, hours: 0, speed, twa, motoring, waveSpeedFactor }];
}

/** The points of the leg between two nodes: its start, and each corner that was rounded on it. */
function pointsOfLeg(
  { lat, lng, time, conditions }: SearchNode,
  { leg }: SearchNode,
  polar: Polar,
  streams: RoutingTask['streams'],
): SailedPoint[] {
  const { speed, twa, motoring, headingDeg } = leg;
  const waveSpeedFactor =
    speed > 0 && !motoring ? speedFactorInWaves(polar, conditions.waves, headingDeg) : 1;
  const stops = [{ lat, lng, part: 0 }, ...leg.turns];
  return stops.map((stop, i) => {
    const hours = ((stops[i + 1]?.part ?? 1) - stop.part) * leg.hours;
    const timeMs = time + stop.part * leg.hours * HOUR_MS;
    return {
      lat: stop.lat,
      lng: stop.lng,
      time: timeMs,
      conditions: streams ? conditionsInStream(conditions, streams, stop.lat, stop.lng, timeMs) : conditions,
      hours,
      speed,
      twa,
      motoring,
      waveSpeedFactor,
    };
  });
}

/** If the engine runs, or the sea is unknown, for a shorter time, the change gets no point of its own on the route. */
const MIN_SPELL_HOURS = 2;

/** The points at which a condition begins or ceases to hold, for two hours at least. */
function changePoints(track: readonly SailedPoint[], holds: (point: SailedPoint) => boolean): SailedPoint[] {
  const changes: SailedPoint[] = [];
  let state = track[0] && holds(track[0]);
  for (const [i, point] of track.entries()) {
    if (holds(point) === state) continue;
    const reversal = track.find((later, j) => j > i && holds(later) === state) ?? track.at(-1);
    if ((reversal?.time ?? 0) - point.time < MIN_SPELL_HOURS * HOUR_MS) continue;
    state = holds(point);
    changes.push(point);
  }
  return changes;
}

const hoursInBadWeather = (track: readonly SailedPoint[], limits: SafetyLimits) =>
  track.reduce(
    (sum, { conditions, hours }) => sum + (conditions && isTooRough(conditions, limits) ? hours : 0),
    0,
  );

/**
 * The route that a search found, straightened to the course that a helmsman would steer. The nodes in `turns` stay, because there
 * he alters course.
 */
export function foundRoute(
  end: SearchNode,
  task: RoutingTask,
  isBlocked: IsBlocked,
  turns: ReadonlySet<SearchNode> = new Set(),
): RoutedRoute {
  const track = sailedTrack(end, task);
  const turnPoints =
    turns.size > 0 ? pathTo(end).flatMap((node, i) => (turns.has(node) ? (track[i] ?? []) : [])) : [];
  return steeredRoute(track, end.sailedNm, task, isBlocked, turnPoints);
}

/** What the figures of a route depend on. The first way is the direct one. */
type TaskOfRoute = Pick<RoutingTask, 'ways' | 'config' | 'streams' | 'isUnderWay' | 'fuelLph'>;

/** A track as a route to steer: straightened, but with the points in `turnPoints`. */
export function steeredRoute(
  track: readonly SailedPoint[],
  sailedNm: number,
  task: RoutingTask,
  isBlocked: IsBlocked,
  turnPoints: readonly SailedPoint[] = [],
): RoutedRoute {
  const [direct = []] = task.ways;
  // The chart draws a leg in the style of its first point, so a point must stay where use of the engine or an unknown
  // sea begins or ends. A wait keeps its first and last point.
  const changes = new Set([
    ...changePoints(track, ({ motoring }) => motoring),
    ...changePoints(track, ({ conditions }) => !conditions?.waves),
    ...track.filter((point, i) => liesStill(track[i - 1], point) !== liesStill(point, track[i + 1])),
    ...turnPoints,
  ]);
  const fixedPoints = track.filter((point) => changes.has(point));
  const [start, goal] = [direct[0], direct.at(-1)];
  const isCanal = start !== undefined && goal !== undefined && isThroughCanal(start, goal);
  // The straight leg between its ends stands for a canal.
  const ends = [track[0], track.at(-1)].filter((point) => point !== undefined);
  return routeOn(track, isCanal ? ends : straightened(track, fixedPoints, isBlocked), sailedNm, task);
}

/** The route with this track and these points to steer for, with its figures. */
function routeOn(
  track: readonly SailedPoint[],
  pointsToSteer: readonly SailedPoint[],
  sailedNm: number,
  task: TaskOfRoute,
): RoutedRoute {
  const figures = routeFigures(track, sailedNm);
  const keptPoints = new Set(pointsToSteer);
  const points = figures.points.filter((_, i) => keptPoints.has(track[i] as SailedPoint));
  const straits = straitsNear(track[0] as SailedPoint, track.at(-1) as SailedPoint);
  const streams = streamsMet(track, task.streams ?? null);
  const goneRound = task.streams ? streamsGoneRound(task.ways[0] ?? [], track, task.streams) : [];
  const { motoringHours, sailingHours } = figures;
  const hoursBeyondLimits = task.isUnderWay ? hoursInBadWeather(track, task.config.safetyLimits) : 0;
  const hoursUnderWay = motoringHours + sailingHours;
  return {
    ...figures,
    points,
    track: figures.points,
    rawPointCount: track.length,
    smoothedPointCount: points.length,
    fuelScore: hoursUnderWay > 0 ? Math.round((100 * sailingHours) / hoursUnderWay) : 100,
    ...(hoursBeyondLimits > 0 && { hoursBeyondLimits }),
    ...(straits.length > 0 && { straitsCrossed: straits }),
    ...(streams.length > 0 && { tidalStreams: streams }),
    ...(goneRound.length > 0 && { streamsGoneRound: goneRound }),
    ...(task.fuelLph > 0 && { fuelLiters: Math.round(motoringHours * task.fuelLph * 10) / 10 }),
  };
}

/**
 * A route as the boat sails it on its courses, like one that is drawn, and not by the steps of the search. She leaves later by
 * `laterMs`, and waits longer by `longerMs`. A route on which she waits for a tidal stream stays as it is.
 */
export function sailedOnItsCourses(
  route: RoutedRoute,
  task: TaskOfRoute & Pick<RoutingTask, 'polar'>,
  weather: WeatherLookUps,
  { laterMs = 0, longerMs = 0 } = {},
): RoutedRoute {
  const waits = waitsOf(route);
  const hasAllWaits = waitsOf({ ...route, track: route.points }).length === waits.length;
  if (!hasAllWaits || waits.some(({ isForStream }) => isForStream)) return route;
  const { polar, streams = null, config } = task;
  const boat = { polar, speedKn: config.speedKn, weather, streams };
  const legs: SailedPoint[][] = [];
  const startMs = route.points[0]?.time ?? 0;
  let waitsUntilMs = 0;
  for (const [i, to] of route.points.slice(1).entries()) {
    const from = route.points[i] as RoutePoint;
    const departure = legs.at(-1)?.at(-1)?.time ?? startMs + laterMs;
    if (liesStill(from, to)) {
      waitsUntilMs = to.time + longerMs;
      continue;
    }
    const waitHours = Math.max(0, waitsUntilMs - departure) / HOUR_MS;
    legs.push(sailedAlong({ way: [from, to], departure, waitHours, ...boat }));
  }
  const track = joinLegPoints(legs);
  const turnPoints = [
    ...legs.flatMap(([first, next]) => [first, first?.speed === 0 ? next : undefined]),
    track.at(-1),
  ].filter((point) => point !== undefined);
  return routeOn(track, turnPoints, pathLengthNm(route.points), task);
}
