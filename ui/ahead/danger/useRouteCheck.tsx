import { useEffect, useMemo, useState } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { useNow } from '../../core/kit/useNow';
import type { RoutePoint } from '../../planning/routes/alongRoute';
import type { Passage } from '../../routing/passage/simulatePassage';
import { useForecastOnTheWay } from '../../routing/passage/usePassage';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { useCycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import { checkRouteDanger, type RouteAlertCheck, type RouteCheckInput } from './routeDanger';

/**
 * The latest check of the route. The previous result for the same waypoints stays while a new check runs; null until
 * the first is done.
 */
function useCheck(input: RouteCheckInput | null): RouteAlertCheck | null {
  const [latest, setLatest] = useState<{ waypoints: readonly RoutePoint[]; check: RouteAlertCheck } | null>(
    null,
  );
  useEffect(() => {
    if (!input) return;
    return asyncEffect(async (signal) =>
      setLatest({ waypoints: input.waypoints, check: await checkRouteDanger(input, signal) }),
    );
  }, [input]);
  return latest?.waypoints === input?.waypoints ? (latest?.check ?? null) : null;
}

/** Checks a passage of the active route against the sailor's limits, and fetches the forecasts it lacks. */
export function useRouteCheck(passage: Passage | null, waypoints: readonly RoutePoint[]) {
  const limits = useAlertThresholds((s) => s.thresholds);
  const onHand = useLoadedWeatherForWarnings();
  const cyclones = useCycloneAdvisories();
  const nowMs = useNow(HOUR_MS);
  const input = useMemo(
    () => passage && { passage, waypoints, onHand, limits, cyclones, nowMs },
    [passage, waypoints, onHand, limits, cyclones, nowMs],
  );
  const check = useCheck(input);
  const { isLoading, hasFailed, refetch } = useForecastOnTheWay(passage);
  return { check, isLoading, hasFailed, retry: refetch };
}
