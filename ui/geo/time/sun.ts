import { directionOf, RAD } from '../../../common/angles';
import { sunriseHourAngle } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

/** Zenith distance of the sun's centre at sunrise and sunset, with refraction and the sun's radius. */
export const RISING_ZENITH_DEG = 90.833;

export interface SunTimes {
  /** "06:04" in the requested time zone, or "--:--" when the sun stays down all day. */
  sunrise: string;
  sunset: string;
  dayLengthHours: number;
}

/** Returns the Julian day at 0 h UTC of a date. `month` is 1 to 12. */
export function julianDay(year: number, month: number, day: number): number {
  return Date.UTC(year, month - 1, day) / DAY_MS + 2440587.5;
}

/** The sun's mean longitude and anomaly and the obliquity of the ecliptic in degrees; `t` is in Julian centuries since 2000. */
function meanSun(jd: number) {
  const t = (jd - 2451545) / 36525;
  return {
    t,
    longitude: 280.46646 + t * (36000.76983 + 0.0003032 * t),
    anomaly: 357.52911 + t * (35999.05029 - 0.0001537 * t),
    obliquity: 23.439291 - 0.0130042 * t,
  };
}

/** Returns the sun's declination in radians, north positive. */
export function solarDeclination(jd: number): number {
  const { t, longitude, anomaly, obliquity } = meanSun(jd);
  const m = anomaly * RAD;
  const centre =
    (1.914602 - t * (0.004817 + 0.000014 * t)) * Math.sin(m) +
    (0.019993 - 0.000101 * t) * Math.sin(2 * m) +
    0.000289 * Math.sin(3 * m);
  return Math.asin(Math.sin(obliquity * RAD) * Math.sin((longitude + centre) * RAD));
}

/** Returns the equation of time: the minutes that a sundial is ahead of the clock. */
export function equationOfTimeMinutes(jd: number): number {
  const { t, longitude, anomaly, obliquity } = meanSun(jd);
  const l = longitude * RAD;
  const m = anomaly * RAD;
  const e = 0.016708634 - t * (0.000042037 + 0.0000001267 * t);
  const y = Math.tan((obliquity * RAD) / 2) ** 2;
  const angle =
    y * Math.sin(2 * l) -
    2 * e * Math.sin(m) +
    4 * e * y * Math.sin(m) * Math.cos(2 * l) -
    0.5 * y * y * Math.sin(4 * l) -
    1.25 * e * e * Math.sin(2 * m);
  return (4 * angle) / RAD;
}

/** Formats minutes since midnight as a time of day, wrapping around at 24 hours: 1439.7 is "00:00". */
export function formatMinutesOfDay(minutes: number): string {
  const time = ((Math.round(minutes) % 1440) + 1440) % 1440;
  return [Math.floor(time / 60), time % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

/**
 * Returns when the sun rises (`side` is -1) or sets (1), in minutes of the UTC day that begins at `jd`; null when it doesn't. The
 * sun's declination changes during the day, so each step uses that of the moment found by the step before.
 */
function sunCrossing(lat: number, lng: number, jd: number, side: -1 | 1): number | null {
  let minutes = 720 - 4 * lng;
  let hourAngle: number | null = null;
  for (let step = 0; step < CROSSING_STEPS; step++) {
    const at = jd + minutes / 1440;
    const declination = solarDeclination(at);
    hourAngle = sunriseHourAngle(lat * RAD, declination, RISING_ZENITH_DEG);
    const nearest = hourAngle ?? (isUpAtNoon(lat, declination) ? 180 : 0);
    minutes = 720 - 4 * lng - equationOfTimeMinutes(at) + side * 4 * nearest;
  }
  return hourAngle === null ? null : minutes;
}

/** Enough to find the minute, also on the last days before the polar day. */
const CROSSING_STEPS = 20;

const isUpAtNoon = (lat: number, declination: number) => Math.cos(lat * RAD - declination) > 0;

/**
 * Returns sunrise and sunset on the local date of a moment, in the time zone that is `utcOffset` hours ahead of UTC.
 */
export function computeSunTimes(lat: number, lng: number, moment: Date, utcOffset: number): SunTimes {
  const localTime = new Date(moment.getTime() + utcOffset * HOUR_MS);
  const jd = julianDay(localTime.getUTCFullYear(), localTime.getUTCMonth() + 1, localTime.getUTCDate());
  const [rise, set] = [sunCrossing(lat, lng, jd, -1), sunCrossing(lat, lng, jd, 1)];
  if (rise === null || set === null)
    return isUpAtNoon(lat, solarDeclination(jd + 0.5))
      ? { sunrise: '00:00', sunset: '23:59', dayLengthHours: 24 }
      : { sunrise: '--:--', sunset: '--:--', dayLengthHours: 0 };
  return {
    sunrise: formatMinutesOfDay(rise + 60 * utcOffset),
    sunset: formatMinutesOfDay(set + 60 * utcOffset),
    dayLengthHours: Math.round((set - rise) / 6) / 10,
  };
}

const julianDayAt = (timeMs: number) => timeMs / DAY_MS + 2440587.5;

/** Angles in degrees. */
export interface SunPosition {
  /** True bearing. */
  azimuth: number;
  /** Above the horizon, without refraction. */
  altitude: number;
  /** North positive. */
  declination: number;
  /** The equation of time. */
  eotMinutes: number;
}

export function sunPositionAt(lat: number, lng: number, timeMs: number): SunPosition {
  const jd = julianDayAt(timeMs);
  const declination = solarDeclination(jd);
  const eotMinutes = equationOfTimeMinutes(jd);
  const hourAngle = (((timeMs % DAY_MS) / 60_000 + 4 * lng + eotMinutes) / 4 - 180) * RAD;
  const sinLat = Math.sin(lat * RAD);
  const cosLat = Math.cos(lat * RAD);
  const sinDecl = Math.sin(declination);
  const cosDecl = Math.cos(declination);
  const sinAltitude = sinLat * sinDecl + cosLat * cosDecl * Math.cos(hourAngle);
  return {
    azimuth: directionOf(
      -cosDecl * Math.sin(hourAngle),
      cosLat * sinDecl - sinLat * cosDecl * Math.cos(hourAngle),
    ),
    altitude: Math.asin(Math.max(-1, Math.min(1, sinAltitude))) / RAD,
    declination: declination / RAD,
    eotMinutes,
  };
}

/** Whether the sun is above the horizon. */
export const isSunUp = (lat: number, lng: number, timeMs: number): boolean =>
  sunPositionAt(lat, lng, timeMs).altitude > 90 - RISING_ZENITH_DEG;
