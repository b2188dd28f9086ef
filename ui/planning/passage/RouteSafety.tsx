import type { UserWaypoint } from '../routes/userRoute';
import { LandCheckPanel } from './LandCheckPanel';
import { SafeRoutePanel } from './SafeRoutePanel';
import { useSafeLegs } from './useSafeLegs';

interface RouteSafetyProps {
  waypoints: readonly UserWaypoint[];
  safeRouteEnabled: boolean;
  onToggleSafeRoute: () => void;
  onFlyTo: (lat: number, lng: number) => void;
}

/** Where the route meets land, and the way round it. */
export function RouteSafety({ waypoints, safeRouteEnabled, onToggleSafeRoute, onFlyTo }: RouteSafetyProps) {
  const { safeLegs, isComputing, recompute } = useSafeLegs();
  return (
    <>
      <LandCheckPanel waypoints={waypoints} safeLegs={safeLegs} onFlyTo={onFlyTo} />
      <SafeRoutePanel
        safeLegs={safeLegs}
        isComputing={isComputing}
        enabled={safeRouteEnabled}
        onToggle={onToggleSafeRoute}
        onRecompute={recompute}
        onFlyTo={onFlyTo}
      />
    </>
  );
}
