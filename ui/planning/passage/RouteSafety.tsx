import type { CalculatedRoute } from '../routes/userRoute';
import { LandCheckPanel } from './LandCheckPanel';
import { SafeRoutePanel } from './SafeRoutePanel';

/** The tab "Safety": the closed legs, and the ways round land. */
export function RouteSafety({ route }: { route: CalculatedRoute }) {
  return (
    <>
      <LandCheckPanel waypoints={route.waypoints} />
      <SafeRoutePanel />
    </>
  );
}
