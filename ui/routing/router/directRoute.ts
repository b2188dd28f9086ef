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
import { LEAST_SAILING_WIND_KTS, MOTORING_FLOOR_KTS } from '../isochroneConfig';
import type { RoutedRoute } from '../isochroneResult';
import { angleDiff } from '../polar/breakpoints';
import { type Polar, polarSpeed, projectedSpeedOnCourse } from '../polar/polar';
import { boatSpeeds } from './boatSpeeds';
import { routeFigures, type SailedPoint } from './routeFigures';
import { conditionsIn, wavesKeep } from './sailing';
import { inStream, streamsWithin } from './tidalStreams';

/** Beating costs more than the angles tell. */
const TACKING_LOSS = 0.85;

/** Speed along a line that the boat sails come what may: beating, or by engine. */
export function directRouteSpeed(polar: Polar, twa: number, tws: number) {
  const engine = boatSpeeds(polar).underEngine(twa, tws);
  if (tws < LEAST_SAILING_WIND_KTS) return { speed: engine, effectiveTwa: twa, motoring: true };
  const speed = polarSpeed(polar, twa, tws);
  if (speed >= MOTORING_FLOOR_KTS) return { speed, effectiveTwa: twa, motoring: false };
  let best = { gain: 0, angle: twa };
  for (let angle = 30; angle <= 80; angle += 5) {
    const gain = polarSpeed(polar, angle, tws) * Math.cos(angle * RAD);
    if (gain > best.gain) best = { gain, angle };
  }
  const tacking = best.gain > 0 ? TACKING_LOSS * best.gain : speed;
  const motoring = tacking < engine;
  return { speed: Math.max(engine, tacking), effectiveTwa: motoring ? twa : best.angle, motoring };
}

const SAMPLE_NM = 20;
/** Near a tidal stream each sample is sailed in so many. */
const PIECES = 10;
/** Against a current that stops her a boat still gets on, somehow and some time. */
const LEAST_KN = 0.5;

/** A way to sail as it is, whatever the weather. */
export interface WayToSail {
  way: readonly LatLng[];
  departure: number;
  /** Without one the boat makes the planned speed. */
  polar: Polar | null;
  /** Over the ground, where the wind is unknown too. */
  speedKn: number;
  weather: WeatherLookUps;
  streams?: StreamTable | null;
}

/**
 * The places of a way with the time at which the boat is there, at least every 20 miles. Waves and currents count as they
 * do for the router, or the direct way would seem the faster one in any sea.
 */
export function sailedAlong({ way, departure, polar, speedKn, weather, streams }: WayToSail): SailedPoint[] {
  const conditionsAt = conditionsIn(weather);
  const points: SailedPoint[] = [];
  let time = departure;
  for (const [i, to] of way.slice(1).entries()) {
    const from = way[i] as LatLng;
    const legNm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    const samples = Math.max(1, Math.ceil(legNm / SAMPLE_NM));
    for (let sample = 0; sample < samples; sample++) {
      const { lat, lng } = placeOnLeg(from, to, sample / samples);
      const at = conditionsAt(lat, lng, time);
      if (!at || !polar) {
        const hours = legNm / samples / speedKn;
        points.push({ lat, lng, time, at, hours, speed: speedKn, twa: 0, motoring: false, keep: 1 });
        time += hours * HOUR_MS;
        continue;
      }
      const course = initialBearingDeg(lat, lng, to.lat, to.lng);
      const flat = directRouteSpeed(polar, angleDiff(course, at.wind.direction), at.wind.speed);
      const inWaves = flat.speed * (flat.motoring ? 1 : wavesKeep(polar, at.waves, course));
      const speed = Math.max(MOTORING_FLOOR_KTS, inWaves);
      const motoring = flat.motoring || inWaves < MOTORING_FLOOR_KTS;
      const keep = motoring ? 1 : inWaves / flat.speed;
      const met = streamsWithin(streams ?? null, { lat, lng }, SAMPLE_NM);
      const pieces = met ? PIECES : 1;
      let hours = 0;
      for (let piece = 0; piece < pieces; piece++) {
        const here = placeOnLeg(from, to, (sample + piece / pieces) / samples);
        const { current } = met ? inStream(at, met, here.lat, here.lng, time + hours * HOUR_MS) : at;
        const overGround = projectedSpeedOnCourse(speed, course, course, current.speed, current.direction);
        hours += legNm / samples / pieces / Math.max(LEAST_KN, overGround);
      }
      points.push({ lat, lng, time, at, hours, speed, twa: flat.effectiveTwa, motoring, keep });
      time += hours * HOUR_MS;
    }
  }
  const { lat, lng } = way.at(-1) as LatLng;
  const { speed = 0, twa = 0, motoring = false, keep = 1 } = points.at(-1) ?? {};
  const at = conditionsAt(lat, lng, time);
  return [...points, { lat, lng, time, at, hours: 0, speed, twa, motoring, keep }];
}

/** The shortest way by water, sailed without a look at the weather: what the routed passage is measured against. */
export const sampleDirectRoute = (sailing: WayToSail): RoutedRoute =>
  routeFigures(sailedAlong(sailing), pathLengthNm(sailing.way));
