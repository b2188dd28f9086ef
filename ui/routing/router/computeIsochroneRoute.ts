import { meetsShore } from '../../../common/land/landMask';
import { landMask } from '../../../common/land/landTest';
import {
  boxContains,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  unwrapLongitude,
} from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import type { StreamTable } from '../../ocean/streams/streamField';
import { areaAround } from '../../weather/passage/lattice';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import { type RoutingBarrier, segmentCrossesAnyBarrier } from '../barriers/barriers';
import type { IsochroneConfig } from '../isochroneConfig';
import type { IsochroneFront, IsochroneResult, RoutedRoute } from '../isochroneResult';
import type { Polar } from '../polar/polar';
import { OBJECTIVE_WEIGHTS, type ObjectiveWeights } from '../scores';
import { liesStill } from '../waits';
import { withWeatherAfterArrival, withWeatherToCome } from './afterEnd';
import { costToGo } from './costToGo';
import { sampleDirectRoute } from './directRoute';
import { type SearchEnd, searchIsochrones } from './isochroneSearch';
import type { Corner, Reached, Voyage } from './reached';
import { routeFigures, type SailedPoint } from './routeFigures';
import { type IsBlocked, straightened, straitsNear } from './routeGeometry';
import { conditionsIn, sailingBoat, wavesKeep } from './sailing';
import { hoursSaved, inStream, streamsGoneRound, streamsOn } from './tidalStreams';
import { waitInPlace } from './waitInPlace';
import { withWorstHours } from './worstHours';

/** A passage to route. A plain record, so that it can be handed to a worker. */
export interface RoutingTask {
  /** The ways by water from the start to the goal, the shortest first. Each begins and ends on the water. */
  ways: readonly (readonly LatLng[])[];
  polar: Polar;
  config: IsochroneConfig;
  /** In place of the objective's. */
  weights?: ObjectiveWeights;
  barriers: readonly RoutingBarrier[];
  /** The tidal streams on the ways, where any are known. */
  streams?: StreamTable;
  keelDepthM: number;
  /** Litres an hour; 0 when unknown. */
  fuelLph: number;
  /** Epoch milliseconds. Nobody leaves earlier. */
  now: number;
}

export interface RunOptions {
  onProgress?(step: number, total: number): void;
  signal?: AbortSignal;
}

/** A passage may take so much longer than the direct way in the same weather, and wait so long for a gale to pass. */
const DETOUR = 1.5;
const WAIT_HOURS = 72;
/** The direct way takes no more steps than this: a longer one is sailed in longer steps. */
const DIRECT_STEPS = 120;
/**
 * Cells of a front measure so much of a step's way, or of that of a boat at this speed. Round calms and gales a fine
 * search comes within 2 % of the best time; with cells a fifth larger it doesn't. Where the coarse one found no way at
 * all, the next looks for any.
 */
const CELLS = { coarse: 2.5, fine: 0.6, any: 1 };
const SLOW_KN = 4;
/** The fine search looks for what is better than the coarse one's arrival. */
const SLACK = 1.005;
/** A front is drawn through so many places at most. */
const FRONT_SECTORS = 120;

/** The corners of all ways, each once: where two ways meet, they go on as one. */
function cornersOf(ways: RoutingTask['ways'], start: LatLng): Corner[] {
  const known = new Map<string, Corner>();
  return ways.map((way) => {
    const goal = way.at(-1) as LatLng;
    const toCorner = (next: Corner | null, { lat, lng }: LatLng): Corner => {
      const key = `${lat},${lng},${next?.id}`;
      const before = known.get(key);
      if (before) return before;
      const restNm = next ? next.restNm + haversineNm(lat, lng, next.lat, next.lng) : 0;
      const corner = { lat, lng: unwrapLongitude(lng, next?.lng ?? start.lng), next, restNm, id: known.size };
      known.set(key, corner);
      return corner;
    };
    return way.slice(1, -1).reduceRight(toCorner, toCorner(null, goal));
  });
}

/** Of a front the farthest places in each direction from the start. */
function outline(front: readonly Reached[], start: LatLng, time: number): IsochroneFront {
  const farthest = new Map<number, { nm: number; place: Reached }>();
  for (const place of front) {
    if (place.leg.speed === 0) continue;
    const nm = haversineNm(start.lat, start.lng, place.lat, place.lng);
    const bearing = initialBearingDeg(start.lat, start.lng, place.lat, place.lng);
    const sector = Math.floor((bearing * FRONT_SECTORS) / 360);
    if (nm > (farthest.get(sector)?.nm ?? -1)) farthest.set(sector, { nm, place });
  }
  const nodes = [...farthest]
    .sort(([a], [b]) => a - b)
    .map(([, { place }]) => ({
      lat: place.lat,
      lng: place.lng,
      time,
      cumulativeDistanceNm: place.sailedNm,
    }));
  return { time, nodes };
}

