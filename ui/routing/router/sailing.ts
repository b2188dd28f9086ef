import { RAD } from '../../../common/angles';
import type { WaveState, WeatherLookUps, Wind } from '../../weather/passage/weatherGrid';
import { ENGINE_KTS, type SafetyLimits } from '../isochroneConfig';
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
  const { height, period = 0, peakPeriod = period, direction = headingDeg + UNKNOWN_WAVE_ANGLE_DEG } = waves;
  const relativeDir = angleDiff(headingDeg, direction);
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

/** Speed over the ground along a course, in knots. */
export function speedAlong({ speed }: Motion, courseDeg: number, current: CurrentSample): number {
  const [north, east] = [Math.cos(courseDeg * RAD), Math.sin(courseDeg * RAD)];
  const northKn = speed * north + current.speed * Math.cos(current.direction * RAD);
  const eastKn = speed * east + current.speed * Math.sin(current.direction * RAD);
  return northKn * north + eastKn * east;
}

/** Computes the motion of a boat in wind and waves, and the cost by which the search compares routes. */
export interface SailingBoat {
  /** Writes into `motion` how the boat moves through the water on a heading, by sail or by engine. */
  steer(motion: Motion, headingDeg: number, conditions: Conditions): void;
  /** Like `steer`, but along a course, tacking where that is faster. */
  follow(motion: Motion, courseDeg: number, conditions: Conditions): void;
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

  function move(motion: Motion, sailed: number, { wind }: Conditions) {
    // The engine is never faster than that, and its speed takes a while to look up.
    const engine = sailed < ENGINE_KTS ? speeds.underEngine(motion.twa, wind.speed) : 0;
    motion.motoring = sailed < engine;
    motion.speed = Math.max(engine, sailed);
  }

  return {
    steer(motion, headingDeg, conditions) {
      motion.twa = angleDiff(headingDeg, conditions.wind.direction);
      const speed =
        speeds.sailing(motion.twa, conditions.wind.speed) *
        speedFactorInWaves(polar, conditions.waves, headingDeg);
      move(motion, speed, conditions);
    },
    follow(motion, courseDeg, conditions) {
      this.steer(motion, courseDeg, conditions);
      const madeGoodKn =
        speeds.madeGoodSailing(motion.twa, conditions.wind.speed) *
        speedFactorInWaves(polar, conditions.waves, courseDeg);
      if (madeGoodKn <= motion.speed) return;
      move(motion, madeGoodKn, conditions);
      const { upwind, downwind } = speeds.bestAngles(conditions.wind.speed);
      motion.twa = Math.min(downwind, Math.max(upwind, motion.twa));
    },
    costPerHour({ safety, comfort }, motoring) {
      const penalty =
        weights.safety * (1 - safety / 100) +
        weights.comfort * (1 - Math.min(100, comfort) / 100) +
        (motoring ? (weights.fuel ?? 0) : 0);
      return 1 + penalty / weights.progress;
    },
    madeGood: ({ wind }, courseDeg) => speeds.madeGood(angleDiff(courseDeg, wind.direction), wind.speed),
    maxMadeGood({ wind, waves, current }, courseDeg) {
      const angle = angleDiff(courseDeg, wind.direction);
      const madeGoodKn = Math.max(
        speeds.underEngine(angle, wind.speed),
        speeds.madeGood(angle, wind.speed) * speedFactorInWaves(polar, waves, courseDeg),
      );
      return madeGoodKn + current.speed * Math.cos((current.direction - courseDeg) * RAD);
    },
    bestAngles: speeds.bestAngles,
    maxSpeedKn: speeds.maxSpeedKn,
  };
}
