import { WaypointHighlightLayer } from '../../core/map/WaypointHighlightLayer';
import { activeRoute, useUserRoutes } from '../routes/useUserRoutes';
import { useHighlightedWaypoint } from './useHighlightedWaypoint';

/** Rings the waypoint that a panel speaks of. */
export function HighlightedWaypoint() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const index = useHighlightedWaypoint((s) => s.index);
  return (
    waypoints && index !== null && <WaypointHighlightLayer waypoints={waypoints} highlightedIndex={index} />
  );
}
