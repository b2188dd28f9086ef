import { destinationPointNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { CostToGo } from './costToGo';
import { headingOf, sailFan } from './headingFan';
import { sailAlongWay } from './sailAlongWay';
import { isTooRough } from './sailing';
import { type SeaCells, seaCells } from './seaCells';
import {
  type Corner,
  conditionsAhead,
  isWithinLimitsBetween,
  NO_LEG,
  remainingNm,
  type SearchNode,
  toSearchNode,
  type Voyage,
} from './searchNode';
import { waitOut } from './waitOut';

// A way round land is a chain of corners from the start to the goal; `onWay` means exactly on it, and not beside it. The sea is
// divided into cells, of which each keeps only the best node of a step. A node is barred if bad weather prevents the next step.

/** The input of the search. */
export interface SearchTask extends Voyage {
  /** The first corner of each way round land that is tried. */
  firstCorners: readonly Corner[];
  departure: number;
  maxSteps: number;
  /** Number of headings, evenly round the compass, that are tried from each node. `sailFan` adds some. */
  headings: number;
  /** Width of a cell in the open sea. After each step only the best node in a cell is kept. */
  cellNm: number;
  costToGo: CostToGo;
  /** Upper bound: routes that cost more are discarded. */
  maxCost: number;
  /** Called after each step. False ends the search. */
  onStep(step: number, front: readonly SearchNode[]): Promise<boolean> | boolean;
}

/** The outcome of the search. */
export interface SearchEnd {
  arrival: SearchNode | null;
  /** The node with the shortest remaining way to the goal. If the boat doesn't arrive, the route ends there. */
  nearest: SearchNode;
  /** Whether the forecast ended before the boat could arrive. */
  outOfWeather: boolean;
  /** Whether bad weather kept the boat from getting nearer until the forecast ended. */
  isBarred: boolean;
  /** Whether the wind is unknown on the rest of the way, although the forecast goes on. */
  lacksWind: boolean;
}

/** Distance from the goal within which a boat in bad weather has arrived. */
const AT_GOAL_NM = 0.1;

/** Assumed speed along a way round land, to estimate the time to the next corner and how far ahead to look for gales. */
const ON_WAY_KN = 6;

/** If the boat gets no further, a gale up to this many steps back or ahead counts as the reason. */
const BARRED_STEPS = 3;

/** Whether a gale stopped the boat at a node, or within a few steps before it. */
function wasBarred(
  node: SearchNode | null,
  barredNodes: Pick<WeakSet<SearchNode>, 'has'>,
  steps = BARRED_STEPS,
): boolean {
  return (
    node !== null && (barredNodes.has(node) || (steps > 0 && wasBarred(node.parent, barredNodes, steps - 1)))
  );
}

/**
 * Whether a gale lies within a few steps straight ahead. Such a gale may never have stopped the boat: she can sail along its edge
 * without getting nearer to the goal.
 */
function isGaleAhead(node: SearchNode, task: SearchTask): boolean {
  const { stepHours, endMs, limits } = task;
  return Array.from({ length: BARRED_STEPS }, (_, i) => (i + 1) * stepHours).some((hours) => {
    const nm = Math.min(node.toCornerNm, hours * ON_WAY_KN);
    const [lat, lng] = destinationPointNm(node.lat, node.lng, node.toCornerDeg, nm);
    const conditions = conditionsAhead(task, { lat, lng }, Math.min(endMs, node.time + hours * HOUR_MS));
    return conditions !== null && isTooRough(conditions, limits);
  });
}

/** Whether the wind is unknown a few steps ahead, although the forecast hasn't ended by then. */
function isWindUnknownAhead(node: SearchNode, task: SearchTask): boolean {
  const { stepHours, endMs } = task;
  return Array.from({ length: BARRED_STEPS }, (_, i) => (i + 1) * stepHours).some((hours) => {
    const time = node.time + hours * HOUR_MS;
    const nm = Math.min(node.toCornerNm, hours * ON_WAY_KN);
    const [lat, lng] = destinationPointNm(node.lat, node.lng, node.toCornerDeg, nm);
    return time < endMs && conditionsAhead(task, { lat, lng }, time) === null;
  });
}

/** Weight of the penalty for land close by where a route has to end: a few more miles in known weather aren't worth a headland. */
const SHORE_WEIGHT = 4;

/**
 * Returns a function for the distance to the goal from a node where a route may have to end: more if the rest of its way comes close to
 * land, and infinite if land hides the next corner.
 */
function safelyRemaining({ isBlocked, shorePenaltyNm }: SearchTask): (node: SearchNode) => number {
  const penalties = new Map<Corner, number>();
  const penaltyFrom = (corner: Corner): number => {
    if (!corner.next) return 0;
    const penaltyNm = penalties.get(corner) ?? shorePenaltyNm(corner, corner.next) + penaltyFrom(corner.next);
    penalties.set(corner, penaltyNm);
    return penaltyNm;
  };
  return (node) => {
    const { lat, lng, corner } = node;
    if (isBlocked(lat, lng, corner.lat, corner.lng)) return Number.POSITIVE_INFINITY;
    return remainingNm(node) + SHORE_WEIGHT * (shorePenaltyNm(node, corner) + penaltyFrom(corner));
  };
}

/** The start as the first node of each way. Empty if the wind is unknown there. */
function startNodes(task: SearchTask): SearchNode[] {
  const { start, departure, firstCorners } = task;
  return firstCorners.flatMap((corner) => {
    const origin = { ...start, time: departure, parent: null, leg: NO_LEG, sailedNm: 0, cost: 0, tack: 0 };
    return toSearchNode(task, { ...origin, corner, onWay: true }) ?? [];
  });
}

/**
 * Whether a boat that sails from a node to the next one stays within the limits, and is within them there. One that leaves bad weather
 * needs to be only the latter.
 */
function isFairStep(from: SearchNode, to: SearchNode, task: SearchTask): boolean {
  if (isTooRough(to.conditions, task.limits)) return false;
  const isLeavingGale = task.isUnderWay && isTooRough(from.conditions, task.limits);
  return isLeavingGale || isWithinLimitsBetween(task, from, to);
}

/**
 * Sails one step along the way round land. Returns the end of the step if it is the goal; otherwise puts it into its
 * cell. If the step leads into bad weather, puts it into `rough` instead.
 */
function stepAlongWay(
  from: SearchNode,
  task: SearchTask,
  cells: SeaCells,
  rough: SearchNode[],
): SearchNode | null {
  const next = sailAlongWay(from, task);
  if (!next) return null;
  const { node, isAtGoal } = next;
  if (!isFairStep(from, node, task)) {
    rough.push(node);
    return null;
  }
  if (isAtGoal) return node;
  const cell = cells.cellAt(node.lat, node.lng, node.corner, true);
  const rank = node.cost + node.toCornerNm / ON_WAY_KN;
  if (rank < cell.rank) cells.put(cell, rank, node);
  return null;
}

/**
 * Isochrone search: grows a front of nodes that the boat can reach, step by step, and keeps the best node in each cell
 * of the sea. So a front spreads round islands and bad weather. The ways round land have cells of their own, because
 * they lead through passages that are narrower than a cell. Null if the wind is unknown at the departure.
 */
export async function searchIsochrones(task: SearchTask): Promise<SearchEnd | null> {
  const { departure, stepHours, costToGo, limits } = task;
  const headings = Array.from({ length: task.headings }, (_, i) => headingOf((i * 360) / task.headings));
  const cells = seaCells(task, task.cellNm);
  const starts = startNodes(task);
  if (starts.length === 0) return null;
  let front = starts.filter(({ conditions }) => task.isUnderWay || !isTooRough(conditions, limits));
  const safelyRemainingNm = safelyRemaining(task);
  let nearest = starts[0] as SearchNode;
  let leastNm = safelyRemainingNm(nearest);
  let arrival: SearchNode | null = null;
  let { maxCost } = task;
  let reachesForecastEnd = false;
  const everBarred = new WeakSet<SearchNode>();

  for (let step = 1; step <= task.maxSteps && front.length > 0; step++) {
    const time = departure + step * stepHours * HOUR_MS;
    /** Ends of steps that lead into bad weather. */
    const rough: SearchNode[] = [];

    for (const from of front) {
      if (from.time >= task.endMs) {
        reachesForecastEnd = true;
        continue;
      }
      const atGoal = stepAlongWay(from, task, cells, rough);
      if (atGoal && atGoal.cost < maxCost) {
        arrival = atGoal;
        maxCost = atGoal.cost;
      }
      sailFan(from, { headings, time, costToGo, maxCost }, task, cells);
    }

    front = [];
    for (const candidate of cells.takeFront()) {
      const node = toSearchNode(task, candidate);
      if (!node) reachesForecastEnd ||= candidate.time > task.endMs;
      else if (isFairStep(node.parent ?? node, node, task)) front.push(node);
      else rough.push(node);
    }
    if (rough.length > 0) {
      /** Nodes from which bad weather prevents the next step. */
      const barred = new Set(rough.flatMap(({ parent }) => parent ?? []));
      for (const node of barred) everBarred.add(node);
      cells.recordGale(time);
      front.push(...waitOut(barred, time, task, cells));
      if (task.isUnderWay && front.length === 0 && !arrival) {
        // No place within the limits can be reached yet: of all that can, the search goes on from the best ones.
        arrival = rough.find(({ corner, toCornerNm }) => !corner.next && toCornerNm < AT_GOAL_NM) ?? null;
        front = rough;
      }
    }
    for (const node of front) {
      const nm = remainingNm(node) < leastNm ? safelyRemainingNm(node) : leastNm;
      if (nm < leastNm) [nearest, leastNm] = [node, nm];
      if (node.leg.speed > 0) cells.recordVisit(node);
    }
    if (!(await task.onStep(step, front))) break;
    front = front.filter(({ lat, lng, cost }) => cost + costToGo(lat, lng) < maxCost);
  }
  const isBarred =
    reachesForecastEnd && !arrival && (wasBarred(nearest, everBarred) || isGaleAhead(nearest, task));
  const lacksWind = !arrival && !isBarred && isWindUnknownAhead(nearest, task);
  const outOfWeather = reachesForecastEnd && !arrival && !lacksWind;
  return { arrival, nearest, outOfWeather, isBarred, lacksWind };
}
