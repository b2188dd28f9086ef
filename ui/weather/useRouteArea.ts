import { useEffect, useState } from 'react';
import type { Box, LatLng } from '../../common/sphere';
import { asyncEffect } from '../core/asyncEffect';
import { routeAroundLand } from '../geo/ways/routeAroundLand';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { waypointBoundsWithMargin } from './grib/download/openMeteoGrid';

/**
 * The waypoints, and all points of the shortest routes around land from each to the next, and from the last back to the first:
 * the router may compute a passage that goes directly from the first to the last. If no route around land is found, the waypoints
 * alone.
 */
export async function pointsAroundLand(
  waypoints: readonly LatLng[],
  signal: AbortSignal,
): Promise<readonly LatLng[]> {
  const closedRoute = waypoints.length > 2 ? [...waypoints, waypoints[0] as LatLng] : waypoints;
  const { legs } = await routeAroundLand(closedRoute, { signal }).catch(() => ({ legs: [] }));
  signal.throwIfAborted();
  return [...waypoints, ...legs.flatMap((leg) => leg?.points ?? [])];
}

/** The box around a route, with a margin. It includes the detours around land. */
export async function areaOfRoute(waypoints: readonly LatLng[], signal: AbortSignal): Promise<Box | null> {
  return waypointBoundsWithMargin(await pointsAroundLand(waypoints, signal));
}

/** The box around the active route; null without one. The detours around land are added once they are known. */
export function useRouteArea(): Box | null {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const [routeArea, setRouteArea] = useState<{ waypoints: typeof waypoints; area: Box | null } | null>(null);
  useEffect(() => {
    if (!waypoints || waypoints.length < 2) return;
    return asyncEffect(async (signal) =>
      setRouteArea({ waypoints, area: await areaOfRoute(waypoints, signal) }),
    );
  }, [waypoints]);
  if (!waypoints || waypoints.length < 2) return null;
  return routeArea?.waypoints === waypoints ? routeArea.area : waypointBoundsWithMargin(waypoints);
}
