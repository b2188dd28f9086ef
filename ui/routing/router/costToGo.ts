import { PriorityQueue } from '../../../common/land/queue';
import {
  type Box,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  unwrapLongitude,
} from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Voyage } from './searchNode';

/** Estimates the least cost from a place to the goal, in weighted hours: the heuristic of the search. */
export type CostToGo = (lat: number, lng: number) => number;

/** Number of grid nodes across the longer side of the area. */
const NODES_ACROSS = 36;
/** Smallest spacing of the nodes. */
const MIN_SPACING_DEG = 0.25;
/** Interval at which the weather is sampled. */
const WEATHER_STEP_HOURS = 3;
/** Minimum speed in the estimate, even against a current that stops the boat. */
const MIN_KN = 0.1;

/** Moves from a grid node to its neighbours, in sixteen directions. */
const MOVES = [-2, -1, 0, 1, 2].flatMap((row) =>
  [-2, -1, 0, 1, 2].flatMap((column) => {
    const isNear = Math.abs(row) < 2 && Math.abs(column) < 2 && (row !== 0 || column !== 0);
    return isNear || Math.abs(row * column) === 2 ? [{ row, column }] : [];
  }),
);

/** Limits within which the lowest cost is estimated. */
export interface Bounds {
  /** The area that the grid covers. Outside it the boat is assumed to make her best speed. */
  area: Box;
  departure: number;
  /** Over the ground, in the strongest current. */
  maxSpeedKn: number;
  /** Cost of a passage that is already found; infinite if there is none. */
  maxCost: number;
}

/** Nodes over an area, numbered row by row from the south-west corner. */
function gridOver({ south, north, west, east }: Box) {
  const stepDeg = Math.max(MIN_SPACING_DEG, Math.max(north - south, east - west) / NODES_ACROSS);
  const rows = Math.ceil((north - south) / stepDeg) + 1;
  const columns = Math.ceil((east - west) / stepDeg) + 1;
  const placeOf = (node: number): LatLng => ({
    lat: south + Math.floor(node / columns) * stepDeg,
    lng: west + (node % columns) * stepDeg,
  });
  const middleLng = (west + east) / 2;
  // Row and column of a position, with the fraction between two nodes.
  const rowAt = (lat: number) => (lat - south) / stepDeg;
  const columnAt = (lng: number) => (unwrapLongitude(lng, middleLng) - west) / stepDeg;
  return { stepDeg, rows, columns, placeOf, rowAt, columnAt };
}
type Grid = ReturnType<typeof gridOver>;

/**
 * Returns a function that gives the least cost of a mile near a node, for each of the `MOVES`, in the best conditions
 * that occur there. The moves lead away from the goal, so the boat sails in the opposite direction.
 */
function mileCostsOn({ stepDeg, placeOf }: Grid, voyage: Voyage, bounds: Bounds, straightHours: CostToGo) {
  const { start, boat, conditionsAt } = voyage;
  const { departure, maxSpeedKn, maxCost } = bounds;
  const cache: (Float64Array | undefined)[] = [];

  return (node: number): Float64Array => {
    const cached = cache[node];
    if (cached) return cached;
    const { lat, lng } = placeOf(node);
    const costs = new Float64Array(MOVES.length).fill(Number.POSITIVE_INFINITY);
    const courses = MOVES.map(({ row, column }) =>
      initialBearingDeg(lat, lng, lat - row * stepDeg, lng - column * stepDeg),
    );
    const earliestHour = haversineNm(start.lat, start.lng, lat, lng) / maxSpeedKn;
    const latestHour = Math.max(earliestHour, maxCost - straightHours(lat, lng));
    for (let hour = earliestHour; hour < latestHour + WEATHER_STEP_HOURS; hour += WEATHER_STEP_HOURS) {
      const conditions = conditionsAt(lat, lng, departure + hour * HOUR_MS);
      if (!conditions) continue;
      const costPerHour = boat.costPerHour(conditions, false); // without the engine, which would only add to it
      for (const [move, course] of courses.entries()) {
        const cost = costPerHour / Math.max(MIN_KN, boat.maxMadeGood(conditions, course));
        if (cost < (costs[move] as number)) costs[move] = cost;
      }
    }
    // Where the wind is unknown at the node it may be known close by, so the bound stays low.
    if (costs[0] === Number.POSITIVE_INFINITY) costs.fill(1 / maxSpeedKn);
    cache[node] = costs;
    return costs;
  };
}

