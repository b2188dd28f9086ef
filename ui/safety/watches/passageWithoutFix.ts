import { initialBearingDeg, type LatLng } from '../../../common/sphere';
import { doubtNm, type Reckoned } from '../../course/reckoning/deadReckoning';
import { type PassageToReckon, reckonPassage } from '../../routing/passage/reckonPassage';
import { type RemainingPassage, remainingPassage, toMile } from '../../routing/passage/remainingPassage';
import { boatAt } from './watchSlots';

/** The last known place, reckoned on, to a mile, and when it was known. */
export interface LastKnown extends LatLng {
  fixMs: number;
}

/** What a fast boat sails in a day: with more doubt than that she may be anywhere on the passage. */
const LOST_NM = 240;

export const lastKnownPlace = (reckoned: Reckoned | null, nowMs: number): LastKnown | null =>
  reckoned && doubtNm(reckoned, nowMs) <= LOST_NM
    ? { lat: toMile(reckoned.lat), lng: toMile(reckoned.lng), fixMs: reckoned.fix.at }
    : null;

export interface PassageWithoutFix extends RemainingPassage {
  /** Null where nothing is known of the boat, and she is taken to sail as planned. */
  fixMs: number | null;
}

/** The remaining passage of a boat that has had no fix for hours; null when she hasn't left, or may not have. */
export function passageWithoutFix(
  toReckon: PassageToReckon,
  lastKnown: LastKnown | null,
  plannedMs: number | null,
  nowMs: number,
): PassageWithoutFix | null {
  if (lastKnown) {
    const ahead = remainingPassage(toReckon, { ...lastKnown, course: null }, nowMs);
    if (ahead.isUnderWay) return { ...ahead, fixMs: lastKnown.fixMs };
  }
  if (plannedMs === null || nowMs <= plannedMs || (lastKnown && lastKnown.fixMs > plannedMs)) return null;
  const { moments, arrivalMs } = reckonPassage({ ...toReckon, departureMs: plannedMs });
  const [place, next] = [boatAt(moments, nowMs), moments.find(({ timeMs }) => timeMs > nowMs)];
  if (!place || !next || nowMs >= arrivalMs) return null;
  const course = initialBearingDeg(place.lat, place.lng, next.lat, next.lng);
  const ahead = remainingPassage(toReckon, { ...place, course }, nowMs);
  return ahead.isUnderWay ? { ...ahead, fixMs: null } : null;
}
