import { RAD } from '../angles';
import {
  foldLongitude,
  haversineNm,
  type LatLng,
  longitudeDifference,
  pathLengthNm,
  placeOnLeg,
} from '../sphere';
import { isThroughCanal } from './canals';
import { cheapestWay } from './cheapestWay';
import { clearanceNm } from './clearance';
import { OFF_HARBOUR_NM, QUAY_NM } from './inlandEnds';
import { type KeepOut, keepOut, legTouches, placesRound } from './keepOut';
import { lakeAt, lakesNear } from './lakes';
import type { LandMask } from './landMask';
import { AT_SEA, COARSE_NM, exactCost, IN_SOUNDS, leastCost, legCost, offingOfEnds } from './legCost';
import { type Afloat, nearestWater } from './nearestWater';
import { keptOffHeadlands } from './offHeadlands';
import { isPort } from './ports';
import { seaDistances } from './seaDistances';
import { landStretches, meetsShore } from './shoresNear';
import { type Cost, straightenedWay, TURN_NM, wayCost } from './straightenedWay';
import { nextGates, type WaterMesh, waterMesh } from './waterMesh';

/** A route by water between two positions. */
export interface Way {
  /** The two ends as given, with the turns between them. */
  points: LatLng[];
  distanceNm: number;
  /** Miles from each end to the nearest open water. More than 0 for most harbours, because the coastline is coarse. */
  inlandNm: readonly [start: number, end: number];
  /** The same, but 0 for known harbours: the sailor is told only of other places that they are on land. */
  ashoreNm: readonly [start: number, end: number];
}

export interface WayOptions {
  /** Areas that the way must not touch, each by its corners. */
  keepOut?: readonly (readonly LatLng[])[];
  /** Also returns the best ways on the other side of the islands between the ends. */
  bothSides?: boolean;
  /** For a route that the user edits: omits the turn at the nearest water when the harbour can be left in a straight line. */
  isDrawn?: boolean;
  /** Throws `GAVE_UP` after visiting this many places. A count, not a time, so that slow computers find the same ways. */
  maxPlacesVisited?: number;
  /** Finds no way that costs more, as `legCost` counts. */
  atMostNm?: number;
}

/**
 * Longest way to look for: 10 times the straight distance plus 300 miles. Without this limit, a way between the two ends of a
 * canal, which isn't on the map, would lead round a continent.
 */
const MAX_DETOUR_FACTOR = 10;
const MAX_DETOUR_NM = 300;

/** Weight of the A* heuristic. Above 1 the search is faster, and the way at most 6 % longer. */
const HEURISTIC_WEIGHT = 1.06;
/** `seaDistances` can be too long by this, the size of a cell. */
const CELL_NM = 6;

/** A way on the other side of an island may cost up to this many times as much as the best one. */
const MAX_OTHER_SIDE_FACTOR = 1.5;
/** Search budget for a way on the other side of an island. */
const OTHER_SIDE_MAX_PLACES = 100_000;
/** Maximum number of islands whose other side is searched: the widest ones on the straight line between the ends. */
const MAX_ISLANDS = 3;

/**
 * Whether the turn at the nearest water outside a harbour can be omitted: the direct leg crosses hardly more land and keeps as
 * clear of the shore.
 */
function leavesStraight(mask: LandMask, [harbour, water, next]: readonly LatLng[], cost: Cost): boolean {
  if (!harbour || !water || !next) return false;
  const nm = haversineNm(harbour.lat, harbour.lng, next.lat, next.lng);
  const inlandNm = haversineNm(harbour.lat, harbour.lng, water.lat, water.lng);
  const [shore, ...more] = landStretches(mask, harbour, next);
  const atSeaNm = (shore?.to ?? 0) * nm + OFF_HARBOUR_NM;
  if (more.length > 0 || atSeaNm > Math.min(nm, inlandNm + 2 * OFF_HARBOUR_NM)) return false;
  return cost(placeOnLeg(harbour, next, atSeaNm / nm), next) <= cost(water, next) + TURN_NM;
}

/** Whether a leg is clear of land. Between its harbours it also keeps clear of what the coarse coastline can lack. */
function isClearLeg(mask: LandMask, from: LatLng, to: LatLng): boolean {
  if (meetsShore(mask, from.lat, from.lng, to.lat, to.lng)) return false;
  const harbour = AT_SEA.offingNm / haversineNm(from.lat, from.lng, to.lat, to.lng);
  if (harbour >= 0.5) return true;
  const [west, east] = [placeOnLeg(from, to, harbour), placeOnLeg(from, to, 1 - harbour)];
  return clearanceNm(mask, west.lat, west.lng, east.lat, east.lng, COARSE_NM) >= COARSE_NM;
}

