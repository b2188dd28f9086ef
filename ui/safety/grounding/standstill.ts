import * as v from 'valibot';
import { haversineMeters, type LatLng } from '../../../common/sphere';

export const GroundingSettings = v.object({
  enabled: v.optional(v.fallback(v.boolean(), true), true),
  /** Metres of water that the sailor wants under the keel beyond what floats the boat. */
  safetyMarginM: v.optional(v.fallback(v.pipe(v.number(), v.minValue(0), v.maxValue(1)), 0.3), 0.3),
  stationaryThresholdSec: v.optional(v.fallback(v.pipe(v.number(), v.minValue(0)), 120), 120),
});
export type GroundingSettings = v.InferOutput<typeof GroundingSettings>;

/** Where and when the boat stopped, in epoch milliseconds. */
export const Stop = v.object({ lat: v.number(), lng: v.number(), at: v.number() });
export type Stop = v.InferOutput<typeof Stop>;

export interface Motion {
  stop: Stop | null;
  /** The boat was seen under way: one that lies in harbour from the start isn't aground. */
  hasMoved: boolean;
  isDismissed: boolean;
  detected: boolean;
}

export const AT_REST: Motion = { stop: null, hasMoved: false, isDismissed: false, detected: false };

/** Above the one the boat moves, below the other it stands still. */
export const GROUNDING_MOVING_SOG_KN = 1;
const GROUNDING_STATIONARY_SOG_KN = 0.2;

/** What a look at the boat's speed changes. Between the two speeds a boat aground still lies where it stopped. */
export function afterLook(
  before: Motion,
  { speedKn, at }: { speedKn: number; at: LatLng },
  { stationaryThresholdSec }: GroundingSettings,
  now: number,
): Motion {
  if (speedKn > GROUNDING_MOVING_SOG_KN) return { ...AT_REST, hasMoved: true };
  if (speedKn >= GROUNDING_STATIONARY_SOG_KN) return before.detected ? before : { ...before, stop: null };
  const stop = before.stop ?? { lat: at.lat, lng: at.lng, at: now };
  const isLong = now - stop.at >= 1000 * stationaryThresholdSec;
  return { ...before, stop, detected: before.hasMoved && !before.isDismissed && isLong };
}

const SAME_PLACE_M = 200;

/** A boat that was aground when the program ended still is, if it lies there yet. */
export const isStillThere = (stop: Stop, at: LatLng) =>
  haversineMeters(stop.lat, stop.lng, at.lat, at.lng) < SAME_PLACE_M;
