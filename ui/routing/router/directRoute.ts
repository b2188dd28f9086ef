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
import { type Polar, polarSpeed } from '../polar/polar';
import { boatSpeeds } from './boatSpeeds';
import { type CurrentSample, NO_CURRENT } from './currents';
import { routeFigures, type SailedPoint } from './routeFigures';
import { type Conditions, conditionsIn, speedFactorInWaves } from './sailing';
import { conditionsInStream, PIECE_HOURS, streamAt, streamsWithin } from './tidalStreams';

/** Share of the computed velocity made good that is left after the tacks. */
const TACKING_EFFICIENCY = 0.85;

/** How a boat follows a fixed course, whatever the wind: straight along it, tacking, or by engine. */
interface Progress {
  /** Knots through the water, along the course. */
  speed: number;
  effectiveTwa: number;
  motoring: boolean;
  isTacking: boolean;
}

export function directRouteSpeed(polar: Polar, twa: number, tws: number): Progress {
  const engine = boatSpeeds(polar).underEngine(twa, tws);
  const straight = { effectiveTwa: twa, isTacking: false };
  if (tws < MIN_SAILING_WIND_KTS) return { ...straight, speed: engine, motoring: true };
  const speed = polarSpeed(polar, twa, tws);
  if (speed >= MOTORING_FLOOR_KTS) return { ...straight, speed, motoring: false };
  let best = { gain: 0, angle: twa };
  for (let angle = 30; angle <= 80; angle += 5) {
    const gain = polarSpeed(polar, angle, tws) * Math.cos(angle * RAD);
    if (gain > best.gain) best = { gain, angle };
  }
  const tacking = best.gain > 0 ? TACKING_EFFICIENCY * best.gain : speed;
  if (tacking < engine) return { ...straight, speed: engine, motoring: true };
  return { speed: tacking, effectiveTwa: best.angle, motoring: false, isTacking: true };
}

/** Speed over the ground below which the current counts as stronger than the boat. She then makes this speed, not to be at sea for ever. */
const MIN_KN = 0.5;

/**
 * Speed over the ground along a course. A boat that sails one heading steers up into a current across her way, which costs speed. One
 * that tacks has the current on her good side half of the time.
 */
export function speedOverGround(
  { speed, isTacking }: Pick<Progress, 'speed' | 'isTacking'>,
  courseDeg: number,
  current: Pick<CurrentSample, 'speed' | 'direction'>,
): { speed: number; isOverpowered: boolean } {
  const setRad = (current.direction - courseDeg) * RAD;
  const across = isTacking ? 0 : current.speed * Math.sin(setRad);
  const overGround = Math.sqrt(Math.max(0, speed ** 2 - across ** 2)) + current.speed * Math.cos(setRad);
  const isOverpowered = Math.abs(across) >= speed || overGround < MIN_KN;
  return { speed: isOverpowered ? MIN_KN : overGround, isOverpowered };
}

/** Maximum length of the legs of a track. Near a tidal stream, which is narrow, they are shorter. */
const LEG_NM = 20;
const LEGS_NEAR_STREAM = 10;
/** Distance after which the weather is read again, also within a leg. */
const WEATHER_NM = 5;
/** A leg counts as sailed when less than this is left, which is two metres. */
const NEAR_ENOUGH_NM = 0.001;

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
 * How a boat with this polar follows a course in these conditions. On a beat her own speed (`boatSpeed`) is more than that along the
 * course.
 */
function progressOn(course: number, { wind, waves }: Conditions, polar: Polar) {
  const inFlatWater = directRouteSpeed(polar, angleDiff(course, wind.direction), wind.speed);
  const { effectiveTwa: twa, isTacking } = inFlatWater;
  const waveFactor = inFlatWater.motoring ? 1 : speedFactorInWaves(polar, waves, course);
  const speedInWaves = inFlatWater.speed * waveFactor;
  const motoring = inFlatWater.motoring || speedInWaves < MOTORING_FLOOR_KTS;
  const speed = Math.max(MOTORING_FLOOR_KTS, speedInWaves);
  return {
    speed,
    boatSpeed: isTacking && !motoring ? polarSpeed(polar, twa, wind.speed) * waveFactor : speed,
    twa,
    motoring,
    isTacking,
    waveSpeedFactor: motoring ? 1 : waveFactor,
  };
}

/**
 * Simulates the passage and returns its track, with a point at least every 20 miles, and every two near a tidal stream. Waves and
 * currents act on the boat as they do in the search, so that the direct route can be compared with the optimised one.
 */
export function sailedAlong({
  way,
  departure,
  polar,
  speedKn,
  weather,
  streams = null,
}: FixedPassage): SailedPoint[] {
  const conditionsAt = conditionsIn(weather);
  const atPlannedSpeed = {
    speed: speedKn,
    boatSpeed: speedKn,
    twa: 0,
    motoring: false,
    isTacking: false,
    waveSpeedFactor: 1,
  };
  const points: SailedPoint[] = [];
  let time = departure;

  /** Sails a leg of the track and adds the point at its start. */
  function sailLeg(from: LatLng, to: LatLng, nearbyStreams: StreamTable | null) {
    const { lat, lng } = from;
    const course = initialBearingDeg(lat, lng, to.lat, to.lng);
    const inGrid = conditionsAt(lat, lng, time);
    const conditions =
      inGrid && nearbyStreams ? conditionsInStream(inGrid, nearbyStreams, lat, lng, time) : inGrid;
    const underSail = conditions && polar && progressOn(course, conditions, polar);
    const progress = underSail ?? atPlannedSpeed;
    const legNm = haversineNm(lat, lng, to.lat, to.lng);
    let hours = 0;
    let isOverpowered = false;
    for (let leftNm = legNm; leftNm > NEAR_ENOUGH_NM; ) {
      const place = placeOnLeg(from, to, 1 - leftNm / legNm);
      const placeMs = time + hours * HOUR_MS;
      const here = hours > 0 ? conditionsAt(place.lat, place.lng, placeMs) : inGrid;
      const progressHere = here === inGrid ? underSail : here && polar && progressOn(course, here, polar);
      const stream = nearbyStreams && streamAt(nearbyStreams, place.lat, place.lng, placeMs);
      const current = stream ?? here?.current ?? NO_CURRENT;
      const overGround = speedOverGround(progressHere ?? atPlannedSpeed, course, current);
      const kn = progressHere ? overGround.speed : speedKn;
      const stepHours = Math.min(
        nearbyStreams ? PIECE_HOURS : Number.POSITIVE_INFINITY,
        Math.min(WEATHER_NM, leftNm) / kn,
      );
      hours += stepHours;
      leftNm -= stepHours * kn;
      isOverpowered ||= overGround.isOverpowered;
    }
    const { boatSpeed: speed, twa, motoring, waveSpeedFactor } = progress;
    points.push({ lat, lng, time, conditions, hours, isOverpowered, speed, twa, motoring, waveSpeedFactor });
    time += hours * HOUR_MS;
  }

  for (const [i, to] of way.slice(1).entries()) {
    const from = way[i] as LatLng;
    const samples = Math.max(1, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / LEG_NM));
    for (let n = 0; n < samples; n++) {
      const nearbyStreams = streamsWithin(streams, placeOnLeg(from, to, n / samples), LEG_NM);
      const legs = nearbyStreams ? LEGS_NEAR_STREAM : 1;
      const placeAt = (leg: number) => placeOnLeg(from, to, (n + leg / legs) / samples);
      for (let leg = 0; leg < legs; leg++) sailLeg(placeAt(leg), placeAt(leg + 1), nearbyStreams);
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
