import { useMemo } from 'react';
import { useNow } from '../../core/kit/useNow';
import { useMeasuredWeather } from '../../onboard/instruments/useMeasuredWeather';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useCycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import { useIsochroneRouting } from '../useIsochroneRouting';
import type { Judging } from './judgedDeparture';

/** The sailor's limits, and what is known now of cyclones and the weather outside: the criteria that all departures share. */
export function useJudgingNow(
  stepMs: number,
): Pick<Judging, 'limits' | 'never' | 'cyclones' | 'measured' | 'nowMs'> {
  const limits = useAlertThresholds((s) => s.thresholds);
  const never = useIsochroneRouting((s) => s.config.safetyLimits);
  const cyclones = useCycloneAdvisories();
  const measured = useMeasuredWeather((s) => s.measured);
  const nowMs = useNow(stepMs);
  return useMemo(
    () => ({ limits, never, cyclones, measured, nowMs }),
    [limits, never, cyclones, measured, nowMs],
  );
}
