import { useEffect, useState } from 'react';
import type { Box, LatLng } from '../../common/sphere';
import { asyncEffect } from '../core/asyncEffect';
import { routeAroundLand } from '../geo/ways/routeAroundLand';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { waypointBoundsWithMargin } from './grib/download/openMeteoGrid';

/** The waypoints and the ways by water between them, and from the first to the last: there a passage is routed. */
async function waysByWater(waypoints: readonly LatLng[], signal: AbortSignal): Promise<LatLng[]> {
  const round = waypoints.length > 2 ? [...waypoints, waypoints[0] as LatLng] : waypoints;
  const { legs } = await routeAroundLand(round, { signal });
  return [...waypoints, ...legs.flatMap((leg) => leg?.points ?? [])];
}

/** The sea around a route, also where it leads round land. */
export async function areaOfRoute(waypoints: readonly LatLng[], signal: AbortSignal): Promise<Box | null> {
  // Without the ways the waypoints alone tell the area.
  const points = await waysByWater(waypoints, signal).catch(() => waypoints);
  signal.throwIfAborted();
  return waypointBoundsWithMargin(points);
}

/** The sea around the active route, also where it leads round land; null without a route. */
export function useRouteArea(): Box | null {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const [found, setFound] = useState<{ waypoints: typeof waypoints; area: Box | null } | null>(null);
  useEffect(() => {
    if (!waypoints || waypoints.length < 2) return;
    return asyncEffect(async (signal) => setFound({ waypoints, area: await areaOfRoute(waypoints, signal) }));
  }, [waypoints]);
  if (!waypoints || waypoints.length < 2) return null;
  return found?.waypoints === waypoints ? found.area : waypointBoundsWithMargin(waypoints);
}
