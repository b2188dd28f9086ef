import type { UserWaypoint } from '../../planning/routes/userRoute';
import type { IsochroneResult } from '../isochroneResult';

interface Names {
  departure: string;
  arrival: string;
  /** For the place where a passage stops short of its destination. */
  end: string;
}

/**
 * A computed passage as a route of the sailor's. One that stops short goes on straight to its real destination, so
 * that nobody takes the place where the weather ended for the harbour.
 */
export function passageWaypoints(
  { optimizedRoute: { points }, isPartialRoute, stops }: IsochroneResult,
  names: Names,
  now: number,
): UserWaypoint[] {
  const destination = isPartialRoute && stops?.at(-1);
  const last = points.length - 1;
  const lastName = isPartialRoute ? names.end : names.arrival;
  const sailed = points.map(({ lat, lng }, i) => ({
    lat,
    lng,
    name: i === 0 ? names.departure : i === last ? lastName : `WPT ${i}`,
  }));
  const rest = destination ? [{ lat: destination.lat, lng: destination.lng, name: names.arrival }] : [];
  return [...sailed, ...rest].map((waypoint, i) => ({ id: `iso-${now}-${i}`, ...waypoint }));
}
