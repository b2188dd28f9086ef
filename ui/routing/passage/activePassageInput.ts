import type { LatLng } from '../../../common/sphere';
import { ensureClimatologyLoaded, useClimatology } from '../../geo/climate/useClimatology';
import { departureOf } from '../../planning/passage/usePassagePlan';
import { type SafeLeg, sailedLeg, useSafeLegs } from '../../planning/passage/useSafeLegs';
import { activePassage, activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import { loadedWeatherForWarnings } from '../../weather/at/weatherAt';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { useIsochroneRouting } from '../useIsochroneRouting';
import type { PassageInput } from './simulatePassage';

/** The legs between the waypoints, each with its way round land if the sailor has chosen to follow that. */
export const sailedLegs = (waypoints: readonly LatLng[], safeLegs: readonly SafeLeg[]) =>
  waypoints.slice(1).map((to, i) => sailedLeg(waypoints[i] as LatLng, to, safeLegs[i]));

/** The current input for `simulatePassage`, for code outside of views; null without a route. */
export function activePassageInput(nowMs: number): PassageInput | null {
  const routes = useUserRoutes.getState();
  const waypoints = activePassage(routes)?.waypoints;
  if (!waypoints) return null;
  const plan = planOf(activeRoute(routes));
  void ensureClimatologyLoaded();
  return {
    legs: sailedLegs(waypoints, useSafeLegs.getState().safeLegs),
    departureMs: departureOf(plan, nowMs),
    speedKn: plan.speedKn,
    polar: activePolar(usePolarSelection.getState()),
    climatology: useClimatology.getState().climatology,
    onHand: loadedWeatherForWarnings(getLoadedWeather(), nowMs),
    limits: useAlertThresholds.getState().thresholds,
    routingLimits: useIsochroneRouting.getState().config.safetyLimits,
  };
}
