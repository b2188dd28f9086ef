import type { Confidence, EnsembleBundle } from '../ensemble/ensembleBundle';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';
import { isResultOf, type Stop } from '../stops';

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
 * The last departure that a run has compared, if the members of its ensemble disagree: they may disagree as much on the weather of
 * the other departures. Null if they agree, or without an ensemble.
 */
export function unsureUntilMs(run: IsochroneResult): number | null {
  const ensemble = ensembleOfDepartures(run);
  const isUnsure = ensemble !== undefined && confidenceIn({ ensemble }) === 'low';
  const compared = [run.config, ...(run.departureWindows ?? [])];
  return isUnsure ? Math.max(...compared.map(({ departureTime }) => departureTime.getTime())) : null;
}

/** The same for the route with these waypoints. Null if the run is for another route. */
export const unsureUntilOn = (waypoints: readonly Stop[], run: IsochroneResult | null): number | null =>
  run && isResultOf(run, waypoints) ? unsureUntilMs(run) : null;

/**
 * Assigns the ensemble of a routing run to the departure for which it was computed. An ensemble of low confidence is
 * assigned to all departures that the run has compared.
 */
export function withEnsembleOfRun<Window extends DepartureWithEnsemble>(
  run: IsochroneResult,
  windows: readonly Window[],
): Window[] {
  const ensemble = ensembleOfDepartures(run);
  if (ensemble === undefined) return [...windows];
  const departure = run.config.departureTime.getTime();
  const untilMs = unsureUntilMs(run);
  const isMeant = (timeMs: number) => (untilMs === null ? timeMs === departure : timeMs <= untilMs);
  return windows.map((window) =>
    window.ensemble === undefined && isMeant(window.departureTime.getTime())
      ? { ...window, ensemble }
      : window,
  );
}
