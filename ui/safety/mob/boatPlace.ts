import { METRES_PER_NM } from '../../../common/sphere';
import { type Boat, type BoatPosition, positionNow } from '../../core/session/useBoat';
import type { Reckoned } from '../../core/session/useReckoning';
import { positionUncertaintyNm } from '../../course/reckoning/deadReckoning';

/** The boat's position, measured or by dead reckoning. */
export interface BoatPlace extends BoatPosition {
  /** For dead reckoning, the time of the last fix it starts from; null for a measured position. */
  fixAt: number | null;
}

/**
 * Maximum uncertainty of dead reckoning: a less certain position is no help for the way back to the person overboard.
 */
const MAX_UNCERTAINTY_NM = 10;

/**
 * Returns the more accurate of the measured position and dead reckoning: a computer without a receiver only guesses
 * its position by the network. Null when neither is usable.
 */
export function boatPlace(
  boat: Pick<Boat, 'newest'>,
  reckoned: Reckoned | null,
  now: number,
): BoatPlace | null {
  const position = positionNow(boat, now);
  const radiusNm = reckoned ? positionUncertaintyNm(reckoned, now) : Number.POSITIVE_INFINITY;
  const accuracyM = METRES_PER_NM * radiusNm;
  if (position && (position.accuracyM ?? 0) <= accuracyM) return { ...position, fixAt: null };
  if (!reckoned || radiusNm > MAX_UNCERTAINTY_NM) return position && { ...position, fixAt: null };
  const { lat, lng, fix } = reckoned;
  return { lat, lng, at: now, source: 'instruments', accuracyM, fixAt: fix.at };
}
