import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import type { UserRoute } from '../routes/userRoute';
import { planOf, useUserRoutes } from '../routes/useUserRoutes';
import { findSafeLegs, type SafeLeg, useSafeLegs } from './useSafeLegs';

interface WaysOfRoutes {
  /** Undefined until the ways are known. The function is replaced after each route, so that subscribers notice. */
  waysOf(waypoints: readonly LatLng[]): readonly SafeLeg[] | undefined;
}

/** The ways round land of the routes that aren't active. Those of the active route are in `useSafeLegs`. */
export const useWaysOfRoutes = create<WaysOfRoutes>()(() => ({ waysOf: () => undefined }));

/**
 * Finds the ways of all inactive routes that are led round land, and later of those that change. Returns the clean-up. The ways are
 * cached by the list of waypoints, which is replaced and never changed in place.
 */
export function leadOtherRoutesRoundLand(): () => void {
  const known = new WeakMap<readonly LatLng[], readonly SafeLeg[]>();
  const abort = new AbortController();
  let isRunning = false;
  const isMissing = ({ id, plan, waypoints }: UserRoute) =>
    id !== useUserRoutes.getState().activeRouteId && planOf({ plan }).isLedRoundLand && !known.has(waypoints);
  const nextRoute = () => useUserRoutes.getState().routes.find(isMissing);
  async function findWays() {
    if (isRunning) return; // the running search includes the changed routes
    isRunning = true;
    for (let route = nextRoute(); route; route = nextRoute()) {
      const ways = await findSafeLegs(route.waypoints, abort.signal);
      if (abort.signal.aborted) return;
      known.set(route.waypoints, ways);
      useWaysOfRoutes.setState({ waysOf: (waypoints) => known.get(waypoints) });
    }
    isRunning = false;
  }
  void findWays();
  const unsubscribe = onChangeOf(useUserRoutes, () => void findWays());
  return () => {
    abort.abort();
    unsubscribe();
  };
}

const NO_WAYS: readonly SafeLeg[] = [];

/** The ways round land that an inactive route is led along: none if it isn't led round land, null until they are known. */
export const waysOfInactive = (
  route: Pick<UserRoute, 'plan' | 'waypoints'>,
  waysOf: WaysOfRoutes['waysOf'],
): readonly SafeLeg[] | null => (planOf(route).isLedRoundLand ? (waysOf(route.waypoints) ?? null) : NO_WAYS);

/** The ways round land that a route is led along, active or not; null until those of an inactive one are known. */
export function useWaysOfRoute(route: UserRoute): readonly SafeLeg[] | null {
  const isActive = useUserRoutes((s) => s.activeRouteId === route.id);
  const activeWays = useSafeLegs((s) => (isActive ? s.safeLegs : NO_WAYS));
  const otherWays = useWaysOfRoutes((s) => (isActive ? null : waysOfInactive(route, s.waysOf)));
  return isActive ? activeWays : otherWays;
}
