import { useMemo } from 'react';
import { useNow } from '../../core/kit/useNow';
import { useMeasuredWeather } from '../../onboard/instruments/useMeasuredWeather';
import { useLandOnRoute } from '../../planning/passage/useLandLegs';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useCycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { judgedPassage, type PassageJudging } from './judgedPassage';
import { usePassage } from './usePassage';

const NO_WAYPOINTS: never[] = [];
const STEP_MS = 10 * 60_000;

/** The criteria for judging the active route. */
export function usePassageJudging(): PassageJudging {
  const objective = useIsochroneRouting((s) => s.config.objective);
  const limits = useAlertThresholds((s) => s.thresholds);
  const land = useLandOnRoute(useUserRoutes((s) => activePassage(s)?.waypoints) ?? NO_WAYPOINTS, {
    isActive: true,
  });
  const nowMs = useNow(STEP_MS);
  const cyclones = useCycloneAdvisories();
  const measured = useMeasuredWeather((s) => s.measured);
  return useMemo(
    () => ({ objective, limits, land, cyclones, measured, nowMs }),
    [objective, limits, land, cyclones, measured, nowMs],
  );
}

/** The planned departure of the active route with its verdict: GO, CAUTION or WAIT. Null without a route. */
export function useJudgedPassage(): IsochroneDepartureWindow | null {
  const passage = usePassage();
  const judging = usePassageJudging();
  return useMemo(() => passage && judgedPassage(passage, judging), [passage, judging]);
}
