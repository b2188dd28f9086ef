import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Berth } from '../../planning/routes/userRoute';

/** Where a boat stays, by her positions of the last minutes: she may lie there, or be becalmed. */
export interface Stay extends LatLng {
  minutes: number;
  /** Less than a mile from land. */
  isInshore: boolean;
  isAnchorWatched: boolean;
}

/** A boat that waits for a bridge or shortens sail stays for less. */
const MIN_STAY_MINUTES = 5;
/** Within this distance of her berth a boat shifts it or has just cast off. */
const AT_BERTH_NM = 1;
/** The next harbour of her route can be so near. */
const SHIFT_NM = 0.3;

/** A wrong fix, or a few of them, don't mean that she has left. */
const MIN_AWAY_MS = 2 * 60_000;
/** A boat that is still there so long after her planned departure, as in a gale, has stayed. */
const LATE_MS = HOUR_MS;

/** A position that was measured or reckoned, and how far off it may be. */
export interface Sighting extends LatLng {
  atMs: number;
  errorNm: number;
}

interface BoatAtBerth {
  /** Null while nothing tells where she is. */
  sighting: Sighting | null;
  /** Time since which all sightings have been away from the berth, if they have. */
  awaySinceMs: number | null;
  stay: Stay | null;
  departureMs: number | null;
  nowMs: number;
}

const distanceNm = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);

/** Whether a boat may be in a place where she lay. */
export const isAtBerth = (berth: LatLng, sighting: Sighting): boolean =>
  distanceNm(berth, sighting) <= AT_BERTH_NM + sighting.errorNm;

/**
 * Where a boat on her way lies at anchor or at a berth, so that she can choose when to leave; undefined while she sails.
 *
 * She lies once she has stayed for five minutes at a place inshore, or anywhere with the anchor watch on. Farther out she is becalmed, hove
 * to or at a sea anchor, and sails, however slowly. She sails on once she has been a mile from her berth for two minutes. While nothing
 * tells where she is, she is still there. Where she drifts along the shore, the berth follows her.
 */
export function nextBerth(
  before: Berth | undefined,
  { sighting, awaySinceMs, stay, departureMs, nowMs }: BoatAtBerth,
): Berth | undefined {
  const hasLeft = sighting && awaySinceMs !== null && sighting.atMs - awaySinceMs >= MIN_AWAY_MS;
  if (before && !hasLeft) {
    if (before.seenMs > nowMs) return { ...before, seenMs: nowMs }; // the clock was ahead when she moored
    const isInNextHarbour =
      stay?.isInshore && stay.minutes >= MIN_STAY_MINUTES && distanceNm(before, stay) > SHIFT_NM;
    if (isInNextHarbour) return { ...before, lat: stay.lat, lng: stay.lng };
    const isLate = departureMs !== null && departureMs >= before.seenMs && departureMs < nowMs - LATE_MS;
    return isLate && sighting && isAtBerth(before, sighting) ? { ...before, seenMs: nowMs } : before;
  }
  if (!stay) return;
  const { isInshore, isAnchorWatched } = stay;
  // Who forgets to switch the anchor watch off sails all the same.
  const isDrifting = before !== undefined && !isAnchorWatched;
  const isMoored = (isInshore || isAnchorWatched) && (isDrifting || stay.minutes >= MIN_STAY_MINUTES);
  return isMoored ? { lat: stay.lat, lng: stay.lng, seenMs: nowMs } : undefined;
}
