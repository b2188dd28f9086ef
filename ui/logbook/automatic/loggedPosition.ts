import type { LatLng } from '../../../common/sphere';
import { type BoatPosition, positionNow, useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../core/session/useReckoning';
import { positionUncertaintyNm } from '../../course/reckoning/deadReckoning';
import { realBoat } from '../../onboard/ship/openBoat';
import type { LogEntry } from './logbook';

/** Positions with a larger error aren't logged: they would spoil the track, and an authority wouldn't accept them. */
const MAX_ERROR_M = 500;

/** Returns the real boat's position; null if it is unknown, old or too inaccurate for a logbook. */
export function loggedPosition(now: number): BoatPosition | null {
  const boat = realBoat();
  return boat && positionNow(boat, now, MAX_ERROR_M);
}

/** Returns the real boat's position by dead reckoning, as a log entry has it; null before the first fix. */
export function reckonedPosition(
  now: number,
): (LatLng & Pick<LogEntry, 'source' | 'positionErrorNm'>) | null {
  const { reckoned } = useReckoning.getState();
  if (!reckoned || useBoat.getState().isSimulated) return null;
  const { lat, lng } = reckoned;
  return { lat, lng, source: 'reckoning', positionErrorNm: positionUncertaintyNm(reckoned, now) };
}
