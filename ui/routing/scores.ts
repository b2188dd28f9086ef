import { comfortInWind, windWithGusts } from '../weather/comfort';
import { type CrossSeaRisk, crossSeaOf } from '../weather/crossSea';
import { USUAL_GUST_RATIO } from '../weather/grib/decode/gribFile';
import { GALE_KN, type WaveState, type Wind } from '../weather/passage/weatherGrid';
import { deepWaterWavelength, hullResonance, REFERENCE_HULL_M } from './polar/waveDerating';
import { cappedSafety } from './verdicts';

/** What the router optimises a passage for. */
export type RoutingObjective = 'fastest' | 'safest' | 'comfortable' | 'balanced' | 'leastFuel';

/** Weights of the scores from which a route's rating is computed, 0 to 1. */
export interface ObjectiveWeights {
  progress: number;
  safety: number;
  comfort: number;
  fuel?: number;
}

export const OBJECTIVE_WEIGHTS: Readonly<Record<RoutingObjective, ObjectiveWeights>> = {
  fastest: { progress: 0.85, safety: 0.1, comfort: 0.05 },
  safest: { progress: 0.4, safety: 0.45, comfort: 0.15 },
  comfortable: { progress: 0.4, safety: 0.15, comfort: 0.45 },
  balanced: { progress: 0.5, safety: 0.25, comfort: 0.25 },
  leastFuel: { progress: 0.35, safety: 0.1, comfort: 0.05, fuel: 0.5 },
};

export type ScoredWind = Pick<Wind, 'speed' | 'gust'>;
export type ScoredWaves = WaveState;

/** Risk from swell and wind sea that cross each other. */
export function crossSeaClass(waves: Partial<WaveState>): CrossSeaRisk {
  return crossSeaOf(waves).risk;
}

/** Penalty for waves about as long as the boat, which make it pitch most. */
function resonancePenalty({ height, period = 0 }: ScoredWaves, fromHeightM: number, points: number): number {
  const hulls = deepWaterWavelength(period) / REFERENCE_HULL_M;
  return height > fromHeightM && hulls > 0.8 && hulls < 2 ? Math.round(points * hullResonance(period)) : 0;
}

const crossSeaPenalty = {
  safety: { none: 0, moderate: 4, high: 8 },
  comfort: { none: 0, moderate: 5, high: 12 },
};

/** The gusts, estimated from the wind if unknown. A view must say so beside a score that contains the estimate. */
export const gustOrEstimate = ({ speed, gust }: ScoredWind) => gust ?? USUAL_GUST_RATIO * speed;

/** Safety in these conditions, from 0 (dangerous) to 100 (safe). */
export function safetyScore(wind: ScoredWind, waves: ScoredWaves): number {
  const { height, period = 0 } = waves;
  const gust = gustOrEstimate(wind);
  let score = 100;
  if (wind.speed > 20) score -= Math.min(40, (wind.speed - 20) * 2.5);
  if (gust > 30) score -= Math.min(20, (gust - 30) * 2);
  if (height > 1.5) score -= Math.min(30, (height - 1.5) * 12);
  if (period > 0 && period < 5 && height > 1) score -= 10;
  score -= crossSeaPenalty.safety[crossSeaClass(waves)];
  score -= resonancePenalty(waves, 1.5, 5);
  return Math.max(0, Math.round(score));
}

/** Comfort in these conditions, from 0 to 100. A long low swell makes up for some wind. */
export function comfortScore(wind: ScoredWind, waves: ScoredWaves): number {
  const { height, period = 0, swellHeight = 0, swellPeriod = 0 } = waves;
  let score = 100;
  if (wind.speed < 6) score -= 15;
  else if (wind.speed > 25) score -= Math.min(40, (wind.speed - 25) * 4);
  if (height > 1) score -= Math.min(35, (height - 1) * 10);
  const steepness = height / Math.max(1, period);
  if (period > 0 && height > 0.5 && steepness > 0.2) score -= Math.min(20, steepness * 50);
  score -= crossSeaPenalty.comfort[crossSeaClass(waves)];
  score -= resonancePenalty(waves, 1, 8);
  if (swellPeriod >= 12 && swellHeight > 0 && swellHeight < 2) score += 5;
  return Math.max(0, Math.min(100, Math.round(score)));
}

