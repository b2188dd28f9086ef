import type { TextLookup } from '../../core/i18n/texts';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import type { IsochroneResult } from '../isochroneResult';
import { TURNING_POINT_ID } from '../stops';
import { waitsOf } from '../waits';
import { waitHereText, waitName } from '../waitText';

/** Names of the waypoints, in the current language. */
interface Names {
  departure: string;
  arrival: string;
  /** Name of the point where an incomplete passage ends. */
  end: string;
}

/**
 * Converts a computed passage to waypoints. An incomplete passage gets its real destination as an additional last waypoint, so
 * that its end isn't mistaken for the harbour. Each wait becomes a waypoint with a note. Only the stops of the passage are stops
 * again when its route is computed anew.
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
  const lastName = isPartialRoute ? names.end : names.arrival;
  const corners = points.map(({ lat, lng, time }, i) => {
    const name = i === 0 ? names.departure : i === points.length - 1 ? lastName : undefined;
    return { lat, lng, time, name, note: undefined, isStop: waypointIndices.includes(i) };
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
    ? [{ ...destination, name: names.arrival, note: undefined, isStop: true }]
    : [];
  return [...sailed, ...destinationWaypoint].map(({ lat, lng, name = '', note, isStop }, i) => ({
    id: `${isStop ? 'wp-' : TURNING_POINT_ID}${now}-${i}`,
    lat,
    lng,
    name: name || `WPT ${i}`,
    ...(note && { note }),
  }));
}
