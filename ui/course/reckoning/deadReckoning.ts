import { degToRad, normalizeAngle360 } from '../../../common/angles';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { QUICK_MS } from '../../onboard/signalk/readingAge';

export const DR_PROJECTION_MINUTES = [5, 10, 15, 30, 60];
const DR_UNCERTAINTY_BASE_NM = 0.05;
const DR_UNCERTAINTY_NM_PER_MIN = 0.01;
const LEEWAY_FACTOR = 0.012;
const MOST_LEEWAY_DEG = 20;
const SLOWEST_KN = 0.5;

/** Knots, and degrees that it comes from. */
export interface TrueWind {
  speedKn: number;
  fromDeg: number;
}

/** How a boat goes through the water: degrees true and knots. */
export interface Steered {
  heading: number;
  speedKn: number;
  wind: TrueWind | null;
}

export const leewayAngleDeg = (windKn: number, speedKn: number) =>
  speedKn < SLOWEST_KN ? 0 : Math.min((LEEWAY_FACTOR * windKn ** 2) / speedKn, MOST_LEEWAY_DEG);

/** The wind sets a boat away from the side that it comes from. */
export const applyLeeway = (heading: number, windFrom: number, leeway: number) =>
  normalizeAngle360(heading + (normalizeAngle360(windFrom - heading) < 180 ? -leeway : leeway));

export function courseMadeGood({ heading, speedKn, wind }: Steered): { course: number; leeway: number } {
  const leeway = wind && wind.speedKn > 0 ? leewayAngleDeg(wind.speedKn, speedKn) : 0;
  return { leeway, course: wind ? applyLeeway(heading, wind.fromDeg, leeway) : heading };
}

/** Where that course and speed lead, on a flat chart. */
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

/** How far off a reckoning by compass and log may be so long after the last fix. */
export const uncertaintyNm = (minutes: number) =>
  DR_UNCERTAINTY_BASE_NM + DR_UNCERTAINTY_NM_PER_MIN * minutes;

/** Most boats sail no faster. */
const FAST_KN = 10;
/** The program looks every second, in a hidden window every minute. After a longer pause it has slept. */
const LONGEST_LOOK_MIN = 2;

export interface Fix extends LatLng {
  at: number;
}

/** Where the boat is by now: its fix, or what follows from it by compass and log. */
export interface Reckoned extends LatLng {
  at: number;
  /** The last time that a receiver knew it. */
  fix: Fix;
  /** When it was last known how the boat goes, and how fast it went then. */
  steeredAt: number;
  speedKn: number;
  /** How far it may have gone while nobody knew. */
  blindNm: number;
}

/** The radius of the circle in which the boat is now: in miles, from where she is reckoned to be. */
export const doubtNm = ({ fix, blindNm }: Reckoned, now: number, minutesAhead = 0) =>
  uncertaintyNm(Math.max(0, now - fix.at) / 60_000 + minutesAhead) + blindNm;

/**
 * Goes on to now. While there is a fix it is taken as it is; without one the boat sails on as it is steered. When nobody
 * knows how it is steered the reckoning stays where it was, and the boat may be anywhere that it can have reached since.
 */
export function reckonOn(
  before: Reckoned | null,
  fix: Fix | null,
  steered: Steered | null,
  now: number,
): Reckoned | null {
  const speedKn = steered?.speedKn ?? before?.speedKn ?? 0;
  if (fix) return { lat: fix.lat, lng: fix.lng, at: fix.at, fix, steeredAt: fix.at, speedKn, blindNm: 0 };
  if (!before) return null;
  const minutes = Math.max(0, now - before.at) / 60_000;
  if (!steered || minutes > LONGEST_LOOK_MIN) {
    const blindNm = before.blindNm + (Math.max(FAST_KN, speedKn) * minutes) / 60;
    return { ...before, at: now, speedKn, blindNm };
  }
  const { course } = courseMadeGood(steered);
  const at = projectDrPosition(before, course, speedKn, minutes);
  // Compass and log may have fallen silent just after their last values.
  const steeredAt = Math.max(before.steeredAt, now - QUICK_MS);
  return { ...before, ...at, at: now, steeredAt, speedKn };
}
