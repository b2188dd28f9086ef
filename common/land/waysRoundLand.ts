import { RAD } from '../angles';
import {
  foldLongitude,
  haversineNm,
  type LatLng,
  longitudeDifference,
  pathLengthNm,
  placeOnLeg,
} from '../sphere';
import { cheapestWay } from './cheapestWay';
import { clearanceNm, TOUCHING_NM } from './clearance';
import { type KeepOut, keepOut, legTouches, placesRound } from './keepOut';
import { type LandMask, landStretches, meetsShore } from './landMask';
import { type Afloat, nearestWater } from './nearestWater';
import { seaDistances } from './seaDistances';
import { type Cost, straightenedWay, TURN_NM, wayCost } from './straightenedWay';
import { nextGates, type WaterMesh, waterMesh } from './waterMesh';

export interface Way {
  /** The two ends as they were given, and where the way turns between them. */
  points: LatLng[];
  distanceNm: number;
  /** Whether the first leg leads out of a harbour, the last into one, over what the coarse coast calls land. */
  fromHarbour: boolean;
  toHarbour: boolean;
}

export interface WayOptions {
  /** Areas that the way may not touch, each by its corners. */
  keepOut?: readonly (readonly LatLng[])[];
  /** Also answers the best way on the other side of the islands between the ends. */
  bothSides?: boolean;
  /** For the sailor's own route, which needs no turn at the nearest water where the harbour can be left straight. */
  isDrawn?: boolean;
  /** Fails with `GAVE_UP` after looking at so many places. A measure of work, so that slow computers find as much. */
  patience?: number;
}

/** Land is passed at this distance where there is room. */
const OFFING_NM = 1;

/** Each mile right along the shore costs as much as 1 + 3 miles at the full distance. */
const SHYNESS = 3;

/** A leg is charged for its closest point to land, but for no more than this length of it. */
const CLOSE_NM = 5;

/** A leg out of a harbour is looked at from here on. */
const OFF_HARBOUR_NM = 0.1;

/** No way is longer than 10 times the straight distance and 300 miles: from one end of a canal to the other is another voyage. */
const FARTHEST = 10;
const FARTHEST_NM = 300;

/** Prefers places nearer to the goal: the search is quicker, and the way at most 4 % longer. */
const EAGERNESS = 1.04;

/** A way on the other side of an island is shown when it costs at most 1.5 times as much as the best one. */
const OTHER_SIDE = 1.5;
const OTHER_SIDE_PATIENCE = 100_000;
const ISLANDS = 3;

/** What a leg is worth in miles: its length, more when it passes close to land, and `Infinity` when it touches any. */
function legCost(mask: LandMask, areas: readonly KeepOut[]): Cost {
  return (from, to) => {
    if (areas.some((area) => legTouches(area, from, to))) return Number.POSITIVE_INFINITY;
    const off = clearanceNm(mask, from.lat, from.lng, to.lat, to.lng, OFFING_NM);
    if (off < TOUCHING_NM) return Number.POSITIVE_INFINITY;
    const nm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    return nm + SHYNESS * (1 - off / OFFING_NM) * Math.min(nm, CLOSE_NM);
  };
}

/** Miles from either end of a leg between which each piece is charged by itself. */
const CUTS_NM = [0.25, 0.5, 1, 2, 4];

/** The same, but a harbour at one end makes only that end dear, not miles of open sea beyond it. */
const exactCost = (cost: Cost) => (from: LatLng, to: LatLng) => {
  const nm = haversineNm(from.lat, from.lng, to.lat, to.lng);
  const cuts = CUTS_NM.filter((cut) => 2 * cut < nm);
  const places = [...cuts, ...cuts.map((cut) => nm - cut).reverse()].map((cut) =>
    placeOnLeg(from, to, cut / nm),
  );
  return wayCost([from, ...places, to], cost);
};

