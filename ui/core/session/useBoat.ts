import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';

export interface BoatPosition extends LatLng {
  /** When it was measured, in epoch milliseconds. */
  at: number;
  source: 'instruments' | 'device';
  /** Metres; null when nobody tells. */
  accuracyM: number | null;
}

/** What every feature may need of the boat; its instruments in full stand in `ui/onboard`. */
export interface Boat {
  /** The last one known, however old: `at` tells. Null before the first. */
  position: BoatPosition | null;
  /** The newest one that may pass for the present one; ask `positionNow` for it, which knows how long it may. */
  newest: BoatPosition | null;
  /** Degrees true; null while unknown. */
  heading: number | null;
  /** Degrees true, and knots, over ground. */
  course: number | null;
  speed: number | null;
  /** Knots. */
  speedThroughWater: number | null;
  /** A demonstration runs: nothing of this is the real boat's. */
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

/** An older position isn't where the boat is. Of one from the future nobody knows the age: the clock was set back. */
const PRESENT_MS = 30_000;

/**
 * For how long the boat's place is already unknown when `positionNow` first says so: since the last one was measured.
 * It is no more than that, or a clock that is set forward would look like hours.
 */
export const unknownSinceMs = ({ position }: Pick<Boat, 'position'>, now: number): number =>
  position ? Math.min(PRESENT_MS, Math.max(0, now - position.at)) : 0;

/**
 * Where the boat is now, by its instruments, else by this computer; null when neither knows. A computer without a receiver
 * guesses by its network, often countries off: `coarsestM` says what will do.
 */
export const positionNow = (
  { newest }: Pick<Boat, 'newest'>,
  now: number,
  coarsestM = Number.POSITIVE_INFINITY,
): BoatPosition | null =>
  newest && Math.abs(now - newest.at) <= PRESENT_MS && (newest.accuracyM ?? 0) <= coarsestM ? newest : null;

/** A computer without a receiver can be a mile off: that watches no anchor. */
const COARSEST_M = 50;

export const finePosition = (boat: Pick<Boat, 'newest'>, now: number): BoatPosition | null =>
  positionNow(boat, now, COARSEST_M);
