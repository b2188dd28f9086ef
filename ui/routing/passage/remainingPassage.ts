import { type LatLng, offLegNm, pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Boat } from '../../core/session/useBoat';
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

/** The position to reckon from; null where nothing is known, or a demonstration moves the boat. */
export function boatOnPassage({ position, isSimulated }: Boat, nowMs: number): LatLng | null {
  if (!position || isSimulated || (position.accuracyM ?? 0) > COARSEST_M) return null;
  return Math.abs(nowMs - position.at) <= LAST_FIX_MS ? position : null;
}

/** So far off a leg the boat is still on the route; on a long one, where she tacks or keeps clear of weather, a tenth of it. */
const OFF_NM = 5;
const MOST_OFF_NM = 60;

/**
 * The passage without what lies behind the boat, from where she is now. Until she has left the route's start, or while she
 * is elsewhere, it stays as it was planned.
 */
export function remainingPassage(
  toReckon: PassageToReckon,
  boat: LatLng | null,
  nowMs: number,
): RemainingPassage {
  const planned = { toReckon, firstLeg: 0, isUnderWay: false };
  const start = toReckon.legs[0]?.[0];
  if (!boat || !start || pathLengthNm([start, boat]) < OFF_NM) return planned;
  let nearest: { leg: number; after: number; offNm: number } | null = null;
  for (const [leg, way] of toReckon.legs.entries()) {
    const reachNm = Math.max(OFF_NM, Math.min(MOST_OFF_NM, pathLengthNm(way) / 10));
    way.slice(1).forEach((to, after) => {
      const offNm = Math.abs(offLegNm(boat, way[after] as LatLng, to));
      // Where a route comes back the way it went, she has more of it before her rather than less.
      if (offNm <= reachNm && offNm < (nearest?.offNm ?? Number.POSITIVE_INFINITY) - 0.5)
        nearest = { leg, after, offNm };
    });
  }
  if (!nearest) return planned;
  const { leg, after }: { leg: number; after: number } = nearest;
  const [begun = [], ...ahead] = toReckon.legs.slice(leg);
  const here = { lat: boat.lat, lng: boat.lng };
  const legs = [[here, ...begun.slice(after + 1)], ...ahead];
  return { toReckon: { ...toReckon, legs, departureMs: nowMs }, firstLeg: leg, isUnderWay: true };
}
