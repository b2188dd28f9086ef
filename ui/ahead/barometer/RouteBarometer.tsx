import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { LimitsLine } from '../../routing/limits/LimitsEditor';
import { WaypointBarometricTrend } from './BarometricTrendCard';

/** The pressure trend at the route's first waypoint, and the sailor's own limits. */
export function RouteBarometer({ route: { waypoints } }: { route: CalculatedRoute }) {
  const [start] = waypoints;
  return (
    start && (
      <>
        <WaypointBarometricTrend lat={start.lat} lng={start.lng} />
        <LimitsLine />
      </>
    )
  );
}
