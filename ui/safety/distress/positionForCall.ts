import { HOUR_MS } from '../../../common/utcTime';
import type { Boat, BoatPosition } from '../../core/session/useBoat';
import type { Reckoned } from '../../course/reckoning/deadReckoning';
import { FAST_MPS } from '../../onboard/ship/boatNow';

/** A call reports the time of its position without the day, so an older position would be misread (ITU-R M.493). */
const MAX_AGE_MS = 23.5 * HOUR_MS;

/**
 * The position that a distress call reports, with the time at which it was measured. Between the newest position and
 * the last satellite fix it is the one that can be least far off now, counting its accuracy and what the boat may have
 * sailed since. Null when both are older than a day.
 */
export function positionForCall(
  { position }: Pick<Boat, 'position'>,
  reckoned: Reckoned | null,
  now: number,
): BoatPosition | null {
  const fix: BoatPosition | null = reckoned && { ...reckoned.fix, source: 'instruments', accuracyM: null };
  const ageMs = ({ at }: BoatPosition) => Math.abs(now - at);
  const errorM = (place: BoatPosition) => (place.accuracyM ?? 0) + (FAST_MPS * ageMs(place)) / 1000;
  const [best = null] = [position, fix]
    .filter((place) => place !== null)
    .filter((place) => ageMs(place) < MAX_AGE_MS)
    .sort((a, b) => errorM(a) - errorM(b));
  return best;
}
