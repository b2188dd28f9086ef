import { METRES_PER_NM } from '../../../common/sphere';
import { type Boat, type BoatPosition, positionNow } from '../../core/session/useBoat';
import type { Reckoned } from '../../core/session/useReckoning';
import { positionUncertaintyNm } from '../../course/reckoning/deadReckoning';
import { FINE_ACCURACY_M } from '../formats';

/** The boat's position, measured or by dead reckoning. */
export interface BoatPlace extends BoatPosition {
  /** For dead reckoning, the time of the last fix it starts from; null for a measured position. */
  fixAt: number | null;
}

/** The error of a mark made by dead reckoning, and the fix from which that started. */
export interface SharedError {
  fixAt: number;
  accuracyM: number;
}

/**
 * A position by the network is off by another distance each time, so it doesn't lead back to a mark. It is used only if the error
 * of dead reckoning is this many times larger.
 */
const BETTER_BY = 3;

/** A fix may have this age difference and still be the same: stored times are rounded. */
const SAME_FIX_MS = 1000;

/**
 * Returns the measured position, or dead reckoning if that leads back to a mark more accurately: a computer without a receiver
 * only guesses its position by the network. Null when neither is known. While boat and mark are reckoned from the same fix, the
 * error that they share doesn't count: it changes nothing on the way from one to the other.
 */
export function boatPlace(
  boat: Pick<Boat, 'newest'>,
  reckoned: Reckoned | null,
  now: number,
  shared: SharedError | null = null,
): BoatPlace | null {
  const position = positionNow(boat, now);
  const measured = position && { ...position, fixAt: null };
  if (!reckoned) return measured;
  const { lat, lng, fix } = reckoned;
  const sharedM = shared && Math.abs(shared.fixAt - fix.at) < SAME_FIX_MS ? shared.accuracyM : 0;
  const accuracyM = Math.max(0, METRES_PER_NM * positionUncertaintyNm(reckoned, now) - sharedM);
  if (measured && (measured.accuracyM ?? 0) <= Math.max(FINE_ACCURACY_M, accuracyM / BETTER_BY))
    return measured;
  return { lat, lng, at: now, source: 'instruments', accuracyM, fixAt: fix.at };
}