interface CostedWay {
  points: LatLng[];
  cost: number;
}

/** The best way between two positions on the water, straightened. */
function findWay(
  mesh: WaterMesh,
  start: Afloat,
  goal: Afloat,
  areas: readonly KeepOut[],
  limits?: Parameters<typeof cheapestWay>[3],
): CostedWay | null {
  const offOfEnds = offingOfEnds(mesh.mask, IN_SOUNDS.offingNm);
  const cost = legCost(mesh.mask, areas, IN_SOUNDS, offOfEnds);
  const atLeast = leastCost(offOfEnds, IN_SOUNDS);
  const corners = areas.flatMap(placesRound).flatMap((place) => nearestWater(mesh, place) ?? []);
  const places = [start, goal, ...corners];
  const watersOfPlaces = new Set(places.flatMap(({ waters }) => waters));
  const neighbours = (place: Afloat): readonly Afloat[] => {
    const gates = nextGates(mesh, place);
    if (!place.waters.some((water) => watersOfPlaces.has(water))) return gates;
    if (places.includes(place)) return [...gates, ...places];
    return [...gates, ...places.filter(({ waters }) => waters.some((water) => place.waters.includes(water)))];
  };
  const bySea = seaDistances(mesh.mask, start, goal, limits?.atMost);
  const toGo = (place: LatLng) =>
    HEURISTIC_WEIGHT *
    Math.max(haversineNm(place.lat, place.lng, goal.lat, goal.lng), bySea(place) - CELL_NM);
  const way = cheapestWay(start, goal, { neighbours, cost, atLeast, toGo }, limits);
  if (!way) return null;
  const costAtSea = legCost(mesh.mask, areas, AT_SEA);
  const points = keptOffHeadlands(straightenedWay(way, costAtSea, exactCost(costAtSea)), mesh.mask, areas);
  return { points, cost: wayCost(points, cost) };
}

/** The best ways on the other side of the islands that lie between the ends. */
function otherSides(
  mesh: WaterMesh,
  start: Afloat,
  goal: Afloat,
  areas: readonly KeepOut[],
  best: CostedWay,
): CostedWay[] {
  const eastwards = longitudeDifference(start.lng, goal.lng);
  const northwards = goal.lat - start.lat;
  const reach = pathLengthNm(best.points) / 60;
  const islands = landStretches(mesh.mask, start, goal)
    .sort((a, b) => b.to - b.from - (a.to - a.from))
    .slice(0, MAX_ISLANDS);
  return islands.flatMap(({ from, to }) => {
    const island = placeOnLeg(start, goal, (from + to) / 2);
    const shrink = Math.cos(island.lat * RAD);
    const length = Math.hypot(northwards, eastwards * shrink);
    // A barrier from the island across the best way forces the search to the other side.
    const across = [reach / length, -reach / length].map((far) =>
      keepOut([
        island,
        {
          lat: Math.max(-90, Math.min(90, island.lat + far * eastwards * shrink)),
          lng: island.lng - (far * northwards) / shrink,
        },
      ]),
    );
    const line = across.find((side) =>
      best.points.some((to, i) => i > 0 && legTouches(side, best.points[i - 1] as LatLng, to)),
    );
    if (!line) return [];
    const limits = { atMost: MAX_OTHER_SIDE_FACTOR * best.cost, maxPlacesVisited: OTHER_SIDE_MAX_PLACES };
    return findWay(mesh, start, goal, [...areas, line], limits) ?? [];
  });
}

/** Filters duplicates: ways of the same cost are the same way. */
const isNew = ({ cost }: CostedWay, i: number, ways: readonly CostedWay[]) =>
  ways.findIndex((way) => Math.abs(way.cost - cost) < 0.5) === i;

const isSamePlace = (a: LatLng, b: LatLng) => a.lat === b.lat && a.lng === foldLongitude(b.lng);
/** Miles from a position to the water where a way from it begins: 0 if it is there. */
const inlandMiles = (place: LatLng, water: LatLng) =>
  isSamePlace(water, place) ? 0 : haversineNm(place.lat, place.lng, water.lat, water.lng);

/** A harbour between two waters lies at most so far from both. */
const BETWEEN_WATERS_NM = 3;
/** A mile over land, from a harbour to another water than the nearest, counts as many by water. */
const OVERLAND_FACTOR = 10;

/**
 * The positions on the water at which a way can begin and end: a pair on each water that both harbours have, the lakes first. None
 * when a way would lead from one water to another.
 */
