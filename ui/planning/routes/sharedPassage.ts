import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { ComputedPassage, hasComputedWay, TURNING_POINT_ID, waitsOn } from './computedPassage';
import { type ImportedRoute, PassagePlan, type UserRoute, WaypointRecord } from './userRoute';

/**
 * What the program itself reads from the GPX file or link of a computed route. The names and notes there are for other programs: they
 * tell the departure and the waits, too.
 */
const SharedPassage = v.object({
  name: v.string(),
  plan: v.optional(PassagePlan),
  computedPassage: v.omit(ComputedPassage, ['way']),
  isChanged: v.boolean(),
  /** One for each point of the file or link, which has the positions. */
  waypoints: v.array(v.omit(WaypointRecord, ['lat', 'lng'])),
});

/** Writes the computed passage of a route for a file or link with these points. Undefined if it has none. */
export function sharedPassage(route: UserRoute, points: readonly { id?: string }[]): string | undefined {
  const { name, plan, computedPassage } = route;
  if (!computedPassage) return undefined;
  const waypoints = points.map((point, i) => {
    const waypoint = route.waypoints.find(({ id }) => id === point.id);
    return { id: `${TURNING_POINT_ID}${i}`, ...waypoint, lat: undefined, lng: undefined };
  });
  const passage = { ...computedPassage, way: undefined, waits: waitsOn(route) };
  return JSON.stringify({
    name,
    plan,
    computedPassage: passage,
    isChanged: !hasComputedWay(route),
    waypoints,
  });
}

/** Gives a route from a file or link the computed passage that `sharedPassage` wrote, and its own names and notes. */
export function withSharedPassage({
  passage,
  ...route
}: ImportedRoute & { passage?: string | undefined }): ImportedRoute {
  const { success, output } = v.safeParse(v.pipe(v.string(), v.parseJson(), SharedPassage), passage);
  if (!success || output.waypoints.length !== route.waypoints.length) return route;
  const { name, plan, computedPassage, isChanged, waypoints } = output;
  const way = route.waypoints.map(({ lat, lng }) => ({ lat, lng }));
  return {
    name,
    plan,
    waypoints: waypoints.map((waypoint, i) => ({ ...waypoint, ...(way[i] as LatLng) })),
    // Without its last place, the way isn't that of the route any more, but still tells when she sails back.
    computedPassage: { ...computedPassage, way: isChanged ? way.slice(0, -1) : way },
  };
}
