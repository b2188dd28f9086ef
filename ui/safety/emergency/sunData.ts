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

/** The sun for a place and a moment; bearings in degrees true. */
export interface SunData {
  sunAzimuth: number;
  sunAltitude: number;
  /** Degrees, north positive. */
  solarDeclination: number;
  /** How far a sundial is ahead of the clock, in minutes. */
  equationOfTime: number;
  /** Clock time of local apparent noon: "12:14", and by this computer's clock "13:14 UTC+1". */
  lanUTC: string;
  lanLocal: string;
  /** Null where the sun doesn't rise or set that day. */
  sunriseAzimuth: number | null;
  sunsetAzimuth: number | null;
  /** Degrees by which it rises north of east; south is negative. */
  amplitude: number | null;
  /** "06:04" by this computer's clock. */
  sunrise: string;
  sunset: string;
  dayLengthHours: number;
  horizonDistanceNm: number;
}

const EYE_HEIGHT_M = 2.5;
const FEET_PER_METRE = 3.28084;
/** A sight of the noon to come: the longitude may be wrong, or the clock. */
const NOON_AHEAD_MS = 2 * HOUR_MS;

/** Local apparent noon of the present day: the last one, or one that is about to come. */
export function localNoon(lng: number, timeMs: number): number {
  const latest = timeMs + NOON_AHEAD_MS;
  const day = new Date(timeMs);
  const eot = equationOfTimeMinutes(julianDay(day.getUTCFullYear(), day.getUTCMonth() + 1, day.getUTCDate()));
  const noon = Math.floor(timeMs / DAY_MS) * DAY_MS + (720 - 4 * lng - eot) * 60_000;
  return noon + Math.floor((latest - noon) / DAY_MS) * DAY_MS;
}

/** Where the sun's upper edge comes up, refraction included. */
function risingAzimuth(lat: number, declination: number): number | null {
  const zenith = RISING_ZENITH_DEG * RAD;
  const cosine =
    (Math.sin(declination * RAD) - Math.sin(lat * RAD) * Math.cos(zenith)) /
    (Math.cos(lat * RAD) * Math.sin(zenith));
  return Math.abs(cosine) > 1 ? null : Math.acos(cosine) / RAD;
}

/** The sun's position, and what it does that day. */
export function computeSunPosition(lat: number, lng: number, timeMs: number) {
  const noon = localNoon(lng, timeMs);
  const position = sunPositionAt(lat, lng, timeMs);
  const rising = risingAzimuth(lat, position.declination);
  return {
    ...position,
    lanUTC: utcText(noon).slice(11),
    lanLocal: localTime(noon),
    sunriseAzimuth: rising,
    sunsetAzimuth: rising && 360 - rising,
    amplitude: rising && 90 - rising,
  };
}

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

export const horizonDistanceNm = (heightM: number): number =>
  1.17 * Math.sqrt(Math.max(0, heightM) * FEET_PER_METRE);

/** The farthest at which an object's top can be seen. */
export const geographicRangeNm = (eyeHeightM: number, objectHeightM: number): number =>
  horizonDistanceNm(eyeHeightM) + horizonDistanceNm(objectHeightM);

/** How far aside a steady error of the course has led. */
export const offTrackDistanceNm = (distanceNm: number, errorDeg: number): number =>
  distanceNm * Math.sin(Math.abs(errorDeg) * RAD);

/** How far a current on the beam turns the boat's way. */
export const currentSetAngleDeg = (currentKn: number, boatKn: number): number =>
  boatKn < 0.1 ? 0 : Math.atan(currentKn / boatKn) / RAD;

export interface CompassCheckResult {
  sunTrueBearing: number;
  /** Degrees by which the compass reads too high, against true and against magnetic north. */
  compassError: number;
  deviation: number;
}

const SUNS_ASIDE = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
] as const;

/** By how much the sun's bearing may be off, in degrees, when the place is: for 60 miles. */
export function bearingDoubtDeg(lat: number, lng: number, timeMs: number): number {
  const { azimuth } = sunPositionAt(lat, lng, timeMs);
  const eastDeg = 1 / Math.max(Math.cos(lat * RAD), 0.01);
  return Math.max(
    ...SUNS_ASIDE.map(([north, east]) =>
      angleBetween(azimuth, sunPositionAt(lat + north, lng + east * eastDeg, timeMs).azimuth),
    ),
  );
}

/** The compass against the sun; null while that is below the horizon. Variation is positive to the east. */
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
