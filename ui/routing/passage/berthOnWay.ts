import { maxBy } from '../../../common/maxBy';
import { haversineNm, type LatLng } from '../../../common/sphere';
import type { Berth } from '../../planning/routes/userRoute';
import type { BoatPlace } from './wayAhead';

/** Where a boat stays, by her positions of the last minutes: she may lie there, or be becalmed. */
export interface Stay extends LatLng {
  minutes: number;
  /** Less than a mile from land. */
  isInshore: boolean;
  isAnchorWatched: boolean;
}

/** A boat that waits for a bridge or shortens sail stays for less. */
const MIN_STAY_MINUTES = 5;
/** Within this distance of her berth a boat shifts it or has just cast off, and a waypoint is that of its harbour. */
const AT_BERTH_NM = 1;

const distanceNm = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);

/**
 * Where a boat on her way lies at anchor or at a berth, so that she can choose when to leave; undefined while she sails.
 *
 * She lies once she has stayed for five minutes at a place inshore, or anywhere with the anchor watch on. Farther out she is becalmed, hove
 * to or at a sea anchor, and sails, however slowly. She sails on when she is a mile from her berth and moves. Without a fix she is still
 * there. Where she drifts along the shore, the berth follows her.
 */
export function nextBerth(
  before: Berth | undefined,
  { fix, stay }: { fix: LatLng | null; stay: Stay | null },
): Berth | undefined {
  const isThere = (place: LatLng) => !fix || distanceNm(place, fix) <= AT_BERTH_NM;
  if (before && isThere(before)) return before;
  if (!stay || !isThere(stay)) return;
  const { isInshore, isAnchorWatched } = stay;
  // Who forgets to switch the anchor watch off sails all the same.
  const isDrifting = before !== undefined && !isAnchorWatched;
  const isMoored = (isInshore || isAnchorWatched) && (isDrifting || stay.minutes >= MIN_STAY_MINUTES);
  return isMoored ? { lat: stay.lat, lng: stay.lng, isDeparturePlanned: false } : undefined;
}

/** The place from which she leaves a berth: the waypoint of its harbour, or the berth itself where the route has none. */
export function placeToLeave(berth: Berth, waypoints: readonly LatLng[]): BoatPlace {
  const nearest = maxBy(waypoints, (waypoint) => -distanceNm(waypoint, berth));
  const { lat, lng } = nearest && distanceNm(nearest, berth) <= AT_BERTH_NM ? nearest : berth;
  return { lat, lng, course: null, hoursSince: 0 };
}
