/*
 * Shows the barometric trend at the first waypoint of the active route, followed by the limits
 * line, or a placeholder when there is no usable route.
 */
import { NoRoute } from '../../planning/routes/NoRoute';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { LimitsLine } from '../../routing/limits/LimitsEditor';
import { WaypointBarometricTrend } from './BarometricTrendCard';

/** The weather where the route begins, and from where on it warns. */
export function RouteBarometer() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const [start] = waypoints ?? [];
  // A single waypoint doesn't count as a route yet. With no active route, start is undefined too,
  // because the list falls back to an empty one.
  if (!start || !waypoints || waypoints.length < 2) return <NoRoute />;
  return (
    <>
      <WaypointBarometricTrend lat={start.lat} lng={start.lng} />
      <LimitsLine />
    </>
  );
}
