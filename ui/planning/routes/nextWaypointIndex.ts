import { type LatLng, longitudeDifference } from '../../../common/sphere';

const MIN_LEG_DEG = 1e-6;
/** The part of a leg after which it counts as completed. */
const COMPLETED_PART = 0.95;

/**
 * Index of the waypoint that the boat is heading for: the end of the first leg that she hasn't completed, or the first waypoint
 * while she is still on her way to the route.
 */
export function nextWaypointIndex(waypoints: readonly LatLng[], boat: LatLng): number {
  for (let i = 0; i + 1 < waypoints.length; i++) {
    const from = waypoints[i] as LatLng;
    const to = waypoints[i + 1] as LatLng;
    const dx = longitudeDifference(from.lng, to.lng);
    const dy = to.lat - from.lat;
    const lengthSquared = dx * dx + dy * dy;
    if (Math.sqrt(lengthSquared) < MIN_LEG_DEG) continue;
    // The boat's position, projected onto the leg.
    const part = (longitudeDifference(from.lng, boat.lng) * dx + (boat.lat - from.lat) * dy) / lengthSquared;
    if (i === 0 && part < 0) return 0;
    if (part < COMPLETED_PART) return i + 1;
  }
  return waypoints.length - 1;
}
