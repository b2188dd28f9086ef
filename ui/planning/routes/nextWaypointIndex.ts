import { type LatLng, longitudeDifference } from '../../../common/sphere';

const SHORTEST_LEG_DEG = 1e-6;
/** A leg sailed so far counts as done. */
const DONE_PART = 0.95;

/** The mark that the boat is heading for, by how far it has come along each leg. */
export function nextWaypointIndex(waypoints: readonly LatLng[], boat: LatLng): number {
  for (let i = 0; i + 1 < waypoints.length; i++) {
    const [from, to] = [waypoints[i] as LatLng, waypoints[i + 1] as LatLng];
    const [dx, dy] = [longitudeDifference(from.lng, to.lng), to.lat - from.lat];
    const squared = dx * dx + dy * dy;
    if (Math.sqrt(squared) < SHORTEST_LEG_DEG) continue;
    const part = (longitudeDifference(from.lng, boat.lng) * dx + (boat.lat - from.lat) * dy) / squared;
    if (i === 0 && part < 0) return 0;
    if (part < DONE_PART) return i + 1;
  }
  return waypoints.length - 1;
}
