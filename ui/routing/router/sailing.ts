import { RAD } from '../../../common/angles';
import type { WaveState, WeatherLookUps, Wind } from '../../weather/passage/weatherGrid';
import { ENGINE_KTS, MOTORING_FLOOR_KTS, type SafetyLimits } from '../isochroneConfig';
import type { RoutedRoute } from '../isochroneResult';
import { angleDiff } from '../polar/breakpoints';
import type { Polar } from '../polar/polar';
import { CALM_SEA_M, interpolateWaveDerating, waveSpeedFactorModel } from '../polar/waveDerating';
import {
  comfortScore,
  gustOrEstimate,
  NO_SEA,
  type ObjectiveWeights,
  type ScoredWaves,
  type ScoredWind,
  safetyScore,
} from '../scores';
import { boatSpeeds } from './boatSpeeds';
import { type CurrentSample, currentAtNode, gridCurrents } from './currents';

/** Wind, sea and current at a place and time, with their scores. */
export interface Conditions {
  wind: Wind;
  /** Null where the waves are unknown: speed, limits and scores then depend on the wind alone. */
  waves: WaveState | null;
  current: CurrentSample;
  safety: number;
  comfort: number;
}

/** Returns null where the wind is unknown. */
export type ConditionsLookup = (lat: number, lng: number, timeMs: number) => Conditions | null;

/** Returns a function that looks up the conditions in a weather grid. */
export function conditionsIn(grid: WeatherLookUps): ConditionsLookup {
  const currents = gridCurrents(grid);
  return (lat, lng, timeMs) => {
    const wind = grid.getWindAt(lat, lng, timeMs);
    if (!wind) return null;
    const waves = grid.getWavesAt(lat, lng, timeMs);
    return {
      wind,
      waves,
      current: currentAtNode(currents, lat, lng, timeMs),
      safety: safetyScore(wind, waves ?? NO_SEA),
      comfort: comfortScore(wind, waves ?? NO_SEA),
    };
  };
}

/** Absolute limits: no route leads through weather beyond these, even if the sailor's own limits are higher. */
const NODE_MAX_WAVE_M = 6;
const NODE_MAX_WIND_KTS = 70;

/** Whether wind, gusts or waves exceed the sailor's or the absolute limits. */
export function isTooRough(
  { wind, waves }: { wind: ScoredWind; waves: ScoredWaves | null },
  limits: SafetyLimits,
): boolean {
  const waveM = waves?.height ?? 0;
  return (
    wind.speed > limits.maxWindKts ||
    gustOrEstimate(wind) > limits.maxGustKts ||
    waveM > limits.maxWaveM ||
    waveM >= NODE_MAX_WAVE_M ||
    wind.speed >= NODE_MAX_WIND_KTS
  );
}

/** Whether a route leads through weather beyond the limits. Gusts are estimated if none are known. */
export const isBeyondLimits = (
  { maxWind: speed, maxGust, maxWave: height }: Pick<RoutedRoute, 'maxWind' | 'maxGust' | 'maxWave'>,
  limits: SafetyLimits,
): boolean => isTooRough({ wind: { speed, gust: maxGust || null }, waves: { height } }, limits);

/** From this number of observations on, a boat's own table of speed losses in waves replaces the model. */
const OWN_TABLE_MIN_OBSERVATIONS = 20;

/** Waves of unknown direction are assumed to come from abeam. */
const UNKNOWN_WAVE_ANGLE_DEG = 90;

/** Factor from 0 to 1 by which this sea reduces the polar speed on a heading. */
export function speedFactorInWaves(polar: Polar, waves: WaveState | null, headingDeg: number): number {
  if (!waves || waves.height < CALM_SEA_M) return 1;
  const { height, period = 0, peakPeriod = period, direction } = waves;
  const relativeDir = direction === undefined ? UNKNOWN_WAVE_ANGLE_DEG : angleDiff(headingDeg, direction);
  const ownTable = polar.waveDerating;
  return ownTable && ownTable.totalObservations >= OWN_TABLE_MIN_OBSERVATIONS
    ? interpolateWaveDerating(ownTable, { hs: height, tp: peakPeriod, relativeDir })
    : waveSpeedFactorModel(height, period, relativeDir);
}

