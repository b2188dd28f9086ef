import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { RISING_ZENITH_DEG, sunPositionAt } from '../../geo/time/sun';

/** The sun's declination in degrees, and the equation of time in minutes: the same from anywhere on Earth. */
const sunOf = (timeMs: number) => sunPositionAt(0, 0, timeMs);

/** Degrees north, from the sun's greatest height; null for one that no latitude has. */
export function latitudeFromNoonAltitude(
  noonAltitudeDeg: number,
  noonMs: number,
  isSunSouth: boolean,
): number | null {
  const zenithDistance = 90 - noonAltitudeDeg;
  const { declination } = sunOf(noonMs);
  const lat = isSunSouth ? declination + zenithDistance : declination - zenithDistance;
  return Math.abs(lat) <= 90 && noonAltitudeDeg >= 0 && noonAltitudeDeg <= 90 ? lat : null;
}

/** Ten days from an equinox. Nearer to it the day is equally long everywhere. */
const LEAST_DECLINATION_DEG = 3.85;

export const isNearEquinox = (noonMs: number) => Math.abs(sunOf(noonMs).declination) < LEAST_DECLINATION_DEG;

/**
 * Degrees north, from the hours between the first and the last sight of the sun's upper edge. Null near an equinox, and
 * for a day that is no day.
 */
export function latitudeFromDayLength(dayLengthHours: number, noonMs: number): number | null {
  if (isNearEquinox(noonMs) || dayLengthHours <= 0 || dayLengthHours >= 24) return null;
  const declination = sunOf(noonMs).declination * RAD;
  // a · sin(lat) + b · cos(lat) = cos(zenith)
  const a = Math.sin(declination);
  const b = Math.cos(declination) * Math.cos(dayLengthHours * 7.5 * RAD);
  const turn = Math.acos(Math.cos(RISING_ZENITH_DEG * RAD) / Math.hypot(a, b));
  return (Math.atan2(a, b) - Math.sign(declination) * turn) / RAD;
}

/** Degrees of latitude that a minute more or less of daylight makes. */
export function latitudePerMinute(dayLengthHours: number, noonMs: number): number {
  const [shorter, longer] = [-1, 1].map((minutes) =>
    latitudeFromDayLength(dayLengthHours + minutes / 60, noonMs),
  );
  return shorter == null || longer == null ? 0 : Math.abs(longer - shorter) / 2;
}

/** The last time that a clock in UTC showed that hour. */
export function lastAt(utcHours: number, nowMs: number): number {
  const today = Math.floor(nowMs / DAY_MS) * DAY_MS + utcHours * HOUR_MS;
  return today > nowMs ? today - DAY_MS : today;
}

/** Degrees east, from the time at which the sun stood highest. */
export const longitudeFromNoonTime = (noonMs: number): number =>
  foldLongitude((12 - sunOf(noonMs).eotMinutes / 60 - (noonMs % DAY_MS) / HOUR_MS) * 15);
