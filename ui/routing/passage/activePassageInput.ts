import { ensureClimatologyLoaded, useClimatology } from '../../geo/climate/useClimatology';
import { departureOf } from '../../planning/passage/usePassagePlan';
import { sailedLegs, useSafeLegs } from '../../planning/passage/useSafeLegs';
import { activePassage, activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import { loadedWeatherForWarnings } from '../../weather/at/weatherAt';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { useIsochroneRouting } from '../useIsochroneRouting';
import type { PassageInput } from './simulatePassage';
import { useWayAhead, wayAheadOn } from './useWayAhead';
import type { WayAhead } from './wayAhead';

/** The passage that remains of a route, from the boat on. Without a way ahead it stays as planned. */
export const remainingPassage = (
  planned: PassageInput,
  ahead: WayAhead | null,
  nowMs: number,
): PassageInput =>
  ahead ? { ...planned, ...ahead, departureMs: departureOf({ departureMs: null }, nowMs) } : planned;

/** The same as `usePassageInput`, for code outside of views. */
export function activePassageInput(nowMs: number): PassageInput | null {
  const routes = useUserRoutes.getState();
  const waypoints = activePassage(routes)?.waypoints;
  if (!waypoints) return null;
  const plan = planOf(activeRoute(routes));
  void ensureClimatologyLoaded();
  const planned = {
    legs: sailedLegs(waypoints, useSafeLegs.getState().safeLegs),
    departureMs: departureOf(plan, nowMs),
    speedKn: plan.speedKn,
    polar: activePolar(usePolarSelection.getState()),
    climatology: useClimatology.getState().climatology,
    onHand: loadedWeatherForWarnings(getLoadedWeather(), nowMs),
    limits: useAlertThresholds.getState().thresholds,
    routingLimits: useIsochroneRouting.getState().config.safetyLimits,
  };
  return remainingPassage(planned, wayAheadOn(waypoints)(useWayAhead.getState()), nowMs);
}
