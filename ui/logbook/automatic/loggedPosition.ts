import { isLandReady } from '../../../common/land/landTest';
import { isInTerritorialWaters } from '../../../common/land/territorialWaters';
import type { LatLng } from '../../../common/sphere';
import { type BoatPosition, positionNow, useBoat } from '../../core/session/useBoat';
import { type Reckoned, useReckoning } from '../../core/session/useReckoning';
import { positionUncertaintyNm } from '../../course/reckoning/deadReckoning';
import { realBoat } from '../../onboard/ship/openBoat';
import { STEERAGE_KN } from '../../planning/routes/legOfBoat';
import type { LogEntry } from './logbook';

/** Positions with a larger error aren't logged: they would spoil the track, and an authority wouldn't accept them. */
const MAX_ERROR_M = 500;

/** Returns the real boat's position; null if it is unknown, old or too inaccurate for a logbook. */
export function loggedPosition(now: number): BoatPosition | null {
  const boat = realBoat();
  return boat && positionNow(boat, now, MAX_ERROR_M);
}

/** Whether the boat lay near the coast when the fix was lost, by her last speed: how she moves since isn't known. The crew has probably switched the GPS off, at a berth or at anchor. */
const isMoored = ({ fix, speedKn }: Reckoned) =>
  speedKn < STEERAGE_KN && isLandReady() && isInTerritorialWaters(fix);

/** Returns the real boat's position by dead reckoning, as a log entry has it; null if she is moored or has had no fix yet. */
export function reckonedPosition(
  now: number,
): (LatLng & Pick<LogEntry, 'source' | 'positionErrorNm'>) | null {
  const { reckoned } = useReckoning.getState();
  if (!reckoned || useBoat.getState().isSimulated || isMoored(reckoned)) return null;
  const { lat, lng } = reckoned;
  return { lat, lng, source: 'reckoning', positionErrorNm: positionUncertaintyNm(reckoned, now) };
}
