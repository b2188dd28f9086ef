import { ensureClimatologyLoaded, useClimatology } from '../../geo/climate/useClimatology';
import { usePredictedStreams } from '../../ocean/streams/streamsAlongWays';
import { activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import { loadedWeatherForWarnings } from '../../weather/at/weatherAt';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { useIsochroneRouting } from '../useIsochroneRouting';
import type { PassageInput } from './simulatePassage';

/** The boat, the weather on board and the sailor's limits: the input for a passage on any way. */
export function boatInput(nowMs: number): Omit<PassageInput, 'legs' | 'departureMs'> {
  void ensureClimatologyLoaded();
  return {
    speedKn: planOf(activeRoute(useUserRoutes.getState())).speedKn,
    polar: activePolar(usePolarSelection.getState()),
    climatology: useClimatology.getState().climatology,
    onHand: loadedWeatherForWarnings(getLoadedWeather(), nowMs),
    predictedStreams: usePredictedStreams.getState().series,
    limits: useAlertThresholds.getState().thresholds,
    routingLimits: useIsochroneRouting.getState().config.safetyLimits,
  };
}
