import type { CalculatedRoute } from '../routes/userRoute';
import { ClosedLegsPanel } from './ClosedLegsPanel';
import { SafeRoutePanel } from './SafeRoutePanel';

/** The tab "Safety": the closed legs, and the ways round land. */
export function RouteSafety({ route }: { route: CalculatedRoute }) {
  return (
    <>
      <ClosedLegsPanel waypoints={route.waypoints} />
      <SafeRoutePanel />
    </>
  );
}
