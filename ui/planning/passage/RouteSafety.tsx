import type { CalculatedRoute } from '../routes/userRoute';
import { LandCheckPanel } from './LandCheckPanel';
import { SafeRoutePanel } from './SafeRoutePanel';

/** The tab "Safety": the legs that cross land, and the way round it. */
export function RouteSafety({ route }: { route: CalculatedRoute }) {
  return (
    <>
      <LandCheckPanel waypoints={route.waypoints} />
      <SafeRoutePanel />
    </>
  );
}
