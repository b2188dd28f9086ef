import { useMemo } from 'react';
import { useClosedLegs } from '../../planning/passage/useClosedLegs';
import { activePassage, activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useStoredWeather } from '../../weather/at/storedWeather';
import { useBarriers } from '../barriers/useBarriers';
import { isUnsureOn } from '../departures/departureConfidence';
import { useJudgingNow } from '../departures/useJudgingNow';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import { useDeparturePlanner } from '../planner/useDeparturePlanner';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { judgedPassage, type PassageJudging } from './judgedPassage';
import { useForecastOnTheWay, usePassage } from './usePassage';

const NO_WAYPOINTS: never[] = [];
const STEP_MS = 10 * 60_000;

/** The criteria for judging the active route. Fetches the forecast on its way while the calling view is shown. */
export function usePassageJudging(): PassageJudging {
  const judging = useJudgingNow(STEP_MS);
  const objective = useIsochroneRouting((s) => s.config.objective);
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints) ?? NO_WAYPOINTS;
  const closed = useClosedLegs(waypoints);
  const zones = useBarriers((s) => s.barriers);
  const isRead = useStoredWeather((s) => s.isRead);
  const { isAwaited } = useForecastOnTheWay(usePassage());
  const awaits = isRead ? (isAwaited ? 'forecast' : null) : 'storedWeather';
  const departureMs = useUserRoutes((s) => planOf(activeRoute(s)).departureMs);
  const run = useIsochroneRouting((s) => s.result);
  const plan = useDeparturePlanner((s) => s.plan);
  const isUnsure = isUnsureOn(waypoints, departureMs, run, plan);
  return useMemo(
    () => ({ ...judging, objective, closed, zones, isUnsure, awaits }),
    [judging, objective, closed, zones, isUnsure, awaits],
  );
}

/** The planned departure of the active route with its verdict: GO, CAUTION or WAIT. Null without a route. */
export function useJudgedPassage(): IsochroneDepartureWindow | null {
  const passage = usePassage();
  const judging = usePassageJudging();
  return useMemo(() => passage && judgedPassage(passage, judging), [passage, judging]);
}
