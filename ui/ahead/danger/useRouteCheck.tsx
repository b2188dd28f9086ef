import { useEffect, useMemo, useState } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { useNow } from '../../core/kit/useNow';
import type { RoutePoint } from '../../planning/routes/alongRoute';
import { useForecastOnTheWay } from '../../routing/passage/usePassage';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useOnHandForWarnings } from '../../weather/at/useWeatherAt';
import { checkRouteDanger, type RouteAlertCheck, type RouteToJudge } from './routeDanger';

/** The last check of the same route. It stays while another one is made. */
function useCheck(toJudge: RouteToJudge | null): RouteAlertCheck | null {
  const [made, setMade] = useState<{ of: RouteToJudge; check: RouteAlertCheck } | null>(null);
  useEffect(() => {
    if (!toJudge) return;
    return asyncEffect(async (signal) =>
      setMade({ of: toJudge, check: await checkRouteDanger(toJudge, signal) }),
    );
  }, [toJudge]);
  return made?.of.waypoints === toJudge?.waypoints ? (made?.check ?? null) : null;
}

/** Judges a passage of the active route in all weather on hand, and has what is missing fetched. */
export function useRouteCheck(
  ahead: Pick<RouteToJudge, 'passage' | 'firstLeg'> | null,
  waypoints: readonly RoutePoint[],
) {
  const limits = useAlertThresholds((s) => s.thresholds);
  const onHand = useOnHandForWarnings();
  const nowMs = useNow(HOUR_MS);
  const toJudge = useMemo(
    () => ahead && { ...ahead, waypoints, onHand, limits, nowMs },
    [ahead, waypoints, onHand, limits, nowMs],
  );
  const check = useCheck(toJudge);
  const { isLoading, hasFailed, refetch: askAnew } = useForecastOnTheWay(ahead?.passage ?? null);
  return { check, isLoading, hasFailed, retry: askAnew };
}
