import { useCallback, useEffect, useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { shallow } from 'zustand/shallow';
import { useNow } from '../../core/kit/useNow';
import { memoizeLast } from '../../core/memoizeLast';
import { useBoat } from '../../core/session/useBoat';
import { ensureClimatologyLoaded, useClimatology } from '../../geo/climate/useClimatology';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import { useSafeLegs } from '../../planning/passage/useSafeLegs';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { sailedLegs } from './activePassageInput';
import { fetchForecastAlong, isKnownAllTheWay, placesToFetch, useWayForecast } from './forecastOnTheWay';
import { boatOnPassage, type RemainingPassage, remainingPassage } from './remainingPassage';
import { type Passage, type PassageInput, simulatePassage } from './simulatePassage';

const legsOf = memoizeLast(sailedLegs);
const passageOf = memoizeLast(simulatePassage);

/** Cache for the whole program, because all views show the same route. */
let lastInputs: PassageInput | null = null;

/** Returns the previous object as long as no field has changed, so that all views share one computed passage. */
function withStableIdentity(input: PassageInput): PassageInput {
  if (!lastInputs || !shallow(lastInputs, input)) lastInputs = input;
  return lastInputs;
}

/**
 * The input for `simulatePassage` for the active route. To compute another departure, change `departureMs`. Null
 * without a route.
 */
export function usePassageInput(): PassageInput | null {
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints);
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  const { plan, departureMs } = usePassagePlan();
  const { speedKn } = plan;
  const polar = usePolarSelection(activePolar);
  const onHand = useLoadedWeatherForWarnings();
  const climatology = useClimatology((s) => s.climatology);
  useEffect(() => void ensureClimatologyLoaded(), []);
  const limits = useAlertThresholds((s) => s.thresholds);
  const routingLimits = useIsochroneRouting((s) => s.config.safetyLimits);
  if (!waypoints) return null;
  const legs = legsOf(waypoints, safeLegs);
  return withStableIdentity({
    legs,
    departureMs,
    speedKn,
    polar,
    onHand,
    climatology,
    limits,
    routingLimits,
  });
}

/** The passage along the active route as planned, with times and weather. Null without a route. */
export function usePassage(): Passage | null {
  const passageInput = usePassageInput();
  return passageInput && passageOf(passageInput);
}

/** The part of the passage that is still ahead, with its times and weather. */
export interface PassageAhead extends RemainingPassage {
  passage: Passage;
}

/** The passage from the boat's position on, if she is on the route; otherwise the whole passage as planned. */
export function usePassageAhead(): PassageAhead | null {
  const passageInput = usePassageInput();
  const boat = useBoat(useShallow((s) => boatOnPassage(s, Date.now())));
  const now = useNow(10 * 60_000);
  return useMemo(() => {
    if (!passageInput) return null;
    const ahead = remainingPassage(passageInput, boat, now);
    return {
      ...ahead,
      passage: ahead.isUnderWay ? simulatePassage(ahead.passageInput) : passageOf(passageInput),
    };
  }, [passageInput, boat, now]);
}

/** Debounce time, because a route changes continuously while it is dragged. */
const DEBOUNCE_MS = 1000;

/**
 * Keeps the forecast along a passage up to date while the calling view is shown. `refetch` fetches all of it again at
 * once.
 */
export function useForecastOnTheWay(passage: Passage | null): {
  isLoading: boolean;
  hasFailed: boolean;
  refetch: () => void;
} {
  const onHand = useLoadedWeatherForWarnings();
  const now = useNow(60_000);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `now` repeats the check, because forecasts become stale
  useEffect(() => {
    if (!passage) return;
    const pause = setTimeout(() => void fetchForecastAlong(passage, onHand, Date.now()), DEBOUNCE_MS);
    return () => clearTimeout(pause);
  }, [passage, onHand, now]);
  const { isFetching, hasFailed, lacksWind } = useWayForecast();
  const isDue = useMemo(
    () => passage !== null && placesToFetch(passage, onHand, Date.now()).length > 0,
    [passage, onHand],
  );
  // While the weather on board is still good enough, a failed request is no problem of the passage.
  const isKnown = useMemo(() => passage !== null && isKnownAllTheWay(passage, now), [passage, now]);
  const refetch = useCallback(() => {
    if (passage) void fetchForecastAlong(passage, onHand, Date.now(), { isForced: true });
  }, [passage, onHand]);
  return {
    isLoading: isFetching || (isDue && !hasFailed),
    hasFailed: hasFailed && !lacksWind && !isKnown,
    refetch,
  };
}
