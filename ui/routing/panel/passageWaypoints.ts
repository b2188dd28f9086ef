import { HARBOUR_NM } from '../../../common/land/nearestWater';
import { maxBy } from '../../../common/maxBy';
import { haversineNm, type LatLng } from '../../../common/sphere';
import type { TextLookup } from '../../core/i18n/texts';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import type { IsochroneResult } from '../isochroneResult';
import { type Stop, TURNING_POINT_ID } from '../stops';
import { waitsOf } from '../waits';
import { waitHereText, waitName } from '../waitText';

/** Names of the waypoints, in the current language. */
interface Names {
  /** The route for which the passage was computed: its names are those of the harbours. */
  route: readonly Stop[];
  /** Names of ends that have none there. */
  departure: string;
  arrival: string;
  /** Name of the point where an incomplete passage ends. */
  end: string;
}

/** The name of the harbour that a passage calls at. It can lie inland of the passage's own point, because the coastline is coarse. */
function calledAt(point: LatLng, route: readonly Stop[]): string | undefined {
  const milesTo = ({ lat, lng }: LatLng) => haversineNm(point.lat, point.lng, lat, lng);
  const nearest = maxBy(route, (stop) => -milesTo(stop));
  return nearest && milesTo(nearest) <= HARBOUR_NM ? nearest.name : undefined;
}

/**
 * Converts a computed passage to waypoints. An incomplete passage gets its real destination as an additional last waypoint, so
 * that its end isn't mistaken for the harbour. Each wait becomes a waypoint with a note. Turning points have no name, so that all
 * views call them by their number on the chart. Only the stops of the passage are stops again when its route is computed anew.
 */
export function passageWaypoints(
  {
    optimizedRoute,
    isPartialRoute,
    stops,
    waypointIndices = [],
  }: Pick<IsochroneResult, 'optimizedRoute' | 'isPartialRoute' | 'stops'> &
    Partial<Pick<IsochroneResult, 'waypointIndices'>>,
  names: Names,
  now: number,
  t: TextLookup,
): UserWaypoint[] {
  const { points } = optimizedRoute;
  const waits = waitsOf(optimizedRoute);
  const destination = isPartialRoute && stops?.at(-1);
  const nameOfStop = (stop: LatLng | undefined) =>
    names.route.find(({ lat, lng }) => lat === stop?.lat && lng === stop.lng)?.name;
  const departure = nameOfStop(stops?.[0]) || names.departure;
  const arrival = nameOfStop(stops?.at(-1)) || names.arrival;
  const corners = points.map((point, i) => {
    const { lat, lng, time } = point;
    const isStop = waypointIndices.includes(i);
    const last = isPartialRoute ? names.end : arrival;
    const between = isStop ? calledAt(point, names.route) : undefined;
    const name = i === 0 ? departure : i === points.length - 1 ? last : between;
    return { lat, lng, time, name, note: undefined, isStop };
  });
  const sailed = [
    ...corners.filter(({ time }) => !waits.some((wait) => time >= wait.time && time <= wait.endMs)),
    ...waits.map((wait) => ({
      ...wait,
      name: waitName(wait, t),
      note: waitHereText(wait, t),
      isStop: false,
    })),
  ].sort((a, b) => a.time - b.time);
  const destinationWaypoint = destination
    ? [{ ...destination, name: arrival, note: undefined, isStop: true }]
    : [];
  return [...sailed, ...destinationWaypoint].map(({ lat, lng, name, note, isStop }, i) => ({
    id: `${isStop ? 'wp-' : TURNING_POINT_ID}${now}-${i}`,
    lat,
    lng,
    ...(name && { name }),
    ...(note && { note }),
  }));
}