/** How a boat moves on one heading. The object is reused: read it before the next call. */
export interface Motion {
  /** Knots through the water. */
  speed: number;
  twa: number;
  motoring: boolean;
}

/** Share of the computed velocity made good that is left after the tacks. */
const TACKING_EFFICIENCY = 0.85;

/**
 * How a boat gets on through the water in a direction at that angle to the wind: straight, by tacking or gybing, or by engine,
 * whichever is fastest. `speed` is made good in that direction, `boatSpeed` her own.
 */
export function directRouteSpeed(polar: Polar, twa: number, tws: number, waveFactor = 1) {
  const speeds = boatSpeeds(polar);
  const { upwind, downwind } = speeds.bestAngles(tws);
  const tackingTwa = Math.min(downwind, Math.max(upwind, twa));
  const straight = waveFactor * speeds.sailing(twa, tws);
  const tacking = tackingTwa === twa ? 0 : waveFactor * TACKING_EFFICIENCY * speeds.madeGoodSailing(twa, tws);
  const sailed = Math.max(straight, tacking);
  const engine = sailed < ENGINE_KTS ? speeds.underEngine(tws) : 0;
  if (engine > sailed) return { speed: engine, boatSpeed: engine, effectiveTwa: twa, motoring: true };
  if (straight >= tacking)
    return { speed: straight, boatSpeed: straight, effectiveTwa: twa, motoring: false };
  const boatSpeed = waveFactor * speeds.sailing(tackingTwa, tws);
  return { speed: tacking, boatSpeed, effectiveTwa: tackingTwa, motoring: false };
}

/** How a boat keeps to a course. */
export interface Progress extends Motion {
  /** Over the ground, along the course. Not above 0 if the current is too strong. */
  overGroundKn: number;
  /** Of a boat that tacks, the mean of both tacks. */
  headingDeg: number;
}

/** Weaker currents across the way don't change the heading. */
const MIN_ACROSS_KN = 0.05;
/** A heading so close to the right one is good enough. */
const HEADING_ERROR_DEG = 0.5;
const HEADING_STEP_DEG = 3;

/**
 * Knots along a course to which the engine helps a boat, with as much power as that takes, where a current leaves her less under
 * sail. So a little more wind never costs hours.
 */
const motoredKn = (fullPowerKn: number, alongKn: number): number =>
  Math.min(fullPowerKn, Math.max(MOTORING_FLOOR_KTS, alongKn));

/**
 * Speed over the ground along a course. The boat steers the heading whose drift keeps her on it, and sails as fast as the wind
 * allows on that heading. All ways are told by this: those that are drawn, and those that are found.
 */
export function progressAlong(
  polar: Polar,
  courseDeg: number,
  { wind, waves, current }: Pick<Conditions, 'wind' | 'waves' | 'current'>,
): Progress {
  const setRad = (current.direction - courseDeg) * RAD;
  const along = current.speed * Math.cos(setRad);
  const across = Math.abs(current.speed * Math.sin(setRad));
  const side = Math.sin(setRad) > 0 ? -1 : 1;
  const towards = (headingDeg: number) =>
    directRouteSpeed(
      polar,
      angleDiff(headingDeg, wind.direction),
      wind.speed,
      speedFactorInWaves(polar, waves, headingDeg),
    );

  let headedUp = 0;
  let sailed = towards(courseDeg);
  if (across > MIN_ACROSS_KN) {
    // The nearer the heading is to the course, the faster she is. So the first one that holds her on the course is the best.
    const needed = () => Math.asin(Math.min(1, across / sailed.speed)) / RAD;
    while (needed() > headedUp + HEADING_ERROR_DEG && headedUp < 90) {
      headedUp = Math.min(needed(), headedUp + HEADING_STEP_DEG);
      sailed = towards(courseDeg + side * headedUp);
    }
  }
  const sailedKn =
    across < sailed.speed ? Math.sqrt(sailed.speed ** 2 - across ** 2) + along : Number.NEGATIVE_INFINITY;
  const fullPowerKn = across < ENGINE_KTS ? Math.sqrt(ENGINE_KTS ** 2 - across ** 2) + along : 0;
  const engineKn = motoredKn(fullPowerKn, along);
  if (sailedKn >= engineKn) {
    const { boatSpeed: speed, effectiveTwa: twa, motoring } = sailed;
    return { overGroundKn: sailedKn, speed, twa, motoring, headingDeg: courseDeg + side * headedUp };
  }
  const speed = Math.min(ENGINE_KTS, Math.hypot(across, engineKn - along));
  const headingDeg = courseDeg + (side * Math.asin(Math.min(1, across / speed))) / RAD;
  const twa = angleDiff(headingDeg, wind.direction);
  return { overGroundKn: engineKn, speed, twa, motoring: true, headingDeg };
}

