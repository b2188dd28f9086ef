import { Queue } from '../../../common/land/queue';
import {
  type Box,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  unwrapLongitude,
} from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Voyage } from './reached';

/** What is left to the goal from a place, at the least, in weighted hours. */
export type CostToGo = (lat: number, lng: number) => number;

/** Number of nodes across the longer side of the area, but none closer than this. */
const NODES_ACROSS = 36;
const CLOSEST_DEG = 0.25;
/** The weather is looked at so often. */
const EVERY_HOURS = 3;
/** From node to node a way is a little longer than a straight one, and between nodes and hours there can be better wind. */
const CAUTION = 0.95;

/** Against a current that stops her. */
const LEAST_KN = 0.1;

/** To the nodes around, in sixteen directions: rows and columns. */
const MOVES = [-2, -1, 0, 1, 2].flatMap((row) =>
  [-2, -1, 0, 1, 2].flatMap((column) => {
    const isNear = Math.abs(row) < 2 && Math.abs(column) < 2 && (row !== 0 || column !== 0);
    return isNear || Math.abs(row * column) === 2 ? [{ row, column }] : [];
  }),
);

export interface Bounds {
  /** Outside of it the boat is taken to make her best speed. */
  area: Box;
  departure: number;
  /** Over the ground, with the strongest current. */
  fastestKn: number;
  /** What a known passage costs; infinite when there is none yet. */
  mostCost: number;
}

/**
 * Works out backwards from the goal what it costs at the least to get there from anywhere, as if the boat always met
 * the best wind that a place gets while she can be there. So a search needn't follow what can't be better than what it
 * has.
 */
export function costToGo(voyage: Voyage, { area, departure, fastestKn, mostCost }: Bounds): CostToGo {
  const { start, goal, boat, conditionsAt } = voyage;
  const straight = ({ lat, lng }: LatLng) => haversineNm(lat, lng, goal.lat, goal.lng) / fastestKn;
  if (mostCost === Number.POSITIVE_INFINITY) return (lat, lng) => straight({ lat, lng });

  const step = Math.max(CLOSEST_DEG, Math.max(area.north - area.south, area.east - area.west) / NODES_ACROSS);
  const rows = Math.ceil((area.north - area.south) / step) + 1;
  const columns = Math.ceil((area.east - area.west) / step) + 1;
  const middle = (area.west + area.east) / 2;
  const placeOf = (node: number): LatLng => ({
    lat: area.south + Math.floor(node / columns) * step,
    lng: area.west + (node % columns) * step,
  });

  /** For each move the least cost of a mile, once somebody asks. */
  const known: (Float64Array | undefined)[] = [];
  function mileCosts(node: number): Float64Array {
    const before = known[node];
    if (before) return before;
    const place = placeOf(node);
    const costs = new Float64Array(MOVES.length).fill(Number.POSITIVE_INFINITY);
    const courses = MOVES.map(({ row, column }) =>
      initialBearingDeg(place.lat, place.lng, place.lat - row * step, place.lng - column * step),
    );
    const soonest = haversineNm(start.lat, start.lng, place.lat, place.lng) / fastestKn;
    const latest = Math.max(soonest, mostCost - straight(place));
    for (let hour = soonest; hour < latest + EVERY_HOURS; hour += EVERY_HOURS) {
      const at = conditionsAt(place.lat, place.lng, departure + hour * HOUR_MS);
      if (!at) continue;
      const counts = boat.hourCounts(at, false);
      for (const [move, course] of courses.entries()) {
        const cost = counts / Math.max(LEAST_KN, boat.mostMadeGood(at, course));
        if (cost < (costs[move] as number)) costs[move] = cost;
      }
    }
    // Unknown wind may be known close by.
    if (costs[0] === Number.POSITIVE_INFINITY) costs.fill(1 / fastestKn);
    known[node] = costs;
    return costs;
  }

  const costs = new Float64Array(rows * columns).fill(Number.POSITIVE_INFINITY);
  const queue = new Queue<number>();
  const reach = (node: number, cost: number) => {
    if (cost >= (costs[node] as number)) return;
    costs[node] = cost;
    queue.push(node, cost);
  };
  const goalLng = unwrapLongitude(goal.lng, middle);
  const [goalRow, goalColumn] = [(goal.lat - area.south) / step, (goalLng - area.west) / step];
  for (const row of [Math.floor(goalRow), Math.ceil(goalRow)])
    for (const column of [Math.floor(goalColumn), Math.ceil(goalColumn)])
      if (row >= 0 && row < rows && column >= 0 && column < columns)
        reach(row * columns + column, straight(placeOf(row * columns + column)));
  for (let cost = queue.next; cost < Number.POSITIVE_INFINITY; cost = queue.next) {
    const node = queue.pop() as number;
    if (cost > (costs[node] as number)) continue;
    const [row, column] = [Math.floor(node / columns), node % columns];
    const here = mileCosts(node);
    for (const [i, move] of MOVES.entries()) {
      const [r, c] = [row + move.row, column + move.column];
      if (r < 0 || r >= rows || c < 0 || c >= columns) continue;
      const next = r * columns + c;
      const [a, b] = [placeOf(node), placeOf(next)];
      const mile = Math.min(here[i] as number, mileCosts(next)[i] as number);
      reach(next, cost + haversineNm(a.lat, a.lng, b.lat, b.lng) * mile);
    }
  }

  return (lat, lng) => {
    const y = (lat - area.south) / step;
    const x = (unwrapLongitude(lng, middle) - area.west) / step;
    const [row, column] = [Math.floor(y), Math.floor(x)];
    if (!(row >= 0 && row < rows - 1 && column >= 0 && column < columns - 1)) return straight({ lat, lng });
    const [north, east] = [y - row, x - column];
    const node = row * columns + column;
    const at = (other: number) => (costs[other] as number) * (1 - east) + (costs[other + 1] as number) * east;
    return CAUTION * (at(node) * (1 - north) + at(node + columns) * north);
  };
}
