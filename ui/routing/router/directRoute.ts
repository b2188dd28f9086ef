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
import type { RoutedRoute } from '../isochroneResult';
import type { Polar } from '../polar/polar';
import { routeFigures, type SailedPoint } from './routeFigures';
import { conditionsIn, MIN_WAY_KN, type Progress, progressAlong, speedFactorInWaves } from './sailing';
import { conditionsInStream, PIECE_HOURS, STREAM_LEG_NM, streamsWithin } from './tidalStreams';

/** Maximum length of the legs of a track. Near a tidal stream they are shorter. */
const LEG_NM = 20;
/** Distance after which the weather is read again, also within a leg. */
const WEATHER_NM = 5;
/** A leg counts as sailed when less than this is left, which is two metres. */
const NEAR_ENOUGH_NM = 0.001;

/** A passage along a fixed path (`way`), whatever the weather. */
export interface FixedPassage {
  way: readonly LatLng[];
  departure: number;
  /** Hours that the boat lies still where the way begins, after `departure`. */
  waitHours?: number;
  /** Null: the boat makes `speedKn` everywhere. */
  polar: Polar | null;
  /** Planned speed over the ground; also used where the wind is unknown. */
  speedKn: number;
  weather: WeatherLookUps;
  streams?: StreamTable | null;
}

/**
 * Simulates the passage and returns its track, with a point at least every 20 miles, and every mile near a tidal stream. Waves and
 * currents act on the boat as they do in the search, so that the direct route can be compared with the optimised one.
 */
export function sailedAlong({
  way,
  departure,
  waitHours = 0,
  polar,
  speedKn,
  weather,
  streams = null,
}: FixedPassage): SailedPoint[] {
  const conditionsAt = conditionsIn(weather);
  const atPlannedSpeed = { overGroundKn: speedKn, speed: speedKn, twa: 0, motoring: false };
  const points: SailedPoint[] = [];
  let time = departure;

  /** Sails a leg of the track and adds the point at its start. */
  function sailLeg(from: LatLng, to: LatLng, nearbyStreams: StreamTable | null) {
    const course = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
    const progressAt = ({ lat, lng }: LatLng, timeMs: number) => {
      const inGrid = conditionsAt(lat, lng, timeMs);
      const conditions =
        inGrid && nearbyStreams ? conditionsInStream(inGrid, nearbyStreams, lat, lng, timeMs) : inGrid;
      return { conditions, progress: conditions && polar && progressAlong(polar, course, conditions) };
    };
    const { conditions, progress } = progressAt(from, time);
    const legNm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    const longestHours = nearbyStreams ? PIECE_HOURS : Number.POSITIVE_INFINITY;
    const speedIn = (there: Progress | null) => Math.max(MIN_WAY_KN, (there ?? atPlannedSpeed).overGroundKn); // not to be at sea for ever
    let hours = 0;
    let kn = speedIn(progress);
    for (let leftNm = legNm; leftNm > NEAR_ENOUGH_NM; ) {
      // Each piece is sailed in the weather of its middle, which is found with the speed on the piece before.
      const pieceNm = Math.min(WEATHER_NM, leftNm);
      const halfHours = Math.min(longestHours, pieceNm / kn) / 2;
      const middle = placeOnLeg(from, to, 1 - (leftNm - halfHours * kn) / legNm);
      kn = speedIn(progressAt(middle, time + (hours + halfHours) * HOUR_MS).progress);
      const pieceHours = Math.min(longestHours, pieceNm / kn);
      hours += pieceHours;
      leftNm -= pieceHours * kn;
    }
    const { speed, twa, motoring } = progress ?? atPlannedSpeed;
    const waveSpeedFactor =
      progress && conditions && polar && !motoring
        ? speedFactorInWaves(polar, conditions.waves, progress.headingDeg)
        : 1;
    points.push({
      lat: from.lat,
      lng: from.lng,
      time,
      conditions,
      hours,
      speed,
      twa,
      motoring,
      waveSpeedFactor,
    });
    time += hours * HOUR_MS;
  }

  if (waitHours > 0) {
    const { lat, lng } = way[0] as LatLng;
    const lyingStill = { hours: waitHours, speed: 0, twa: 0, motoring: false, waveSpeedFactor: 1 };
    points.push({ lat, lng, time, conditions: conditionsAt(lat, lng, time), ...lyingStill });
    time += waitHours * HOUR_MS;
  }
  for (const [i, to] of way.slice(1).entries()) {
    const from = way[i] as LatLng;
    const samples = Math.max(1, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / LEG_NM));
    for (let n = 0; n < samples; n++) {
      const nearbyStreams = streamsWithin(streams, placeOnLeg(from, to, n / samples), LEG_NM);
      const legs = nearbyStreams ? LEG_NM / STREAM_LEG_NM : 1;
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
