import * as v from 'valibot';
import type { Text } from '../../core/i18n/texts';
import { collision } from '../texts';

const amount = v.pipe(v.number(), v.minValue(0));

/** What the watch could see until now. It is stored: a new start in the middle of a night goes on. */
export const Sight = v.object({
  /** It has watched a boat that was under way when last known: whoever sleeps counts on it. */
  isCountedOn: v.boolean(),
  /** When that was last so. */
  countedOnAt: v.optional(v.number(), 0),
  /** For how long it has seen nothing, and seen again, without a break. */
  blindMs: amount,
  seenMs: amount,
  /** The sailor knows that it is blind. */
  isSilenced: v.boolean(),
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

/** An empty sea and a boat that lies still aren't among them. */
const BLIND: readonly (Text | null)[] = [
  collision.noPosition,
  collision.noSpeed,
  collision.noCourse,
  collision.noShips,
  collision.fellSilent,
];
export const isBlindFor = (lack: Text | null) => BLIND.includes(lack);

const BLIND_MS = 60_000;
const SEES_AGAIN_MS = 10 * 60_000;
/** After a longer time the computer may stand at a desk ashore, and who has silenced it for so long needs no watch. */
const FORGOTTEN_MS = 3 * 3_600_000;

/** What a look changes, so long after the one before. `lack` is null while it watches. */
export function nextSight(
  before: Sight,
  lack: Text | null,
  isAtRest: boolean,
  now: number,
  passedMs: number,
): Sight {
  const isOver = before.isSilenced && before.blindMs > FORGOTTEN_MS;
  const isForgotten = isOver || (Math.abs(now - before.at) > FORGOTTEN_MS && before.at > 0);
  const known = isForgotten ? NEVER_SEEN : before;
  if (isBlindFor(lack)) return { ...known, blindMs: known.blindMs + passedMs, seenMs: 0, at: now };
  const seenMs = known.seenMs + passedMs;
  const isCountedOn = !isAtRest && (lack === null || known.isCountedOn);
  return {
    isCountedOn,
    countedOnAt: isCountedOn ? now : known.countedOnAt,
    blindMs: 0,
    seenMs,
    isSilenced: known.isSilenced && seenMs < SEES_AGAIN_MS,
    at: now,
  };
}

export const mustWake = ({ isCountedOn, blindMs, isSilenced }: Sight) =>
  isCountedOn && blindMs >= BLIND_MS && !isSilenced;
