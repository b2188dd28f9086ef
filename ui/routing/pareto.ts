import { findPassage } from './findPassage';
import {
  KNEE_MAX_TIME_RATIO,
  KNEE_MIN_GAIN_PER_HOUR,
  MOTORING_FLOOR_KTS,
  PARETO_WEIGHT_SETS,
} from './isochroneConfig';
import type { IsochroneResult, ParetoEntry, RoutedRoute } from './isochroneResult';
import type { PassageWeather } from './passageWeather';
import type { PassageTask } from './router/computePassage';
import { OBJECTIVE_WEIGHTS, type ObjectiveWeights } from './scores';
import { liesStill } from './waits';

/** A route variant, reduced to the figures that are traded off: time against safety and comfort. */
type ScoredRoute = Pick<ParetoEntry, 'timeHours' | 'safetyScore' | 'comfortScore'>;

const scoreSum = ({ safetyScore, comfortScore }: ScoredRoute) => safetyScore + comfortScore;

const isSame = (a: ScoredRoute, b: ScoredRoute) =>
  Math.round(a.timeHours * 10) === Math.round(b.timeHours * 10) &&
  a.safetyScore === b.safetyScore &&
  a.comfortScore === b.comfortScore;

/** Removes duplicates, and routes that are clearly less safe and comfortable than a faster one. Sorted by duration. */
export function paretoFilter<Entry extends ScoredRoute>(entries: readonly Entry[]): Entry[] {
  const unbeaten: Entry[] = [];
  const distinct: Entry[] = [];
  for (const entry of [...entries].sort((a, b) => a.timeHours - b.timeHours)) {
    if (distinct.some((earlier) => isSame(earlier, entry))) continue;
    distinct.push(entry);
    const isBeaten = unbeaten.some(
      (faster) => faster.timeHours < entry.timeHours - 0.1 && scoreSum(faster) > scoreSum(entry) + 1,
    );
    if (!isBeaten) unbeaten.push(entry);
  }
  return unbeaten;
}

/**
 * Index of the best compromise, the knee of the front: beyond it, more time gains little. In a chart of score against
 * time, it is the route farthest from the straight line between the fastest and the slowest. If it isn't worth its
 * extra time, the slowest route that is worth it is returned instead.
 */
export function findKneePoint(front: readonly ScoredRoute[]): number {
  const [fastest, slowest] = [front[0], front.at(-1)];
  if (!fastest || !slowest || front.length < 3) return 0;
  const totalHours = slowest.timeHours - fastest.timeHours;
  const totalGain = scoreSum(slowest) - scoreSum(fastest);
  if (totalHours === 0 && totalGain === 0) return 0;
  let knee = 0;
  let maxDistance = 0;
  for (const [i, entry] of front.entries()) {
    const extraHours = entry.timeHours - fastest.timeHours;
    const gain = scoreSum(entry) - scoreSum(fastest);
    const distance = Math.abs(totalHours * gain - totalGain * extraHours);
    if (i > 0 && i < front.length - 1 && distance > maxDistance) {
      knee = i;
      maxDistance = distance;
    }
  }
  const isWorthIt = (entry: ScoredRoute) => {
    const extraHours = entry.timeHours - fastest.timeHours;
    const gain = scoreSum(entry) - scoreSum(fastest);
    return (
      entry.timeHours <= fastest.timeHours * KNEE_MAX_TIME_RATIO &&
      (extraHours <= 0 || gain / extraHours >= KNEE_MIN_GAIN_PER_HOUR)
    );
  };
  return isWorthIt(front[knee] as ScoredRoute) ? knee : Math.max(0, front.findLastIndex(isWorthIt));
}

const toTenth = (value: number) => Math.round(value * 10) / 10;

/** Slows a route down so that it takes this long; null if it already takes that long. */
export function matchEtaRoute(route: RoutedRoute, targetHours: number): RoutedRoute | null {
  if (route.totalTimeHours >= targetHours || route.points.length < 2) return null;
  const { track, ...withoutTrack } = route;
  const speedFactor = route.totalTimeHours / targetHours;
  const slowed = route.points.map((point, i) => {
    if (liesStill(point, route.points[i + 1])) return point;
    const boatSpeed = Math.max(MOTORING_FLOOR_KTS, point.boatSpeed * speedFactor);
    return { ...point, boatSpeed, motoring: point.motoring || boatSpeed <= MOTORING_FLOOR_KTS };
  });
  // An estimate: it counts all legs as equally long.
  const hoursPerLeg = targetHours / (slowed.length - 1);
  const motored = slowed.slice(0, -1).filter(({ motoring }) => motoring).length * hoursPerLeg;
  return {
    ...withoutTrack,
    points: slowed,
    totalTimeHours: targetHours,
    avgSpeed: route.totalDistanceNm / targetHours,
    motoringHours: toTenth(motored),
    sailingHours: toTenth(targetHours - motored),
  };
}

/** Turns a result into one of the route variants. */
function entryOf(
  { optimizedRoute: route, directRoute, waypointIndices }: IsochroneResult,
  weights: ObjectiveWeights,
): ParetoEntry {
  return {
    route,
    waypointIndices,
    weights,
    timeHours: route.totalTimeHours,
    safetyScore: route.safetyScore,
    comfortScore: route.comfortScore,
    isKneePoint: false,
    matchEtaRoute: matchEtaRoute(route, directRoute.totalTimeHours),
  };
}

/** Picks `count` of the weight sets, evenly spread from the fastest passage to the most comfortable one. */
export function weightSets(count = PARETO_WEIGHT_SETS.length): ObjectiveWeights[] {
  const last = PARETO_WEIGHT_SETS.length - 1;
  if (count > last) return [...PARETO_WEIGHT_SETS];
  return Array.from(
    { length: count },
    (_, i) => PARETO_WEIGHT_SETS[Math.round((i * last) / (count - 1))] as ObjectiveWeights,
  );
}

export interface ParetoOptions {
  /** Number of weight sets to search with; all by default. */
  count?: number;
  signal?: AbortSignal;
  onProgress?(done: number, total: number): void;
}

/**
 * Computes the variants of a route, which are trade-offs between time and comfort, and includes the route that is
 * already found. Null if cancelled.
 */
export async function computeParetoFront(
  task: PassageTask,
  weather: PassageWeather,
  base: IsochroneResult,
  { count, signal, onProgress }: ParetoOptions = {},
): Promise<{ paretoFront: ParetoEntry[]; kneeIndex: number } | null> {
  const ownWeights = OBJECTIVE_WEIGHTS[task.config.objective];
  // The base route was already searched with the objective's own weights.
  const sets = weightSets(count).filter(
    ({ progress, safety }) => progress !== ownWeights.progress || safety !== ownWeights.safety,
  );
  let done = 0;
  const runs = sets.map(async (weights) => {
    const result = await findPassage({ ...task, weights }, weather, { signal }).catch(() => null);
    onProgress?.(++done, sets.length);
    return result && !result.isPartialRoute && result.optimizedRoute.points.length > 1
      ? [entryOf(result, weights)]
      : [];
  });
  const variants = (await Promise.all(runs)).flat();
  if (signal?.aborted) return null;
  const baseEntry = entryOf(base, ownWeights);
  const front = paretoFilter([baseEntry, ...variants]);
  const kneeIndex = findKneePoint(front);
  return { paretoFront: front.map((entry, i) => ({ ...entry, isKneePoint: i === kneeIndex })), kneeIndex };
}
