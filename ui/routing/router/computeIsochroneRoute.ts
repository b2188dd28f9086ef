import { landAndDangers } from '../../../common/land/landTest';
import { osmShoresBeside } from '../../../common/land/osmDangers';
import { meetsShore } from '../../../common/land/shoresNear';
import {
  boxContains,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  pathLengthNm,
  unwrapLongitude,
} from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { areaAround } from '../../weather/passage/lattice';
import type { WeatherGrid, WeatherGridSummary } from '../../weather/passage/weatherGrid';
import { segmentCrossesAnyBarrier } from '../barriers/barriers';
import type { IsochroneFront, IsochroneResult, RoutedRoute } from '../isochroneResult';
import { OBJECTIVE_WEIGHTS } from '../scores';
import { waitsOf } from '../waits';
import { shorePenaltyBeside } from './berth';
import { costToGo } from './costToGo';
import { type FixedPassage, sailedAlong, sampleDirectRoute } from './directRoute';
import { foundRoute, sailedOnItsCourses, steeredRoute } from './foundRoute';
import { type SearchEnd, searchIsochrones } from './isochroneSearch';
import { pulledTight } from './pullTight';
import { atPlannedSpeed } from './restOfWay';
import { isSaferThan } from './routeDangers';
import type { IsBlocked } from './routeGeometry';
import type { RoutingTask, RunOptions } from './routingTask';
import { conditionsIn, isBeyondLimits, sailingBoat } from './sailing';
import type { Corner, SearchNode, Voyage } from './searchNode';
import { maxHoursSaved } from './tidalStreams';
import { waitInPlace } from './waitInPlace';
import { withWeatherAfterArrival } from './weatherAfterEnd';
import { withWorstHours } from './worstHours';

/** Longest duration of a route, as a multiple of the direct route's duration in the same weather. */
const DETOUR = 1.5;
/** Hours that are added to that duration, so that the boat can wait for a gale to pass. */
const WAIT_HOURS = 72;
/** Maximum number of search steps in the duration of the direct route: a longer passage is sailed in longer steps. */
const DIRECT_STEPS = 120;
/**
 * The search divides the sea into cells and keeps the best node in each. Their width, as a multiple of the distance that the
 * boat sails in a step: with 0.6 the fine search comes within 2 % of the best time round calms and gales; with cells a fifth
 * wider it doesn't. `any` is for a second try where the coarse search found no way at all.
 */
const CELL_STEPS = { coarse: 2.5, fine: 0.6, any: 1 };
/** Minimum cell width of the coarse search. */
const MIN_COARSE_CELL_NM = 12;
/** Minimum speed that the cell width is computed from. */
const SLOW_KN = 4;
/**
 * Cost limit of the fine search, as a multiple of the coarse route's cost. The small margin lets it find at least the
 * same route.
 */
const SLACK = 1.005;
/** A found way that saves less time isn't worth a danger that the direct way doesn't have. */
const MIN_HOURS_SAVED = 0.5;
/** Maximum penalty for land close by, in miles, on a leg that replaces several. */
const MAX_PENALTY_NM = 0.5;
/** Maximum number of points of a drawn front. */
const FRONT_SECTORS = 120;

/** Returns the first corner of each way. Ways that meet share the corners from there on. */
function cornersOf(ways: RoutingTask['ways'], start: LatLng): Corner[] {
  const corners = new Map<string, Corner>();
  return ways.map((way) => {
    const goal = way.at(-1) as LatLng;
    const cornerBefore = (next: Corner | null, { lat, lng }: LatLng): Corner => {
      const key = `${lat},${lng},${next?.id}`;
      const existing = corners.get(key);
      if (existing) return existing;
      const restNm = next ? next.restNm + haversineNm(lat, lng, next.lat, next.lng) : 0;
      const corner = {
        lat,
        lng: unwrapLongitude(lng, next?.lng ?? start.lng),
        next,
        restNm,
        id: corners.size,
      };
      corners.set(key, corner);
      return corner;
    };
    return way.slice(1, -1).reduceRight(cornerBefore, cornerBefore(null, goal));
  });
}

