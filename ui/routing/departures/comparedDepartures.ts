import { HOUR_MS } from '../../../common/utcTime';
import type { ObjectiveWeights, RoutingObjective } from '../scores';
import type { DepartureWithEnsemble } from './departureConfidence';
import { type Advice, adviceOn, rankedDepartures } from './rankedDepartures';

/** A departure in a list or on the chart. Those that the sailor picked have a colour. */
export type ShownDeparture = DepartureWithEnsemble & { color?: string };
type PickedDeparture = DepartureWithEnsemble & { color: string };

/** Departures with their computed routes: those of a routing run, or those that the sailor picked in the departure planner. */
export interface DepartureSearch<Window extends ShownDeparture = ShownDeparture> {
  windows: readonly Window[];
  computedAt: number;
  objective: RoutingObjective;
  weights?: ObjectiveWeights;
  /** When the forecast was fetched, or the GRIB file was made. */
  forecastAt?: number;
  /** Whether a departure may be recommended: not with climate data, nor if route, boat or limits have changed since. */
  recommends: boolean;
}

/** The departures of a routing run and of the departure planner, with one advice for both. */
export interface ComparedDepartures extends Advice<ShownDeparture> {
  /** The run's departures, and the picked ones if they are comparable. The best first. */
  ofRun: ShownDeparture[];
  /** The departures that the sailor picked, in the order of the planner's list. */
  ofPlan: PickedDeparture[];
  /** The objective for which `best` is the best departure. */
  objective?: RoutingObjective;
}

/** Whether the scores of two searches can be compared. */
const hasSameObjective = (a: DepartureSearch, b: DepartureSearch) =>
  a.objective === b.objective &&
  (!a.weights || !b.weights || JSON.stringify(a.weights) === JSON.stringify(b.weights));

/**
 * If the forecasts of two searches differ in age by more than this, the older search counts as outdated. The limit is
 * high because the dates aren't quite comparable: a forecast from the service has the date of its download, a GRIB file
 * that of its model run.
 */
const NEWER_MS = 12 * HOUR_MS;

/** Merges two searches. For a departure in both, the newer one is used, with the ensemble and colour of either. */
function mergedSearches(older: DepartureSearch, newer: DepartureSearch): DepartureSearch {
  const isOutdated =
    (newer.forecastAt ?? newer.computedAt) - (older.forecastAt ?? older.computedAt) > NEWER_MS;
  const windows = new Map<number, ShownDeparture>();
  for (const window of older.windows)
    windows.set(
      window.departureTime.getTime(),
      isOutdated && window.verdict === 'GO' ? { ...window, verdict: 'CAUTION', reason: 'changed' } : window,
    );
  for (const window of newer.windows) {
    const time = window.departureTime.getTime();
    const before = windows.get(time);
    const { ensemble = before?.ensemble, color = before?.color } = window;
    windows.set(time, { ...window, ensemble, color });
  }
  return { ...newer, windows: [...windows.values()] };
}

/**
 * Merges the departures of a routing run and of the departure planner, so that each has one verdict and only one is
 * recommended. Searches with different objectives are not merged; then the newer search gives the recommendation.
 */
export function comparedDepartures(
  run: DepartureSearch | null,
  plan: DepartureSearch<PickedDeparture> | null,
  now: number,
): ComparedDepartures {
  const [newer, older] = [run, plan]
    .filter((search) => search !== null)
    .filter(({ recommends }) => recommends)
    .sort((a, b) => b.computedAt - a.computedAt);
  const merged =
    newer && older && hasSameObjective(newer, older)
      ? rankedDepartures(mergedSearches(older, newer).windows)
      : null;
  const ofRun = merged ?? (run ? rankedDepartures(run.windows) : []);
  const inPlan = merged ?? (plan ? rankedDepartures(plan.windows) : []);
  const ofPlan = (plan?.windows ?? []).map((entry) => {
    const time = entry.departureTime.getTime();
    const judged = inPlan.find(({ departureTime }) => departureTime.getTime() === time);
    return { ...(judged ?? entry), color: entry.color };
  });
  const advice = newer && adviceOn(newer === run ? ofRun : inPlan, now);
  return { ofRun, ofPlan, ...advice, objective: newer?.objective };
}
