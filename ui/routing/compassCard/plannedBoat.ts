import { angleBetween, normalizeAngle360 } from '../../../common/angles';
import { initialBearingDeg, type LatLng, pathLengthNm, placeOnLeg } from '../../../common/sphere';
import type { RoutePoint } from '../isochroneResult';
import { liesStill } from '../waits';

/** Position and motion of the boat at a time of the planned passage. */
export interface PlannedBoat extends LatLng {
  phase: 'before' | 'underWay' | 'waiting' | 'arrived';
  /** Course of the leg that the boat is on: the first one before the departure, the last one after the arrival. */
  courseDeg: number;
  /** Heading. When the boat is tacking, that of the tack which is closer to the course. */
  headingDeg: number;
  /** Speed through the water, on a beat more than she makes good; null if she isn't moving. */
  speedKn: number | null;
  motoring: boolean;
  toGoNm: number;
  /** Index of the point at which the present leg or wait begins. */
  index: number;
}

/**
 * If the wind angle of the course and the angle that is sailed differ by more than this, the boat is tacking. Smaller
 * differences are leeway or rounding.
 */
const TACKING_DEG = 8;

/** The heading on a leg: the course, or the tack closer to it if the boat is tacking. */
function headingOn({ twa, windDir, motoring }: RoutePoint, courseDeg: number): number {
  if (windDir === null || motoring || Math.abs(angleBetween(courseDeg, windDir) - twa) < TACKING_DEG)
    return courseDeg;
  const tacks = [normalizeAngle360(windDir + twa), normalizeAngle360(windDir - twa)] as const;
  return angleBetween(tacks[0], courseDeg) < angleBetween(tacks[1], courseDeg) ? tacks[0] : tacks[1];
}

/** Interpolates the boat's position on a route; null if it has fewer than two points. */
export function interpolateRouteAtTime(points: readonly RoutePoint[], timeMs: number): PlannedBoat | null {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last || points.length < 2) return null;
  const hasArrived = timeMs >= last.time;
  const next = hasArrived
    ? points.length - 1
    : Math.max(
        1,
        points.findIndex(({ time }) => time > timeMs),
      );
  const [from, to] = [points[next - 1], points[next]] as [RoutePoint, RoutePoint];
  const phaseOfLeg = liesStill(from, to) ? 'waiting' : 'underWay';
  const phase = timeMs < first.time ? 'before' : hasArrived ? 'arrived' : phaseOfLeg;
  const fraction = Math.min(1, Math.max(0, (timeMs - from.time) / (to.time - from.time || 1)));
  const position = placeOnLeg(from, to, fraction);
  // During a wait, the course is that of the next leg.
  const ahead = points.slice(next).find(({ lat, lng }) => lat !== from.lat || lng !== from.lng) ?? to;
  const courseDeg = initialBearingDeg(from.lat, from.lng, ahead.lat, ahead.lng);
  return {
    lat: position.lat,
    lng: position.lng,
    phase,
    courseDeg,
    index: next - 1,
    headingDeg: headingOn(from, courseDeg),
    speedKn: phase === 'underWay' ? from.boatSpeed : null,
    motoring: from.motoring,
    toGoNm: pathLengthNm([position, ...points.slice(next)]),
  };
}

export type CurrentOnCourse = 'fair' | 'foul' | 'cross';
/** Weaker currents are ignored. */
const MIN_CURRENT_KN = 0.1;

/** Whether a current is fair, foul or cross on a course; null if it is negligible. */
export function currentRelativeToHeading(
  towardsDeg: number,
  courseDeg: number,
  kn: number,
): CurrentOnCourse | null {
  if (kn < MIN_CURRENT_KN) return null;
  const angle = angleBetween(towardsDeg, courseDeg);
  return angle < 45 ? 'fair' : angle > 135 ? 'foul' : 'cross';
}