/** Progress towards the goal, 0 to 100. */
export function progressScore(sailedNm: number, toGoalNm: number, totalNm: number): number {
  if (totalNm <= 0) return 0;
  const score = Math.round((1 - toGoalNm / totalNm) * 100 + sailedNm * 0.01);
  return Math.min(100, Math.max(0, score));
}

/** Score for saving fuel, 0 to 100: high in wind in which the boat can sail without engine. */
export function fuelSavingScore(wind: ScoredWind, boatSpeedKn: number): number {
  if (wind.speed < 6) return 0;
  if (wind.speed < 8) return 30;
  return 100 - (wind.speed > 30 ? 20 : 0) - (boatSpeedKn < 3 ? 30 : 0);
}

/** A place on a route, with its weather and the distances from which its progress is computed. */
export interface NodeToScore {
  cumulativeDistanceNm: number;
  distanceToGoalNm: number;
  totalDistanceNm: number;
  wind: ScoredWind;
  waves: ScoredWaves;
  boatSpeed?: number;
}

/**
 * Rates a node by the sum of its weighted scores for progress, safety, comfort and fuel. Where the other scores are
 * poor, progress counts less.
 */
export function weightedNodeScore(weights: ObjectiveWeights, node: NodeToScore): number {
  const { wind, waves, boatSpeed = 0 } = node;
  const progress = progressScore(node.cumulativeDistanceNm, node.distanceToGoalNm, node.totalDistanceNm);
  const safety = safetyScore(wind, waves);
  const comfort = comfortScore(wind, waves);
  // Each factor is 1 for a score of 100, and falls with the score.
  const damping =
    (0.5 + safety / 200) ** (2 * weights.safety) * (0.5 + comfort / 200) ** (2 * weights.comfort);
  const score = progress * damping * weights.progress + safety * weights.safety + comfort * weights.comfort;
  if (!weights.fuel) return score;
  const fuel = fuelSavingScore(wind, boatSpeed);
  return score * (0.5 + fuel / 200) ** (2 * weights.fuel) + fuel * weights.fuel;
}

export function objectiveNodeScore(objective: RoutingObjective, node: NodeToScore): number {
  return weightedNodeScore(OBJECTIVE_WEIGHTS[objective], node);
}

/**
 * Flat water, used in place of unknown waves, so that a score depends on the wind alone. A view must say so beside such
 * a score.
 */
export const NO_SEA: ScoredWaves = { height: 0 };

/** Comfort of a route: the mean score of its hours. */
export function routeComfortScore(
  winds: readonly ScoredWind[],
  waves: readonly (ScoredWaves | null)[],
): number {
  if (winds.length === 0) return 100;
  const sum = winds.reduce((total, wind, i) => total + comfortScore(wind, waves[i] ?? NO_SEA), 0);
  return Math.round(sum / winds.length);
}

/** The comfort score to show: the mean would hide a gale on a long passage. Routes are compared by the mean. */
export function shownComfort(route: { comfortScore: number; maxWind: number; maxGust: number }): number {
  const strongest = { speed: route.maxWind, gust: route.maxGust };
  const isGale = windWithGusts(strongest) >= GALE_KN;
  return isGale ? Math.min(route.comfortScore, comfortInWind(strongest)) : route.comfortScore;
}

/** Safety of a route: the score at the tenth percentile of its hours, or less if the worst hour exceeds a verdict's limits. */
export function routeSafetyScore(
  winds: readonly ScoredWind[],
  waves: readonly (ScoredWaves | null)[],
): number {
  const scores = winds.map((wind, i) => safetyScore(wind, waves[i] ?? NO_SEA)).sort((a, b) => a - b);
  const maxWindKn = Math.max(0, ...winds.map(({ speed }) => speed));
  const maxWaveM = Math.max(0, ...waves.map((sea) => sea?.height ?? 0));
  return cappedSafety(scores[Math.floor(scores.length * 0.1)] ?? 100, maxWindKn, maxWaveM, scores[0]);
}