/** This corner and those after it, up to the goal. */
const cornersFrom = (corner: Corner): Corner[] => [corner, ...(corner.next ? cornersFrom(corner.next) : [])];

/**
 * The places ahead of a boat whose passage ends at sea: first those that are `left` of the way to where the search ended, then the way
 * round land. The search's end itself is none if she can leave it out.
 */
function placesAhead(end: LatLng, left: readonly LatLng[], corner: Corner, voyage: Voyage): LatLng[] {
  const searchEnd = left.at(-1);
  const from = left.at(-2) ?? end;
  const { isBlocked, shorePenaltyNm } = voyage;
  const isNeeded =
    searchEnd !== undefined &&
    (isBlocked(from.lat, from.lng, corner.lat, corner.lng) ||
      shorePenaltyNm(from, corner) > shorePenaltyNm(from, searchEnd) + shorePenaltyNm(searchEnd, corner));
  return [...(isNeeded ? left : left.slice(0, -1)), ...cornersFrom(corner)];
}

/** A front as a line to draw: the farthest node in each direction from the start. */
function frontOutline(front: readonly SearchNode[], start: LatLng, time: number): IsochroneFront {
  const farthest = new Map<number, { nm: number; node: SearchNode }>();
  for (const node of front) {
    if (node.leg.speed === 0) continue;
    const nm = haversineNm(start.lat, start.lng, node.lat, node.lng);
    const bearing = initialBearingDeg(start.lat, start.lng, node.lat, node.lng);
    const sector = Math.floor((bearing * FRONT_SECTORS) / 360);
    if (nm > (farthest.get(sector)?.nm ?? -1)) farthest.set(sector, { nm, node });
  }
  const nodes = [...farthest]
    .sort(([a], [b]) => a - b)
    .map(([, { node }]) => ({
      lat: node.lat,
      lng: node.lng,
      time,
      cumulativeDistanceNm: node.sailedNm,
    }));
  return { time, nodes };
}

/** The common input of the coarse and the fine search. */
interface SearchPlan {
  voyage: Voyage;
  departure: number;
  maxSteps: number;
  /** The shortest way by water in the same weather: the reference for all other routes. */
  directRoute: RoutedRoute;
  /** How the direct route is sailed. */
  directSailing: FixedPassage;
  /** Upper bound of the speed over the ground: the boat's maximum speed plus the strongest current. */
  maxSpeedKn: number;
}

function strongestCurrentKn({ series, part }: WeatherGridSummary): number {
  let strongestKn = part ? strongestCurrentKn(part) : 0;
  for (const kn of series.currentVelocity ?? []) if (kn > strongestKn) strongestKn = kn;
  return strongestKn;
}

