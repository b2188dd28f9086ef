import { type BoatPosition, positionNow } from '../../core/session/useBoat';
import { realBoat } from '../../onboard/ship/openBoat';

/** What is farther off spoils a track, and is no position for an authority. */
const COARSEST_M = 500;

/** Where the real boat is, well enough known for a logbook. */
export function loggedPosition(now: number): BoatPosition | null {
  const boat = realBoat();
  return boat && positionNow(boat, now, COARSEST_M);
}
