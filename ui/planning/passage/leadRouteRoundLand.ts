import { onChangeOf } from '../../core/kit/reportFaults';
import { activeRoute, planOf, type UserRoutesApi, useUserRoutes } from '../routes/useUserRoutes';
import { useSafeLegs } from './useSafeLegs';

/** Updates `useSafeLegs` when the active route changes. Returns the unsubscribe function. */
export function leadRouteRoundLand(): () => void {
  const updateSafeLegs = (routes: UserRoutesApi) => {
    const route = activeRoute(routes);
    useSafeLegs.getState().setRoute(route?.waypoints ?? [], planOf(route).isLedRoundLand ?? false);
  };
  updateSafeLegs(useUserRoutes.getState());
  return onChangeOf(useUserRoutes, (now, before) => {
    const route = activeRoute(now);
    const previousRoute = activeRoute(before);
    if (route?.waypoints !== previousRoute?.waypoints || route?.id !== previousRoute?.id) updateSafeLegs(now);
  });
}
