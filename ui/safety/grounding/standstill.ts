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
  /** Null while the boat moves. */
  stop: Stop | null;
  /** The boat has been under way since the program started. One that hasn't is in harbour, not aground. */
  hasMoved: boolean;
  /** The sailor has answered that the boat isn't aground. True until it is under way again. */
  isDismissed: boolean;
  /** A grounding is suspected. */
  detected: boolean;
}

export const INITIAL_MOTION: Motion = { stop: null, hasMoved: false, isDismissed: false, detected: false };

/** Above this speed over ground the boat is under way. */
export const GROUNDING_MOVING_SOG_KN = 1;
/** Below this speed over ground it stands still. */
const GROUNDING_STATIONARY_SOG_KN = 0.2;

/**
 * Returns the motion after a speed check. At a speed between the two limits a boat that is aground counts as still
 * aground, because waves can rock it.
 */
export function motionAfterCheck(
  before: Motion,
  { speedKn, position }: { speedKn: number; position: LatLng },
  { stationaryThresholdSec }: GroundingSettings,
  now: number,
): Motion {
  if (speedKn > GROUNDING_MOVING_SOG_KN) return { ...INITIAL_MOTION, hasMoved: true };
  if (speedKn >= GROUNDING_STATIONARY_SOG_KN) return before.detected ? before : { ...before, stop: null };
  const stop = before.stop ?? { lat: position.lat, lng: position.lng, at: now };
  const isOverThreshold = now - stop.at >= 1000 * stationaryThresholdSec;
  return { ...before, stop, detected: before.hasMoved && !before.isDismissed && isOverThreshold };
}

const SAME_PLACE_RADIUS_M = 200;

/** Whether the boat still lies where it stopped before the program was restarted: then it is still aground. */
export const isSamePlace = (stop: Stop, position: LatLng) =>
  haversineMeters(stop.lat, stop.lng, position.lat, position.lng) < SAME_PLACE_RADIUS_M;