/** Prepares the input of the searches. Null if there is nothing to search: no way, or no forecast for the departure. */
function planSearch(task: RoutingTask, grid: WeatherGrid): SearchPlan | null {
  const { ways, config, polar, barriers } = task;
  const [shortest = []] = ways;
  const start = shortest[0];
  const goal = shortest.at(-1);
  const { startMs = 0, endMs = Number.POSITIVE_INFINITY } = grid.timeRange ?? {};
  const departure = Math.max(config.departureTime.getTime(), task.now, startMs);
  if (!start || !goal || endMs <= departure) return null;

  const directSailing = {
    way: shortest,
    departure,
    polar,
    weather: grid,
    speedKn: config.speedKn,
    streams: task.streams,
  };
  const directRoute = sampleDirectRoute(directSailing);
  const maxHours = Math.min((endMs - departure) / HOUR_MS, DETOUR * directRoute.totalTimeHours + WAIT_HOURS);
  const stepHours = Math.max(
    config.timeStepMinutes / 60,
    maxHours / config.maxSteps,
    directRoute.totalTimeHours / DIRECT_STEPS,
  );
  const boat = sailingBoat(polar, task.weights ?? OBJECTIVE_WEIGHTS[config.objective]);
  const [land, osm] = [landAndDangers(), osmShoresBeside(ways)];
  const isBlocked: IsBlocked = (lat1, lng1, lat2, lng2) =>
    !boxContains(grid.bounds, lat2, lng2) ||
    meetsShore(land, lat1, lng1, lat2, lng2) ||
    (osm !== null && meetsShore(osm, lat1, lng1, lat2, lng2)) ||
    (barriers.length > 0 && segmentCrossesAnyBarrier(lat1, lng1, lat2, lng2, barriers));
  return {
    voyage: {
      start,
      goal,
      stepHours,
      boat,
      conditionsAt: conditionsIn(grid),
      streams: task.streams ?? null,
      limits: task.searchLimits ?? config.safetyLimits,
      isUnderWay: task.isUnderWay ?? false,
      endMs,
      isBlocked,
      shorePenaltyNm: shorePenaltyBeside(shortest),
    },
    departure,
    maxSteps: Math.ceil(maxHours / stepHours) + 1, // one more, to detect the end of the forecast
    directRoute,
    directSailing,
    maxSpeedKn: boat.maxSpeedKn + strongestCurrentKn(grid),
  };
}

/**
 * Searches twice: a coarse search finds a passage quickly, and its cost is the limit for the fine search, which also
 * returns the fronts. Null if cancelled, or if the wind is unknown at the departure.
 */
async function searchTwice(
  { ways, config, streams }: RoutingTask,
  { voyage, departure, maxSteps, directRoute, maxSpeedKn }: SearchPlan,
  { onProgress, signal }: RunOptions,
): Promise<{ end: SearchEnd; fronts: IsochroneFront[] } | null> {
  const { start, stepHours } = voyage;
  const stepNm = Math.max(SLOW_KN, directRoute.avgSpeed) * stepHours;
  const area = areaAround(ways.flat(), 'wide');
  const hoursSavedByStreams = streams ? maxHoursSaved(streams) : 0;
  const fronts: IsochroneFront[] = [];
  const breathe = breather();

  const search = (cells: keyof typeof CELL_STEPS, maxCost: number): Promise<SearchEnd | null> => {
    const isCoarse = cells === 'coarse';
    const costWithoutStreams = costToGo(voyage, { area, departure, maxSpeedKn, maxCost });
    return searchIsochrones({
      ...voyage,
      firstCorners: cornersOf(ways, start),
      departure,
      maxSteps,
      headings: isCoarse ? config.maxBearingCount / 2 : config.maxBearingCount,
      cellNm: Math.max(isCoarse ? MIN_COARSE_CELL_NM : 0, CELL_STEPS[cells] * stepNm),
      costToGo: hoursSavedByStreams
        ? (lat, lng) => costWithoutStreams(lat, lng) - hoursSavedByStreams
        : costWithoutStreams,
      maxCost,
      async onStep(step, front) {
        if (!isCoarse && front.length > 0)
          fronts.push(frontOutline(front, start, departure + step * stepHours * HOUR_MS));
        onProgress?.(isCoarse ? step / 4 : maxSteps / 4 + (step * 3) / 4, maxSteps);
        await breathe();
        return !signal?.aborted;
      },
    });
  };

  const coarse = await search('coarse', Number.POSITIVE_INFINITY); // no limit: no passage is known yet
  if (!coarse || signal?.aborted) return null;
  const fine = coarse.arrival
    ? await search('fine', coarse.arrival.cost * SLACK)
    : await search('any', Number.POSITIVE_INFINITY);
  if (!fine || signal?.aborted) return null;
  return { end: fine.arrival || !coarse.arrival ? fine : coarse, fronts };
}

