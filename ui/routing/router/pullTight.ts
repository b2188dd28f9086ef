import { directionOf, RAD } from '../../../common/angles';
import { clearanceNm } from '../../../common/land/clearance';
import { landMask } from '../../../common/land/landTest';
import { type LatLng, longitudeDifference, placeOnLeg } from '../../../common/sphere';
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
  /** Waits are neither moved nor removed. */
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

/** A voyage, with the length of the pieces in which its legs are sailed. */
type Trial = Voyage & { pieceNm: number };
/** While points are moved the weather is read every few miles, and at last at every mile. */
const PIECE_NM = { trial: 5, final: 1 };
/** Penalty in hours for each hour beyond the limits: high enough that the way leads out of that weather. */
const ROUGH_PENALTY = 50;
/** A leg that comes closer to land has a penalty, of an hour if it touches. The way could otherwise graze every headland. */
const OFFING_NM = 0.1;
/** So close to land a way has bends, and its turning points get neighbours. */
const NEAR_LAND_NM = 2;
/** Distances by which turning points are moved, one after the other. */
const MOVES_NM = [16, 8, 4, 2, 1, 0.5];
const LAST_MOVES_NM = [0.5, 0.12];
/** To find turns that are missing, long legs are divided into so many parts, first into four and then into two. */
const FURTHER_PARTS = [4, 2];
/** Shorter legs aren't divided. */
const MIN_PART_HOURS = 3;
const FURTHER_MOVES_NM = [16, 4, 1];
/** The points are moved again by the same distance while that saves at least this much. */
const MIN_GAIN_HOURS = 0.02;
const MAX_ROUNDS = 12;
/** Points that save less than this go, the least useful first. */
const IDLE_HOURS = [1, 2, 4, 7, 10].map((minutes) => minutes / 60);
const LAST_IDLE_HOURS = [4, 10].map((minutes) => minutes / 60);
/** While points are moved, the weather is read only every few miles, so the limits are a little lower. */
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
  const pieces = Math.max(1, Math.ceil(roughlyNm / (streams ? PIECE_NM.final : voyage.pieceNm)));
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
    const inGrid = conditionsAt(lat, lng, Math.min(middleMs, voyage.endMs));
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
  const penalty = ROUGH_PENALTY * (roughHours - from.roughHours) + 1 - offNm / OFFING_NM;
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

/** A point, and the places around it to which it may be moved: across its way and along it, near land in all directions. */
function placesAround(before: LatLng, turn: Turn, after: LatLng, nm: number): Turn[] {
  if (turn.isFixed) return [turn];
  const cos = Math.cos(turn.lat * RAD);
  const course = directionOf(longitudeDifference(before.lng, after.lng) * cos, after.lat - before.lat);
  const [directions, distances] = isNearLand(turn) ? [8, [nm, 2 * nm]] : [4, [nm]];
  const moved = distances.flatMap((distance) =>
    Array.from({ length: directions }, (_, i) => {
      const direction = (course + (i * 360) / directions) * RAD;
      const lat = turn.lat + (distance / DEGREE_NM) * Math.cos(direction);
      const lng = turn.lng + ((distance / DEGREE_NM) * Math.sin(direction)) / cos;
      return { lat, lng, isFixed: false };
    }),
  );
  return [turn, ...moved];
}

/** The arrivals from the departure to this one. */
function arrivalsTo(end: Arrival): Arrival[] {
  const way: Arrival[] = [];
  for (let at: Arrival | null = end; at; at = at.before) way.unshift(at);
  return way;
}

const sailAll = (way: readonly [Arrival, ...Turn[]], voyage: Trial) =>
  way.slice(1).reduce<Arrival | null>((at, turn) => at && sail(at, turn, voyage), way[0]);

