import * as v from 'valibot';
import type { Text } from '../../core/i18n/texts';
import { collision } from '../texts';

const durationMs = v.pipe(v.number(), v.minValue(0));

/** Whether the collision watch can see ships, and for how long. Stored, so that the watch continues after a restart. */
export const Sight = v.object({
  /** The watch saw, and the boat was under way: the crew may be asleep and rely on it. */
  isCountedOn: v.boolean(),
  /** When that was last true. */
  countedOnAt: v.optional(v.number(), 0),
  /** For how long it has been blind without a break. */
  blindMs: durationMs,
  /** For how long it has seen without a break. */
  seenMs: durationMs,
  /** The sailor has silenced the alarm about its blindness. */
  isSilenced: v.boolean(),
  /** Time of the last look, in epoch milliseconds. */
  at: v.number(),
});
export type Sight = v.InferOutput<typeof Sight>;

export const NEVER_SEEN: Sight = {
  isCountedOn: false,
  countedOnAt: 0,
  blindMs: 0,
  seenMs: 0,
  isSilenced: false,
  at: 0,
};

/** Obstacles that make the watch blind. On an empty sea, or on a boat that lies still, it isn't. */
const BLINDING: readonly (Text | null)[] = [
  collision.noPosition,
  collision.noSpeed,
  collision.noCourse,
  collision.noShips,
  collision.fellSilent,
];
export const isBlinding = (obstacle: Text | null) => BLINDING.includes(obstacle);

const BLIND_MS = 60_000;
const SEES_AGAIN_MS = 10 * 60_000;
/** After this time the crew doesn't rely on the watch any more: the computer may be at home, or the alarm was silenced long ago. */
const FORGOTTEN_MS = 3 * 3_600_000;

/** The sight after a look. `obstacle` is null while the watch works, `passedMs` the time since the look before. */
export function nextSight(
  before: Sight,
  obstacle: Text | null,
  isAtRest: boolean,
  now: number,
  passedMs: number,
): Sight {
  const isLongSilenced = before.isSilenced && before.blindMs > FORGOTTEN_MS;
  const isForgotten = isLongSilenced || (Math.abs(now - before.at) > FORGOTTEN_MS && before.at > 0);
  const last = isForgotten ? NEVER_SEEN : before;
  if (isBlinding(obstacle)) return { ...last, blindMs: last.blindMs + passedMs, seenMs: 0, at: now };
  const seenMs = last.seenMs + passedMs;
  const isCountedOn = !isAtRest && (obstacle === null || last.isCountedOn);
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