function endsAfloat(mesh: WaterMesh, from: LatLng, to: LatLng): [start: Afloat, goal: Afloat][] {
  const [start, goal] = [nearestWater(mesh, from), nearestWater(mesh, to)];
  if (!start || !goal) return [];
  const on = (water: number | null, place: LatLng, nearest: Afloat) => {
    if (lakeAt(mesh.mask, nearest) === water) return nearest;
    return isSamePlace(nearest, place) ? null : nearestWater(mesh, place, water);
  };
  const lakesOfGoal = lakesNear(mesh.mask, to, BETWEEN_WATERS_NM);
  const shared = lakesNear(mesh.mask, from, BETWEEN_WATERS_NM).filter((lake) => lakesOfGoal.includes(lake));
  const waters = new Set([...shared, lakeAt(mesh.mask, start), lakeAt(mesh.mask, goal)]);
  return [...waters].flatMap((water): [Afloat, Afloat][] => {
    const first = on(water, from, start);
    const last = first && on(water, to, goal);
    return last ? [[first, last]] : [];
  });
}

/** Whether a route can begin or end at a position. */
export const isNearOpenWater = (place: LatLng) => nearestWater(waterMesh(), place) !== null;

/**
 * Finds the way by water between two positions: a straight leg if nothing is in the way, else the shortest way round, a mile
 * off land where there is room. The list is empty when there is none. A harbour is connected to the nearest open water. A leg
 * through a canal stays as it is.
 */
export function waysRoundLand(from: LatLng, to: LatLng, options: WayOptions = {}, mesh = waterMesh()): Way[] {
  const areas = (options.keepOut ?? []).filter(({ length }) => length > 2).map(keepOut);
  if (isThroughCanal(from, to) && !areas.some((area) => legTouches(area, from, to))) {
    const distanceNm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    return [{ points: [from, to], distanceNm, inlandNm: [0, 0], ashoreNm: [0, 0] }];
  }
  // Between harbours that share two waters, the shorter way counts.
  let best: { ways: Way[]; nm: number } | undefined;
  for (const ends of endsAfloat(mesh, from, to)) {
    const ways = waysBetween(mesh, [from, to], ends, areas, options, best?.nm ?? options.atMostNm);
    const [way] = ways;
    if (!way) continue;
    const nm = way.distanceNm + OVERLAND_FACTOR * (way.inlandNm[0] + way.inlandNm[1]);
    if (!best || nm < best.nm) best = { ways, nm };
  }
  return best?.ways ?? [];
}

/** The ways between two positions that begin and end at the given ones on the water. */
function waysBetween(
  mesh: WaterMesh,
  [from, to]: readonly [LatLng, LatLng],
  [start, goal]: readonly [Afloat, Afloat],
  areas: readonly KeepOut[],
  options: WayOptions,
  atMostNm = Number.POSITIVE_INFINITY,
): Way[] {
  const inlandNm = [inlandMiles(from, start), inlandMiles(to, goal)] as const;
  const [startInlandNm, goalInlandNm] = inlandNm;
  const ashoreNm = [isPort(from) ? 0 : startInlandNm, isPort(to) ? 0 : goalInlandNm] as const;
  const withEnds = ({ points }: CostedWay): Way => {
    const line = [
      from,
      ...points.slice(startInlandNm > 0 ? 0 : 1, goalInlandNm > 0 ? undefined : -1),
      to,
    ].map(({ lat, lng }) => ({ lat, lng }));
    if (options.isDrawn) {
      const cost = exactCost(legCost(mesh.mask, areas, AT_SEA));
      const isHarbour = (nm: number) => nm > 0 && nm <= QUAY_NM;
      if (isHarbour(startInlandNm) && leavesStraight(mesh.mask, line, cost)) line.splice(1, 1);
      if (isHarbour(goalInlandNm) && leavesStraight(mesh.mask, line.toReversed(), cost)) line.splice(-2, 1);
    }
    return { points: line, distanceNm: pathLengthNm(line), inlandNm, ashoreNm };
  };

  if (isClearLeg(mesh.mask, start, goal) && !areas.some((area) => legTouches(area, start, goal)))
    return [withEnds({ points: keptOffHeadlands([start, goal], mesh.mask, areas), cost: 0 })];
  const detourNm = MAX_DETOUR_FACTOR * haversineNm(start.lat, start.lng, goal.lat, goal.lng) + MAX_DETOUR_NM;
  const atMost = Math.min(atMostNm, detourNm);
  const { maxPlacesVisited } = options;
  const best = findWay(mesh, start, goal, areas, {
    atMost,
    maxPlacesVisited,
    throwsOnLimit: maxPlacesVisited !== undefined && atMostNm === Number.POSITIVE_INFINITY,
  });
  if (!best) return [];
  const otherWays = options.bothSides ? otherSides(mesh, start, goal, areas, best) : [];
  return [best, ...otherWays]
    .sort((a, b) => a.cost - b.cost)
    .filter(isNew)
    .map(withEnds);
}
