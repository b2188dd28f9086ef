import type { LegMiles } from '../../../common/land/legCost';
import { haversineNm, initialBearingDeg, type LatLng, longitudeDifference } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { StreamTable } from '../../ocean/streams/streamField';
import type { SafetyLimits } from '../isochroneConfig';
import type { IsBlocked } from './routeGeometry';
import { type Conditions, type ConditionsLookup, isTooRough, type SailingBoat } from './sailing';

// The nodes of the isochrone search (`isochroneSearch.ts`). Step by step, it finds the places that the boat can reach by a time,
// until one is the goal. Where land is in between, she follows a "way round land": straight lines from corner to corner.

/** A corner of a way round land. The corners of a way form a linked list that ends at the goal. */
export interface Corner extends LatLng {
  /** Null at the goal. */
  next: Corner | null;
  /** Distance from here to the goal, along the way. */
  restNm: number;
  id: number;
}

/** The leg that the boat sailed from a node's parent to the node. */
export interface Leg {
  hours: number;
  /** Over the ground. */
  distanceNm: number;
  speed: number;
  twa: number;
  motoring: boolean;
  headingDeg: number;
  /** Corners that were rounded within the leg; `part` is the fraction of its time at which each was reached. */
  turns: readonly { lat: number; lng: number; part: number }[];
}

/** The leg of a boat that stays where she is. */
export const NO_LEG: Leg = {
  hours: 0,
  distanceNm: 0,
  speed: 0,
  twa: 0,
  motoring: false,
  headingDeg: 0,
  turns: [],
};

/** The end of a step that may become a node. Most are discarded, so the weather there isn't looked up yet. */
export interface Candidate extends LatLng {
  time: number;
  parent: SearchNode | null;
  leg: Leg;
  sailedNm: number;
  /** Weighted hours since the departure: an hour in fair weather under sail counts once, a rough one more. */
  cost: number;
  /** The corner that the boat makes for next. */
  corner: Corner;
  /**
   * True if the boat has followed the way round land exactly (`sailAlongWay`), false if she has chosen her heading by the wind and
   * is somewhere beside it (`sailFan`).
   */
  onWay: boolean;
  /** The side that the wind comes over: 1 starboard, -1 port, 0 before the first leg. Each change costs time. */
  tack: number;
}

/** A place that the boat can reach by a time, and from which the search continues. */
export interface SearchNode extends Candidate {
  /** The conditions in which the next step is sailed. */
  conditions: Conditions;
  toCornerNm: number;
  toCornerDeg: number;
  /** Great-circle distance to the goal: a lower bound for any way. */
  toGoalNm: number;
}

/** What stays the same during a search: the boat, the weather, and where she must not go. */
export interface Voyage {
  start: LatLng;
  goal: LatLng;
  stepHours: number;
  boat: SailingBoat;
  conditionsAt: ConditionsLookup;
  /** Tidal streams. Where one is known, it replaces the current of `conditionsAt`. */
  streams: StreamTable | null;
  limits: SafetyLimits;
  /** The boat is at sea already: see `RoutingTask`. */
  isUnderWay: boolean;
  /** When the forecast ends. */
  endMs: number;
  /** Whether a leg would cross land, a forbidden zone or the edge of the weather grid. */
  isBlocked: IsBlocked;
  /** What a leg costs in miles for coming close to land. */
  shorePenaltyNm: LegMiles;
}

/**
 * The conditions in the middle of the step that begins at `time`. If the forecast ends before that middle, those at its end. But a
 * step that begins after the end gets none, because its weather is unknown.
 */
export function conditionsAhead(
  { conditionsAt, stepHours, endMs }: Voyage,
  { lat, lng }: LatLng,
  time: number,
) {
  const middle = time + (stepHours * HOUR_MS) / 2;
  return conditionsAt(lat, lng, time <= endMs ? Math.min(middle, endMs) : middle);
}

/**
 * Whether the weather stays within the limits along the straight line between two places and times. It is checked at the end and
 * at every full hour before, because forecasts have hourly steps, or half-way if the leg passes none.
 */
export function isWithinLimitsBetween(
  voyage: Voyage,
  from: LatLng & { time: number },
  to: typeof from,
): boolean {
  const { conditionsAt, limits, endMs } = voyage;
  const durationMs = to.time - from.time;
  const eastwards = longitudeDifference(from.lng, to.lng);
  const isWithinLimitsAt = (time: number) => {
    if (time > endMs) return true;
    const fraction = durationMs > 0 ? (time - from.time) / durationMs : 1;
    const lat = from.lat + fraction * (to.lat - from.lat);
    const conditions = conditionsAt(lat, from.lng + fraction * eastwards, time);
    return !conditions || !isTooRough(conditions, limits);
  };
  const firstHour = Math.floor(from.time / HOUR_MS + 1) * HOUR_MS;
  if (firstHour >= to.time && !isWithinLimitsAt(from.time + durationMs / 2)) return false;
  for (let time = firstHour; time < to.time; time += HOUR_MS) if (!isWithinLimitsAt(time)) return false;
  return isWithinLimitsAt(to.time);
}

/**
 * Turns a candidate into a node: looks up its weather, and skips the corners that needn't be rounded any more. Null if
 * the weather is unknown there, so that no route leads through that water.
 */
export function toSearchNode(
  voyage: Voyage,
  candidate: Candidate,
  conditions = conditionsAhead(voyage, candidate, candidate.time),
): SearchNode | null {
  if (!conditions) return null;
  const { goal, isBlocked } = voyage;
  const { lat, lng, onWay } = candidate;
  let { corner } = candidate;
  while (!onWay && corner.next && !isBlocked(lat, lng, corner.next.lat, corner.next.lng))
    corner = corner.next;
  const toCornerNm = haversineNm(lat, lng, corner.lat, corner.lng);
  return {
    ...candidate,
    corner,
    conditions,
    toCornerNm,
    toCornerDeg: initialBearingDeg(lat, lng, corner.lat, corner.lng),
    toGoalNm: corner.next ? haversineNm(lat, lng, goal.lat, goal.lng) : toCornerNm,
  };
}

/** Distance from a node to the goal, round land. */
export const remainingNm = ({ toCornerNm, corner }: SearchNode) => toCornerNm + corner.restNm;

/** The nodes from the departure to this one. */
export function pathTo(end: SearchNode): SearchNode[] {
  const path: SearchNode[] = [];
  for (let node: SearchNode | null = end; node; node = node.parent) path.unshift(node);
  return path;
}
