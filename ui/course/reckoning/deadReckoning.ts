import { degToRad, directionOf, normalizeAngle360 } from '../../../common/angles';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import type { Fix, Reckoned } from '../../core/session/useReckoning';
import { STEERING_MAX_AGE_MS } from '../../onboard/signalk/readingAge';

export const DR_PROJECTION_MINUTES = [5, 10, 15, 30, 60];
const DR_UNCERTAINTY_BASE_NM = 0.05;
const DR_UNCERTAINTY_NM_PER_MIN = 0.01;
const LEEWAY_FACTOR = 0.012;
const MAX_LEEWAY_DEG = 20;
const SLOWEST_KN = 0.5;

export interface TrueWind {
  speedKn: number;
  /** Degrees true that it comes from. */
  fromDeg: number;
}

/** Heading (degrees true) and speed for dead reckoning, and the wind that causes leeway. */
export interface Steered {
  heading: number;
  speedKn: number;
  wind: TrueWind | null;
  /** Null for a speed over ground, which includes the current. */
  current: Drift | null;
}

/** How the current carries the boat. An unknown one has no speed, only an error. */
export interface Drift {
  speedKn: number;
  toDeg: number;
  errorKn: number;
}

/** Error of a drift by a known current or wind, as a share of its length. */
export const DRIFT_ERROR = 0.3;
/** Speed up to which an unknown current may run. */
const UNKNOWN_CURRENT_KN = { offshore: 1, inshore: 3 };

/** The drift by a current with a velocity in knots, or by an unknown one (null). */
export const driftBy = (
  current: { velocity: number; direction: number } | null,
  isInshore: boolean,
): Drift =>
  current
    ? { speedKn: current.velocity, toDeg: current.direction, errorKn: DRIFT_ERROR * current.velocity }
    : { speedKn: 0, toDeg: 0, errorKn: UNKNOWN_CURRENT_KN[isInshore ? 'inshore' : 'offshore'] };

/** Estimated leeway. It grows with the square of the wind speed and is larger for a slower boat, but 0 if she barely moves. */
export const leewayAngleDeg = (windKn: number, speedKn: number) =>
  speedKn < SLOWEST_KN ? 0 : Math.min((LEEWAY_FACTOR * windKn ** 2) / speedKn, MAX_LEEWAY_DEG);

/** The course through the water: the heading, turned by the leeway away from the wind. */
export const applyLeeway = (heading: number, windFrom: number, leeway: number) =>
  normalizeAngle360(heading + (normalizeAngle360(windFrom - heading) < 180 ? -leeway : leeway));

/** The course through the water, in degrees true, and the leeway that it includes. Without known wind there is no leeway. */
export function courseThroughWater({ heading, speedKn, wind }: Steered): { course: number; leeway: number } {
  const leeway = wind && wind.speedKn > 0 ? leewayAngleDeg(wind.speedKn, speedKn) : 0;
  return { leeway, course: wind ? applyLeeway(heading, wind.fromDeg, leeway) : heading };
}

/** The course and speed over ground: those through the water, and the current. */
export function movementOverGround(steered: Steered): { course: number; speedKn: number } {
  const { course } = courseThroughWater(steered);
  const { speedKn, current } = steered;
  if (!current) return { course, speedKn };
  const [boatRad, currentRad] = [degToRad(course), degToRad(current.toDeg)];
  const east = speedKn * Math.sin(boatRad) + current.speedKn * Math.sin(currentRad);
  const north = speedKn * Math.cos(boatRad) + current.speedKn * Math.cos(currentRad);
  return { course: directionOf(east, north), speedKn: Math.hypot(east, north) };
}

/** The position after some minutes on a course over ground, computed on a plane. */
export function projectDrPosition(
  { lat, lng }: LatLng,
  course: number,
  speedKn: number,
  minutes: number,
): LatLng {
  const miles = (speedKn * minutes) / 60;
  return {
    lat: lat + (miles * Math.cos(degToRad(course))) / 60,
    lng: foldLongitude(lng + (miles * Math.sin(degToRad(course))) / (60 * Math.cos(degToRad(lat)))),
  };
}

/**
 * Uncertainty of a position by dead reckoning, the given number of minutes after the last fix. `driftErrorKn` is the error of the
 * current in that time.
 */
export const uncertaintyNm = (minutes: number, driftErrorKn = 0) =>
  DR_UNCERTAINTY_BASE_NM + (DR_UNCERTAINTY_NM_PER_MIN + driftErrorKn / 60) * minutes;

/** Minimum speed assumed while heading or speed is unknown. Most boats sail no faster. */
const FAST_KN = 10;
/** The position is updated every second, in a hidden window every minute. After a longer pause the computer has slept. */
const MAX_UPDATE_MIN = 2;

/** Uncertainty of the position in miles: the radius of the circle within which the boat is. */
export const positionUncertaintyNm = ({ fix, blindNm }: Reckoned, now: number) =>
  uncertaintyNm(Math.max(0, now - fix.at) / 60_000) + blindNm;

/** No boat loses her way faster, in knots a minute. A log that does is fouled. */
const SLOWS_BY_KN = 12;

/**
 * Updates the position. A fix is used directly. Without one the position continues by heading, speed and current. While heading
 * or speed is unknown it stays, and its uncertainty grows by the distance that the boat may have sailed.
 */
export function updateReckoning(
  before: Reckoned | null,
  fix: Fix | null,
  steered: Steered | null,
  now: number,
): Reckoned | null {
  const speedKn = steered?.speedKn ?? before?.speedKn ?? 0;
  if (fix) return { lat: fix.lat, lng: fix.lng, at: fix.at, fix, steeredAt: fix.at, speedKn, blindNm: 0 };
  if (!before) return null;
  const minutes = Math.max(0, now - before.at) / 60_000;
  if (!steered || minutes > MAX_UPDATE_MIN) {
    const blindNm = before.blindNm + (Math.max(FAST_KN, speedKn) * minutes) / 60;
    return { ...before, at: now, speedKn, blindNm };
  }
  const { course, speedKn: overGroundKn } = movementOverGround(steered);
  const position = projectDrPosition(before, course, overGroundKn, minutes);
  const lastKn = Math.max(speedKn, before.speedKn - SLOWS_BY_KN * minutes);
  const blindNm = before.blindNm + ((steered.current?.errorKn ?? 0) * minutes) / 60;
  // Readings stay valid for some seconds, so compass and log may have been silent for that long.
  const steeredAt = Math.max(before.steeredAt, now - STEERING_MAX_AGE_MS);
  return { ...before, ...position, at: now, steeredAt, speedKn: lastKn, blindNm };
}