/** Moves all points at once, each to the place from which the way goes on best. */
function movedOnce(end: Arrival, nm: number, voyage: Trial): Arrival | null {
  const way = arrivalsTo(end);
  let reached = way.slice(0, 1);
  for (const [i, turn] of way.entries()) {
    const [before, after] = [way[i - 1], way[i + 1]];
    if (!before) continue;
    reached = (after ? placesAround(before, turn, after, nm) : [turn]).flatMap((place) => {
      let best: Arrival | null = null;
      for (const from of reached) {
        const there = sail(from, place, voyage);
        if (there && there.rank < (best?.rank ?? Number.POSITIVE_INFINITY)) best = there;
      }
      return best ?? [];
    });
  }
  return reached[0] ?? null;
}

function moved(end: Arrival, nm: number, voyage: Trial): Arrival {
  let best = end;
  for (let round = 0; round < MAX_ROUNDS; round++) {
    const next = movedOnce(best, nm, voyage);
    const gain = next ? best.rank - next.rank : 0;
    if (next && gain > 0) best = next;
    if (gain < MIN_GAIN_HOURS) break;
  }
  return best;
}

/**
 * Removes the points that save less than this, and moves the others to make up for it. If another time at a gale's edge then costs
 * more, only those in the last half of the way go, or in its last quarter, and so on.
 */
function withoutIdleTurns(end: Arrival, minHours: number, voyage: Trial, firstIndex = 0): Arrival {
  const [start, ...turns] = arrivalsTo(end) as [Arrival, ...Arrival[]];
  if (firstIndex >= turns.length - 1) return end;
  let at = start;
  let removed = 0;
  for (const [i, turn] of turns.entries()) {
    const next = turns[i + 1];
    const here = sail(at, turn, voyage);
    const isKept = !next || turn.isFixed || i < firstIndex;
    const straight = isKept ? null : sail(at, next, voyage);
    const round = straight && next && here && sail(here, next, voyage);
    if (straight && straight.rank - (round?.rank ?? Number.POSITIVE_INFINITY) < minHours) removed++;
    else if (here) at = here;
    else return end;
  }
  if (removed === 0) return end;
  const simpler = moved(at, 2, voyage);
  if (simpler.rank < end.rank + removed * minHours) return simpler;
  return withoutIdleTurns(end, minHours, voyage, Math.ceil((firstIndex + turns.length) / 2));
}

/** Adds points on both sides of those near land, so that the way can bend round a shore. */
function withBends(end: Arrival, nm: number, voyage: Trial): Arrival {
  const way = arrivalsTo(end) as [Arrival, ...Arrival[]];
  const bent = way.flatMap((turn, i): Turn[] => {
    const [before, after] = [way[i - 1], way[i + 1]];
    if (!before || !after || turn.isFixed || !isNearLand(turn)) return [turn];
    const towards = (to: Turn, legNm: number): Turn[] =>
      legNm > 2 * nm ? [{ ...placeOnLeg(turn, to, nm / legNm), isFixed: false }] : [];
    return [...towards(before, turn.leg.distanceNm), turn, ...towards(after, after.leg.distanceNm)];
  });
  return sailAll([way[0], ...bent.slice(1)], voyage) ?? end;
}

/** The points that divide a leg into equal parts. */
const pointsBetween = (from: LatLng, to: LatLng, parts: number, isFixed: boolean): Turn[] =>
  Array.from({ length: parts - 1 }, (_, i) => ({ ...placeOnLeg(from, to, (i + 1) / parts), isFixed }));

/** Adds points on long legs: where many idle turns were removed, a useful one can be missing. */
function withFurtherTurns(end: Arrival, maxParts: number, voyage: Trial): Arrival {
  const way = arrivalsTo(end) as [Arrival, ...Arrival[]];
  const turns = way.slice(1).flatMap((turn, i) => {
    const parts = Math.ceil(turn.leg.hours / MIN_PART_HOURS);
    if (turn.waitsUntil || parts < 2) return [turn];
    return [...pointsBetween(way[i] as Arrival, turn, Math.min(maxParts, parts), false), turn];
  });
  return sailAll([way[0], ...turns], voyage) ?? end;
}

