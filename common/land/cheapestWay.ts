import { haversineNm, type LatLng } from '../sphere';
import { Queue } from './queue';

/** What a search may move on. The same place must always be the same object. */
export interface Waters<Place extends LatLng> {
  neighbours(place: Place): Iterable<Place>;
  /** What a straight leg costs: at least its length in miles, and `Infinity` where there is no way. */
  cost(from: Place, to: Place): number;
  /** What is left to the goal at the least, in miles; the closer to the truth, the less there is to look at. */
  toGo(place: Place): number;
}

/** How a place is best reached, as far as is known. */
interface Reached<Place> {
  place: Place;
  cost: number;
  from: Reached<Place> | null;
  /**
   * Whether the cost is exact; else it is an estimate: that one can sail there straight from where its neighbour was
   * reached.
   */
  sure: boolean;
  done: boolean;
  /** Priority in the queue: the cost so far plus the estimate of what is left. */
  total: number;
}

/** Search budget: the number of places looked at before giving up. */
const PATIENCE = 2_000_000;

/** Says that a search gave up, for whoever must not take that for "there is no way". */
export const GAVE_UP = 'There are too many places to look at on the way';

/**
 * The cheapest way, as the places where it turns. It may go straight from any place to any other, not only to
 * neighbours. Null when there is none, or none that costs less than `atMost`. With `mustKnow` a search that gives up
 * throws.
 */
export function cheapestWay<Place extends LatLng>(
  start: Place,
  goal: Place,
  { neighbours, cost, toGo }: Waters<Place>,
  { atMost = Number.POSITIVE_INFINITY, patience = PATIENCE, mustKnow = false } = {},
): Place[] | null {
  const distance = (a: Place, b: Place) => haversineNm(a.lat, a.lng, b.lat, b.lng);
  const reached = new Map<Place, Reached<Place>>();
  const queue = new Queue<Reached<Place>>();

  const put = (entry: Reached<Place>) => {
    entry.total = entry.cost + toGo(entry.place);
    if (entry.total < atMost) queue.push(entry, entry.total);
  };
  /** Finds out what the way to a place really costs, straight or by one of its neighbours. */
  const makeSure = (entry: Reached<Place>) => {
    const { place, from } = entry;
    const guess = entry.cost;
    entry.sure = true;
    if (!from) return true;
    entry.cost = from.cost + cost(from.place, place);
    if (entry.cost <= guess) return true;
    for (const neighbour of neighbours(place)) {
      const by = reached.get(neighbour);
      if (!by?.done || by.cost + distance(neighbour, place) >= entry.cost) continue;
      const whole = by.cost + cost(neighbour, place);
      if (whole >= entry.cost) continue;
      entry.cost = whole;
      entry.from = by;
    }
    return false;
  };

  const first: Reached<Place> = { place: start, cost: 0, from: null, sure: true, done: false, total: 0 };
  reached.set(start, first);
  put(first);
  for (let looked = 0; looked < patience; looked++) {
    const total = queue.next;
    const entry = queue.pop();
    if (!entry) return null;
    // a stale queue entry: the place has been queued again at another cost
    if (entry.done || entry.total !== total) continue;
    if (!entry.sure && !makeSure(entry)) {
      put(entry);
      continue;
    }
    if (entry.place === goal) return wayTo(entry);
    entry.done = true;
    const from = entry.from ?? entry;
    for (const place of neighbours(entry.place)) {
      const guess = from.cost + distance(from.place, place);
      const known = reached.get(place);
      if (known && (known.done || known.cost <= guess)) continue;
      const next = known ?? { place, cost: 0, from, sure: false, done: false, total: 0 };
      Object.assign(next, { cost: guess, from, sure: false });
      reached.set(place, next);
      put(next);
    }
  }
  if (mustKnow) throw new Error(GAVE_UP);
  return null;
}

function wayTo<Place>(end: Reached<Place>): Place[] {
  const way: Place[] = [];
  for (let entry: Reached<Place> | null = end; entry; entry = entry.from) way.unshift(entry.place);
  return way;
}
