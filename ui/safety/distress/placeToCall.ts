import { HOUR_MS } from '../../../common/utcTime';
import type { Boat, BoatPosition } from '../../core/session/useBoat';
import type { Reckoned } from '../../course/reckoning/deadReckoning';
import { FAST_MPS } from '../../onboard/ship/boatNow';

/** A call tells the hour of its position without the day, so a radio clears an older one (ITU-R M.493). */
const OLDEST_MS = 23.5 * HOUR_MS;

/**
 * The place that a distress call tells, with its own time: where the boat last surely was, however long ago. A rough guess
 * takes its place only once the boat may have sailed farther. Null when nobody has known it for a day.
 */
export function placeToCall(
  { position }: Pick<Boat, 'position'>,
  reckoned: Reckoned | null,
  now: number,
): BoatPosition | null {
  const fix: BoatPosition | null = reckoned && { ...reckoned.fix, source: 'instruments', accuracyM: null };
  const ageMs = ({ at }: BoatPosition) => Math.abs(now - at);
  const doubtM = (place: BoatPosition) => (place.accuracyM ?? 0) + (FAST_MPS * ageMs(place)) / 1000;
  const [surest = null] = [position, fix]
    .filter((place) => place !== null)
    .filter((place) => ageMs(place) < OLDEST_MS)
    .sort((a, b) => doubtM(a) - doubtM(b));
  return surest;
}
