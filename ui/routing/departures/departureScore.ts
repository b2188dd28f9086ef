import type { RoutedRoute } from '../isochroneResult';
import type { RoutingObjective } from '../scores';

/** Weights of time, safety and comfort in a departure's score. */
const BALANCED_WEIGHTS = [0.4, 0.3, 0.3] as const;
const WEIGHTS: Partial<Record<RoutingObjective, readonly [number, number, number]>> = {
  fastest: [0.7, 0.2, 0.1],
  safest: [0.2, 0.5, 0.3],
  comfortable: [0.2, 0.3, 0.5],
};

type Figures = Pick<RoutedRoute, 'totalTimeHours' | 'safetyScore' | 'comfortScore'>;

/** Score of a passage for an objective, 0 to 100. */
export function departureScore(route: Figures, objective: RoutingObjective): number {
  const [time, safety, comfort] = WEIGHTS[objective] ?? BALANCED_WEIGHTS;
  const timePoints = Math.max(0, 100 - 0.5 * route.totalTimeHours);
  return time * timePoints + safety * route.safetyScore + comfort * route.comfortScore;
}

/**
 * Score of a departure, 0 to 100. If the forecast ends before the arrival, `route` is only the part within the
 * forecast, and `coveredShare` is that part's share of the way, below 1. A smaller share lowers the score.
 */
export function windowScore(route: Figures, coveredShare: number, objective: RoutingObjective): number {
  const wholeRoute = { ...route, totalTimeHours: route.totalTimeHours / coveredShare };
  // A share of 0 gives 0, although the time above is then 0 / 0.
  return coveredShare && coveredShare * departureScore(wholeRoute, objective);
}
