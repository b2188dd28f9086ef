import { useEffect, useMemo } from 'react';
import { create } from 'zustand';
import { usePredictedStreams } from '../../ocean/streams/streamsAlongWays';
import { useClosedLegs } from '../../planning/passage/useClosedLegs';
import { leadsRoundStream } from '../../planning/routes/computedPassage';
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

/** A verdict waits so long for what is still being loaded or checked: a service may never answer. */
const LONGEST_CHECK_MS = 20_000;
const useCheck = create(() => ({ isOverdue: false }));
const running = new Set<'planned' | 'any'>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** Follows what the planned departure waits for, and what any other could wait for. */
function followCheck(departure: 'planned' | 'any', isRunning: boolean) {
  if (isRunning) running.add(departure);
  else running.delete(departure);
  if (running.size > 0) {
    timer ??= setTimeout(() => useCheck.setState({ isOverdue: true }), LONGEST_CHECK_MS);
    return;
  }
  clearTimeout(timer);
  timer = undefined;
  useCheck.setState({ isOverdue: false });
}

/** The criteria for judging the active route. Fetches the forecast on its way while the calling view is shown. */
export function usePassageJudging(): PassageJudging {
  const judging = useJudgingNow(STEP_MS);
  const objective = useIsochroneRouting((s) => s.config.objective);
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints) ?? NO_WAYPOINTS;
  const closed = useClosedLegs(waypoints);
  const zones = useBarriers((s) => s.barriers);
  const isRead = useStoredWeather((s) => s.isRead);
  const { isAwaited } = useForecastOnTheWay(usePassage());
  const areStreamsAsked = usePredictedStreams((s) => s.isAsked && s.awaited === 0);
  const awaits = isRead && areStreamsAsked ? (isAwaited ? 'forecast' : null) : 'start';
  const isRunning = closed.isChecking || awaits !== null;
  useEffect(() => followCheck('any', isRunning), [isRunning]);
  const isOverdue = useCheck((s) => s.isOverdue);
  const departureMs = useUserRoutes((s) => planOf(activeRoute(s)).departureMs);
  const goesRoundStream = useUserRoutes((s) => leadsRoundStream(activeRoute(s)));
  const run = useIsochroneRouting((s) => s.result);
  const plan = useDeparturePlanner((s) => s.plan);
  const isUnsure = isUnsureOn(waypoints, departureMs, run, plan);
  return useMemo(
    () => ({ ...judging, objective, closed, zones, isUnsure, goesRoundStream, awaits, isOverdue }),
    [judging, objective, closed, zones, isUnsure, goesRoundStream, awaits, isOverdue],
  );
}

/** The planned departure of the active route with its verdict: GO, CAUTION or WAIT. Null without a route. */
export function useJudgedPassage(): IsochroneDepartureWindow | null {
  const passage = usePassage();
  const judging = usePassageJudging();
  const judged = useMemo(() => passage && judgedPassage(passage, judging), [passage, judging]);
  const isUnsettled = judged?.isUnsettled ?? false;
  useEffect(() => followCheck('planned', isUnsettled), [isUnsettled]);
  return judged;
}
