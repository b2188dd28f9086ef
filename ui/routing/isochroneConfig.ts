import type { ObjectiveWeights, RoutingObjective } from './scores';

export interface SafetyLimits {
  maxWindKts: number;
  maxWaveM: number;
  maxGustKts: number;
}

/** The settings of one routing run. */
export interface IsochroneConfig {
  objective: RoutingObjective;
  departureTime: Date;
  /** Planned, and made where the wind is unknown. */
  speedKn: number;
  /** From one front to the next. */
  timeStepMinutes: number;
  /** Headings tried from each place of a front. */
  maxBearingCount: number;
  maxSteps: number;
  /** A route whose ends lie closer together is a round trip: it is routed from waypoint to waypoint. */
  arrivalThresholdNm: number;
  /** Beyond any of these no boat is sent. */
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

/** Whoever makes good less under sail, in flat water, starts the engine. */
export const MOTORING_FLOOR_KTS = 2.5;
/** In less wind nobody sails, whatever a polar says that begins with more. */
export const LEAST_SAILING_WIND_KTS = 6;
/** Under engine in light wind. Against more than that it only keeps her at `MOTORING_FLOOR_KTS`. */
export const ENGINE_KTS = 4.5;

/** From the fastest passage to the most comfortable one. */
export const PARETO_WEIGHT_SETS: readonly ObjectiveWeights[] = [
  { progress: 0.9, safety: 0.05, comfort: 0.05 },
  { progress: 0.8, safety: 0.12, comfort: 0.08 },
  { progress: 0.7, safety: 0.18, comfort: 0.12 },
  { progress: 0.6, safety: 0.25, comfort: 0.15 },
  { progress: 0.5, safety: 0.25, comfort: 0.25 },
  { progress: 0.4, safety: 0.3, comfort: 0.3 },
  { progress: 0.25, safety: 0.35, comfort: 0.4 },
];

/** A recommended route may take so many times longer than the fastest one. */
export const KNEE_MAX_TIME_RATIO = 1.4;
/** It must gain so many points of safety and comfort for each hour more. */
export const KNEE_MIN_GAIN_PER_HOUR = 0.5;
