import { RAD } from '../../../common/angles';
import type { WaveState, WeatherLookUps, Wind } from '../../weather/passage/weatherGrid';
import type { SafetyLimits } from '../isochroneConfig';
import { angleDiff } from '../polar/breakpoints';
import type { Polar } from '../polar/polar';
import { CALM_SEA_M, interpolateWaveDerating, waveSpeedFactorModel } from '../polar/waveDerating';
import {
  comfortScore,
  gustToCount,
  NO_SEA,
  type ObjectiveWeights,
  type ScoredWaves,
  type ScoredWind,
  safetyScore,
} from '../scores';
import { boatSpeeds } from './boatSpeeds';
import { type CurrentSample, currentAtNode, gridCurrents } from './currents';
import { heelAndLeeway } from './leeway';

/** Wind and sea at a place and time. */
export interface Conditions {
  wind: Wind;
  /** Null where nobody tells the sea: speed, limits and scores then know the wind alone. */
  waves: WaveState | null;
  current: CurrentSample;
  safety: number;
  comfort: number;
}

/** Null where the wind is unknown. */
export type LookAround = (lat: number, lng: number, timeMs: number) => Conditions | null;

export function conditionsIn(grid: WeatherLookUps): LookAround {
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

/** No boat goes out in this, whatever the sailor allows. */
const NODE_MAX_WAVE_M = 6;
const NODE_MAX_WIND_KTS = 70;

export function isTooRough(
  { wind, waves }: { wind: ScoredWind; waves: ScoredWaves | null },
  limits: SafetyLimits,
): boolean {
  const waveM = waves?.height ?? 0;
  return (
    wind.speed > limits.maxWindKts ||
    gustToCount(wind) > limits.maxGustKts ||
    waveM > limits.maxWaveM ||
    waveM >= NODE_MAX_WAVE_M ||
    wind.speed >= NODE_MAX_WIND_KTS
  );
}

/** Number of observed speeds from which a boat's own table of losses in waves is better than the model. */
const OWN_TABLE_FROM = 20;

/** Waves from nobody knows where are taken to come from abeam. */
const UNKNOWN_SIDE_DEG = 90;

/** The share of the polar speed kept on a heading in this sea. */
export function wavesKeep(polar: Polar, waves: WaveState | null, headingDeg: number): number {
  if (!waves || waves.height < CALM_SEA_M) return 1;
  const { height, period = 0, peakPeriod = period, direction = headingDeg + UNKNOWN_SIDE_DEG } = waves;
  const relativeDir = angleDiff(headingDeg, direction);
  const own = polar.waveDerating;
  return own && own.totalObservations >= OWN_TABLE_FROM
    ? interpolateWaveDerating(own, { hs: height, tp: peakPeriod, relativeDir })
    : waveSpeedFactorModel(height, period, relativeDir);
}

/** How a boat moves on one heading. A reused object: read it before the next heading. */
export interface Motion {
  /** Knots through the water. */
  speed: number;
  /** Knots over the ground. */
  northKn: number;
  eastKn: number;
  twa: number;
  motoring: boolean;
}

export interface SailingBoat {
  /** One heading, by sail or by engine, with leeway and current. */
  steer(motion: Motion, headingDeg: number, at: Conditions): void;
  /** Along a line, beating where that is faster. */
  follow(motion: Motion, courseDeg: number, at: Conditions): void;
  /** How much an hour in these conditions counts; an hour in fair weather under sail counts 1. */
  hourCounts(at: Conditions, motoring: boolean): number;
  /** Miles in an hour in a direction, without the sea's part: for comparing places. */
  madeGood(at: Conditions, courseDeg: number): number;
  /** Miles over the ground in an hour in a direction, when everything is done right. */
  mostMadeGood(at: Conditions, courseDeg: number): number;
  bestAngles(tws: number): { upwind: number; downwind: number };
  fastest: number;
}

export function sailingBoat(polar: Polar, keelDepth: number, weights: ObjectiveWeights): SailingBoat {
  const speeds = boatSpeeds(polar);

  function move(motion: Motion, sailed: number, headingDeg: number, { wind, current }: Conditions) {
    const engine = speeds.underEngine(motion.twa, wind.speed);
    motion.motoring = sailed < engine;
    motion.speed = Math.max(engine, sailed);
    motion.northKn = motion.speed * Math.cos(headingDeg * RAD);
    motion.eastKn = motion.speed * Math.sin(headingDeg * RAD);
    if (!motion.motoring && wind.speed > 20) {
      const { leewayDeg } = heelAndLeeway(motion.twa, wind.speed, motion.speed, { keelDepth });
      if (leewayDeg > 0.1) {
        const onStarboard = Math.sin((wind.direction - headingDeg) * RAD) >= 0;
        const slip = motion.speed * Math.sin(leewayDeg * RAD);
        const towards = (headingDeg + (onStarboard ? -90 : 90)) * RAD;
        motion.northKn += slip * Math.cos(towards);
        motion.eastKn += slip * Math.sin(towards);
      }
    }
    if (current.speed > 0) {
      motion.northKn += current.speed * Math.cos(current.direction * RAD);
      motion.eastKn += current.speed * Math.sin(current.direction * RAD);
    }
  }

  return {
    steer(motion, headingDeg, at) {
      motion.twa = angleDiff(headingDeg, at.wind.direction);
      const speed = speeds.sailing(motion.twa, at.wind.speed) * wavesKeep(polar, at.waves, headingDeg);
      move(motion, speed, headingDeg, at);
    },
    follow(motion, courseDeg, at) {
      this.steer(motion, courseDeg, at);
      const made = speeds.madeGoodSailing(motion.twa, at.wind.speed) * wavesKeep(polar, at.waves, courseDeg);
      if (made <= motion.speed) return;
      move(motion, made, courseDeg, at);
      const { upwind, downwind } = speeds.bestAngles(at.wind.speed);
      motion.twa = Math.min(downwind, Math.max(upwind, motion.twa));
    },
    hourCounts({ safety, comfort }, motoring) {
      const worse =
        weights.safety * (1 - safety / 100) +
        weights.comfort * (1 - Math.min(100, comfort) / 100) +
        (motoring ? (weights.fuel ?? 0) : 0);
      return 1 + worse / weights.progress;
    },
    madeGood: ({ wind }, courseDeg) => speeds.madeGood(angleDiff(courseDeg, wind.direction), wind.speed),
    mostMadeGood({ wind, waves, current }, courseDeg) {
      const angle = angleDiff(courseDeg, wind.direction);
      const made = Math.max(
        speeds.underEngine(angle, wind.speed),
        speeds.madeGood(angle, wind.speed) * wavesKeep(polar, waves, courseDeg),
      );
      return made + current.speed * Math.cos((current.direction - courseDeg) * RAD);
    },
    bestAngles: speeds.bestAngles,
    fastest: speeds.fastest,
  };
}
