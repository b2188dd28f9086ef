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
import { useJudgingOnHand } from '../../weather/at/useWeatherAt';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { askForWay, placesToAsk, useWayForecast } from './forecastOnTheWay';
import { sailedLegs } from './passageToReckon';
import { type Passage, type PassageToReckon, reckonPassage } from './reckonPassage';
import { boatOnPassage, type RemainingPassage, remainingPassage } from './remainingPassage';

const legsOf = memoizeLast(sailedLegs);
const passageOf = memoizeLast(reckonPassage);

let last: PassageToReckon | null = null;

/** The last record while nothing in it has changed, so that the views of a passage share its reckoning. */
function shared(toReckon: PassageToReckon): PassageToReckon {
  if (!last || !shallow(last, toReckon)) last = toReckon;
  return last;
}

/** What the active route's passage is reckoned from, for another departure too; null without a route. */
export function usePassageToReckon(): PassageToReckon | null {
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints);
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  const { plan, departureMs } = usePassagePlan();
  const { speedKn } = plan;
  const polar = usePolarSelection(activePolar);
  const onHand = useJudgingOnHand();
  const climatology = useClimatology((s) => s.climatology);
  useEffect(() => void ensureClimatologyLoaded(), []);
  const limits = useAlertThresholds((s) => s.thresholds);
  const never = useIsochroneRouting((s) => s.config.safetyLimits);
  if (!waypoints) return null;
  const legs = legsOf(waypoints, safeLegs);
  return shared({ legs, departureMs, speedKn, polar, onHand, climatology, limits, never });
}

/** The active route as it is planned: where the boat is when, and in what weather. Null without a route. */
export function usePassage(): Passage | null {
  const toReckon = usePassageToReckon();
  return toReckon && passageOf(toReckon);
}

export interface PassageAhead extends RemainingPassage {
  passage: Passage;
}

/** The same from where the boat is, once she is on the route. */
export function usePassageAhead(): PassageAhead | null {
  const toReckon = usePassageToReckon();
  const boat = useBoat(useShallow((s) => boatOnPassage(s, Date.now())));
  const now = useNow(10 * 60_000);
  return useMemo(() => {
    if (!toReckon) return null;
    const ahead = remainingPassage(toReckon, boat, now);
    return { ...ahead, passage: ahead.isUnderWay ? reckonPassage(ahead.toReckon) : passageOf(toReckon) };
  }, [toReckon, boat, now]);
}

/** A route that is being dragged asks for nothing. */
const PAUSE_MS = 1000;

/** Has the forecast along a passage fetched while a view that judges it is shown. `askAnew` fetches all of it at once. */
export function useForecastOnTheWay(passage: Passage | null): {
  isLoading: boolean;
  hasFailed: boolean;
  askAnew: () => void;
} {
  const onHand = useJudgingOnHand();
  const now = useNow(60_000);
  // biome-ignore lint/correctness/useExhaustiveDependencies: forecasts grow old
  useEffect(() => {
    if (!passage) return;
    const pause = setTimeout(() => void askForWay(passage, onHand, Date.now()), PAUSE_MS);
    return () => clearTimeout(pause);
  }, [passage, onHand, now]);
  const { isAsking, hasFailed } = useWayForecast();
  const isDue = useMemo(
    () => passage !== null && placesToAsk(passage, onHand, Date.now()).length > 0,
    [passage, onHand],
  );
  const askAnew = useCallback(
    () => passage && void askForWay(passage, onHand, Date.now(), { isWanted: true }),
    [passage, onHand],
  );
  return { isLoading: isAsking || (isDue && !hasFailed), hasFailed, askAnew };
}
