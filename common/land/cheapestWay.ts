import type { LatLng } from '../sphere';
import { GAVE_UP } from './gaveUp';
import { PriorityQueue } from './queue';

/** The graph that `cheapestWay` searches. Places are compared by identity, so the same place must always be the same object. */
export interface Waters<Place extends LatLng> {
  neighbours(place: Place): Iterable<Place>;
  /** Cost of a straight leg, and `Infinity` when it is blocked. */
  cost(from: Place, to: Place): number;
  /** A lower bound of that cost that is faster to compute. The closer to it, the fewer legs are tested. */
  atLeast(from: Place, to: Place): number;
  /** Heuristic of the A* search: lower bound of the cost to the goal. The closer to the real cost, the fewer places are visited. */
  toGo(place: Place): number;
}

/** The cheapest way known so far to a place. */
interface Reached<Place> {
  place: Place;
  cost: number;
  from: Reached<Place> | null;
  /** Whether the cost is exact. Otherwise it assumes that nothing obstructs the leg from `from`, which hasn't been tested yet. */
  isExact: boolean;
  isDone: boolean;
  /** Priority in the queue: the cost so far plus the estimate of what is left. */
  total: number;
}

/** Default search budget: the number of places visited before giving up, which then take half a gigabyte. */
const MAX_PLACES = 1_000_000;

/**
 * Finds the cheapest way and returns the places where it turns. The algorithm is Lazy Theta*: A* whose legs may skip
 * neighbours and go straight to any place in sight. Null when there is no way, or none that costs less than `atMost`.
 * After `maxPlacesVisited` places it gives up: it returns null, or throws when `throwsOnLimit` is set.
 */
export function cheapestWay<Place extends LatLng>(
  start: Place,
  goal: Place,
  { neighbours, cost, atLeast, toGo }: Waters<Place>,
  { atMost = Number.POSITIVE_INFINITY, maxPlacesVisited = MAX_PLACES, throwsOnLimit = false } = {},
): Place[] | null {
  const reached = new Map<Place, Reached<Place>>();
  const queue = new PriorityQueue<Reached<Place>>();

  const put = (entry: Reached<Place>) => {
    entry.total = entry.cost + toGo(entry.place);
    if (entry.total < atMost) queue.push(entry, entry.total);
  };
  /**
   * Replaces the estimated cost by the exact one, of the cheapest leg from the assumed place or a neighbour. Returns false when it is
   * higher than the estimate.
   */
  const computeExactCost = (entry: Reached<Place>) => {
    const { place, from } = entry;
    const estimate = entry.cost;
    entry.isExact = true;
    if (!from) return true;
    const vias = [{ via: from, lowest: from.cost + atLeast(from.place, place) }];
    for (const neighbour of neighbours(place)) {
      const via = reached.get(neighbour);
      if (via?.isDone) vias.push({ via, lowest: via.cost + atLeast(neighbour, place) });
    }
    // The most promising first: most others then needn't be tested.
    entry.cost = Number.POSITIVE_INFINITY;
    for (const { via, lowest } of vias.sort((a, b) => a.lowest - b.lowest)) {
      if (lowest >= entry.cost) break;
      const viaCost = via.cost + cost(via.place, place);
      if (viaCost >= entry.cost) continue;
      entry.cost = viaCost;
      entry.from = via;
    }
    return entry.cost <= estimate;
  };

  const first: Reached<Place> = { place: start, cost: 0, from: null, isExact: true, isDone: false, total: 0 };
  reached.set(start, first);
  put(first);
  for (let looked = 0; looked < maxPlacesVisited; looked++) {
    const total = queue.nextPriority;
    const entry = queue.pop();
    if (!entry) return null;
    // A stale queue entry: the place has been queued again at another cost.
    if (entry.isDone || entry.total !== total) continue;
    if (!entry.isExact && !computeExactCost(entry)) {
      put(entry);
      continue;
    }
    if (entry.place === goal) return wayTo(entry);
    entry.isDone = true;
    const from = entry.from ?? entry;
    for (const place of neighbours(entry.place)) {
      const estimate = from.cost + atLeast(from.place, place);
      const earlier = reached.get(place);
      if (earlier && (earlier.isDone || earlier.cost <= estimate)) continue;
      const next = earlier ?? { place, cost: 0, from, isExact: false, isDone: false, total: 0 };
      next.cost = estimate;
      next.from = from;
      next.isExact = false;
      reached.set(place, next);
      put(next);
    }
  }
  if (throwsOnLimit) throw new Error(GAVE_UP);
  return null;
}

function wayTo<Place>(end: Reached<Place>): Place[] {
  const way: Place[] = [];
  for (let entry: Reached<Place> | null = end; entry; entry = entry.from) way.unshift(entry.place);
  return way;
}
