import { angleBetween, normalizeAngle180, RAD } from '../../../common/angles';
import { DAY_MS, HOUR_MS, utcText } from '../../../common/utcTime';
import { localTime } from '../../core/i18n/clock';
import {
  computeSunTimes,
  equationOfTimeMinutes,
  isSunUp,
  julianDay,
  RISING_ZENITH_DEG,
  sunPositionAt,
} from '../../geo/time/sun';

/** The sun's position at a time and place, with noon, sunrise and sunset. Bearings are in degrees true. */
export interface SunData {
  sunAzimuth: number;
  sunAltitude: number;
  /** Degrees, north positive. */
  solarDeclination: number;
  /** Difference between sundial and clock in minutes, positive if the sundial is ahead. */
  equationOfTime: number;
  /** Time of local apparent noon in UTC: "12:14". */
  lanUTC: string;
  /** Time of local apparent noon by this computer's clock: "13:14 UTC+1". */
  lanLocal: string;
  /** Null where the sun doesn't rise or set that day. */
  sunriseAzimuth: number | null;
  sunsetAzimuth: number | null;
  /** Degrees by which the sun rises north of east; negative for south. */
  amplitude: number | null;
  /** "06:04" by this computer's clock. */
  sunrise: string;
  sunset: string;
  dayLengthHours: number;
  horizonDistanceNm: number;
}

const EYE_HEIGHT_M = 2.5;
const FEET_PER_METRE = 3.28084;
/**
 * If the next noon comes within this time, it is used instead of the last noon. With a wrong longitude or clock, that
 * next noon may in fact have passed already.
 */
const NOON_AHEAD_MS = 2 * HOUR_MS;

/** Local apparent noon in epoch milliseconds: the last one, or one that comes within two hours. */
export function localNoon(lng: number, timeMs: number): number {
  const latest = timeMs + NOON_AHEAD_MS;
  const day = new Date(timeMs);
  const eot = equationOfTimeMinutes(julianDay(day.getUTCFullYear(), day.getUTCMonth() + 1, day.getUTCDate()));
  // Noon of the UTC day: 12:00 at the prime meridian, and four minutes earlier for each degree to the east.
  const noon = Math.floor(timeMs / DAY_MS) * DAY_MS + (720 - 4 * lng - eot) * 60_000;
  return noon + Math.floor((latest - noon) / DAY_MS) * DAY_MS;
}

/** Azimuth of the sun's upper edge at sunrise, refraction included. Null if the sun doesn't rise or doesn't set. */
function sunriseAzimuthOf(lat: number, declination: number): number | null {
  const zenith = RISING_ZENITH_DEG * RAD;
  const cosine =
    (Math.sin(declination * RAD) - Math.sin(lat * RAD) * Math.cos(zenith)) /
    (Math.cos(lat * RAD) * Math.sin(zenith));
  return Math.abs(cosine) > 1 ? null : Math.acos(cosine) / RAD;
}

/** The sun's position, the time of local noon, and the bearings of sunrise and sunset. */
export function computeSunPosition(lat: number, lng: number, timeMs: number) {
  const noon = localNoon(lng, timeMs);
  const position = sunPositionAt(lat, lng, timeMs);
  const riseAzimuth = sunriseAzimuthOf(lat, position.declination);
  return {
    ...position,
    lanUTC: utcText(noon).slice(11),
    lanLocal: localTime(noon),
    sunriseAzimuth: riseAzimuth,
    sunsetAzimuth: riseAzimuth && 360 - riseAzimuth,
    amplitude: riseAzimuth && 90 - riseAzimuth,
  };
}

/** All figures on the sun for a place and a time, as the panel and the assistant show them. */
export function computeSunData(lat: number, lng: number, timeMs: number, eyeHeightM = EYE_HEIGHT_M): SunData {
  const { azimuth, altitude, declination, eotMinutes, ...day } = computeSunPosition(lat, lng, timeMs);
  const moment = new Date(timeMs);
  return {
    sunAzimuth: azimuth,
    sunAltitude: altitude,
    solarDeclination: declination,
    equationOfTime: eotMinutes,
    ...day,
    ...computeSunTimes(lat, lng, moment, -moment.getTimezoneOffset() / 60),
    horizonDistanceNm: horizonDistanceNm(eyeHeightM),
  };
}

/** Distance of the horizon for a height of eye. The factor is for feet, and includes refraction. */
export const horizonDistanceNm = (heightM: number): number =>
  1.17 * Math.sqrt(Math.max(0, heightM) * FEET_PER_METRE);

/** Greatest distance from which an object's top can be seen. */
export const geographicRangeNm = (eyeHeightM: number, objectHeightM: number): number =>
  horizonDistanceNm(eyeHeightM) + horizonDistanceNm(objectHeightM);

/** Distance from the intended track after sailing `distanceNm` with a constant error of the course. */
export const offTrackDistanceNm = (distanceNm: number, errorDeg: number): number =>
  distanceNm * Math.sin(Math.abs(errorDeg) * RAD);

/** Angle between heading and course over ground that a current on the beam causes. */
export const currentSetAngleDeg = (currentKn: number, boatKn: number): number =>
  boatKn < 0.1 ? 0 : Math.atan(currentKn / boatKn) / RAD;

/** The sun's bearing, and how far the compass is off. */
export interface CompassCheckResult {
  sunTrueBearing: number;
  /** Degrees by which the compass reads too high, measured from true north. */
  compassError: number;
  /** Degrees by which the compass reads too high, measured from magnetic north. */
  deviation: number;
}

/** Steps of 60 miles to the north, south, east and west, as [north, east] in degrees of latitude. */
const DIRECTIONS = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
] as const;

/** Maximum error of the sun's bearing, in degrees, if the position is off by 60 miles. */
export function bearingErrorDeg(lat: number, lng: number, timeMs: number): number {
  const { azimuth } = sunPositionAt(lat, lng, timeMs);
  const eastDeg = 1 / Math.max(Math.cos(lat * RAD), 0.01);
  return Math.max(
    ...DIRECTIONS.map(([north, east]) =>
      angleBetween(azimuth, sunPositionAt(lat + north, lng + east * eastDeg, timeMs).azimuth),
    ),
  );
}

/** Checks the compass against the sun's true bearing; null while the sun is down. Variation is positive to the east. */
export function compassCheck(
  lat: number,
  lng: number,
  timeMs: number,
  compassBearing: number,
  variation: number,
): CompassCheckResult | null {
  if (!isSunUp(lat, lng, timeMs)) return null;
  const sunTrueBearing = sunPositionAt(lat, lng, timeMs).azimuth;
  const compassError = normalizeAngle180(compassBearing - sunTrueBearing);
  return { sunTrueBearing, compassError, deviation: normalizeAngle180(compassError + variation) };
}
