import { degToRad } from '../../../common/angles';
import { randomUuid } from '../../../common/randomUuid';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { failed, type SignalKPutResult, sendOnce, signalKPut } from '../signalk/signalKPut';

export type AutopilotMode = 'standby' | 'auto' | 'wind';

export const setSignalKAutopilotState = (httpUrl: string, state: AutopilotMode, signal?: AbortSignal) =>
  signalKPut(httpUrl, 'steering/autopilot/state', state, signal);

export const setSignalKHeadingTrue = (httpUrl: string, degrees: number, signal?: AbortSignal) =>
  signalKPut(httpUrl, 'steering/autopilot/target/headingTrue', degToRad(degrees), signal);

/** The angle to the apparent wind in degrees from the bow, negative to port. */
export const setSignalKWindAngle = (httpUrl: string, degrees: number, signal?: AbortSignal) =>
  signalKPut(httpUrl, 'steering/autopilot/target/windAngleApparent', degToRad(degrees), signal);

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

/** Sends the points to the boat's chart plotter and instruments as their active route. */
export async function signalKSendRoute(
  httpUrl: string,
  points: readonly SignalKRoutePoint[],
  signal?: AbortSignal,
): Promise<SignalKPutResult> {
  const [first] = points;
  if (!first) return failed('No waypoints to send');
  const result = await sendCourse(new URL('/signalk/v2/api', httpUrl).href, first, points, signal);
  return result.statusCode === 404 ? sendLegacyCourse(httpUrl, first, points, signal) : result;
}

const positionOf = ({ latitude, longitude }: SignalKRoutePoint) => ({ latitude, longitude });

/** Sends a route, or a single point as a destination. When a step fails, the server keeps its current course. */
async function sendCourse(
  api: string,
  first: SignalKRoutePoint,
  points: readonly SignalKRoutePoint[],
  signal?: AbortSignal,
): Promise<SignalKPutResult> {
  const course = `${api}/vessels/self/navigation/course`;
  if (points.length === 1) return sendOnce(`${course}/destination`, { position: positionOf(first) }, signal);
  const route = `/resources/routes/${randomUuid()}`;
  const resource = {
    name: [first.name, points.at(-1)?.name].filter(Boolean).join(' → ') || 'Brivanta',
    feature: {
      type: 'Feature',
      geometry: {
        type: 'LineString',
        coordinates: points.map(({ latitude, longitude }) => [longitude, latitude]),
      },
      properties: { coordinatesMeta: points.map(({ name = '' }) => ({ name })) },
    },
  };
  const stored = await sendOnce(`${api}${route}`, resource, signal);
  if (stored.state === 'FAILED') return stored;
  return sendOnce(`${course}/activeRoute`, { href: route }, signal);
}

/** Like `sendCourse`, for servers without the course API of Signal K 2. */
async function sendLegacyCourse(
  httpUrl: string,
  first: SignalKRoutePoint,
  points: readonly SignalKRoutePoint[],
  signal?: AbortSignal,
): Promise<SignalKPutResult> {
  const course = 'navigation/courseGreatCircle';
  const next = await signalKPut(httpUrl, `${course}/nextPoint/position`, positionOf(first), signal);
  if (next.state === 'FAILED') return next;
  const waypoints = points.map((point) => ({ position: positionOf(point), name: point.name ?? '' }));
  return signalKPut(httpUrl, `${course}/activeRoute/waypoints`, waypoints, signal);
}
