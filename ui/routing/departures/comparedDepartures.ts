import { HOUR_MS } from '../../../common/utcTime';
import type { RoutedRoute } from '../isochroneResult';
import type { ObjectiveWeights, RoutingObjective } from '../scores';
import { bestDeparture, rankedDepartures, type SailedDeparture, windowScore } from './judgedDeparture';

/** On the chart and in lists, a departure that the sailor has picked has a colour. */
export type ShownDeparture = SailedDeparture & { color?: string };
type PickedDeparture = SailedDeparture & { color: string };

/** The departures that were searched with a run, or those that the sailor has picked. */
export interface DepartureSearch<Window extends ShownDeparture = ShownDeparture> {
  windows: readonly Window[];
  computedAt: number;
  /** Unknown in plans of earlier versions, as are the weights. */
  objective?: RoutingObjective;
  weights?: ObjectiveWeights;
  /** When its forecast came, or its file was made. */
  forecastAt?: number;
  /** Whether it can recommend anything: not once something has changed, nor in typical weather. */
  recommends: boolean;
}

export interface ComparedDepartures {
  /** All that compare with those of the run, the best first. */
  ofRun: ShownDeparture[];
  /** In the sailor's order. */
  ofPlan: PickedDeparture[];
  /** The one that is recommended, whichever search found it. */
  best?: ShownDeparture;
  /** What it is best for. */
  objective?: RoutingObjective;
}

const hasSameAim = (a: DepartureSearch, b: DepartureSearch) =>
  a.objective === b.objective &&
  (!a.weights || !b.weights || JSON.stringify(a.weights) === JSON.stringify(b.weights));

/** Ranked by scores of today's making: those that earlier versions stored can hide the worst hour. */
const ranked = ({ windows, objective }: DepartureSearch): ShownDeparture[] =>
  rankedDepartures(
    windows.map((window) => {
      const { route, score, coveredShare = 1 } = window;
      return route && score > 0 && objective
        ? { ...window, score: windowScore(route, coveredShare, objective) }
        : window;
    }),
  );

/** A service tells when it answered, a file when its model began to run: so much later the forecast is another one. */
const NEWER_MS = 12 * HOUR_MS;

/** A stored plan has the figures of a passage without its way, which the run may still know. */
const withPoints = (route: RoutedRoute | null, runRoute: RoutedRoute | null | undefined) =>
  route?.points.length === 0 && runRoute?.totalTimeHours === route.totalTimeHours ? runRoute : route;

/** The departures of both, each once. The newer search holds, the ensemble of either. */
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
    windows.set(time, { ...window, route: withPoints(window.route, before?.route), ensemble, color });
  }
  return { ...newer, windows: [...windows.values()] };
}

/**
 * One comparison out of two searches, so that each departure has one judgement and one of them is the best. Searches for
 * different aims stay apart, and the newer one recommends.
 */
export function comparedDepartures(
  run: DepartureSearch | null,
  plan: DepartureSearch<PickedDeparture> | null,
  now: number,
): ComparedDepartures {
  const [newer, older] = [run, plan]
    .flatMap((search) => (search?.recommends ? [search] : []))
    .sort((a, b) => b.computedAt - a.computedAt);
  const joined = newer && older && hasSameAim(newer, older) ? ranked(mergedSearches(older, newer)) : null;
  const ofRun = joined ?? (run ? ranked(run) : []);
  const inPlan = joined ?? (plan ? ranked(plan) : []);
  const ofPlan = (plan?.windows ?? []).map((entry) => {
    const time = entry.departureTime.getTime();
    const judged = inPlan.find(({ departureTime }) => departureTime.getTime() === time);
    return { ...(judged ?? entry), color: entry.color };
  });
  const best = newer && bestDeparture(newer === run ? ofRun : inPlan, now);
  return { ofRun, ofPlan, best, objective: newer?.objective };
}
