import { haversineNm, type LatLng } from '../../../common/sphere';
import { useNow } from '../../core/kit/useNow';
import { type Boat, useBoat } from '../../core/session/useBoat';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { boatOnPassage } from './wayAhead';

const NEAR_START_NM = 5;
const SAILING_KN = 2;

/**
 * Whether the boat is sailing and still near the route's start, where the passage doesn't count as under way yet. Such
 * a boat needs no departure. This also covers a route that was planned at sea, for instance to a shelter.
 */
export function isLeaving(boat: Boat, start: LatLng, nowMs: number): boolean {
  const position = boatOnPassage(boat, nowMs);
  return (
    position !== null &&
    (boat.speed ?? 0) >= SAILING_KN &&
    haversineNm(position.lat, position.lng, start.lat, start.lng) < NEAR_START_NM
  );
}

/** Whether the boat is leaving on the active route. */
export function useIsLeaving(): boolean {
  const start = useUserRoutes((s) => activePassage(s)?.waypoints[0]);
  const now = useNow(60_000);
  return useBoat((boat) => start !== undefined && isLeaving(boat, start, now));
}
