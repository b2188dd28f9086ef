import * as v from 'valibot';
import { angleBetween } from '../../../common/angles';
import { haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { reportProblem } from '../../core/store/problems';
import { storedValue, transientKey } from '../../core/store/storedValue';
import type { NamedPosition } from '../../planning/gpx/pointNames';
import { type BoatOnRoute, courseOf, nextWaypointOf } from '../../planning/routes/legOfBoat';
import type { UserRoute } from '../../planning/routes/userRoute';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { isRefused } from '../signalk/signalKPut';
import { useSignalK } from '../signalk/useSignalK';
import { sentRouteTexts } from '../texts';
import { readNextPoint, sendNextPoint } from './signalKRoute';

/** A point that was sent to the instruments. A mark has the id of its waypoint, a point between two marks its number. */
interface SentPoint extends LatLng {
  id: string;
}

/** The route that the instruments follow. */
const SentRoute = v.object({
  /** Its address on the Signal K server. */
  href: v.string(),
  routeId: v.string(),
  points: v.array(v.object({ id: v.string(), lat: v.number(), lng: v.number() })),
  /** Index of the point that they steer for. */
  next: v.number(),
});
export type SentRoute = v.InferOutput<typeof SentRoute>;

export const sentRoute = storedValue<SentRoute | null>(
  transientKey('brivanta-sent-route'),
  v.nullable(SentRoute),
  null,
);

/** The points of a route as they are sent, with their ids. */
export const sentPoints = ({ waypoints }: UserRoute, points: readonly NamedPosition[]): SentPoint[] =>
  points.map(({ lat, lng, number = '' }) => ({ lat, lng, id: waypoints[Number(number) - 1]?.id ?? number }));

/** The boat's position and course; null while the position is unknown. */
export function boatOnRoute(): BoatOnRoute | null {
  const boat = useBoat.getState();
  const position = positionNow(boat, Date.now());
  return position && { ...position, course: courseOf(boat) };
}

/** So near to a point the boat has reached it. */
const REACHED_NM = 0.05;
/** The program finds the next mark by a position that is rounded to a mile. Nearer than this to a point, only the exact position counts. */
const ROUGH_NM = 1;

const distanceNm = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);
const bearingDeg = (from: LatLng, to: LatLng) => initialBearingDeg(from.lat, from.lng, to.lat, to.lng);

/** Whether the boat has reached a point or is abeam of it: an autopilot that turned before would cut the corner. */
function hasPassed(points: readonly LatLng[], i: number, boat: LatLng): boolean {
  const point = points[i] as LatLng;
  if (distanceNm(point, boat) < REACHED_NM) return true;
  const [from, to] = i > 0 ? [points[i - 1], point] : [point, points[1]];
  if (!from || !to) return false;
  return angleBetween(bearingDeg(point, boat), bearingDeg(from, to)) < 90;
}

/**
 * Index of the point to steer for. The program's next mark tells the leg, and the exact position when she passes a point. `steered` is the
 * point that the instruments steer for until now. -1 if the route has changed there since it was sent.
 */
export function nextPointOf(
  points: readonly SentPoint[],
  { waypoints, progress }: Pick<UserRoute, 'waypoints' | 'progress'>,
  boat: BoatOnRoute | null,
  steered?: number,
): number {
  const last = points.length - 1;
  if (!progress && boat && steered !== undefined) {
    // Before she counts as under way, and while another route is on the chart, only the points tell.
    let next = steered;
    while (next < last && hasPassed(points, next, boat)) next++;
    return next;
  }
  const nextMark = progress
    ? waypoints.findIndex(({ id }) => id === progress.nextId)
    : boat
      ? nextWaypointOf({ waypoints }, boat)
      : 0;
  const indexOf = (i: number) => points.findIndex(({ id }) => id === waypoints[i]?.id);
  const [from, to] = [indexOf(nextMark - 1), indexOf(nextMark)];
  if (nextMark === 0) return steered ?? to;
  if (from < 0 || to <= from) return -1;
  if (!boat) return steered !== undefined && steered > from && steered <= to ? steered : from + 1;

  const isNear = (i: number) => distanceNm(points[i] as SentPoint, boat) < ROUGH_NM;
  const expected = from + Math.max(1, nextWaypointOf({ waypoints: points.slice(from, to + 1) }, boat));
  let next = steered ?? (progress?.berth ? expected : Math.max(1, expected - 1));
  if (next > to && !isNear(to) && !hasPassed(points, to, boat)) next = expected; // she is on an earlier leg after all
  while (
    next < last &&
    (next <= to || isNear(to)) &&
    (hasPassed(points, next, boat) || (next < expected && !isNear(next)))
  )
    next++;
  return next;
}

const FOLLOW_MS = 5000;

/** Makes the instruments go on to the next point as the boat passes one. Returns the clean-up function. */
export function followSentRoute(): () => void {
  let isBusy = false;
  const timer = setInterval(async () => {
    if (isBusy) return;
    isBusy = true;
    await goOn().catch(() => {}); // without a connection, which the instruments show, it tries again
    isBusy = false;
  }, FOLLOW_MS);
  return () => clearInterval(timer);
}

async function goOn() {
  const sent = sentRoute.read();
  const { httpUrl } = useSignalK.getState();
  if (!sent || !httpUrl || useBoat.getState().isSimulated) return;
  const route = useUserRoutes.getState().routes.find(({ id }) => id === sent.routeId);
  if (!route || route.progress?.berth) return;
  const next = nextPointOf(sent.points, route, boatOnRoute(), sent.next);
  if (next < 0 || next === sent.next) return;

  const shown = await readNextPoint(httpUrl, sent.href);
  // If the sailor has skipped a mark on the plotter, it isn't led back.
  if (shown !== null && (shown === sent.next || shown < next)) {
    const result = await sendNextPoint(httpUrl, next);
    if (isRefused(result)) {
      sentRoute.remove();
      reportProblem({ id: 'sent-route', text: sentRouteTexts.notGoneOn });
    }
    if (result.state === 'FAILED') return;
  }
  sentRoute.write({ ...sent, next });
}
