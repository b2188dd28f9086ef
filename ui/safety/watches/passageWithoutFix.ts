import { initialBearingDeg, type LatLng } from '../../../common/sphere';
import { positionUncertaintyNm, type Reckoned } from '../../course/reckoning/deadReckoning';
import { type RemainingPassage, remainingPassage, toMile } from '../../routing/passage/remainingPassage';
import { type PassageInput, simulatePassage } from '../../routing/passage/simulatePassage';
import { positionAt } from './watchSlots';

/** The boat's position by dead reckoning, rounded to a mile, with the time of its last fix in epoch milliseconds. */
export interface ReckonedPlace extends LatLng {
  fixMs: number;
}

/** Maximum error of a usable position: what a fast boat sails in a day. */
const MAX_ERROR_NM = 240;

/** The boat's position by dead reckoning; null if that has become too uncertain. */
export const reckonedPlaceOf = (reckoned: Reckoned | null, nowMs: number): ReckonedPlace | null =>
  reckoned && positionUncertaintyNm(reckoned, nowMs) <= MAX_ERROR_NM
    ? { lat: toMile(reckoned.lat), lng: toMile(reckoned.lng), fixMs: reckoned.fix.at }
    : null;

/** The remaining passage of a boat without a fix. */
export interface PassageWithoutFix extends RemainingPassage {
  /** Time of the last fix; null if the boat is assumed to sail as planned. */
  fixMs: number | null;
}

/**
 * The remaining passage of a boat that has had no fix for hours: from its dead-reckoned position, or else from the
 * planned one. `plannedMs` is the planned departure. Null if the boat may still be in harbour, or should have arrived.
 */
export function passageWithoutFix(
  passageInput: PassageInput,
  reckonedPlace: ReckonedPlace | null,
  plannedMs: number | null,
  nowMs: number,
): PassageWithoutFix | null {
  if (reckonedPlace) {
    const ahead = remainingPassage(passageInput, { ...reckonedPlace, course: null }, nowMs);
    if (ahead.isUnderWay) return { ...ahead, fixMs: reckonedPlace.fixMs };
  }
  if (plannedMs === null || nowMs <= plannedMs || (reckonedPlace && reckonedPlace.fixMs > plannedMs))
    return null;
  const { moments, arrivalMs } = simulatePassage({ ...passageInput, departureMs: plannedMs });
  const place = positionAt(moments, nowMs);
  const next = moments.find(({ timeMs }) => timeMs > nowMs);
  if (!place || !next || nowMs >= arrivalMs) return null;
  const course = initialBearingDeg(place.lat, place.lng, next.lat, next.lng);
  const ahead = remainingPassage(passageInput, { ...place, course }, nowMs);
  return ahead.isUnderWay ? { ...ahead, fixMs: null } : null;
}
