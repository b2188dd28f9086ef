import * as v from 'valibot';
import { haversineMeters } from '../../../common/sphere';
import type { BoatPosition } from '../../core/session/useBoat';

export const RADIUS_M = { min: 5, max: 500, step: 5, initial: 30 };

const optionalMetres = v.optional(v.fallback(v.optional(v.pipe(v.number(), v.minValue(0))), undefined));

/** The anchor as it is stored. Its position is required; any other invalid field is replaced by its default. */
export const DroppedAnchor = v.object({
  /** The boat's position when the anchor was set. */
  latitude: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  longitude: v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  /** Metres. The alarm sounds when the boat is farther away. */
  radius: v.optional(v.fallback(v.pipe(v.number(), v.gtValue(0)), RADIUS_M.initial), RADIUS_M.initial),
  droppedAt: v.optional(v.fallback(v.string(), ''), ''),
  chainLength: optionalMetres,
  depth: optionalMetres,
  tidalRange: optionalMetres,
});
export type DroppedAnchor = v.InferOutput<typeof DroppedAnchor>;

/**
 * Reach of the chain in metres, taut from the bow to the bottom at low water, when the boat swings widest. For a chain that is
 * too short to reach the bottom it is the chain's length.
 */
export function horizontalFromSlantDistance(chain: number, depth: number, tidal: number): number {
  const height = Math.max(0, depth - tidal);
  return chain <= height ? chain : Math.sqrt(chain ** 2 - height ** 2);
}

/** Length of a boat whose polar doesn't tell it. */
const TYPICAL_LOA_M = 12;

/** Room for the receiver's error, in metres: without it every second night in which the wind goes round brings a false alarm. */
const RECEIVER_ERROR_M = 10;

/**
 * Swing radius in metres. The receiver's antenna can be a boat's length from the bow, both when it marks the anchor and when the
 * boat has swung to the other side.
 */
export const swingRadius = (chain: number, depth: number, tidal: number, loaM = TYPICAL_LOA_M) =>
  horizontalFromSlantDistance(chain, depth, tidal) + 2 * loaM + RECEIVER_ERROR_M;

/** Parses a typed radius: a whole number within the bounds, or the default. */
export const typedRadius = (typed: string | number) =>
  Math.max(RADIUS_M.min, Math.min(RADIUS_M.max, Number.parseInt(String(typed), 10) || RADIUS_M.initial));

/** The chart's zoom that shows the whole circle: a radius of 80 m fills a small window at zoom 17. */
export const circleZoom = (radius: number) => 17 - Math.max(0, Math.ceil(Math.log2(radius / 80)));

const nonNegative = v.pipe(v.number(), v.minValue(0));

/** Result of the last position check. Stored, so that a sounding alarm resumes at once after a restart. */
export const Swing = v.object({
  /** The boat's position is known now. */
  isSeen: v.boolean(),
  /** Metres from the anchor at the last known position, and when that was measured, in epoch milliseconds. */
  currentDistance: v.nullable(nonNegative),
  seenAt: v.nullable(v.number()),
  maxDistance: nonNegative,
  isDragging: v.boolean(),
  /** When the boat was first seen outside the circle, in epoch milliseconds; null while it is inside. */
  outsideSince: v.optional(v.nullable(v.number()), null),
  /** Age of the last known position, not counting pauses in the checks, such as while the computer slept. */
  unseenMs: nonNegative,
  /** The position has been unknown for over a minute, so the alarm sounds. */
  isLost: v.boolean(),
  /** When this check was made, in epoch milliseconds; null before the first. */
  lookedAt: v.nullable(v.number()),
});
export type Swing = v.InferOutput<typeof Swing>;

export const INITIAL_SWING: Swing = {
  isSeen: false,
  currentDistance: null,
  seenAt: null,
  maxDistance: 0,
  isDragging: false,
  outsideSince: null,
  unseenMs: 0,
  isLost: false,
  lookedAt: null,
};

const LOST_MS = 60_000;
/**
 * How long the boat has to be outside before the alarm sounds: a receiver may be 60 m off for a second. A boat that
 * drags at 1 kn goes 5 m in this time.
 */
const RECEIVER_ERROR_MS = 10_000;

/** Whether the boat has been outside the circle for so long that it can't be an error of the receiver. */
export const isDragConfirmed = ({ isDragging, outsideSince, seenAt }: Swing): boolean =>
  isDragging && Math.abs((seenAt ?? 0) - (outsideSince ?? 0)) >= RECEIVER_ERROR_MS;

/**
 * Returns the result of a position check, made `passedMs` after the previous one. `lostMs` is the time since the last
 * received position: when the position has just been lost, the time without one starts at this value, not at 0.
 */
export function swingAfterCheck(
  before: Swing,
  { latitude, longitude, radius }: DroppedAnchor,
  position: BoatPosition | null,
  now: number,
  passedMs: number,
  lostMs = 0,
): Swing {
  if (!position) {
    const wasJustLost = before.isSeen && passedMs > 0;
    const unseenMs = Math.max(before.unseenMs + passedMs, wasJustLost ? lostMs : 0);
    const isLost = before.isLost || unseenMs >= LOST_MS;
    return { ...before, isSeen: false, unseenMs, isLost, lookedAt: now };
  }
  const currentDistance = haversineMeters(latitude, longitude, position.lat, position.lng);
  const isDragging = currentDistance > radius;
  // The next position of a receiver that reports every few minutes would come too late.
  const isRare = position.currentForMs !== undefined;
  // If the alarm for a missing position is sounding, the drag alarm follows it without the usual delay, so that there
  // is no silence in between.
  const firstOutsideMs = before.isLost || isRare ? position.at - RECEIVER_ERROR_MS : position.at;
  return {
    isSeen: true,
    currentDistance,
    seenAt: position.at,
    maxDistance: Math.max(before.maxDistance, currentDistance),
    isDragging,
    outsideSince: isDragging ? (before.outsideSince ?? firstOutsideMs) : null,
    unseenMs: isRare ? 0 : Math.max(0, now - position.at),
    isLost: false,
    lookedAt: now,
  };
}

/**
 * The watch's state, as button, chart and panel show it: 'unseen' while the position is missing, 'lost' once it has been for a
 * minute. The alarm for 'drags' sounds only once `isDragConfirmed` is true.
 */
export function anchorWatchState({
  isDragging,
  isLost,
  isSeen,
}: Swing): 'drags' | 'lost' | 'unseen' | 'holds' {
  if (isLost) return 'lost';
  if (isDragging) return 'drags';
  return isSeen ? 'holds' : 'unseen';
}