/**
 * Finds the best passage in this weather. Returns it with its isochrones and the direct way; null if the run was
 * cancelled, or if the wind is unknown at the departure.
 */
export async function computeIsochroneRoute(
  task: RoutingTask,
  grid: WeatherGrid,
  options: RunOptions = {},
): Promise<IsochroneResult | null> {
  const plan = planSearch(task, grid);
  const search = plan && (await searchTwice(task, plan, options));
  if (!search) return null;
  const { voyage, departure, directRoute, directSailing } = plan;
  const { start, limits, isBlocked } = voyage;
  const { arrival, nearest, outOfWeather, isBarred, lacksWind } = search.end;
  const foundEnd = arrival ? waitInPlace(arrival, voyage) : nearest;
  const tight = foundEnd.parent ? pulledTight(foundEnd, voyage, arrival ? task.ways : []) : null;
  const { end, ahead, turns } = tight ?? { end: foundEnd, ahead: [] };
  const rest = arrival ? ahead : placesAhead(end, ahead, foundEnd.corner, voyage);
  const isWhole = rest.length === 0;

  const told = (route: RoutedRoute) => withWorstHours(route, grid, { streams: task.streams });
  const toldDirect = told(directRoute);
  // In a tidal stream minutes count.
  const onItsCourses = (route: RoutedRoute) =>
    isWhole && route.tidalStreams && waitsOf(route).length === 0
      ? sailedOnItsCourses(route, task, grid)
      : route;
  // A way that pulling couldn't better has no courses yet. Those that it gets mustn't cut corners close to land.
  const isTooClose: IsBlocked = (lat1, lng1, lat2, lng2) =>
    isBlocked(lat1, lng1, lat2, lng2) ||
    voyage.shorePenaltyNm({ lat: lat1, lng: lng1 }, { lat: lat2, lng: lng2 }) > MAX_PENALTY_NM;
  const found = onItsCourses(foundRoute(end, task, turns?.size ? isBlocked : isTooClose, turns));
  const restOfWay = isWhole ? undefined : atPlannedSpeed(end, rest, task.config.speedKn);
  const foundWay = told({ ...found, restOfWay });
  const isDirectBetter =
    isWhole &&
    !directRoute.windUnknownHours &&
    directRoute.totalTimeHours - found.totalTimeHours < MIN_HOURS_SAVED &&
    isSaferThan(toldDirect, foundWay) &&
    !isBeyondLimits(toldDirect, limits);
  const toldRoute = isDirectBetter
    ? told(
        onItsCourses(steeredRoute(sailedAlong(directSailing), directRoute.totalDistanceNm, task, isBlocked)),
      )
    : foundWay;
  const optimizedRoute = isWhole
    ? withWeatherAfterArrival(toldRoute, grid, task.config.safetyLimits)
    : toldRoute;
  const firstFront = { time: departure, nodes: [{ ...start, time: departure, cumulativeDistanceNm: 0 }] };
  const missingNm = pathLengthNm([end, ...rest]);
  const fronts = [firstFront, ...search.fronts];
  return {
    directRoute: toldDirect,
    optimizedRoute,
    // Only every third front and the last one are kept. That is enough, because the chart draws one for each day.
    isochrones: fronts.filter((_, i) => i % 3 === 0 || i === fronts.length - 1),
    paretoFront: [],
    selectedParetoIndex: -1,
    config: task.config,
    computedAt: task.now,
    waypointIndices: [0, optimizedRoute.points.length - 1],
    ...(!isWhole && { isPartialRoute: true, partialShortfallNm: missingNm }),
    ...(isBarred && { isBarred }),
    ...(lacksWind && { lacksWind }),
    ...((outOfWeather || (arrival && !isWhole)) && {
      weatherTruncated: true,
      weatherShortfallHours: missingNm / directRoute.avgSpeed,
    }),
  };
}
