import { onChangeOf } from '../../core/kit/reportFaults';
import { activeRoute, type UserRoutesApi, useUserRoutes } from '../routes/useUserRoutes';
import { useSafeLegs } from './useSafeLegs';

/** Subscribes to the active route. Returns the unsubscribe function. */
export function leadRouteRoundLand(): () => void {
  const follow = (routes: UserRoutesApi) =>
    useSafeLegs.getState().follow(activeRoute(routes)?.waypoints ?? []);
  follow(useUserRoutes.getState());
  return onChangeOf(useUserRoutes, (now, before) => {
    if (activeRoute(now)?.waypoints !== activeRoute(before)?.waypoints) follow(now);
  });
}
