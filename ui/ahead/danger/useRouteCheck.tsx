import { useEffect, useMemo, useState } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { useNow } from '../../core/kit/useNow';
import type { RoutePoint } from '../../planning/routes/alongRoute';
import { useForecastOnTheWay } from '../../routing/passage/usePassage';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useJudgingOnHand } from '../../weather/at/useWeatherAt';
import { checkRouteDanger, type RouteAlertCheck, type RouteToJudge } from './routeDanger';

/**
 * The latest check of the route. While a new one runs, that of the same waypoints stays; null until the first is done.
 */
function useCheck(toJudge: RouteToJudge | null): RouteAlertCheck | null {
  const [latest, setLatest] = useState<{ judged: RouteToJudge; check: RouteAlertCheck } | null>(null);
  useEffect(() => {
    if (!toJudge) return;
    return asyncEffect(async (signal) =>
      setLatest({ judged: toJudge, check: await checkRouteDanger(toJudge, signal) }),
    );
  }, [toJudge]);
  return latest?.judged.waypoints === toJudge?.waypoints ? (latest?.check ?? null) : null;
}

/** Checks a passage of the active route against the sailor's limits, and fetches the forecasts it lacks. */
export function useRouteCheck(
  ahead: Pick<RouteToJudge, 'passage' | 'firstLeg'> | null,
  waypoints: readonly RoutePoint[],
) {
  const limits = useAlertThresholds((s) => s.thresholds);
  const onHand = useJudgingOnHand();
  const nowMs = useNow(HOUR_MS);
  const toJudge = useMemo(
    () => ahead && { ...ahead, waypoints, onHand, limits, nowMs },
    [ahead, waypoints, onHand, limits, nowMs],
  );
  const check = useCheck(toJudge);
  const { isLoading, hasFailed, refetch: askAnew } = useForecastOnTheWay(ahead?.passage ?? null);
  return { check, isLoading, hasFailed, retry: askAnew };
}
