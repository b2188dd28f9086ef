import type { Confidence, EnsembleBundle } from '../ensemble/ensembleBundle';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';
import { isResultOf, type Stop, type StopsOfPassage } from '../stops';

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

/** Whether the members of a run's ensemble disagree: then they may disagree as much on the weather of any other departure. */
const isUnsure = (run: IsochroneResult): boolean => {
  const ensemble = ensembleOfDepartures(run);
  return ensemble !== undefined && confidenceIn({ ensemble }) === 'low';
};

/** The same for a departure on the route with these waypoints, by its run and by its own ensemble in the planner. */
export const isUnsureOn = (
  waypoints: readonly Stop[],
  departureMs: number | null,
  run: IsochroneResult | null,
  plan: (StopsOfPassage & { entries: readonly DepartureWithEnsemble[] }) | null,
): boolean =>
  (run !== null && isResultOf(run, waypoints) && isUnsure(run)) ||
  (plan?.entries.some(
    (entry) => entry.departureTime.getTime() === departureMs && confidenceIn(entry) === 'low',
  ) === true &&
    isResultOf(plan, waypoints));

/**
 * Assigns the ensemble of a routing run to the departure for which it was computed. An ensemble of low confidence is
 * assigned to all departures.
 */
export function withEnsembleOfRun<Window extends DepartureWithEnsemble>(
  run: IsochroneResult,
  windows: readonly Window[],
): Window[] {
  const ensemble = ensembleOfDepartures(run);
  if (ensemble === undefined) return [...windows];
  const departure = run.config.departureTime.getTime();
  const isForAll = isUnsure(run);
  return windows.map((window) =>
    window.ensemble === undefined && (isForAll || window.departureTime.getTime() === departure)
      ? { ...window, ensemble }
      : window,
  );
}
