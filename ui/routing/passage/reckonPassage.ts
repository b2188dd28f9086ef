import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Climatology } from '../../geo/climate/climatology';
import { builtInStreams, placesOn } from '../../ocean/streams/streamsAlongWays';
import type { AlertThresholds } from '../../weather/alertThresholds';
import { type WeatherHere, type WeatherOnHand, weatherAt } from '../../weather/at/weatherAt';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import { strainOf, toJudge } from '../../weather/passedLimits';
import { MOTORING_FLOOR_KTS, type SafetyLimits } from '../isochroneConfig';
import type { IsochroneResult } from '../isochroneResult';
import type { Polar } from '../polar/polar';
import { withWeatherAfterArrival } from '../router/afterEnd';
import { sailedAlong } from '../router/directRoute';
import { hourlyMoments } from '../router/hourlyMoments';
import { routeFigures, type SailedPoint } from '../router/routeFigures';
import { conditionsIn } from '../router/sailing';
import { withWorstHours } from '../router/worstHours';
import { lookUpsIn } from './weatherOfPassage';

export interface PassageToReckon {
  /** The legs as sailed, each from its waypoint to the next. */
  legs: readonly (readonly LatLng[])[];
  departureMs: number;
  /** Made without a polar, and where the wind is unknown. */
  speedKn: number;
  polar: Polar | null;
  onHand: WeatherOnHand;
  /** For the usual currents, where none is forecast. */
  climatology?: Climatology | null;
  /** The sailor's own: they tell which hour is the worst. */
  limits: AlertThresholds;
  /** Beyond these the router sends no boat. */
  routingLimits: SafetyLimits;
}

/** The boat at some moment of the passage. */
export interface PassageMoment extends LatLng {
  timeMs: number;
  legIndex: number;
  weather: WeatherHere;
}

export interface PassageLeg {
  distanceNm: number;
  startMs: number;
  endMs: number;
  /** How she sails it, at least every 20 miles. */
  sailed: readonly SailedPoint[];
  /** The hour nearest to the sailor's danger limits; null where neither wind nor sea is known. */
  worst: PassageMoment | null;
}

/** Where the boat is when, and in what weather. */
export interface Passage {
  departureMs: number;
  arrivalMs: number;
  distanceNm: number;
  legs: PassageLeg[];
  /** Every full hour and every 20 miles, from the departure to the arrival. */
  moments: PassageMoment[];
  /** Hours at the planned speed, for want of a polar or of a known wind. */
  plannedHours: number;
  /** The last moment at which the wind is known; null when it is known nowhere. */
  knownUntilMs: number | null;
  /** What there is to judge, for `judgedDeparture`: the part within the forecast. */
  outcome: Pick<
    IsochroneResult,
    'optimizedRoute' | 'isPartialRoute' | 'partialShortfallNm' | 'weatherTruncated'
  >;
}

/** Slower than this no boat sails a passage, so long its streams are worked out. */
const SLOWEST_KN = MOTORING_FLOOR_KTS;

/** A passage along legs that are given, through the weather on hand. */
export function reckonPassage(toReckon: PassageToReckon): Passage {
  const {
    legs,
    departureMs,
    speedKn,
    polar,
    onHand,
    climatology = null,
    limits,
    routingLimits: never,
  } = toReckon;
  const weather = lookUpsIn(onHand, climatology);
  const distanceNm = legs.reduce((sum, leg) => sum + pathLengthNm(leg), 0);
  const latestMs = departureMs + (distanceNm / SLOWEST_KN) * HOUR_MS;
  const streams = polar && builtInStreams(legs.flatMap(placesOn), departureMs, latestMs);

  let time = departureMs;
  const sailedLegs = legs.map((way) => {
    const sailed = sailedAlong({ way, departure: time, polar, speedKn, weather, streams });
    time = sailed.at(-1)?.time ?? time;
    return sailed;
  });
  const momentsOfLegs = sailedLegs.map((sailed, legIndex) =>
    Array.from(hourlyMoments(sailed), ({ lat, lng, time: timeMs }): PassageMoment => {
      const place = { lat, lng };
      return { ...place, timeMs, legIndex, weather: weatherAt(onHand, place, timeMs) };
    }),
  );
  const track = concatenated(sailedLegs);
  const isPlanned = ({ conditions }: SailedPoint) => !conditions || !polar;
  const moments = concatenated(momentsOfLegs);
  return {
    departureMs,
    arrivalMs: time,
    distanceNm,
    legs: legs.map((way, i) => ({
      distanceNm: pathLengthNm(way),
      startMs: sailedLegs[i]?.[0]?.time ?? time,
      endMs: sailedLegs[i]?.at(-1)?.time ?? time,
      sailed: sailedLegs[i] ?? [],
      worst: worstOf(momentsOfLegs[i] ?? [], limits),
    })),
    moments,
    plannedHours: track.reduce((sum, point) => sum + (isPlanned(point) ? point.hours : 0), 0),
    knownUntilMs: moments.findLast(({ weather }) => weather.wind)?.timeMs ?? null,
    outcome: outcomeWithinForecast(track, distanceNm, weather, never),
  };
}

/** Where one leg ends the next begins. */
const concatenated = <T>(legs: readonly (readonly T[])[]): T[] =>
  legs.flatMap((points, i) => (i < legs.length - 1 ? points.slice(0, -1) : points));

export function worstOf(moments: readonly PassageMoment[], limits: AlertThresholds): PassageMoment | null {
  let worst: PassageMoment | null = null;
  let most = 0;
  for (const moment of moments) {
    const strain = strainOf(toJudge(moment.weather), limits);
    if (strain > most) [worst, most] = [moment, strain];
  }
  return worst;
}

/** The passage up to the end of the forecast: beyond it an ocean would be nothing but unknown wind. */
function outcomeWithinForecast(
  track: readonly SailedPoint[],
  distanceNm: number,
  weather: WeatherLookUps,
  never: SafetyLimits,
): Passage['outcome'] {
  const lastKnown = track.findLastIndex(({ conditions }) => conditions !== null);
  if (lastKnown === track.length - 1) {
    const whole = withWorstHours(routeFigures(track, distanceNm), weather);
    return {
      optimizedRoute: withWeatherAfterArrival(whole, Number.POSITIVE_INFINITY, conditionsIn(weather), never),
    };
  }
  const part = lastKnown < 0 ? [] : track.slice(0, lastKnown + 2);
  const end = part.at(-1);
  const knownTrack = end ? [...part.slice(0, -1), { ...end, hours: 0 }] : [];
  const knownNm = pathLengthNm(knownTrack);
  return {
    optimizedRoute: withWorstHours(routeFigures(knownTrack, knownNm), weather),
    isPartialRoute: true,
    weatherTruncated: true,
    partialShortfallNm: distanceNm - knownNm,
  };
}
