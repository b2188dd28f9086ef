import { haversineNm, initialBearingDeg, type LatLng, longitudeDifference } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { StreamTable } from '../../ocean/streams/streamField';
import type { SafetyLimits } from '../isochroneConfig';
import type { IsBlocked } from './routeGeometry';
import { type Conditions, isTooRough, type LookAround, type SailingBoat } from './sailing';

/** A corner of a way by water, and how it goes on to the goal. */
export interface Corner extends LatLng {
  /** Null at the goal. */
  next: Corner | null;
  /** Along the way from here to the goal. */
  restNm: number;
  id: number;
}

/** What the boat did on the way into a place. */
export interface Leg {
  hours: number;
  /** Over the ground. */
  distanceNm: number;
  speed: number;
  twa: number;
  motoring: boolean;
  headingDeg: number;
  /** Corners that were turned on the way, and at which part of the time. */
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

/** A place that a step leads to, before anybody has looked about there. */
export interface Landing extends LatLng {
  time: number;
  parent: Reached | null;
  leg: Leg;
  sailedNm: number;
  /** Weighted hours since the departure. */
  cost: number;
  /** Where the boat goes next to get to the goal. */
  corner: Corner;
  /** On the way itself, which leads through every narrow passage. */
  onWay: boolean;
  /** The side that the wind comes over: 1 starboard, -1 port. */
  tack: number;
}

/** A place that the boat can reach by a time, and from which she goes on. */
export interface Reached extends Landing {
  /** The weather in which the next step is sailed. */
  at: Conditions;
  toCornerNm: number;
  toCornerDeg: number;
  /** In a straight line: no way to the goal is shorter. */
  toGoalNm: number;
}

/** What every step of a search asks: how the boat sails, what the weather is, and where she must not go. */
export interface Voyage {
  start: LatLng;
  goal: LatLng;
  stepHours: number;
  boat: SailingBoat;
  conditionsAt: LookAround;
  /** They win over the current that `conditionsAt` tells. */
  streams: StreamTable | null;
  limits: SafetyLimits;
  /** When the forecast ends. */
  endMs: number;
  /** Land, and zones that the sailor has forbidden. */
  isBlocked: IsBlocked;
}

/** In the middle of the step that begins at a time, or at the end of the forecast where that comes sooner. */
export function conditionsAhead(
  { conditionsAt, stepHours, endMs }: Voyage,
  { lat, lng }: LatLng,
  time: number,
) {
  const middle = time + (stepHours * HOUR_MS) / 2;
  return conditionsAt(lat, lng, time <= endMs ? Math.min(middle, endMs) : middle);
}

/**
 * Whether the weather stays within the limits from one place and time to another, along the straight line: at every full
 * hour, for which forecasts are made, or half-way where none is passed.
 */
export function isBearableBetween(voyage: Voyage, from: LatLng & { time: number }, to: typeof from): boolean {
  const { conditionsAt, limits, endMs } = voyage;
  const lasts = to.time - from.time;
  const eastwards = longitudeDifference(from.lng, to.lng);
  const isBearableAt = (time: number) => {
    if (time > endMs) return true;
    const part = lasts > 0 ? (time - from.time) / lasts : 1;
    const at = conditionsAt(from.lat + part * (to.lat - from.lat), from.lng + part * eastwards, time);
    return !at || !isTooRough(at, limits);
  };
  const firstHour = Math.floor(from.time / HOUR_MS + 1) * HOUR_MS;
  if (firstHour >= to.time && !isBearableAt(from.time + lasts / 2)) return false;
  for (let time = firstHour; time < to.time; time += HOUR_MS) if (!isBearableAt(time)) return false;
  return isBearableAt(to.time);
}

/**
 * Looks about in a new place: what the weather will be, and which corner can be made for directly. Null where the
 * weather ahead is unknown: nobody goes there.
 */
export function lookAbout(
  voyage: Voyage,
  landing: Landing,
  at = conditionsAhead(voyage, landing, landing.time),
): Reached | null {
  if (!at) return null;
  const { goal, isBlocked } = voyage;
  const { lat, lng, onWay } = landing;
  let { corner } = landing;
  while (!onWay && corner.next && !isBlocked(lat, lng, corner.next.lat, corner.next.lng))
    corner = corner.next;
  const toCornerNm = haversineNm(lat, lng, corner.lat, corner.lng);
  return {
    ...landing,
    corner,
    at,
    toCornerNm,
    toCornerDeg: initialBearingDeg(lat, lng, corner.lat, corner.lng),
    toGoalNm: corner.next ? haversineNm(lat, lng, goal.lat, goal.lng) : toCornerNm,
  };
}

/** What is left by water. */
export const leftNm = ({ toCornerNm, corner }: Reached) => toCornerNm + corner.restNm;
