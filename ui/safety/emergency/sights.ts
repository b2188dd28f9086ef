import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { RISING_ZENITH_DEG, sunPositionAt } from '../../geo/time/sun';

/** The sun's declination in degrees, and the equation of time in minutes: the same from anywhere on Earth. */
const sunAt = (timeMs: number) => sunPositionAt(0, 0, timeMs);

/** Latitude in degrees north, from the sun's altitude at noon. Null for an altitude that is impossible on that day. */
export function latitudeFromNoonAltitude(
  noonAltitudeDeg: number,
  noonMs: number,
  isSunSouth: boolean,
): number | null {
  const zenithDistance = 90 - noonAltitudeDeg;
  const { declination } = sunAt(noonMs);
  const lat = isSunSouth ? declination + zenithDistance : declination - zenithDistance;
  return Math.abs(lat) <= 90 && noonAltitudeDeg >= 0 && noonAltitudeDeg <= 90 ? lat : null;
}

/** The sun's declination ten days from an equinox. Closer to it, the day is about equally long at all latitudes. */
const MIN_DECLINATION_DEG = 3.85;

export const isNearEquinox = (noonMs: number) => Math.abs(sunAt(noonMs).declination) < MIN_DECLINATION_DEG;

/**
 * Latitude in degrees north, from the hours between sunrise and sunset of the sun's upper edge. Null near an equinox,
 * and if the sun doesn't rise or doesn't set.
 */
export function latitudeFromDayLength(dayLengthHours: number, noonMs: number): number | null {
  if (isNearEquinox(noonMs) || dayLengthHours <= 0 || dayLengthHours >= 24) return null;
  const declination = sunAt(noonMs).declination * RAD;
  // Solves a · sin(lat) + b · cos(lat) = cos(zenith) for the latitude.
  const a = Math.sin(declination);
  const b = Math.cos(declination) * Math.cos(dayLengthHours * 7.5 * RAD); // half the day, at 15° an hour
  const angle = Math.acos(Math.cos(RISING_ZENITH_DEG * RAD) / Math.hypot(a, b));
  return (Math.atan2(a, b) - Math.sign(declination) * angle) / RAD;
}

/** Error of `latitudeFromDayLength` in degrees, if the length of the day is a minute off. */
export function latitudePerMinute(dayLengthHours: number, noonMs: number): number {
  const [shorter, longer] = [-1, 1].map((minutes) =>
    latitudeFromDayLength(dayLengthHours + minutes / 60, noonMs),
  );
  return shorter == null || longer == null ? 0 : Math.abs(longer - shorter) / 2;
}

/** The latest time before now at which the clock showed this hour, such as 6.5 for 6:30 UTC. In epoch milliseconds. */
export function lastTimeAt(utcHours: number, nowMs: number): number {
  const today = Math.floor(nowMs / DAY_MS) * DAY_MS + utcHours * HOUR_MS;
  return today > nowMs ? today - DAY_MS : today;
}

/** Longitude in degrees east, from the time at which the sun was highest. */
export const longitudeFromNoonTime = (noonMs: number): number =>
  foldLongitude((12 - sunAt(noonMs).eotMinutes / 60 - (noonMs % DAY_MS) / HOUR_MS) * 15);
