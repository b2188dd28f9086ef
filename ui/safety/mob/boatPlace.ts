import { METRES_PER_NM } from '../../../common/sphere';
import { type Boat, type BoatPosition, positionNow } from '../../core/session/useBoat';
import { doubtNm, type Reckoned } from '../../course/reckoning/deadReckoning';

/** Where the boat is: by a receiver, or by dead reckoning with the radius of its circle as `accuracyM`. */
export interface BoatPlace extends BoatPosition {
  /** When a receiver last knew it; null while one does. */
  fixAt: number | null;
}

/** A larger circle leads nobody back. */
const MOST_DOUBT_NM = 10;

/** A computer without a receiver guesses by its network: the surer of the two speaks. */
export function boatPlace(
  boat: Pick<Boat, 'newest'>,
  reckoned: Reckoned | null,
  now: number,
): BoatPlace | null {
  const position = positionNow(boat, now);
  const radiusNm = reckoned ? doubtNm(reckoned, now) : Number.POSITIVE_INFINITY;
  const accuracyM = METRES_PER_NM * radiusNm;
  if (position && (position.accuracyM ?? 0) <= accuracyM) return { ...position, fixAt: null };
  if (!reckoned || radiusNm > MOST_DOUBT_NM) return position && { ...position, fixAt: null };
  const { lat, lng, fix } = reckoned;
  return { lat, lng, at: now, source: 'instruments', accuracyM, fixAt: fix.at };
}
