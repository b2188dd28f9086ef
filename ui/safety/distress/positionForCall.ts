import { HOUR_MS } from '../../../common/utcTime';
import type { Boat, BoatPosition } from '../../core/session/useBoat';
import type { Reckoned } from '../../core/session/useReckoning';
import { FAST_MPS } from '../../onboard/ship/boatNow';

/**
 * Maximum age of a reported position. A call gives its time without the day, so an older one would be misread (ITU-R
 * M.493).
 */
const MAX_AGE_MS = 23.5 * HOUR_MS;

/**
 * The position that a distress call reports: the boat's `position` or the last satellite fix, whichever has the smaller
 * possible error now. That error is its inaccuracy plus the distance that the boat may have sailed since. Null when
 * both are too old.
 */
export function positionForCall(
  { position }: Pick<Boat, 'position'>,
  reckoned: Reckoned | null,
  now: number,
): BoatPosition | null {
  const fix: BoatPosition | null = reckoned && { ...reckoned.fix, source: 'instruments', accuracyM: null };
  const ageMs = ({ at }: BoatPosition) => Math.abs(now - at);
  const errorM = (position: BoatPosition) => (position.accuracyM ?? 0) + (FAST_MPS * ageMs(position)) / 1000;
  const [best = null] = [position, fix]
    .filter((candidate) => candidate !== null)
    .filter((candidate) => ageMs(candidate) < MAX_AGE_MS)
    .sort((a, b) => errorM(a) - errorM(b));
  return best;
}
