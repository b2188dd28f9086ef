import { maxBy } from '../../../common/maxBy';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { type PlannedWait, TURNING_POINT_ID } from '../../planning/routes/computedPassage';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import type { IsochroneResult } from '../isochroneResult';
import { waitsOf } from '../waits';

interface Names {
  /** The route for which the passage was computed. Its stops stay as they are. */
  route: readonly UserWaypoint[];
  /** Names of ends that have none there, in the current language. */
  departure: string;
  arrival: string;
  /** Name of the point where an incomplete passage ends. */
  end: string;
}

const isAt = (place: LatLng | undefined, other: LatLng | undefined) =>
  place !== undefined && place.lat === other?.lat && place.lng === other.lng;

/** The waypoints of a route at which a passage calls. */
function waypointsCalledAt(route: readonly UserWaypoint[], stops: readonly LatLng[]) {
  const between = route.filter((waypoint) => stops.some((stop) => isAt(waypoint, stop)));
  return {
    start: isAt(between[0], stops[0]) ? between.shift() : undefined,
    end: isAt(between.at(-1), stops.at(-1)) ? between.pop() : undefined,
    /** The next one, by the passage's point off it: a harbour can lie inland of that, because the coastline is coarse. */
    next({ lat, lng }: LatLng): UserWaypoint | undefined {
      const nearest = maxBy(between, (stop) => -haversineNm(lat, lng, stop.lat, stop.lng));
      return nearest ? between.splice(0, between.indexOf(nearest) + 1).at(-1) : undefined;
    },
    /** Those that are left, by the place off each. */
    ahead: (places: readonly LatLng[]) =>
      new Map(
        between.map((stop) => [
          maxBy(places, (place) => -haversineNm(place.lat, place.lng, stop.lat, stop.lng)),
          stop,
        ]),
      ),
  };
}

/**
 * Converts a computed passage to waypoints. An incomplete passage goes on round land to its real destination, so that its end isn't
 * mistaken for the harbour. Where the boat waits is a waypoint, too. Turning points have no name, so that all
 * views call them by their number on the chart. Only the stops of the passage are stops again when its route is computed anew.
 */
export function passageWaypoints(
  {
    optimizedRoute,
    isPartialRoute,
    stops = [],
    waypointIndices = [],
  }: Pick<IsochroneResult, 'optimizedRoute' | 'isPartialRoute' | 'stops'> &
    Partial<Pick<IsochroneResult, 'waypointIndices'>>,
  names: Names,
  now: number,
): { waypoints: UserWaypoint[]; waits: PlannedWait[] } {
  const { points } = optimizedRoute;
  const waits = waitsOf(optimizedRoute);
  const { start, end, next, ahead } = waypointsCalledAt(names.route, stops);
  const arrival = { own: end, name: end?.name || names.arrival, isStop: true };
  const corners = points.map((point, i) => {
    const { lat, lng, time } = point;
    const place = { lat, lng, time };
    if (i === 0) return { ...place, own: start, name: start?.name || names.departure, isStop: true };
    if (i === points.length - 1)
      return { ...place, ...(isPartialRoute ? { own: undefined, name: names.end, isStop: false } : arrival) };
    const isStop = waypointIndices.includes(i);
    const own = isStop ? next(point) : undefined;
    return { ...place, own, name: own?.name, isStop };
  });
  const isDuring = (wait: (typeof waits)[0]) => (corner: (typeof corners)[0]) =>
    corner.time >= wait.time && corner.time <= wait.endMs;
  const sailed = [
    ...corners.filter((corner) => !waits.some((wait) => isDuring(wait)(corner))),
    ...waits.map((wait) => {
      const { lat, lng, time } = wait;
      const stop = corners.filter(isDuring(wait)).find((corner) => corner.isStop);
      return { lat, lng, time, own: stop?.own, name: stop?.name, isStop: stop !== undefined };
    }),
  ].sort((a, b) => a.time - b.time);
  const { restOfWay = stops.slice(-1) } = optimizedRoute;
  const stopsAhead = ahead(restOfWay);
  const rest = restOfWay.map((place) => {
    const { lat, lng } = place;
    const own = stopsAhead.get(place);
    const corner = { own, name: own?.name, isStop: own !== undefined };
    return { lat, lng, time: 0, ...(place === restOfWay.at(-1) ? arrival : corner) };
  });
  const waypoints = [...sailed, ...(isPartialRoute ? rest : [])].map(
    ({ own, time, isStop, name, ...place }, i) => ({
      id: `${isStop ? 'wp-' : TURNING_POINT_ID}${now}-${i}`,
      ...own,
      ...place,
      ...(name && { name }),
    }),
  );
  return {
    waypoints,
    waits: waits.map(({ time, endMs, isForStream }) => ({
      waypointId: waypoints[sailed.findIndex((place) => place.time === time)]?.id ?? '',
      fromMs: time,
      untilMs: endMs,
      isForStream,
    })),
  };
}
