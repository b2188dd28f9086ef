import { NoRoute } from '../planning/routes/NoRoute';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { AlertThresholdsEditor } from '../weather/barometer/AlertThresholdsEditor';
import { WaypointBarometricTrend } from '../weather/barometer/BarometricTrendCard';

/** The weather where the route begins. */
export function RouteWeather() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const [start] = waypoints ?? [];
  if (!start || !waypoints || waypoints.length < 2) {
    return <NoRoute />;
  }
  return (
    <>
      <WaypointBarometricTrend lat={start.lat} lng={start.lng} />
      <AlertThresholdsEditor />
    </>
  );
}
