import * as v from 'valibot';
import type { Text } from '../../core/i18n/texts';
import { collision } from '../texts';

const durationMs = v.pipe(v.number(), v.minValue(0));

/**
 * Whether the collision watch works or is blind, and for how long. It is blind without the boat's position, speed and course,
 * or without AIS. Stored, so that the watch continues after a restart.
 */
export const Sight = v.object({
  /** The watch worked while the boat was under way, so the crew may be asleep and rely on it. */
  isCountedOn: v.boolean(),
  /** When `isCountedOn` was last true. */
  countedOnAt: v.optional(v.number(), 0),
  /** Time for which the watch has been blind without interruption. */
  blindMs: durationMs,
  /** Time since the watch was last blind. */
  seenMs: durationMs,
  /** The sailor has silenced the alarm that the watch is blind. */
  isSilenced: v.boolean(),
  /** Time of the last check, in epoch milliseconds. */
  at: v.number(),
});
export type Sight = v.InferOutput<typeof Sight>;

/** The state of a watch that hasn't worked yet. */
export const NEVER_SEEN: Sight = {
  isCountedOn: false,
  countedOnAt: 0,
  blindMs: 0,
  seenMs: 0,
  isSilenced: false,
  at: 0,
};

/** Reasons that make the watch blind. Others, such as a boat at rest or no ships within range, don't. */
const BLINDING: readonly (Text | null)[] = [
  collision.noPosition,
  collision.noSpeed,
  collision.noCourse,
  collision.noShips,
  collision.fellSilent,
];
export const isBlinding = (unavailableReason: Text | null) => BLINDING.includes(unavailableReason);

/** The alarm sounds when the watch has been blind for this time. */
const BLIND_MS = 60_000;
/** A silenced alarm can sound again once the watch hasn't been blind for this time. */
const SEES_AGAIN_MS = 10 * 60_000;
/**
 * After this time the crew doesn't rely on the watch any more: the computer may be at home, or the alarm was silenced long ago.
 */
const FORGOTTEN_MS = 3 * 3_600_000;

/**
 * Returns the state after a check. `unavailableReason` is null while the watch works, `passedMs` is the time since the
 * previous check.
 */
export function nextSight(
  before: Sight,
  unavailableReason: Text | null,
  isAtRest: boolean,
  now: number,
  passedMs: number,
): Sight {
  const isLongSilenced = before.isSilenced && before.blindMs > FORGOTTEN_MS;
  const isForgotten = isLongSilenced || (Math.abs(now - before.at) > FORGOTTEN_MS && before.at > 0);
  const last = isForgotten ? NEVER_SEEN : before;
  if (isBlinding(unavailableReason)) return { ...last, blindMs: last.blindMs + passedMs, seenMs: 0, at: now };
  const seenMs = last.seenMs + passedMs;
  const isCountedOn = !isAtRest && (unavailableReason === null || last.isCountedOn);
  return {
    isCountedOn,
    countedOnAt: isCountedOn ? now : last.countedOnAt,
    blindMs: 0,
    seenMs,
    isSilenced: last.isSilenced && seenMs < SEES_AGAIN_MS,
    at: now,
  };
}

/** Whether the crew must be woken because the watch has gone blind. */
export const mustWake = ({ isCountedOn, blindMs, isSilenced }: Sight) =>
  isCountedOn && blindMs >= BLIND_MS && !isSilenced;
