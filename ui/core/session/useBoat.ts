import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';

export interface BoatPosition extends LatLng {
  /** When it was measured, in epoch milliseconds. */
  at: number;
  source: 'instruments' | 'device';
  /** Null for instruments, which don't report it. */
  accuracyM: number | null;
  /** For how long it counts as the current position, if longer than others. */
  currentForMs?: number;
}

/** The boat's readings that many features need. `ui/onboard` has all instruments. */
export interface Boat {
  /** The most accurate known position, however old: see its `at`. Null before the first. */
  position: BoatPosition | null;
  /**
   * The most recent position, even if it is much less accurate than `position`. Read it with `positionNow`, which rejects an old
   * one.
   */
  newest: BoatPosition | null;
  /** Degrees true; null while unknown. */
  heading: number | null;
  /** Over ground, in degrees true. */
  course: number | null;
  /** Over ground, in knots. */
  speed: number | null;
  /** Knots. */
  speedThroughWater: number | null;
  /** A simulation runs: none of these readings are the real boat's. */
  isSimulated: boolean;
}

export const useBoat = create<Boat>()(() => ({
  position: null,
  newest: null,
  heading: null,
  course: null,
  speed: null,
  speedThroughWater: null,
  isSimulated: false,
}));

interface TrustedBoat {
  /** As she was at the last right fix. Null just after the start. */
  boat: Boat | null;
  /** When she was first seen at a place that no earlier fix confirms, in milliseconds of the monotonic clock. */
  jumpedMs: number;
}

/** The boat without wrong fixes. `followBoat` keeps it up to date. */
export const useTrustedBoat = create<TrustedBoat>()(() => ({ boat: null, jumpedMs: 0 }));

/** Maximum age of the current position. Positions may also be this far in the future, after the clock was set back a little. */
const PRESENT_MS = 30_000;

/**
 * The time since the last position, in milliseconds. Alarms that measure how long the position has been lost begin with this
 * value, not with 0, because `positionNow` returns null only some time after the last position. It is limited to `PRESENT_MS`, so
 * that a clock that was set forward doesn't add hours.
 */
export const lostForMs = ({ position }: Pick<Boat, 'position'>, now: number): number =>
  position ? Math.min(PRESENT_MS, Math.max(0, now - position.at)) : 0;

/**
 * The boat's current position from its instruments, else from this computer; null when neither has one. A computer without a
 * GPS receiver locates itself by its network, often countries off: `coarsestM` is the worst accuracy to accept.
 */
export const positionNow = (
  { newest }: Pick<Boat, 'newest'>,
  now: number,
  coarsestM = Number.POSITIVE_INFINITY,
): BoatPosition | null =>
  newest &&
  Math.abs(now - newest.at) <= (newest.currentForMs ?? PRESENT_MS) &&
  (newest.accuracyM ?? 0) <= coarsestM
    ? newest
    : null;

/** Worst accuracy that an anchor watch can work with. */
const COARSEST_M = 50;

/** The current position if it is accurate enough for an anchor watch, else null. */
export const finePosition = (boat: Pick<Boat, 'newest'>, now: number): BoatPosition | null =>
  positionNow(boat, now, COARSEST_M);
