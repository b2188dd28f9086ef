import { RAD } from '../../../common/angles';
import {
  haversineNm,
  initialBearingDeg,
  type LatLng,
  pathLengthNm,
  placeOnLeg,
} from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { StreamTable } from '../../ocean/streams/streamField';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import { MIN_SAILING_WIND_KTS, MOTORING_FLOOR_KTS } from '../isochroneConfig';
import type { RoutedRoute } from '../isochroneResult';
import { angleDiff } from '../polar/breakpoints';
import { type Polar, polarSpeed, projectedSpeedOnCourse } from '../polar/polar';
import { boatSpeeds } from './boatSpeeds';
import { routeFigures, type SailedPoint } from './routeFigures';
import { type Conditions, conditionsIn, speedFactorInWaves } from './sailing';
import { conditionsInStream, streamsWithin } from './tidalStreams';

/** Share of the computed velocity made good that is left after the tacks. */
const TACKING_EFFICIENCY = 0.85;

/** Speed along a fixed course, whatever the wind: direct, tacking, or by engine. */
export function directRouteSpeed(polar: Polar, twa: number, tws: number) {
  const engine = boatSpeeds(polar).underEngine(twa, tws);
  if (tws < MIN_SAILING_WIND_KTS) return { speed: engine, effectiveTwa: twa, motoring: true };
  const speed = polarSpeed(polar, twa, tws);
  if (speed >= MOTORING_FLOOR_KTS) return { speed, effectiveTwa: twa, motoring: false };
  let best = { gain: 0, angle: twa };
  for (let angle = 30; angle <= 80; angle += 5) {
    const gain = polarSpeed(polar, angle, tws) * Math.cos(angle * RAD);
    if (gain > best.gain) best = { gain, angle };
  }
  const tacking = best.gain > 0 ? TACKING_EFFICIENCY * best.gain : speed;
  const motoring = tacking < engine;
  return { speed: Math.max(engine, tacking), effectiveTwa: motoring ? twa : best.angle, motoring };
}

/** Maximum length of a `Sample`. */
const SAMPLE_NM = 20;
/** Number of pieces in which a sample is computed near a tidal stream. */
const PIECES = 10;
/** Minimum speed over the ground, so that a foul current doesn't make the passage endless. */
const MIN_KN = 0.5;

/** A passage along a fixed path (`way`), whatever the weather. */
export interface FixedPassage {
  way: readonly LatLng[];
  departure: number;
  /** Null: the boat makes `speedKn` everywhere. */
  polar: Polar | null;
  /** Planned speed over the ground; also used where the wind is unknown. */
  speedKn: number;
  weather: WeatherLookUps;
  streams?: StreamTable | null;
}

/**
 * A part of the leg from `from` to `to`, sailed in the conditions at its beginning. It begins at the fraction
 * `startPart` of the leg, and `part` is its share of the leg.
 */
interface Sample {
  from: LatLng;
  to: LatLng;
  startPart: number;
  part: number;
  time: number;
}

/** Sails a sample with a polar. Returns its duration and the speed, wind angle and state of the engine. */
function sailSample(
  { from, to, startPart, part, time }: Sample,
  conditions: Conditions,
  polar: Polar,
  streams: StreamTable | null,
) {
  const { lat, lng } = placeOnLeg(from, to, startPart);
  const course = initialBearingDeg(lat, lng, to.lat, to.lng);
  const inFlatWater = directRouteSpeed(
    polar,
    angleDiff(course, conditions.wind.direction),
    conditions.wind.speed,
  );
  const waveFactor = inFlatWater.motoring ? 1 : speedFactorInWaves(polar, conditions.waves, course);
  const speedInWaves = inFlatWater.speed * waveFactor;
  const speed = Math.max(MOTORING_FLOOR_KTS, speedInWaves);
  const motoring = inFlatWater.motoring || speedInWaves < MOTORING_FLOOR_KTS;

  const nearbyStreams = streamsWithin(streams, { lat, lng }, SAMPLE_NM);
  const pieces = nearbyStreams ? PIECES : 1;
  const pieceNm = (haversineNm(from.lat, from.lng, to.lat, to.lng) * part) / pieces;
  let hours = 0;
  for (let piece = 0; piece < pieces; piece++) {
    const place = placeOnLeg(from, to, startPart + (piece / pieces) * part);
    const { current } = nearbyStreams
      ? conditionsInStream(conditions, nearbyStreams, place.lat, place.lng, time + hours * HOUR_MS)
      : conditions;
    const overGroundKn = projectedSpeedOnCourse(speed, course, course, current.speed, current.direction);
    hours += pieceNm / Math.max(MIN_KN, overGroundKn);
  }
  const waveSpeedFactor = motoring ? 1 : speedInWaves / inFlatWater.speed;
  return { hours, speed, twa: inFlatWater.effectiveTwa, motoring, waveSpeedFactor };
}

/**
 * Simulates the passage and returns its track, with a point at least every 20 miles. Waves and currents act on the
 * boat as they do in the search, so that the direct route can be compared with the optimised one.
 */
export function sailedAlong({
  way,
  departure,
  polar,
  speedKn,
  weather,
  streams,
}: FixedPassage): SailedPoint[] {
  const conditionsAt = conditionsIn(weather);
  const points: SailedPoint[] = [];
  let time = departure;
  for (const [i, to] of way.slice(1).entries()) {
    const from = way[i] as LatLng;
    const legNm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    const samples = Math.max(1, Math.ceil(legNm / SAMPLE_NM));
    const atPlannedSpeed = {
      hours: legNm / samples / speedKn,
      speed: speedKn,
      twa: 0,
      motoring: false,
      waveSpeedFactor: 1,
    };
    for (let n = 0; n < samples; n++) {
      const { lat, lng } = placeOnLeg(from, to, n / samples);
      const conditions = conditionsAt(lat, lng, time);
      const sample = { from, to, startPart: n / samples, part: 1 / samples, time };
      const sailed =
        conditions && polar ? sailSample(sample, conditions, polar, streams ?? null) : atPlannedSpeed;
      points.push({ lat, lng, time, conditions, ...sailed });
      time += sailed.hours * HOUR_MS;
    }
  }
  const { lat, lng } = way.at(-1) as LatLng;
  const { speed = 0, twa = 0, motoring = false, waveSpeedFactor = 1 } = points.at(-1) ?? {};
  const conditions = conditionsAt(lat, lng, time);
  return [...points, { lat, lng, time, conditions, hours: 0, speed, twa, motoring, waveSpeedFactor }];
}

/** The shortest way by water as a route: the reference that the optimised route is compared with. */
export const sampleDirectRoute = (sailing: FixedPassage): RoutedRoute =>
  routeFigures(sailedAlong(sailing), pathLengthNm(sailing.way));