/** Speed over the ground below which the current counts as stronger than the boat. */
export const MIN_WAY_KN = 0.5;

/** Whether a boat that makes these knots through the water can't turn back against a current, not even under engine. */
export const isStrongerThanBoat = (currentKn: number, boatKn: number): boolean =>
  currentKn > Math.max(boatKn, ENGINE_KTS) - MIN_WAY_KN;

/** Computes the motion of a boat in wind and waves, and the cost by which the search compares routes. */
export interface SailingBoat {
  /** Writes into `motion` how the boat moves through the water on a heading, by sail or by engine. */
  steer(motion: Motion, headingDeg: number, conditions: Conditions): void;
  /** How the boat keeps to a course: see `progressAlong`. */
  follow(courseDeg: number, conditions: Conditions): Progress;
  /** Weight of an hour in these conditions; 1 for an hour in fair weather under sail. */
  costPerHour(conditions: Conditions, motoring: boolean): number;
  /** Velocity made good in a direction, without the effect of waves and current: a fast estimate to compare places. */
  madeGood(conditions: Conditions, courseDeg: number): number;
  /** Velocity made good over the ground in a direction, at the best angles. */
  maxMadeGood(conditions: Conditions, courseDeg: number): number;
  bestAngles(tws: number): { upwind: number; downwind: number };
  maxSpeedKn: number;
}

/** A boat with this polar. The weights determine what an hour in bad conditions costs. */
export function sailingBoat(polar: Polar, weights: ObjectiveWeights): SailingBoat {
  const speeds = boatSpeeds(polar);
  return {
    steer(motion, headingDeg, { wind, waves }) {
      motion.twa = angleDiff(headingDeg, wind.direction);
      const sailed = speeds.sailing(motion.twa, wind.speed) * speedFactorInWaves(polar, waves, headingDeg);
      // The engine is never faster than that, and its speed takes a while to look up.
      const engine = sailed < ENGINE_KTS ? speeds.underEngine(wind.speed) : 0;
      motion.motoring = sailed < engine;
      motion.speed = Math.max(engine, sailed);
    },
    follow: (courseDeg, conditions) => progressAlong(polar, courseDeg, conditions),
    costPerHour({ safety, comfort }, motoring) {
      const penalty =
        weights.safety * (1 - safety / 100) +
        weights.comfort * (1 - comfort / 100) +
        (motoring ? (weights.fuel ?? 0) : 0);
      return 1 + penalty / weights.progress;
    },
    madeGood: ({ wind }, courseDeg) => speeds.madeGood(angleDiff(courseDeg, wind.direction), wind.speed),
    maxMadeGood({ wind, waves, current }, courseDeg) {
      const angle = angleDiff(courseDeg, wind.direction);
      const madeGoodKn = Math.max(
        speeds.underEngine(wind.speed),
        speeds.madeGood(angle, wind.speed) * speedFactorInWaves(polar, waves, courseDeg),
      );
      const along = current.speed * Math.cos((current.direction - courseDeg) * RAD);
      return Math.max(madeGoodKn + along, motoredKn(ENGINE_KTS + along, along));
    },
    bestAngles: speeds.bestAngles,
    maxSpeedKn: speeds.maxSpeedKn,
  };
}
