import { destinationPointNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { sailAlongWay } from './alongWay';
import type { CostToGo } from './costToGo';
import { sailFan } from './headingFan';
import {
  type Corner,
  conditionsAhead,
  isBearableBetween,
  leftNm,
  lookAbout,
  NO_LEG,
  type Reached,
  type Voyage,
} from './reached';
import { isTooRough } from './sailing';
import { seaCells } from './seaCells';
import { waitOut } from './waitOut';

export interface SearchTask extends Voyage {
  /** The first corner of each way to try. */
  firstCorners: readonly Corner[];
  departure: number;
  maxSteps: number;
  /** Tried from each place, evenly round the compass. */
  headings: number;
  /** How close together places of a front may lie. */
  cellNm: number;
  costToGo: CostToGo;
  /** Routes that cost more are of no interest. */
  mostCost: number;
  /** Called after each step. False ends the search. */
  onStep(step: number, front: readonly Reached[]): Promise<boolean> | boolean;
}

export interface SearchEnd {
  arrival: Reached | null;
  /** Without an arrival, the place from which the least is left. */
  nearest: Reached;
  /** Whether the search ended with the forecast. */
  outOfWeather: boolean;
  /** Whether it was bad weather that kept the boat from getting nearer until then. */
  isBarred: boolean;
}

/** Of two places on the way in one cell, the one that is sooner at the next corner at this speed is kept. */
const ON_WAY_KN = 6;

/** Number of steps back for which a boat that creeps along a gale counts as held by it. */
const HELD_STEPS = 3;

/** Whether a boat that got no farther was held by a gale, there or shortly before. */
function wasHeld(place: Reached | null, gale: Pick<WeakSet<Reached>, 'has'>, steps = HELD_STEPS): boolean {
  return place !== null && (gale.has(place) || (steps > 0 && wasHeld(place.parent, gale, steps - 1)));
}

/** Whether a gale lies on the straight way on, so near that a boat that got no farther went along its edge. */
function isGaleAhead(place: Reached, task: SearchTask): boolean {
  const { stepHours, endMs, limits } = task;
  return Array.from({ length: HELD_STEPS }, (_, i) => (i + 1) * stepHours).some((hours) => {
    const nm = Math.min(place.toCornerNm, hours * ON_WAY_KN);
    const [lat, lng] = destinationPointNm(place.lat, place.lng, place.toCornerDeg, nm);
    const at = conditionsAhead(task, { lat, lng }, Math.min(endMs, place.time + hours * HOUR_MS));
    return at !== null && isTooRough(at, limits);
  });
}

/**
 * Grows fronts of places that the boat can reach, one for each step. The water is divided into cells; of the places of
 * a front in one cell the one from which the goal is soonest reached is kept. So a front spreads as wide as the sea,
 * round islands and bad weather. Along the ways by water places are kept in any case: they lead through what is too
 * narrow for the cells. Null where the wind is unknown at the departure.
 */
export async function searchIsochrones(task: SearchTask): Promise<SearchEnd | null> {
  const { start, departure, stepHours, costToGo, limits } = task;
  const headings = Array.from({ length: task.headings }, (_, i) => (i * 360) / task.headings);
  const cells = seaCells(task, task.cellNm);
  const atStart = { ...start, time: departure, parent: null, leg: NO_LEG, sailedNm: 0, cost: 0, tack: 0 };
  const starts = task.firstCorners.flatMap(
    (corner) => lookAbout(task, { ...atStart, corner, onWay: true }) ?? [],
  );
  if (starts.length === 0) return null;
  let front = starts.filter(({ at }) => !isTooRough(at, limits));
  let nearest = starts[0] as Reached;
  let arrival: Reached | null = null;
  let mostCost = task.mostCost;
  let outOfWeather = false;
  const everHeld = new WeakSet<Reached>();

  for (let step = 1; step <= task.maxSteps && front.length > 0; step++) {
    const time = departure + step * stepHours * HOUR_MS;
    /** Those whom bad weather keeps from going on. */
    const held = new Set<Reached>();

    for (const from of front) {
      if (from.time >= task.endMs) {
        outOfWeather = true;
        continue;
      }
      const next = sailAlongWay(from, task);
      if (next && (isTooRough(next.place.at, limits) || !isBearableBetween(task, from, next.place)))
        held.add(from);
      else if (next?.isThere) {
        if (next.place.cost < mostCost) {
          arrival = next.place;
          mostCost = arrival.cost;
        }
      } else if (next) {
        const { lat, lng, corner, cost, toCornerNm } = next.place;
        const cell = cells.at(lat, lng, corner, true);
        const rank = cost + toCornerNm / ON_WAY_KN;
        if (rank < cell.rank) cells.take(cell, rank, next.place);
      }
      sailFan(from, { headings, time, costToGo, mostCost }, task, cells);
    }

    front = [];
    for (const landing of cells.takeFront()) {
      const place = lookAbout(task, landing);
      if (!place) outOfWeather ||= landing.time > task.endMs;
      else if (!isTooRough(place.at, limits) && isBearableBetween(task, place.parent ?? place, place))
        front.push(place);
      else if (place.parent) held.add(place.parent);
    }
    if (held.size > 0) {
      for (const place of held) everHeld.add(place);
      cells.galeAt(time);
      front.push(...waitOut(held, time, task, cells));
    }
    for (const place of front) {
      if (leftNm(place) < leftNm(nearest)) nearest = place;
      if (place.leg.speed > 0) cells.settle(place);
    }
    if (!(await task.onStep(step, front))) break;
    front = front.filter(({ lat, lng, cost }) => cost + costToGo(lat, lng) < mostCost);
  }
  const isOver = outOfWeather && !arrival;
  const isBarred = isOver && (wasHeld(nearest, everHeld) || isGaleAhead(nearest, task));
  return { arrival, nearest, outOfWeather: isOver, isBarred };
}
