import * as v from 'valibot';
import { haversineMeters, type LatLng } from '../../../common/sphere';

export const GroundingSettings = v.object({
  enabled: v.optional(v.fallback(v.boolean(), true), true),
  /** Metres by which the tide must be higher than when the boat stopped, before the boat counts as afloat. */
  safetyMarginM: v.optional(v.fallback(v.pipe(v.number(), v.minValue(0), v.maxValue(1)), 0.3), 0.3),
  /** Time for which the boat has to stand still before a grounding is suspected. */
  stationaryThresholdSec: v.optional(v.fallback(v.pipe(v.number(), v.minValue(0)), 120), 120),
});
export type GroundingSettings = v.InferOutput<typeof GroundingSettings>;

/** Where the boat stopped, and when, in epoch milliseconds. */
export const Stop = v.object({ lat: v.number(), lng: v.number(), at: v.number() });
export type Stop = v.InferOutput<typeof Stop>;

/** Whether the boat moves, stands still or may be aground. */
export interface Motion {
  /** Where she was first seen, or stopped last. She is under way once she has left it. */
  place: LatLng | null;
  /** Null while the boat moves. */
  stop: Stop | null;
  /** The boat has been under way since the program started. One that hasn't is in harbour, not aground. */
  hasMoved: boolean;
  /** The sailor has answered that the boat isn't aground. True until it is under way again. */
  isDismissed: boolean;
  /** A grounding is suspected. */
  detected: boolean;
}

export const INITIAL_MOTION: Motion = {
  place: null,
  stop: null,
  hasMoved: false,
  isDismissed: false,
  detected: false,
};

/** Below this speed over ground the boat may be aground. At anchor or adrift she moves faster, at least now and then. */
const STATIONARY_KN = 0.2;
/** The speed alone doesn't show that she is under way: a receiver at a berth sometimes reports more than a knot. */
const LEFT_M = 50;
/** With more water below the keel than this she isn't aground. */
const AFLOAT_M = 3;

/** What the instruments report. `belowKeelM` is null while the depth is unknown. */
interface Readings {
  speedKn: number;
  position: LatLng;
  belowKeelM: number | null;
}

/** Whether the boat has left the place where she was first seen, or stopped last. */
export const isUnderWay = ({ place }: Motion, { speedKn, position }: Omit<Readings, 'belowKeelM'>) =>
  place !== null &&
  speedKn >= STATIONARY_KN &&
  haversineMeters(place.lat, place.lng, position.lat, position.lng) > LEFT_M;

/**
 * Returns the motion after a check. At a speed above `STATIONARY_KN` a boat that is aground counts as still aground, because
 * waves can rock it.
 */
export function motionAfterCheck(
  before: Motion,
  readings: Readings,
  { stationaryThresholdSec }: GroundingSettings,
  now: number,
): Motion {
  const { speedKn, belowKeelM } = readings;
  const here = { lat: readings.position.lat, lng: readings.position.lng };
  if (isUnderWay(before, readings)) return { ...INITIAL_MOTION, place: here, hasMoved: true };
  const isAfloat = belowKeelM !== null && belowKeelM > AFLOAT_M;
  const place = before.place ?? here;
  if (isAfloat || (speedKn >= STATIONARY_KN && !before.detected))
    return { ...before, place, stop: null, detected: false };
  if (speedKn >= STATIONARY_KN) return before;
  const stop = before.stop ?? { ...here, at: now };
  const isOverThreshold = now - stop.at >= 1000 * stationaryThresholdSec;
  return {
    ...before,
    place: before.stop ? place : here,
    stop,
    detected: before.hasMoved && !before.isDismissed && isOverThreshold,
  };
}

const SAME_PLACE_RADIUS_M = 200;

/** Whether the boat still lies where it stopped before the program was restarted: then it is still aground. */
export const isSamePlace = (stop: Stop, position: LatLng) =>
  haversineMeters(stop.lat, stop.lng, position.lat, position.lng) < SAME_PLACE_RADIUS_M;
