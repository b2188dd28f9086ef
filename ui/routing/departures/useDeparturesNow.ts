import { useMemo } from 'react';
import { useNow } from '../../core/kit/useNow';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { OLD_AFTER_MS } from '../../weather/at/weatherAt';
import { judgedAgain, type SailedDeparture } from './judgedDeparture';

interface Run<Window> {
  windows: readonly Window[] | undefined;
  /** Unknown in runs of earlier versions. */
  forecastAt?: number;
  computedAt: number;
  /** It was computed for another route or boat, or without a zone or limit of now. */
  isChanged?: boolean;
}

/** Departures that were judged some time ago, as they are to be judged now. */
export function useDeparturesNow<Window extends SailedDeparture>(run: Run<Window>): Window[] {
  const { windows, forecastAt = run.computedAt, isChanged } = run;
  const limits = useAlertThresholds((s) => s.thresholds);
  const isOld = useNow(60_000) - forecastAt > OLD_AFTER_MS;
  return useMemo(
    () => (windows ?? []).map((window) => judgedAgain(window, { isOld, limits, isChanged })),
    [windows, isOld, limits, isChanged],
  );
}
