import { angleBetween } from '../../../common/angles';
import { haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import type { NamedPosition } from '../../planning/gpx/pointNames';
import { type BoatOnRoute, nextPointOn, nextWaypointOf } from '../../planning/routes/legOfBoat';
import type { UserRoute } from '../../planning/routes/userRoute';

/** A point that was sent to the instruments. A mark has the id of its waypoint, a point between two marks its number. */
export interface SentPoint extends LatLng {
  id: string;
}

/** The points of a route as they are sent, with their ids. */
export const sentPoints = ({ waypoints }: UserRoute, points: readonly NamedPosition[]): SentPoint[] =>
  points.map(({ lat, lng, number = '' }) => ({ lat, lng, id: waypoints[Number(number) - 1]?.id ?? number }));

/** The point that the instruments steer for. */
interface SteeredPoint {
  /** Its index. */
  next: number;
  /** Where she was when the sailor chose it on the plotter; missing if the program did. */
  chosenAt?: LatLng | undefined;
}

/** So near to a point the boat has reached it. */
const REACHED_NM = 0.1;
/**
 * Nearer than this to a mark only her exact position tells whether she has passed it: the program finds its next mark by one that is rounded
 * to a mile. Farther off she can be abeam of a mark that she hasn't passed, as on the other side of an island.
 */
const NEAR_NM = 1;

const distanceNm = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);
const bearingDeg = (from: LatLng, to: LatLng) => initialBearingDeg(from.lat, from.lng, to.lat, to.lng);

/** Whether the boat is abeam of the end of a line or beyond it: an autopilot that turned before would cut the corner. */
const hasPassedEnd = (boat: LatLng, from: LatLng, to: LatLng) =>
  angleBetween(bearingDeg(to, boat), bearingDeg(from, to)) < 90;

const isAbaftBeam = (boat: BoatOnRoute, point: LatLng) =>
  boat.course !== null && angleBetween(boat.course, bearingDeg(boat, point)) > 90;

/** The mark to which a point leads, or the point itself if it is one; undefined if the sailor has deleted the rest of the route. */
export const markAfter = (points: readonly SentPoint[], i: number, waypoints: readonly { id: string }[]) =>
  points.slice(i).find((point) => waypoints.some(({ id }) => id === point.id));

/**
 * Index of the point to steer for, from the one that the instruments steer for until now. It only goes forward: who wants to go back to a
 * mark chooses it on the plotter. A point is behind the boat when she has passed it or cut its corner, and also when she has left out the
 * mark that it leads to: the program counts that as behind her, and she sails away from it or lies in a harbour.
 */
export function nextPointOf(
  points: readonly SentPoint[],
  { waypoints, progress }: Pick<UserRoute, 'waypoints' | 'progress'>,
  boat: BoatOnRoute,
  { next, chosenAt }: SteeredPoint,
): number {
  const indexOf = (waypointId?: string) => waypoints.findIndex(({ id }) => id === waypointId);
  const isBehind = (i: number): boolean => {
    const [before, point, after] = [points[i - 1], points[i], points[i + 1]];
    if (!point || !after) return false;
    const offNm = distanceNm(point, boat);
    if (offNm < REACHED_NM) return true;
    if (chosenAt && i === next)
      return offNm < Math.min(NEAR_NM, distanceNm(point, chosenAt)) / 4 && isAbaftBeam(boat, point);
    const mark = markAfter(points, i, waypoints);
    const isNear = mark !== undefined && distanceNm(mark, boat) < NEAR_NM;
    const isLeftOut = progress?.berth || (mark && !isNear && isAbaftBeam(boat, mark));
    if (isLeftOut && mark && indexOf(mark.id) < indexOf(progress?.nextId)) return true;
    if (point === mark && !isNear) return false;
    if (!before) return !hasPassedEnd(boat, after, point);
    const toMark = points.slice(i - 1, mark && points.indexOf(mark) + 1);
    const hasCutCorner = point !== mark && isAbaftBeam(boat, point) && nextPointOn(toMark, boat) > 1;
    return hasCutCorner || hasPassedEnd(boat, before, point);
  };
  let ahead = next;
  while (isBehind(ahead)) ahead++;
  return ahead;
}

/** Index of the point to steer for on a route that is sent now. Without a position it is the first one after the last known mark. */
export function firstPointOf(
  points: readonly SentPoint[],
  route: Pick<UserRoute, 'waypoints' | 'progress'>,
  boat: BoatOnRoute | null,
): number {
  const { waypoints, progress } = route;
  const marks = waypoints.map((waypoint) => points.findIndex(({ id }) => id === waypoint.id));
  const ways = marks.slice(1).map((to, i) => points.slice(marks[i], to + 1));
  const mark = boat
    ? nextWaypointOf(route, boat, ways)
    : waypoints.findIndex(({ id }) => id === progress?.nextId);
  const [from = -1, to = 0] = [marks[mark - 1], marks[mark]];
  if (from < 0) return to;
  if (!boat) return from + 1;
  const next = from + Math.max(1, nextPointOn(points.slice(from, to + 1), boat));
  return nextPointOf(points, route, boat, { next });
}
