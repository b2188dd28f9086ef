import { angleBetween, normalizeAngle360 } from '../../../common/angles';
import { initialBearingDeg, type LatLng, pathLengthNm, placeOnLeg } from '../../../common/sphere';
import type { RoutePoint } from '../isochroneResult';
import { liesStill } from '../waits';

/** Where the plan has the boat at a time. */
export interface PlannedBoat extends LatLng {
  phase: 'before' | 'underWay' | 'waiting' | 'arrived';
  /** Of the leg that she is on, or nearest to. */
  courseDeg: number;
  /** Where her bow points: on a beat the tack that lies nearer to her course. */
  headingDeg: number;
  /** Knots through the water; null while she lies still. */
  speedKn: number | null;
  motoring: boolean;
  toGoNm: number;
  /** The point at which that leg begins. */
  index: number;
}

/** Between so much and the wind angle that she sails lies a leeway or a rounding; more is a beat. */
const BEATING_DEG = 8;

function headingOn({ twa, windDir, motoring }: RoutePoint, courseDeg: number): number {
  if (windDir === null || motoring || Math.abs(angleBetween(courseDeg, windDir) - twa) < BEATING_DEG)
    return courseDeg;
  const tacks = [normalizeAngle360(windDir + twa), normalizeAngle360(windDir - twa)] as const;
  return angleBetween(tacks[0], courseDeg) < angleBetween(tacks[1], courseDeg) ? tacks[0] : tacks[1];
}

/** The boat on a passage whose points follow each other in time; null without a passage. */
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
  const waitsOrSails = liesStill(from, to) ? 'waiting' : 'underWay';
  const phase = timeMs < first.time ? 'before' : hasArrived ? 'arrived' : waitsOrSails;
  const fraction = Math.min(1, Math.max(0, (timeMs - from.time) / (to.time - from.time || 1)));
  const position = placeOnLeg(from, to, fraction);
  // While she waits, the course on which she will go on.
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
/** Weaker ones are none. */
const LEAST_CURRENT_KN = 0.1;

export function currentRelativeToHeading(
  towardsDeg: number,
  courseDeg: number,
  kn: number,
): CurrentOnCourse | null {
  if (kn < LEAST_CURRENT_KN) return null;
  const angle = angleBetween(towardsDeg, courseDeg);
  return angle < 45 ? 'fair' : angle > 135 ? 'foul' : 'cross';
}
