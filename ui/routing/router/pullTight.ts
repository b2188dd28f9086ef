import { directionOf, RAD } from '../../../common/angles';
import { clearanceNm } from '../../../common/land/clearance';
import { landMask } from '../../../common/land/landTest';
import { haversineNm, type LatLng, longitudeDifference, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { speedOverGround } from './directRoute';
import { isTooRough, type Motion } from './sailing';
import { lengthOf } from './seaCells';
import {
  conditionsAhead,
  isWithinLimitsBetween,
  type Leg,
  NO_LEG,
  pathTo,
  type SearchNode,
  type Voyage,
} from './searchNode';
import { conditionsInStream, DEGREE_NM, streamsWithin } from './tidalStreams';

// The search knows only headings and cells. Here the way that it found is sailed again in small pieces, and its turning points are
// moved to where the passage costs least.

/** A point of the way, where the boat may alter course. */
interface Turn extends LatLng {
  /** Waits and places in tidal streams are neither moved nor removed. */
  isFixed: boolean;
  /** The end of a wait, in epoch milliseconds. */
  waitsUntil?: number;
}

/** The boat's arrival at a point of the way. */
interface Arrival extends Turn {
  time: number;
  /** In weighted hours, as in the search. */
  cost: number;
  /** Cost with the penalties for bad weather and for land close by: the lowest is the best. */
  rank: number;
  roughHours: number;
  sailedNm: number;
  before: Arrival | null;
  leg: Leg;
}

/** A voyage, with the length of the pieces in which its legs are sailed. The weather is read once in each. */
type Trial = Voyage & { pieceNm: number };

/** Penalty in hours for each hour beyond the limits: high enough that the way leads out of that weather. */
const ROUGH_PENALTY = 50;
/** A leg that comes closer to land than this has a penalty, and the highest one, in hours, if it touches. */
const OFFING_NM = 0.2;
const TOUCHING_PENALTY = 0.25;
/** A turning point that saves less than this goes. */
const MIN_HOURS_SAVED = 10 / 60;
/** So close to land no turning point goes, because the way bends round the shore. */
const NEAR_LAND_NM = 2;
/** Distances by which turning points are moved, one after the other. */
const MOVES_NM = [16, 4, 1, 0.5, 0.25, 0.12];
/** New points are tried at this multiple of that distance from the present ones. */
const BEND = 4;
/** A leg may leave out the places around two successive points. */
const MAX_STAGES = 3;
/** The points are moved again by the same distance while that saves at least this much. */
const MIN_GAIN_HOURS = 0.05;
const MAX_ROUNDS = 12;
/** While points are moved, the weather is read less often than at last, and the limits are a little lower instead. */
const TRIAL_PIECE_NM = 5;
const TRIAL_LIMITS = 0.99;
/** The search reads the weather once in each step, so its hours can be too few by this factor. */
const SEARCH_ERROR = 1.02;

const isNearLand = ({ lat, lng }: LatLng) =>
  clearanceNm(landMask(), lat, lng, lat, lng, NEAR_LAND_NM) < NEAR_LAND_NM;

/** Waits at a place. */
function wait(from: Arrival, to: Turn, until: number, voyage: Voyage): Arrival | null {
  const time = Math.max(from.time, until);
  const conditions = voyage.conditionsAt(from.lat, from.lng, from.time);
  if (!conditions) return null;
  const hours = (time - from.time) / HOUR_MS;
  const cost = hours * voyage.boat.costPerHour(conditions, false); // false: not under engine
  const leg = { ...NO_LEG, hours, headingDeg: from.leg.headingDeg };
  return { ...from, ...to, time, cost: from.cost + cost, rank: from.rank + cost, before: from, leg };
}

/** Sails straight to a point. Null if land, a zone, a strong current or unknown weather prevents it. */
function sail(from: Arrival, to: Turn, voyage: Trial): Arrival | null {
  if (to.waitsUntil) return wait(from, to, to.waitsUntil, voyage);
  const { boat, conditionsAt, limits, isBlocked } = voyage;
  if (isBlocked(from.lat, from.lng, to.lat, to.lng)) return null;
  const offNm = clearanceNm(landMask(), from.lat, from.lng, to.lat, to.lng, OFFING_NM);
  const north = to.lat - from.lat;
  const east = longitudeDifference(from.lng, to.lng);
  const y = north * DEGREE_NM;
  const eastAt = (lat: number) => east * DEGREE_NM * Math.cos(lat * RAD);
  const roughlyNm = lengthOf(eastAt(from.lat + north / 2), y);
  const streams = streamsWithin(voyage.streams, from, roughlyNm);
  const pieces = Math.max(1, Math.ceil(roughlyNm / (streams ? 1 : voyage.pieceNm)));
  const motion: Motion = { speed: 0, northKn: 0, eastKn: 0, twa: 0, motoring: false };
  let first: Pick<Leg, 'speed' | 'twa' | 'motoring' | 'headingDeg'> = NO_LEG;
  let { time, cost, roughHours } = from;
  let distanceNm = 0;
  let hours = 0;
  for (let piece = 0; piece < pieces; piece++) {
    const part = (piece + 0.5) / pieces;
    const lat = from.lat + part * north;
    const lng = from.lng + part * east;
    const middleMs = time + (hours * HOUR_MS) / 2; // as long as the piece before
    const inGrid = conditionsAt(lat, lng, middleMs);
    if (!inGrid) return null;
    const conditions = streams ? conditionsInStream(inGrid, streams, lat, lng, middleMs) : inGrid;
    const x = eastAt(lat);
    const nm = lengthOf(x, y) / pieces;
    const headingDeg = directionOf(x, y);
    boat.steer(motion, headingDeg, conditions);
    const { speed, twa, motoring } = motion;
    if (piece === 0) first = { speed, twa, motoring, headingDeg };
    const overGround = speedOverGround({ speed, isTacking: false }, headingDeg, conditions.current);
    if (overGround.isOverpowered) return null;
    hours = nm / overGround.speed;
    cost += hours * boat.costPerHour(conditions, motoring);
    if (isTooRough(conditions, limits)) roughHours += hours;
    distanceNm += nm;
    time += hours * HOUR_MS;
  }
  const penalty = ROUGH_PENALTY * (roughHours - from.roughHours) + TOUCHING_PENALTY * (1 - offNm / OFFING_NM);
  const { speed, twa, motoring, headingDeg } = first;
  return {
    ...to,
    time,
    cost,
    rank: from.rank + cost - from.cost + penalty,
    roughHours,
    sailedNm: from.sailedNm + distanceNm,
    before: from,
    leg: { hours: (time - from.time) / HOUR_MS, distanceNm, speed, twa, motoring, headingDeg, turns: [] },
  };
}

/** The arrivals from the departure to this one. */
function arrivalsTo(end: Arrival): Arrival[] {
  const way: Arrival[] = [];
  for (let at: Arrival | null = end; at; at = at.before) way.unshift(at);
  return way;
}

const sailAll = (way: readonly [Arrival, ...Turn[]], voyage: Trial) =>
  way.slice(1).reduce<Arrival | null>((at, turn) => at && sail(at, turn, voyage), way[0]);

/** A point on the way, and the places around it to which it may be moved: across the leg and, at a turning point, along it. */
function placesAround(from: LatLng, to: LatLng, turn: LatLng, nm: number, directions: 2 | 4): Turn[] {
  const cos = Math.cos(turn.lat * RAD);
  const course = directionOf(longitudeDifference(from.lng, to.lng) * cos, to.lat - from.lat);
  const moved = Array.from({ length: directions }, (_, i) => {
    const direction = (course + 90 + (i * 360) / directions) * RAD;
    return {
      lat: turn.lat + (nm / DEGREE_NM) * Math.cos(direction),
      lng: turn.lng + ((nm / DEGREE_NM) * Math.sin(direction)) / cos,
    };
  });
  return [turn, ...moved].map(({ lat, lng }) => ({ lat, lng, isFixed: false }));
}

/** For each turning point, and for some points between them, the places to which it may be moved. */
function stagesAround(way: readonly Arrival[], nm: number, hasBends: boolean): Turn[][] {
  const bendNm = BEND * nm;
  return way.flatMap((turn, i) => {
    const [before, after] = [way[i - 1], way[i + 1]];
    const places = before && after && !turn.isFixed ? placesAround(before, after, turn, nm, 4) : [turn];
    if (!hasBends || !before || turn.waitsUntil) return [places];
    const legNm = turn.leg.distanceNm;
    const parts = legNm > 3 * bendNm ? [bendNm / legNm, 1 - bendNm / legNm] : legNm > bendNm / 2 ? [0.5] : [];
    const between = parts.map((part) => placesAround(before, turn, placeOnLeg(before, turn, part), nm, 2));
    return [...between, places];
  });
}

/** The best way through places around the points of this one. It may leave out points, and have new ones between them. */
function movedOnce(end: Arrival, nm: number, voyage: Trial, hasBends: boolean): Arrival | null {
  const way = arrivalsTo(end) as [Arrival, ...Arrival[]];
  const stages = stagesAround(way, nm, hasBends);
  const reached = [[way[0]]];
  for (const [i, places] of stages.entries()) {
    if (i === 0) continue;
    const lastFixed = stages.findLastIndex(([turn], j) => j < i && turn?.isFixed);
    const origins = reached
      .slice(Math.max(0, lastFixed, i - MAX_STAGES))
      .reverse()
      .flat();
    reached.push(places.flatMap((place) => bestArrival(origins, place, voyage) ?? []));
  }
  return reached.at(-1)?.[0] ?? null;
}

/** The best way to a place from one of some others. */
function bestArrival(origins: readonly Arrival[], place: Turn, voyage: Trial): Arrival | null {
  const turnHours = isNearLand(place) ? 0 : MIN_HOURS_SAVED;
  let best: Arrival | null = null;
  for (const from of origins) {
    const fastest = haversineNm(from.lat, from.lng, place.lat, place.lng) / voyage.boat.maxSpeedKn;
    if (best && from.rank + fastest + turnHours > best.rank) continue;
    const there = sail(from, place, voyage);
    if (!there) continue;
    there.rank += turnHours;
    if (!best || there.rank < best.rank) best = there;
  }
  return best;
}

/** Moves the points by this distance until that saves hardly anything. New points are tried only at first. */
function moved(end: Arrival, nm: number, voyage: Trial): Arrival {
  let best = end;
  for (let round = 0; round < MAX_ROUNDS; round++) {
    const next = movedOnce(best, nm, voyage, round === 0);
    const gain = next ? best.rank - next.rank : 0;
    if (next && gain > 0) best = next;
    if (round > 0 && gain < MIN_GAIN_HOURS) break;
  }
  return best;
}

/** The points of a path that the search found. */
function turnsOf(end: SearchNode, { streams }: Voyage): Turn[] {
  const path = pathTo(end);
  const isWait = (node: SearchNode | undefined) => node?.parent != null && node.leg.speed === 0;
  return path.flatMap((node, i) => {
    const { lat, lng, time, leg } = node;
    const isFixed =
      isWait(node) || isWait(path[i + 1]) || streamsWithin(streams, node, leg.distanceNm) !== null;
    const corners = leg.turns.map((corner) => ({ lat: corner.lat, lng: corner.lng, isFixed }));
    return [...corners, { lat, lng, isFixed, ...(isWait(node) && { waitsUntil: time }) }];
  });
}

/**
 * Pulls the way that the search found tight: moves its turning points to where the passage costs least, and removes those that save
 * less than ten minutes. Returns its end, and the nodes at which the boat alters course. Null if the way must stay as it was found,
 * for instance where she beats through a narrow passage.
 */
export function pulledTight(
  end: SearchNode,
  voyage: Voyage,
): { end: SearchNode; turns: ReadonlySet<SearchNode> } | null {
  const [origin] = pathTo(end) as [SearchNode];
  const [first, ...turns] = turnsOf(end, voyage) as [Turn, ...Turn[]];
  const { time, cost } = origin;
  const start = { ...first, time, cost, rank: 0, roughHours: 0, sailedNm: 0, before: null, leg: NO_LEG };
  const exact = { ...voyage, pieceNm: 1 };
  const found = sailAll([start, ...turns], exact);
  if (!found) return null;
  const { maxWindKts, maxGustKts, maxWaveM } = voyage.limits;
  const limits = {
    maxWindKts: TRIAL_LIMITS * maxWindKts,
    maxGustKts: TRIAL_LIMITS * maxGustKts,
    maxWaveM: TRIAL_LIMITS * maxWaveM,
  };
  let best: Arrival = { ...found, rank: Number.POSITIVE_INFINITY };
  for (const nm of MOVES_NM) best = moved(best, nm, { ...voyage, limits, pieceNm: TRIAL_PIECE_NM });

  // At last in steps as long as those of the search, and mile by mile.
  const way = arrivalsTo(best);
  const steps = way.slice(1).flatMap((turn, i) => {
    const parts = turn.waitsUntil ? 1 : Math.max(1, Math.ceil(turn.leg.hours / voyage.stepHours));
    const between = (part: number) => ({
      ...placeOnLeg(way[i] as Arrival, turn, part / parts),
      isFixed: true,
    });
    return [...Array.from({ length: parts - 1 }, (_, part) => between(part + 1)), turn];
  });
  const arrival = sailAll([start, ...steps], exact);
  const waits = arrival ? arrivalsTo(arrival).filter(({ waitsUntil }) => waitsUntil) : [];
  if (waits.some((to) => to.before && !isWithinLimitsBetween(voyage, to.before, to))) return null;
  if (!arrival || arrival.roughHours > found.roughHours || arrival.cost > SEARCH_ERROR * end.cost)
    return null;

  const alterations = new Set<SearchNode>();
  let node = origin;
  for (const { lat, lng, time, cost, sailedNm, leg, isFixed } of arrivalsTo(arrival).slice(1)) {
    const conditions = conditionsAhead(voyage, { lat, lng }, time) ?? node.conditions;
    node = { ...end, lat, lng, time, cost, sailedNm, leg, conditions, parent: node };
    if (!isFixed) alterations.add(node);
  }
  return { end: node, turns: alterations };
}
