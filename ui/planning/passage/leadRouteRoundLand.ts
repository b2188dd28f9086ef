import { onChangeOf } from '../../core/kit/reportFaults';
import { activeRoute, planOf, type UserRoutesApi, useUserRoutes } from '../routes/useUserRoutes';
import { useSafeLegs } from './useSafeLegs';

/** Subscribes to the active route. Returns the unsubscribe function. */
export function leadRouteRoundLand(): () => void {
  const follow = (routes: UserRoutesApi) => {
    const route = activeRoute(routes);
    useSafeLegs.getState().follow(route?.waypoints ?? [], planOf(route).isLedRoundLand ?? false);
  };
  follow(useUserRoutes.getState());
  return onChangeOf(useUserRoutes, (now, before) => {
    const [route, former] = [activeRoute(now), activeRoute(before)];
    if (route?.waypoints !== former?.waypoints || route?.id !== former?.id) follow(now);
  });
}
