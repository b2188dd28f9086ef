import { angleBetween } from '../../../common/angles';
import { initialBearingDeg, type LatLng, offLegNm, pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Boat } from '../../core/session/useBoat';
import { departureOf } from '../../planning/passage/usePassagePlan';
import type { PassageToReckon } from './reckonPassage';

export interface RemainingPassage {
  toReckon: PassageToReckon;
  /** Which leg of the route the first remaining one is. */
  firstLeg: number;
  /** Reckoned from the boat; else from the planned departure. */
  isUnderWay: boolean;
}

/** After a while without a fix the boat is still nearer to her last position than to the harbour she left. */
const LAST_FIX_MS = 3 * HOUR_MS;
/** A computer without a receiver guesses by its network, often countries off. */
const COARSEST_M = 5000;

/** At less the course over ground tells nothing. */
const STEERAGE_KN = 1;

export interface BoatOnPassage extends LatLng {
  /** Degrees over ground; null while she lies still, or nobody knows. */
  course: number | null;
}

export const toMile = (degrees: number) => Math.round(degrees * 60) / 60;

/**
 * The position to reckon from; null where nothing is known, or a demonstration moves the boat. To a mile and 30
 * degrees: the passage isn't reckoned anew at each report, and all views tell the same one.
 */
export function boatOnPassage(
  { position, course, speed, isSimulated }: Boat,
  nowMs: number,
): BoatOnPassage | null {
  if (!position || isSimulated || (position.accuracyM ?? 0) > COARSEST_M) return null;
  if (Math.abs(nowMs - position.at) > LAST_FIX_MS) return null;
  const isMoving = course !== null && (speed ?? 0) >= STEERAGE_KN;
  return {
    lat: toMile(position.lat),
    lng: toMile(position.lng),
    course: isMoving ? 30 * Math.round(course / 30) : null,
  };
}

/**
 * So far off a leg the boat is still on the route; on a long one, where she tacks or keeps clear of weather, a tenth of
 * it.
 */
const OFF_NM = 5;
const MOST_OFF_NM = 60;
/** A boat that beats sails far off her leg's course; one that does more comes back along it. */
const BACK_DEG = 120;

/**
 * The passage without what lies behind the boat, from where she is now. Until she has left the route's start, or while
 * she is elsewhere, it stays as it was planned.
 */
export function remainingPassage(
  toReckon: PassageToReckon,
  boat: BoatOnPassage | null,
  nowMs: number,
): RemainingPassage {
  const planned = { toReckon, firstLeg: 0, isUnderWay: false };
  const start = toReckon.legs[0]?.[0];
  if (!boat || !start) return planned;
  let nearest: { leg: number; after: number; rankNm: number } | null = null;
  for (const [leg, way] of toReckon.legs.entries()) {
    const reachNm = Math.max(OFF_NM, Math.min(MOST_OFF_NM, pathLengthNm(way) / 10));
    way.slice(1).forEach((to, after) => {
      const from = way[after] as LatLng;
      const offNm = Math.abs(offLegNm(boat, from, to));
      // Where a route comes back the way it went, her course tells which way she goes.
      const bearing = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
      const isAgainst = boat.course !== null && angleBetween(boat.course, bearing) > BACK_DEG;
      const rankNm = isAgainst ? offNm + MOST_OFF_NM : offNm;
      // Without it she has more of the route before her rather than less.
      if (offNm <= reachNm && rankNm < (nearest?.rankNm ?? Number.POSITIVE_INFINITY) - 0.5)
        nearest = { leg, after, rankNm };
    });
  }
  if (!nearest) return planned;
  const { leg, after }: { leg: number; after: number } = nearest;
  const isComingBack = boat.course !== null && leg > 0;
  if (pathLengthNm([start, boat]) < OFF_NM && !isComingBack) return planned;
  const [begun = [], ...ahead] = toReckon.legs.slice(leg);
  const boatPosition = { lat: boat.lat, lng: boat.lng };
  const legs = [[boatPosition, ...begun.slice(after + 1)], ...ahead];
  const departureMs = departureOf({ departureMs: null }, nowMs);
  return { toReckon: { ...toReckon, legs, departureMs }, firstLeg: leg, isUnderWay: true };
}
