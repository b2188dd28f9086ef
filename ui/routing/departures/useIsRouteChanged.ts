import { hasComputedWay } from '../../planning/routes/computedPassage';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import type { Change } from '../runInputs';

/**
 * Whether the sailor has changed the active route since its departures were compared, so that the planned one no longer has the way and
 * verdict that were computed for it.
 */
export function useIsRouteChanged(changes: readonly Change[]): boolean {
  const hasOtherWay = useUserRoutes((s) => {
    const route = activeRoute(s);
    return route?.computedPassage !== undefined && !hasComputedWay(route);
  });
  return hasOtherWay || changes.includes('routeChanged');
}
