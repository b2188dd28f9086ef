import { useEffect, useState } from 'react';
import type { Box, LatLng } from '../../common/sphere';
import { routeAroundLand } from '../geo/ways/routeAroundLand';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { waypointBoundsWithMargin } from './grib/download/openMeteoGrid';

/** The waypoints and the ways by water between them, and from the first to the last: there a passage is routed. */
async function waysByWater(waypoints: readonly LatLng[], signal: AbortSignal): Promise<LatLng[]> {
  const round = waypoints.length > 2 ? [...waypoints, waypoints[0] as LatLng] : waypoints;
  const { legs } = await routeAroundLand(round, { signal });
  return [...waypoints, ...legs.flatMap((leg) => leg?.points ?? [])];
}

/** The sea around the active route, also where it leads round land; null without a route. */
export function useRouteArea(): Box | null {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const [ways, setWays] = useState<{ waypoints: typeof waypoints; points: LatLng[] } | null>(null);
  useEffect(() => {
    if (!waypoints || waypoints.length < 2) return;
    const abort = new AbortController();
    waysByWater(waypoints, abort.signal).then(
      (points) => !abort.signal.aborted && setWays({ waypoints, points }),
      () => undefined, // then the waypoints alone tell the area
    );
    return () => abort.abort();
  }, [waypoints]);
  if (!waypoints || waypoints.length < 2) return null;
  return waypointBoundsWithMargin(ways?.waypoints === waypoints ? ways.points : waypoints);
}
