import { normalizeAngle180, RAD } from '../../../common/angles';
import { destinationPoint, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { degreesMinutesSeconds } from '../../core/map/coordinates';
import type { Boat } from '../../core/session/useBoat';

export const OWN_SHIP_HEADING_LINE_PX = 80;
/** The course vector ends where a vessel will be after this number of minutes. */
const OWN_SHIP_COG_VECTOR_MIN = 6;
const SLOWEST_KN = 0.3;

const EARTH_CIRCUMFERENCE_M = 40_075_016.686;

export type Movement = Pick<Boat, 'heading' | 'course' | 'speed'>;

/** The end of the heading line, which has the same length on the screen at every zoom. */
export function headingLineEnd(position: LatLng, heading: number, zoom: number): LatLng {
  const metresPerPixel = (EARTH_CIRCUMFERENCE_M * Math.cos(position.lat * RAD)) / 2 ** (zoom + 8);
  return destinationPoint(position.lat, position.lng, heading, OWN_SHIP_HEADING_LINE_PX * metresPerPixel);
}

/** The position in six minutes; null for a vessel that hardly moves. */
export function cogVectorEnd(position: LatLng, { course, speed }: Movement): LatLng | null {
  if (course === null || speed === null || speed <= SLOWEST_KN) return null;
  const metres = ((speed * OWN_SHIP_COG_VECTOR_MIN) / 60) * METRES_PER_NM;
  return destinationPoint(position.lat, position.lng, course, metres);
}

/** Formats a latitude or longitude in degrees, minutes and seconds: "43°16'12.0″N". */
export function formatOwnShipDms(value: number, positiveLetter: string, negativeLetter: string): string {
  const { degrees, minutes, seconds } = degreesMinutesSeconds(value);
  const minutesText = String(minutes).padStart(2, '0');
  const secondsText = formatNumber(seconds, 1).padStart(4, '0');
  const letter = formatLetters(value >= 0 ? positiveLetter : negativeLetter);
  return `${degrees}°${minutesText}'${secondsText}″${letter}`;
}

/** The drift as text, "+20°" to starboard; null while heading or course is unknown. */
export function driftText({ heading, course }: Movement): string | null {
  if (heading === null || course === null) return null;
  const drift = Math.round(normalizeAngle180(course - heading));
  return `${drift > 0 ? '+' : ''}${drift}°`;
}

export interface TrailPoint extends LatLng {
  ts: number;
}

const OWN_SHIP_TRAIL_WINDOW_MS = HOUR_MS;

/** The trail with a new point, and without points older than an hour. */
export function withTrailPoint(trail: readonly TrailPoint[], point: TrailPoint): TrailPoint[] {
  return [...trail.filter(({ ts }) => point.ts - ts <= OWN_SHIP_TRAIL_WINDOW_MS), point];
}

const trailOpacity = (ageMs: number) => Math.max(0.1, 1 - ageMs / OWN_SHIP_TRAIL_WINDOW_MS) * 0.6;

/** The trail fades in steps of this age, so that an hour needs a dozen lines and not thousands. */
const FADE_STEP_MS = 5 * 60_000;

/** A part of the trail that is drawn as one line. */
export interface TrailStretch {
  path: LatLng[];
  opacity: number;
}

/** Splits the trail into stretches of similar age. Each ends at the first point of the next, so that the trail has no gaps. */
export function trailStretches(trail: readonly TrailPoint[], now: number): TrailStretch[] {
  const stretches: TrailStretch[] = [];
  let lastStep = -1;
  for (const point of trail) {
    const step = Math.floor((now - point.ts) / FADE_STEP_MS);
    const last = stretches.at(-1);
    last?.path.push(point);
    if (step !== lastStep) stretches.push({ path: [point], opacity: trailOpacity(step * FADE_STEP_MS) });
    lastStep = step;
  }
  return stretches;
}
