import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { LimitsLine } from '../../routing/limits/LimitsEditor';
import { WaypointBarometricTrend } from './BarometricTrendCard';

/** The weather where the route begins, and from where on it warns. */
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
