import * as v from 'valibot';
import { randomUuid } from '../../../common/randomUuid';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { failed, type SignalKPutResult, sendOnce, signalKPut, untilResult } from '../signalk/signalKPut';

export interface SignalKRoutePoint {
  latitude: number;
  longitude: number;
  name?: string;
}

export const routePoint = ({ lat, lng, name }: LatLng & { name?: string }): SignalKRoutePoint => ({
  latitude: lat,
  longitude: foldLongitude(lng),
  ...(name && { name }),
});

/** The result of sending a route; with its address on the server, if the server can go on to the next point. */
export type SentRouteResult = SignalKPutResult & { href?: string };

/**
 * Sends the points to the boat's chart plotter and instruments as their active route. `next` is the index of the point to steer for:
 * under way the first one would lead back to the start.
 */
export async function signalKSendRoute(
  httpUrl: string,
  points: readonly SignalKRoutePoint[],
  next = 0,
  signal = untilResult(),
): Promise<SentRouteResult> {
  const nextPoint = points[next];
  if (!nextPoint) return failed('No waypoints to send');
  const result = await sendCourse(httpUrl, points, next, signal);
  return result.statusCode === 404 ? sendLegacyCourse(httpUrl, nextPoint, points, signal) : result;
}

const apiOf = (httpUrl: string) => new URL('/signalk/v2/api', httpUrl).href;
const courseOf = (httpUrl: string) => `${apiOf(httpUrl)}/vessels/self/navigation/course`;
const positionOf = ({ latitude, longitude }: SignalKRoutePoint) => ({ latitude, longitude });

/** Sends a route, or a single point as a destination. When a step fails, the server keeps its current course. */
async function sendCourse(
  httpUrl: string,
  points: readonly SignalKRoutePoint[],
  next: number,
  signal: AbortSignal,
): Promise<SentRouteResult> {
  const course = courseOf(httpUrl);
  const [first] = points;
  if (first && points.length === 1)
    return sendOnce(`${course}/destination`, { position: positionOf(first) }, signal);
  const href = `/resources/routes/${randomUuid()}`;
  const resource = {
    name: [first?.name, points.at(-1)?.name].filter(Boolean).join(' → ') || 'Brivanta',
    feature: {
      type: 'Feature',
      geometry: {
        type: 'LineString',
        coordinates: points.map(({ latitude, longitude }) => [longitude, latitude]),
      },
      properties: { coordinatesMeta: points.map(({ name = '' }) => ({ name })) },
    },
  };
  const stored = await sendOnce(`${apiOf(httpUrl)}${href}`, resource, signal);
  if (stored.state === 'FAILED') return stored;
  return { ...(await sendOnce(`${course}/activeRoute`, { href, pointIndex: next }, signal)), href };
}

/** Like `sendCourse`, for servers without the course API of Signal K 2. */
async function sendLegacyCourse(
  httpUrl: string,
  nextPoint: SignalKRoutePoint,
  points: readonly SignalKRoutePoint[],
  signal: AbortSignal,
): Promise<SignalKPutResult> {
  const course = 'navigation/courseGreatCircle';
  const next = await signalKPut(httpUrl, `${course}/nextPoint/position`, positionOf(nextPoint), signal);
  if (next.state === 'FAILED') return next;
  const waypoints = points.map((point) => ({ position: positionOf(point), name: point.name ?? '' }));
  return signalKPut(httpUrl, `${course}/activeRoute/waypoints`, waypoints, signal);
}

const Course = v.object({
  activeRoute: v.nullish(v.looseObject({ href: v.string(), pointIndex: v.number() })),
});

/** Index of the point that the instruments steer for on a route; null if they no longer follow it, or follow it backwards. */
export async function readNextPoint(httpUrl: string, href: string): Promise<number | null> {
  const response = await fetch(courseOf(httpUrl), { cache: 'no-store', signal: untilResult() });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const { activeRoute } = v.parse(Course, await response.json());
  return activeRoute?.href === href && !activeRoute.reverse ? activeRoute.pointIndex : null;
}

/** Makes the instruments steer for another point of their active route. */
export const sendNextPoint = (httpUrl: string, next: number): Promise<SignalKPutResult> =>
  sendOnce(`${courseOf(httpUrl)}/activeRoute/pointIndex`, { value: next });