/** The points of a path that the search found. */
function turnsOf(end: SearchNode): Turn[] {
  const path = pathTo(end);
  const isWait = (node: SearchNode | undefined) => node?.parent != null && node.leg.speed === 0;
  return path.flatMap((node, i) => {
    const { lat, lng, time, leg } = node;
    const isFixed = isWait(node) || isWait(path[i + 1]);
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
  const [first, ...turns] = turnsOf(end) as [Turn, ...Turn[]];
  const { time, cost } = origin;
  const start = { ...first, time, cost, rank: 0, roughHours: 0, sailedNm: 0, before: null, leg: NO_LEG };
  const limits = {
    maxWindKts: TRIAL_LIMITS * voyage.limits.maxWindKts,
    maxGustKts: TRIAL_LIMITS * voyage.limits.maxGustKts,
    maxWaveM: TRIAL_LIMITS * voyage.limits.maxWaveM,
  };
  const trial = { ...voyage, limits, pieceNm: PIECE_NM.trial };
  const exact = { ...voyage, pieceNm: PIECE_NM.final };
  const found = sailAll([start, ...turns], trial);
  if (!found) return null;

  let best = withoutIdleTurns(found, IDLE_HOURS[0] as number, trial);
  for (const nm of MOVES_NM) best = moved(nm <= 2 ? withBends(best, 4 * nm, trial) : best, nm, trial);
  for (const hours of IDLE_HOURS) best = withoutIdleTurns(best, hours, trial);
  for (const parts of FURTHER_PARTS) {
    let finer = withFurtherTurns(best, parts, trial);
    for (const nm of FURTHER_MOVES_NM) finer = moved(finer, nm, trial);
    for (const hours of LAST_IDLE_HOURS) finer = withoutIdleTurns(finer, hours, trial);
    if (finer.rank < best.rank) best = finer;
  }
  for (const nm of LAST_MOVES_NM) best = moved(best, nm, trial);

  const atEveryMile = sailAll([start, ...arrivalsTo(best).slice(1)], exact);
  if (atEveryMile && atEveryMile.roughHours > 0)
    best = [2, ...LAST_MOVES_NM].reduce((end, nm) => moved(end, nm, exact), atEveryMile);

  // At last in steps as long as those of the search, and mile by mile.
  const way = arrivalsTo(best);
  const steps = way.slice(1).flatMap((turn, i) => {
    const parts = turn.waitsUntil ? 1 : Math.max(1, Math.ceil(turn.leg.hours / voyage.stepHours));
    return [...pointsBetween(way[i] as Arrival, turn, parts, true), turn];
  });
  const arrival = sailAll([start, ...steps], exact);
  const roughBefore = sailAll([start, ...turns], exact)?.roughHours ?? 0;
  const isBeyondLimits = <T extends LatLng & { time: number }>(from: T | null, to: T) =>
    from !== null && !isWithinLimitsBetween(voyage, from, to);
  const wasWithinLimits = !pathTo(end).some((to) => isBeyondLimits(to.parent, to));
  if (wasWithinLimits && arrival && arrivalsTo(arrival).some((to) => isBeyondLimits(to.before, to)))
    return null;
  if (!arrival || arrival.roughHours > roughBefore || arrival.cost > SEARCH_ERROR * end.cost) return null;
  if (arrival.time > Math.max(voyage.endMs, end.time)) return null;

  const alterations = new Set<SearchNode>();
  let node = origin;
  for (const { lat, lng, time, cost, sailedNm, leg, isFixed } of arrivalsTo(arrival).slice(1)) {
    const conditions = conditionsAhead(voyage, { lat, lng }, time) ?? node.conditions;
    node = { ...end, lat, lng, time, cost, sailedNm, leg, conditions, parent: node };
    if (!isFixed) alterations.add(node);
  }
  return { end: node, turns: alterations };
}
