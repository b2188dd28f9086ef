import { HOUR_MS } from '../../../common/utcTime';
import type { Confidence, EnsembleBundle } from '../ensemble/ensembleBundle';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';

/** A departure, with the result of its ensemble routing if there is one. */
export interface DepartureWithEnsemble extends IsochroneDepartureWindow {
  /** Null if the boat arrives in no member of the ensemble, or if an ensemble of low confidence was deleted. */
  ensemble?: EnsembleBundle | null;
}

/** Confidence of a departure's ensemble; undefined without one. */
export const confidenceIn = ({
  ensemble,
}: Pick<DepartureWithEnsemble, 'ensemble'>): Confidence | undefined =>
  ensemble === null ? 'low' : ensemble?.spread.confidence;

/**
 * The ensemble for the departures of a routing run; null if it had low confidence and was deleted, undefined if there
 * is none.
 */
function ensembleOfDepartures({ windowsParetoIndex, ensemble, unsureParetoIndex }: IsochroneResult) {
  if (ensemble?.paretoIndex === windowsParetoIndex) return ensemble;
  const wasUnsure = unsureParetoIndex !== undefined && unsureParetoIndex === windowsParetoIndex;
  return wasUnsure ? null : undefined;
}

/**
 * Assigns the ensemble of a routing run to the departure for which it was computed. An ensemble of low confidence is
 * also assigned to the departures before the arrival of that passage, because they meet the same uncertain weather.
 */
export function withEnsembleOfRun<Window extends DepartureWithEnsemble>(
  run: IsochroneResult,
  windows: readonly Window[],
): Window[] {
  const ensemble = ensembleOfDepartures(run);
  if (ensemble === undefined) return [...windows];
  const departure = run.config.departureTime.getTime();
  const arrival = departure + run.optimizedRoute.totalTimeHours * HOUR_MS;
  const isUnsure = confidenceIn({ ensemble }) === 'low';
  const isMeant = (timeMs: number) => (isUnsure ? timeMs <= arrival : timeMs === departure);
  return windows.map((window) =>
    window.ensemble === undefined && isMeant(window.departureTime.getTime())
      ? { ...window, ensemble }
      : window,
  );
}
