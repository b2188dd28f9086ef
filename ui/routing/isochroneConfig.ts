import type { ObjectiveWeights, RoutingObjective } from './scores';

/** The strongest wind and the highest waves that routes may lead through, set by the sailor. */
export interface SafetyLimits {
  maxWindKts: number;
  maxWaveM: number;
  maxGustKts: number;
}

/** The settings of one routing run. */
export interface IsochroneConfig {
  objective: RoutingObjective;
  departureTime: Date;
  /** Planned speed; used where the wind is unknown. */
  speedKn: number;
  /** Duration of a search step, and so the time between two isochrones. Long passages have longer steps. */
  timeStepMinutes: number;
  /** Number of headings, evenly round the compass, that the fine search tries from each node. */
  maxBearingCount: number;
  /** Maximum number of search steps. A passage that would need more is searched in longer steps. */
  maxSteps: number;
  /** A route whose ends are less than this apart is a round trip: it is routed from waypoint to waypoint. */
  arrivalThresholdNm: number;
  /** No computed route leads through weather beyond these. */
  safetyLimits: SafetyLimits;
}

const DEFAULT_LIMITS: SafetyLimits = { maxWindKts: 35, maxWaveM: 4, maxGustKts: 45 };

export function defaultIsochroneConfig(now = Date.now()): IsochroneConfig {
  return {
    objective: 'balanced',
    departureTime: new Date(now),
    speedKn: 6,
    timeStepMinutes: 60,
    maxBearingCount: 48,
    maxSteps: 384,
    arrivalThresholdNm: 5,
    safetyLimits: DEFAULT_LIMITS,
  };
}

/** Lowest speed of a boat under way: where she would sail more slowly, she motors. */
export const MOTORING_FLOOR_KTS = 2.5;
/** In lighter wind the boat motors, whatever speed the polar gives. */
export const MIN_SAILING_WIND_KTS = 6;
/** Speed under engine. Where the boat beats well, only `MOTORING_FLOOR_KTS` are assumed, so that she sails. */
export const ENGINE_KTS = 4.5;
/**
 * Knots made good dead to windward under sail: from the first on the assumed speed under engine falls, until at the second it is
 * `MOTORING_FLOOR_KTS`.
 */
export const BEATS_WELL_KTS = [2, 2.8] as const;

/** Weights for the route variants, from the fastest passage to the most comfortable one. */
export const PARETO_WEIGHT_SETS: readonly ObjectiveWeights[] = [
  { progress: 0.9, safety: 0.05, comfort: 0.05 },
  { progress: 0.8, safety: 0.12, comfort: 0.08 },
  { progress: 0.7, safety: 0.18, comfort: 0.12 },
  { progress: 0.6, safety: 0.25, comfort: 0.15 },
  { progress: 0.5, safety: 0.25, comfort: 0.25 },
  { progress: 0.4, safety: 0.3, comfort: 0.3 },
  { progress: 0.25, safety: 0.35, comfort: 0.4 },
];

/** Maximum duration of the recommended route variant, as a multiple of the fastest one's. */
export const KNEE_MAX_TIME_RATIO = 1.4;
/** Points of safety and comfort that the recommended route variant must gain for each additional hour. */
export const KNEE_MIN_GAIN_PER_HOUR = 0.5;