/**
 * Whether a leg leaves a harbour as well without a turn at the nearest water: it crosses no more of what the coarse coast
 * calls land, and keeps as clear of the shore.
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

interface Found {
  points: LatLng[];
  cost: number;
}

/** The best way between two places on the water, pulled tight. */
function findWay(
  mesh: WaterMesh,
  start: Afloat,
  goal: Afloat,
  areas: readonly KeepOut[],
  limits?: Parameters<typeof cheapestWay>[3],
): Found | null {
  const cost = legCost(mesh.mask, areas);
  const corners = areas.flatMap(placesRound).flatMap((place) => nearestWater(mesh, place) ?? []);
  const own = [start, goal, ...corners];
  const ownWaters = new Set(own.flatMap(({ waters }) => waters));
  const neighbours = (place: Afloat): readonly Afloat[] => {
    const gates = nextGates(mesh, place);
    if (!place.waters.some((water) => ownWaters.has(water))) return gates;
    if (own.includes(place)) return [...gates, ...own];
    return [...gates, ...own.filter(({ waters }) => waters.some((water) => place.waters.includes(water)))];
  };
  const bySea = seaDistances(mesh.mask, start, goal);
  const toGo = (place: LatLng) =>
    Math.max(EAGERNESS * haversineNm(place.lat, place.lng, goal.lat, goal.lng), (bySea(place) - 60) / 1.08);
  const way = cheapestWay(start, goal, { neighbours, cost, toGo }, limits);
  if (!way) return null;
  const points = straightenedWay(way, cost, exactCost(cost));
  return { points, cost: wayCost(points, cost) };
}

/** The best ways on the other side of the islands that lie between the ends. */
function otherSides(
  mesh: WaterMesh,
  start: Afloat,
  goal: Afloat,
  areas: readonly KeepOut[],
  best: Found,
): Found[] {
  const eastwards = longitudeDifference(start.lng, goal.lng);
  const northwards = goal.lat - start.lat;
  const reach = pathLengthNm(best.points) / 60;
  const islands = landStretches(mesh.mask, start, goal)
    .sort((a, b) => b.to - b.from - (a.to - a.from))
    .slice(0, ISLANDS);
  return islands.flatMap(({ from, to }) => {
    const island = placeOnLeg(start, goal, (from + to) / 2);
    const shrink = Math.cos(island.lat * RAD);
    const length = Math.hypot(northwards, eastwards * shrink);
    // A line from the island across the best way closes that side.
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
    const limits = { atMost: OTHER_SIDE * best.cost, patience: OTHER_SIDE_PATIENCE };
    return findWay(mesh, start, goal, [...areas, line], limits) ?? [];
  });
}

/** Ways of one length are one way. */
const isNew = ({ cost }: Found, i: number, all: readonly Found[]) =>
  all.findIndex((way) => Math.abs(way.cost - cost) < 0.5) === i;

export const isNearOpenWater = (place: LatLng) => nearestWater(waterMesh(), place) !== null;

/**
 * The shortest way by water from one position to another, a mile off land where there is room; none when there is
 * no way. An end that the coarse coast calls land is a harbour: the way begins at the nearest water.
 */
export function waysRoundLand(from: LatLng, to: LatLng, options: WayOptions = {}): Way[] {
  const mesh = waterMesh();
  const [start, goal] = [nearestWater(mesh, from), nearestWater(mesh, to)];
  if (!start || !goal) return [];
  const areas = (options.keepOut ?? []).filter(({ length }) => length > 2).map(keepOut);
  const fromHarbour = start.lat !== from.lat || start.lng !== foldLongitude(from.lng);
  const toHarbour = goal.lat !== to.lat || goal.lng !== foldLongitude(to.lng);
  const whole = ({ points }: Found): Way => {
    const line = [from, ...points.slice(fromHarbour ? 0 : 1, toHarbour ? undefined : -1), to].map(
      ({ lat, lng }) => ({ lat, lng }),
    );
    if (options.isDrawn) {
      const cost = exactCost(legCost(mesh.mask, areas));
      if (fromHarbour && leavesStraight(mesh.mask, line, cost)) line.splice(1, 1);
      if (toHarbour && leavesStraight(mesh.mask, line.toReversed(), cost)) line.splice(-2, 1);
    }
    return { points: line, distanceNm: pathLengthNm(line), fromHarbour, toHarbour };
  };

  const isClear =
    !meetsShore(mesh.mask, start.lat, start.lng, goal.lat, goal.lng) &&
    !areas.some((area) => legTouches(area, start, goal));
  if (isClear) return [whole({ points: [start, goal], cost: 0 })];
  const atMost = FARTHEST * haversineNm(start.lat, start.lng, goal.lat, goal.lng) + FARTHEST_NM;
  const { patience } = options;
  const best = findWay(mesh, start, goal, areas, { atMost, patience, mustKnow: patience !== undefined });
  if (!best) return [];
  const others = options.bothSides ? otherSides(mesh, start, goal, areas, best) : [];
  return [best, ...others]
    .sort((a, b) => a.cost - b.cost)
    .filter(isNew)
    .map(whole);
}
