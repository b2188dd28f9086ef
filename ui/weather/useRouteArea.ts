import { useEffect, useState } from 'react';
import type { Box, LatLng } from '../../common/sphere';
import { asyncEffect } from '../core/asyncEffect';
import { routeAroundLand } from '../geo/ways/routeAroundLand';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { waypointBoundsWithMargin } from './grib/download/openMeteoGrid';

/**
 * The waypoints, and all points of the shortest routes around land from each to the next, and from the last back to the first:
 * the router may compute a passage that goes directly from the first to the last.
 */
async function pointsAroundLand(waypoints: readonly LatLng[], signal: AbortSignal): Promise<LatLng[]> {
  const closedRoute = waypoints.length > 2 ? [...waypoints, waypoints[0] as LatLng] : waypoints;
  const { legs } = await routeAroundLand(closedRoute, { signal });
  return [...waypoints, ...legs.flatMap((leg) => leg?.points ?? [])];
}

/** The box around a route, with a margin. It includes the detours around land. */
export async function areaOfRoute(waypoints: readonly LatLng[], signal: AbortSignal): Promise<Box | null> {
  // If no route around land is found, the box is drawn around the waypoints alone.
  const points = await pointsAroundLand(waypoints, signal).catch(() => waypoints);
  signal.throwIfAborted();
  return waypointBoundsWithMargin(points);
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
