import { haversineNm, type LatLng } from '../../common/sphere';

/** Minimum number of waypoints. In a shorter path, two legs can't both stand out from the median. */
const SPIKE_MIN_WAYPOINTS = 4;
/** A waypoint is removed if both its legs are longer than the median leg by more than this factor. */
const SPIKE_LEG_FACTOR = 5;

/** Returns the median; 0 for an empty list. */
export function medianOf(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  const low = sorted[Math.floor((sorted.length - 1) / 2)] ?? 0;
  const high = sorted[Math.floor(sorted.length / 2)] ?? 0;
  return (low + high) / 2;
}

/**
 * Removes inner waypoints that lie far from both neighbours, as mistyped positions do. `tools/passages.ts` checks the catalogue's
 * routes with it.
 */
export function removeWaypointSpikes<T extends LatLng>(waypoints: readonly T[]): readonly T[] {
  if (waypoints.length < SPIKE_MIN_WAYPOINTS) return waypoints;
  const legs = waypoints
    .slice(1)
    .map((to, i) => haversineNm((waypoints[i] as T).lat, (waypoints[i] as T).lng, to.lat, to.lng));
  const spikeNm = SPIKE_LEG_FACTOR * medianOf(legs);
  if (spikeNm === 0) return waypoints;
  const remainingWaypoints = waypoints.filter(
    (_, i) => !((legs[i - 1] ?? 0) > spikeNm && (legs[i] ?? 0) > spikeNm),
  );
  return remainingWaypoints.length === waypoints.length ? waypoints : remainingWaypoints;
}
