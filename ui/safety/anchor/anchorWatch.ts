import * as v from 'valibot';
import { haversineMeters } from '../../../common/sphere';
import type { BoatPosition } from '../../core/session/useBoat';

export const RADIUS_M = { min: 5, max: 500, step: 5, first: 30 };

const metres = v.optional(v.fallback(v.optional(v.pipe(v.number(), v.minValue(0))), undefined));

/** The anchor as it is stored. Without its place there is nothing to watch. */
export const DroppedAnchor = v.object({
  /** Where the boat was when it was set. */
  latitude: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  longitude: v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  /** Metres; beyond it the alarm sounds. */
  radius: v.optional(v.fallback(v.pipe(v.number(), v.gtValue(0)), RADIUS_M.first), RADIUS_M.first),
  droppedAt: v.optional(v.fallback(v.string(), ''), ''),
  chainLength: metres,
  depth: metres,
  tidalRange: metres,
});
export type DroppedAnchor = v.InferOutput<typeof DroppedAnchor>;

/** How far the boat can swing: the chain lies straight from the bow to the bottom, at high water. */
export function horizontalFromSlantDistance(chain: number, depth: number, tidal: number): number {
  const height = depth + tidal;
  return chain <= height ? chain : Math.sqrt(chain ** 2 - height ** 2);
}

/** What was typed for the radius, as a whole number within its bounds. */
export const typedRadius = (typed: string | number) =>
  Math.max(RADIUS_M.min, Math.min(RADIUS_M.max, Number.parseInt(String(typed), 10) || RADIUS_M.first));

/** The chart's zoom at which the circle is well seen: one of 80 m fills a small window at 17. */
export const circleZoom = (radius: number) => 17 - Math.max(0, Math.ceil(Math.log2(radius / 80)));

const amount = v.pipe(v.number(), v.minValue(0));

/** What a look at the boat found. It is stored too: an alarm that was on is on again at once after a new start. */
export const Swing = v.object({
  /** It is known where the boat is. Without that nothing is known to hold. */
  isSeen: v.boolean(),
  /** Metres from the anchor, and epoch milliseconds, when it was last known. */
  currentDistance: v.nullable(amount),
  seenAt: v.nullable(v.number()),
  maxDistance: amount,
  isDragging: v.boolean(),
  /** When the first position of those beyond the circle was measured; null inside. */
  outsideSince: v.optional(v.nullable(v.number()), null),
  /** How long ago that was, not counting the time in which nobody looked. */
  unseenMs: amount,
  /** For so long that the crew must know. */
  isLost: v.boolean(),
  /** When the program last looked; null before it did. */
  lookedAt: v.nullable(v.number()),
});
export type Swing = v.InferOutput<typeof Swing>;

export const NOT_YET_SWUNG: Swing = {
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
/** A receiver may be 60 m off for a second. A boat that drags at 1 kn goes 5 m meanwhile. */
const STRAY_MS = 10_000;

/** Whether the boat has been beyond the circle for longer than a receiver errs. */
export const surelyDrags = ({ isDragging, outsideSince, seenAt }: Swing): boolean =>
  isDragging && Math.abs((seenAt ?? 0) - (outsideSince ?? 0)) >= STRAY_MS;

/**
 * What a look at the boat changes, so long after the one before. `lostMs`: for how long a position that has just been
 * lost was unknown before.
 */
export function checkedSwing(
  before: Swing,
  { latitude, longitude, radius }: DroppedAnchor,
  position: BoatPosition | null,
  now: number,
  passedMs: number,
  lostMs = 0,
): Swing {
  if (!position) {
    const hasJustGone = before.isSeen && passedMs > 0;
    const unseenMs = Math.max(before.unseenMs + passedMs, hasJustGone ? lostMs : 0);
    const isLost = before.isLost || unseenMs >= LOST_MS;
    return { ...before, isSeen: false, unseenMs, isLost, lookedAt: now };
  }
  const currentDistance = haversineMeters(latitude, longitude, position.lat, position.lng);
  const isDragging = currentDistance > radius;
  // Whoever was woken because the boat was lost isn't left in silence again.
  const firstOutside = before.isLost ? position.at - STRAY_MS : position.at;
  return {
    isSeen: true,
    currentDistance,
    seenAt: position.at,
    maxDistance: Math.max(before.maxDistance, currentDistance),
    isDragging,
    outsideSince: isDragging ? (before.outsideSince ?? firstOutside) : null,
    unseenMs: Math.max(0, now - position.at),
    isLost: false,
    lookedAt: now,
  };
}

/** State of the watch, as button, chart and panel show it. */
export function holdOf({ isDragging, isLost, isSeen }: Swing): 'drags' | 'lost' | 'unseen' | 'holds' {
  if (isLost) return 'lost';
  if (isDragging) return 'drags';
  return isSeen ? 'holds' : 'unseen';
}
