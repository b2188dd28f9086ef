import { type BoatPosition, positionNow } from '../../core/session/useBoat';
import { realBoat } from '../../onboard/ship/openBoat';

/** Positions with a larger error aren't logged: they would spoil the track, and an authority wouldn't accept them. */
const MAX_ERROR_M = 500;

/** Returns the real boat's position; null if it is unknown, old or too inaccurate for a logbook. */
export function loggedPosition(now: number): BoatPosition | null {
  const boat = realBoat();
  return boat && positionNow(boat, now, MAX_ERROR_M);
}
