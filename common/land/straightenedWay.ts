import { destinationPointNm, haversineNm, type LatLng, placeOnLeg } from '../sphere';

/** Cost of a leg in miles. One that costs more than `atMost` can get any higher cost, which is faster. */
export type Cost = (from: LatLng, to: LatLng, atMost?: number) => number;

/** Distances by which `moveTurns` tries to move each turn. */
const STEPS_NM = [4, 2, 1, 0.5, 0.25, 0.1];
/** The same at last, so that turns lie in the middle of narrow sounds, and off headlands on the leg into a harbour. */
const LAST_STEPS_NM = [0.25, 0.1, 0.05, 0.02, 0.01];
const BEARINGS = [0, 45, 90, 135, 180, 225, 270, 315];

/** Extra cost in miles that is accepted to save a turn. */
export const TURN_NM = 0.75;

/** A cost function that remembers its results, by the identity of the positions. */
export function remembered(cost: Cost): Cost {
  const costsFrom = new Map<LatLng, Map<LatLng, number>>();
  return (from, to) => {
    const costsTo = costsFrom.get(from) ?? new Map<LatLng, number>();
    costsFrom.set(from, costsTo);
    const known = costsTo.get(to) ?? cost(from, to);
    costsTo.set(to, known);
    return known;
  };
}

/**
 * Returns whether a turn has been tried before between the same neighbours, and notes that it is tried now. A turn that has moved is a
 * new position.
 */
function triedBefore(): (turn: LatLng, neighbours: readonly LatLng[]) => boolean {
  const tried = new Map<LatLng, readonly LatLng[]>();
  return (turn, neighbours) => {
    const before = tried.get(turn);
    tried.set(turn, neighbours);
    return before?.length === neighbours.length && before.every((place, i) => place === neighbours[i]);
  };
}

/**
 * Moves a way's turns to where they cost least, and drops those that a navigator wouldn't draw. `exactCost` is slower, so it
 * is only used in the last steps.
 */
export function straightenedWay(way: readonly LatLng[], fastCost: Cost, exactCost: Cost): LatLng[] {
  const cost = remembered(fastCost);
  let points = withoutIdleTurns(way, cost);
  for (const step of STEPS_NM) {
    points = withTurnsBeside(points, 4 * step);
    moveTurns(points, [step], cost, fastCost);
    points = withoutIdleTurns(points, cost);
  }
  // Until a round drops no turn.
  const costOfRest = remembered(exactCost);
  const isKept = triedBefore();
  for (let turns = Number.POSITIVE_INFINITY; points.length < turns; ) {
    turns = points.length;
    for (let i = turns - 2; i > 0; i--) {
      if (isKept(points[i] as LatLng, points.slice(Math.max(0, i - 2), i + 3))) continue;
      points = withoutTurn(points, i, [cost, fastCost], costOfRest) ?? points;
    }
  }
  moveTurns(points, LAST_STEPS_NM, costOfRest, exactCost);
  return points;
}

/** Cost of all legs of a way. */
export function wayCost(way: readonly LatLng[], cost: Cost): number {
  return way.slice(1).reduce((sum, to, i) => sum + cost(way[i] as LatLng, to), 0);
}

/** Drops the turns without which the way costs hardly more. */
function withoutIdleTurns(way: readonly LatLng[], cost: Cost): LatLng[] {
  const points = [...way];
  for (let i = points.length - 2; i > 0; i--) {
    const [before, turn, after] = points.slice(i - 1, i + 2) as [LatLng, LatLng, LatLng];
    if (cost(before, after) <= cost(before, turn) + cost(turn, after) + 0.05) points.splice(i, 1);
  }
  return points;
}

/** Drops one turn and moves its neighbours to compensate. Null when the way then costs more than the turn is worth. */
function withoutTurn(
  points: LatLng[],
  turn: number,
  costs: readonly [cost: Cost, trialCost: Cost],
  exactCost: Cost,
): LatLng[] | null {
  const [from, to] = [Math.max(0, turn - 2), turn + 3];
  const before = points.slice(from, to);
  const after = before.filter((_, i) => i !== turn - from);
  moveTurns(after, STEPS_NM, ...costs);
  if (wayCost(after, exactCost) > wayCost(before, exactCost) + TURN_NM) return null;
  return [...points.slice(0, from), ...after, ...points.slice(to)];
}

/** Adds a point on each side of every turn, so that one turn can become two. */
function withTurnsBeside(way: readonly LatLng[], nm: number): LatLng[] {
  return way.flatMap((point, i) => {
    const [before, after] = [way[i - 1], way[i + 1]];
    return before && after ? [towards(point, before, nm), point, towards(point, after, nm)] : [point];
  });
}

/** The position `nm` miles along a leg, but at most a third of the way. */
function towards(from: LatLng, to: LatLng, nm: number): LatLng {
  return placeOnLeg(from, to, Math.min(1 / 3, nm / (haversineNm(from.lat, from.lng, to.lat, to.lng) || 1)));
}

/**
 * Hill climbing: moves each turn by a step in eight directions while that makes the way cheaper, up to four rounds a step. `trialCost`
 * is `cost` without a memory, since most places are tried only once.
 */
function moveTurns(points: LatLng[], stepsNm: readonly number[], cost: Cost, trialCost: Cost) {
  for (const step of stepsNm) {
    const isSettled = triedBefore();
    let moved = true;
    for (let round = 0; moved && round < 4; round++) {
      moved = false;
      for (let i = 1; i < points.length - 1; i++) {
        const [before, turn, after] = points.slice(i - 1, i + 2) as [LatLng, LatLng, LatLng];
        if (isSettled(turn, [before, after])) continue;
        let lowestCost = cost(before, turn) + cost(turn, after);
        for (const bearing of BEARINGS) {
          const [lat, lng] = destinationPointNm(turn.lat, turn.lng, bearing, step);
          // The cost is at least the distance, which is faster to compute.
          const nmAfter = haversineNm(lat, lng, after.lat, after.lng);
          if (haversineNm(before.lat, before.lng, lat, lng) + nmAfter >= lowestCost) continue;
          const place = { lat, lng };
          const costBefore = trialCost(before, place, lowestCost - nmAfter);
          if (costBefore + nmAfter >= lowestCost) continue;
          const newCost = costBefore + trialCost(place, after, lowestCost - costBefore);
          if (newCost >= lowestCost - 1e-6) continue;
          lowestCost = newCost;
          points[i] = place;
          moved = true;
        }
      }
    }
  }
}
