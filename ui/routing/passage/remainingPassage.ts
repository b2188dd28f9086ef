import { angleBetween } from '../../../common/angles';
import { initialBearingDeg, type LatLng, offLegNm, pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Boat } from '../../core/session/useBoat';
import { departureOf } from '../../planning/passage/usePassagePlan';
import type { PassageInput } from './simulatePassage';

/** The part of a passage that is still ahead of the boat. */
export interface RemainingPassage {
  passageInput: PassageInput;
  /** Index in the route of the first remaining leg. */
  firstLeg: number;
  /** Whether the passage begins at the boat's position; otherwise it begins with the planned departure. */
  isUnderWay: boolean;
}

/** Maximum age of a position. Even an old one is closer to the boat than the harbour that she left. */
const LAST_FIX_MS = 3 * HOUR_MS;
/**
 * Less accurate positions are ignored. A computer without GPS estimates its position from the network, often far off.
 */
const MAX_ACCURACY_M = 5000;
/** At lower speeds the course over ground is random. */
const STEERAGE_KN = 1;

/** Position and course of the boat, to find her on the passage. */
export interface BoatOnPassage extends LatLng {
  /** Course over ground; null if the boat isn't moving, or if it is unknown. */
  course: number | null;
}

/** Rounds degrees to a minute of arc, which is a mile of latitude. */
export const toMile = (degrees: number) => Math.round(degrees * 60) / 60;

/**
 * Position and course for `remainingPassage`; null if the position is unknown, inaccurate, old or simulated. Both are
 * rounded, so that the passage isn't computed anew for each position report.
 */
export function boatOnPassage(
  { position, course, speed, isSimulated }: Boat,
  nowMs: number,
): BoatOnPassage | null {
  if (!position || isSimulated || (position.accuracyM ?? 0) > MAX_ACCURACY_M) return null;
  if (Math.abs(nowMs - position.at) > LAST_FIX_MS) return null;
  const isMoving = course !== null && (speed ?? 0) >= STEERAGE_KN;
  return {
    lat: toMile(position.lat),
    lng: toMile(position.lng),
    course: isMoving ? 30 * Math.round(course / 30) : null,
  };
}

/**
 * Within this distance of a leg the boat counts as on the route. For a long leg it is a tenth of its length, up to the
 * maximum, because she may tack or avoid bad weather.
 */
const MIN_OFF_NM = 5;
const MAX_OFF_NM = 60;
/** A boat whose course differs more than this from a leg sails in the opposite direction. Less can be tacking. */
const BACKWARDS_DEG = 120;

/**
 * Cuts off the part of a passage that lies behind the boat, and begins at her position. If she is still at the start,
 * or not on the route, the passage stays as planned.
 */
export function remainingPassage(
  passageInput: PassageInput,
  boat: BoatOnPassage | null,
  nowMs: number,
): RemainingPassage {
  const planned = { passageInput, firstLeg: 0, isUnderWay: false };
  const start = passageInput.legs[0]?.[0];
  if (!boat || !start) return planned;
  let nearest: { leg: number; after: number; rankNm: number } | null = null;
  for (const [leg, way] of passageInput.legs.entries()) {
    const reachNm = Math.max(MIN_OFF_NM, Math.min(MAX_OFF_NM, pathLengthNm(way) / 10));
    way.slice(1).forEach((to, after) => {
      const from = way[after] as LatLng;
      const offNm = Math.abs(offLegNm(boat, from, to));
      // If a route returns the way it came, the boat's course decides between the two legs.
      const bearing = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
      const isAgainst = boat.course !== null && angleBetween(boat.course, bearing) > BACKWARDS_DEG;
      const rankNm = isAgainst ? offNm + MAX_OFF_NM : offNm;
      // Without a course the earlier leg wins.
      if (offNm <= reachNm && rankNm < (nearest?.rankNm ?? Number.POSITIVE_INFINITY) - 0.5)
        nearest = { leg, after, rankNm };
    });
  }
  if (!nearest) return planned;
  const { leg, after }: { leg: number; after: number } = nearest;
  const isComingBack = boat.course !== null && leg > 0;
  if (pathLengthNm([start, boat]) < MIN_OFF_NM && !isComingBack) return planned;
  const [begun = [], ...ahead] = passageInput.legs.slice(leg);
  const boatPosition = { lat: boat.lat, lng: boat.lng };
  const legs = [[boatPosition, ...begun.slice(after + 1)], ...ahead];
  const departureMs = departureOf({ departureMs: null }, nowMs);
  return { passageInput: { ...passageInput, legs, departureMs }, firstLeg: leg, isUnderWay: true };
}
