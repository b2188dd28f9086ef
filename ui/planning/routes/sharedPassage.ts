import * as v from 'valibot';
import { ComputedPassage, PlannedWait, TURNING_POINT_ID } from './computedPassage';
import {
  hasComputedWay,
  type ImportedRoute,
  PassagePlan,
  type UserRoute,
  type UserWaypoint,
  WaypointRecord,
  waitsOn,
} from './userRoute';

/**
 * The computed passage of a route in a GPX file or link. The names and notes there are for other programs: they tell the departure and
 * the waits, too.
 */
const SharedPassage = v.object({
  name: v.string(),
  plan: v.optional(PassagePlan),
  ...v.omit(ComputedPassage, ['way', 'waits']).entries,
  isChanged: v.boolean(),
  /** One for each point of the file. A turning point has no entries. */
  points: v.array(
    v.object({
      ...v.omit(WaypointRecord, ['id', 'lat', 'lng']).entries,
      isMark: v.optional(v.boolean()),
      wait: v.optional(v.omit(PlannedWait, ['waypointId'])),
    }),
  ),
});

/** Writes the computed passage of a route for a file or link with these points. Undefined if it has none. */
export function sharedPassage(route: UserRoute, exported: readonly { id?: string }[]): string | undefined {
  if (!route.computedPassage) return undefined;
  const { way: _, waits: __, ...passage } = route.computedPassage;
  const points = exported.map((point) => {
    const waypoint = route.waypoints.find(({ id }) => id === point.id);
    if (!waypoint) return {};
    const { id, lat: _, lng: __, ...own } = waypoint;
    const { waypointId, ...wait } = waitsOn(route)?.find((other) => other.waypointId === id) ?? {};
    return { ...own, ...(!id.startsWith(TURNING_POINT_ID) && { isMark: true }), ...(waypointId && { wait }) };
  });
  const { name, plan } = route;
  return JSON.stringify({ name, plan, ...passage, isChanged: !hasComputedWay(route), points });
}

/** A route as it comes from a file or link. */
interface ReceivedRoute {
  name: string;
  waypoints: UserWaypoint[];
  /** Written by `sharedPassage`. */
  passage?: string | undefined;
}

/** Gives a received route its computed passage, and the names without departure and waits. */
export function withSharedPassage({ passage, ...route }: ReceivedRoute): ImportedRoute {
  const { success, output } = v.safeParse(v.pipe(v.string(), v.parseJson(), SharedPassage), passage);
  if (!success || output.points.length !== route.waypoints.length) return route;
  const { name, plan, isChanged, points, ...computed } = output;
  const received = points.map(({ isMark, wait, ...own }, i) => {
    const { id, lat, lng } = route.waypoints[i] as UserWaypoint;
    return { wait, waypoint: { ...own, id: isMark ? id : `${TURNING_POINT_ID}${id}`, lat, lng } };
  });
  const way = received.map(({ waypoint: { lat, lng } }) => ({ lat, lng }));
  const waits = received.flatMap(({ wait, waypoint }) =>
    wait ? [{ ...wait, waypointId: waypoint.id }] : [],
  );
  return {
    name,
    plan,
    waypoints: received.map(({ waypoint }) => waypoint),
    // Without its last place, the way isn't that of the route any more, but still tells when she sails back.
    computedPassage: { ...computed, way: isChanged ? way.slice(0, -1) : way, waits },
  };
}