/** From the start to where the search ended: each place with the leg that leads on from it. */
function sailedTrack(end: Reached, polar: Polar, streams?: StreamTable): SailedPoint[] {
  const places: Reached[] = [];
  for (let place: Reached | null = end; place; place = place.parent) places.unshift(place);
  const track = places.flatMap(({ lat, lng, time, at }, i): SailedPoint[] => {
    const leg = places[i + 1]?.leg;
    if (!leg) return [];
    const { speed, twa, motoring, headingDeg } = leg;
    const keep = speed > 0 && !motoring ? wavesKeep(polar, at.waves, headingDeg) : 1;
    const stops = [{ lat, lng, part: 0 }, ...leg.turns];
    return stops.map((stop, j) => {
      const hours = ((stops[j + 1]?.part ?? 1) - stop.part) * leg.hours;
      const passed = time + stop.part * leg.hours * HOUR_MS;
      const met = streams ? inStream(at, streams, stop.lat, stop.lng, passed) : at;
      return { lat: stop.lat, lng: stop.lng, time: passed, at: met, hours, speed, twa, motoring, keep };
    });
  });
  const before = track.at(-1);
  const { lat, lng, time, at } = end;
  const { speed = 0, twa = 0, motoring = false, keep = 1 } = before ?? {};
  return [...track, { lat, lng, time, at, hours: 0, speed, twa, motoring, keep }];
}

/** A shorter spell is not worth a point of its own. */
const SPELL_HOURS = 2;

/** Where something begins or ends to hold, for a while at least. */
function turns(track: readonly SailedPoint[], holds: (point: SailedPoint) => boolean): SailedPoint[] {
  const found: SailedPoint[] = [];
  let held = track[0] && holds(track[0]);
  for (const [i, place] of track.entries()) {
    if (holds(place) === held) continue;
    const until = track.find((later, j) => j > i && holds(later) === held) ?? track.at(-1);
    if ((until?.time ?? 0) - place.time < SPELL_HOURS * HOUR_MS) continue;
    held = holds(place);
    found.push(place);
  }
  return found;
}

function optimizedRoute(end: Reached, task: RoutingTask, isBlocked: IsBlocked): RoutedRoute {
  const [direct = []] = task.ways;
  const track = sailedTrack(end, task.polar, task.streams);
  const whole = routeFigures(track, end.sailedNm);
  // The chart draws each leg as it begins: under engine, and in an unknown sea. A wait keeps its place and its end.
  const changes = new Set([
    ...turns(track, (at) => at.motoring),
    ...turns(track, ({ at }) => !at?.waves),
    ...track.filter((at, i) => liesStill(track[i - 1], at) !== liesStill(at, track[i + 1])),
  ]);
  const stays = track.filter((place) => changes.has(place));
  const kept = new Set(straightened(track, stays, isBlocked));
  const points = whole.points.filter((_, i) => kept.has(track[i] as SailedPoint));
  const straits = straitsNear(track[0] as SailedPoint, end);
  const streams = task.streams ? streamsOn(track, task.streams) : [];
  const goneRound = task.streams ? streamsGoneRound(direct, track, task.streams) : [];
  const { motoringHours, sailingHours } = whole;
  const hoursUnderWay = motoringHours + sailingHours;
  return {
    ...whole,
    points,
    track: whole.points,
    rawPointCount: track.length,
    smoothedPointCount: points.length,
    fuelScore: hoursUnderWay > 0 ? Math.round((100 * sailingHours) / hoursUnderWay) : 100,
    ...(straits.length > 0 && { straitsCrossed: straits }),
    ...(streams.length > 0 && { tidalStreams: streams }),
    ...(goneRound.length > 0 && { streamsGoneRound: goneRound }),
    ...(task.fuelLph > 0 && { fuelLiters: Math.round(motoringHours * task.fuelLph * 10) / 10 }),
  };
}

/**
 * The best passage in this weather, with its fronts and the direct way. Null when the run was cancelled, or when no
 * wind is known for the departure.
 */
