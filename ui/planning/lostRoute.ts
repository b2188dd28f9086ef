import type { UserRoute } from './userRoute';
import type { UserRoutesApi } from './useUserRoutes';

type Routes = Pick<UserRoutesApi, 'routes' | 'activeRouteId'>;

/** A route as it was before a single press took it, or some of its waypoints, away. */
export interface LostRoute {
  route: UserRoute;
  index: number;
  wasActive: boolean;
  /** Undefined when the whole route went. */
  waypointsLost?: number;
}

export function lostRoute(before: Routes, now: Routes): LostRoute | null {
  for (const [index, route] of before.routes.entries()) {
    const left = now.routes.find(({ id }) => id === route.id)?.waypoints.length;
    const waypointsLost = left === undefined ? undefined : route.waypoints.length - left;
    if (route.waypoints.length === 0 || (waypointsLost !== undefined && waypointsLost <= 0)) continue;
    return { route, index, wasActive: route.id === before.activeRouteId, waypointsLost };
  }
  return null;
}

/** Puts it back in its place, and leaves what has changed since in other routes. */
export function withRouteBack({ routes, activeRouteId }: Routes, lost: LostRoute): Routes {
  const { route, index, wasActive } = lost;
  const isThere = routes.some(({ id }) => id === route.id);
  return {
    routes: isThere
      ? routes.map((r) => (r.id === route.id ? { ...r, waypoints: route.waypoints } : r))
      : routes.toSpliced(index, 0, route),
    activeRouteId: wasActive ? route.id : activeRouteId,
  };
}