/** Dijkstra's algorithm on the grid, backwards from the goal. Returns the least cost from each node. */
function costsFromNodes(grid: Grid, voyage: Voyage, bounds: Bounds, straightHours: CostToGo): Float64Array {
  const { rows, columns, placeOf, rowAt, columnAt } = grid;
  const mileCosts = mileCostsOn(grid, voyage, bounds, straightHours);
  const costs = new Float64Array(rows * columns).fill(Number.POSITIVE_INFINITY);
  const queue = new PriorityQueue<number>();
  const reach = (node: number, cost: number) => {
    if (cost >= (costs[node] as number)) return;
    costs[node] = cost;
    queue.push(node, cost);
  };
  const isOnGrid = (row: number, column: number) => row >= 0 && row < rows && column >= 0 && column < columns;

  const goalRow = rowAt(voyage.goal.lat);
  const goalColumn = columnAt(voyage.goal.lng);
  for (const row of [Math.floor(goalRow), Math.ceil(goalRow)])
    for (const column of [Math.floor(goalColumn), Math.ceil(goalColumn)]) {
      if (!isOnGrid(row, column)) continue;
      const node = row * columns + column;
      const { lat, lng } = placeOf(node);
      reach(node, straightHours(lat, lng));
    }
  // Of an empty queue the next priority is infinite.
  for (let cost = queue.nextPriority; cost < Number.POSITIVE_INFINITY; cost = queue.nextPriority) {
    const node = queue.pop() as number;
    if (cost > (costs[node] as number)) continue;
    const mileCostsHere = mileCosts(node);
    for (const [i, move] of MOVES.entries()) {
      const row = Math.floor(node / columns) + move.row;
      const column = (node % columns) + move.column;
      if (!isOnGrid(row, column)) continue;
      const neighbour = row * columns + column;
      const from = placeOf(neighbour);
      const to = placeOf(node);
      const mileCost = Math.min(mileCostsHere[i] as number, mileCosts(neighbour)[i] as number);
      reach(neighbour, cost + haversineNm(to.lat, to.lng, from.lat, from.lng) * mileCost);
    }
  }
  return costs;
}

/**
 * Estimates the least cost from anywhere to the goal. It assumes the best wind that blows at each place during the time
 * in which the boat can be there. The search discards a node if even with this estimate a passage through it costs more
 * than one that is already found.
 *
 * The estimate can be a few per cent too high: a way along grid nodes is a little longer than a straight one, and the wind can be
 * better between the nodes and hours that are sampled. On 45 test passages a lower one led to no better way, but took a tenth longer.
 */
export function costToGo(voyage: Voyage, bounds: Bounds): CostToGo {
  const { goal } = voyage;
  const straightHours: CostToGo = (lat, lng) => haversineNm(lat, lng, goal.lat, goal.lng) / bounds.maxSpeedKn;
  if (bounds.maxCost === Number.POSITIVE_INFINITY) return straightHours; // nothing to discard nodes by

  const grid = gridOver(bounds.area);
  const { rows, columns, rowAt, columnAt } = grid;
  const costs = costsFromNodes(grid, voyage, bounds, straightHours);
  return (lat, lng) => {
    const y = rowAt(lat);
    const x = columnAt(lng);
    const row = Math.floor(y);
    const column = Math.floor(x);
    if (!(row >= 0 && row < rows - 1 && column >= 0 && column < columns - 1)) return straightHours(lat, lng);
    const north = y - row;
    const east = x - column;
    const southWest = row * columns + column;
    const costBetween = (west: number) =>
      (costs[west] as number) * (1 - east) + (costs[west + 1] as number) * east;
    return costBetween(southWest) * (1 - north) + costBetween(southWest + columns) * north;
  };
}