export async function computeIsochroneRoute(
  task: RoutingTask,
  grid: WeatherGrid,
  { onProgress, signal }: RunOptions = {},
): Promise<IsochroneResult | null> {
  const { ways, config, polar, barriers } = task;
  const [shortest] = ways;
  const [start, goal] = [shortest?.[0], shortest?.at(-1)];
  if (!shortest || !start || !goal) return null;
  const departure = Math.max(config.departureTime.getTime(), task.now, grid.timeRange?.startMs ?? 0);
  if (grid.timeRange && grid.timeRange.endMs <= departure) return null;

  const land = landMask();
  const isBlocked: IsBlocked = (lat1, lng1, lat2, lng2) =>
    !boxContains(grid.bounds, lat2, lng2) ||
    meetsShore(land, lat1, lng1, lat2, lng2) ||
    (barriers.length > 0 && segmentCrossesAnyBarrier(lat1, lng1, lat2, lng2, barriers));

  const directRoute = sampleDirectRoute({
    way: shortest,
    departure,
    polar,
    weather: grid,
    speedKn: config.speedKn,
    streams: task.streams,
  });
  const knownHours = ((grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY) - departure) / HOUR_MS;
  const hours = Math.min(knownHours, DETOUR * directRoute.totalTimeHours + WAIT_HOURS);
  // A passage too long for the steps that are allowed is sailed in longer ones.
  const stepHours = Math.max(
    config.timeStepMinutes / 60,
    hours / config.maxSteps,
    directRoute.totalTimeHours / DIRECT_STEPS,
  );
  // One more, to learn that the weather ends.
  const maxSteps = Math.ceil(hours / stepHours) + 1;
  const boat = sailingBoat(polar, task.keelDepthM, task.weights ?? OBJECTIVE_WEIGHTS[config.objective]);
  const stepNm = Math.max(SLOW_KN, directRoute.avgSpeed) * stepHours;
  let strongestCurrent = 0;
  for (const { series } of [grid, grid.currents ?? grid])
    for (const kn of series.currentVelocity ?? []) if (kn > strongestCurrent) strongestCurrent = kn;
  const fastestKn = boat.fastest + strongestCurrent;
  const fronts: IsochroneFront[] = [];
  const breathe = breather();

  const voyage: Voyage = {
    start,
    goal,
    stepHours,
    boat,
    conditionsAt: conditionsIn(grid),
    streams: task.streams ?? null,
    limits: config.safetyLimits,
    endMs: grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY,
    isBlocked,
  };
  const area = areaAround(ways.flat(), 'wide');
  const saved = task.streams ? hoursSaved(task.streams) : 0;

  const search = (cells: keyof typeof CELLS, mostCost: number): Promise<SearchEnd | null> => {
    const coarse = cells === 'coarse';
    const inStillWater = costToGo(voyage, { area, departure, fastestKn, mostCost });
    return searchIsochrones({
      ...voyage,
      firstCorners: cornersOf(ways, start),
      departure,
      maxSteps,
      headings: coarse ? config.maxBearingCount / 2 : config.maxBearingCount,
      cellNm: Math.max(coarse ? 12 : 0, CELLS[cells] * stepNm),
      costToGo: saved ? (lat, lng) => inStillWater(lat, lng) - saved : inStillWater,
      mostCost,
      async onStep(step, front) {
        if (!coarse && front.length > 0)
          fronts.push(outline(front, start, departure + step * stepHours * HOUR_MS));
        onProgress?.(coarse ? step / 4 : maxSteps / 4 + (step * 3) / 4, maxSteps);
        await breathe();
        return !signal?.aborted;
      },
    });
  };

  const coarse = await search('coarse', Number.POSITIVE_INFINITY);
  if (!coarse || signal?.aborted) return null;
  const fine = coarse.arrival
    ? await search('fine', coarse.arrival.cost * SLACK)
    : await search('any', Number.POSITIVE_INFINITY);
  if (!fine || signal?.aborted) return null;
  const { arrival, nearest, outOfWeather, isBarred } = fine.arrival || !coarse.arrival ? fine : coarse;
  const end = arrival ? waitInPlace(arrival, voyage) : nearest;

  const sailed = withWorstHours(optimizedRoute(end, task, isBlocked), grid);
  const { endMs, conditionsAt, limits } = voyage;
  const route = arrival
    ? withWeatherAfterArrival(sailed, endMs, conditionsAt, limits)
    : withWeatherToCome(sailed, endMs, conditionsAt);
  const first = { time: departure, nodes: [{ ...start, time: departure, cumulativeDistanceNm: 0 }] };
  const missingNm = end.toCornerNm + end.corner.restNm;
  return {
    directRoute: withWorstHours(directRoute, grid),
    optimizedRoute: route,
    isochrones: [first, ...fronts].filter((_, i) => i % 3 === 0 || i === fronts.length),
    paretoFront: [],
    selectedParetoIndex: -1,
    config,
    computedAt: task.now,
    waypointIndices: [0, route.points.length - 1],
    ...(!arrival && { isPartialRoute: true, partialShortfallNm: missingNm }),
    ...(isBarred && { isBarred }),
    ...(outOfWeather && { weatherTruncated: true, weatherShortfallHours: missingNm / directRoute.avgSpeed }),
  };
}
