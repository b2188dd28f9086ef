import * as v from 'valibot';
import { hasComputedWay, TURNING_POINT_ID } from './computedPassage';
import { SharedRoute } from './sharedPassage';
import type { ImportedRoute, UserRoute } from './userRoute';

/**
 * What a link has of a computed route beside the waypoints that everybody sees. Their positions are most of the link, and so are in it only
 * once: here a waypoint is its index. `withLinkedPassage` checks the contents.
 */
export const LinkedPassage = v.looseObject({
  /** The data of the waypoints that aren't bare turning points of the way. */
  marks: v.array(v.tuple([v.number(), v.looseObject({})])),
  computed: v.looseObject({ waits: v.array(v.tuple([v.number(), v.looseObject({})])) }),
});
export type LinkedPassage = v.InferOutput<typeof LinkedPassage>;

const isTurningPoint = (id: string) => id.startsWith(TURNING_POINT_ID);

/** Undefined if no passage was computed for the route. */
export function linkedPassage(route: UserRoute): LinkedPassage | undefined {
  const { name, plan, waypoints, computedPassage } = route;
  if (!computedPassage) return undefined;
  const { way, waits, ...computed } = computedPassage;
  return {
    name,
    plan,
    marks: waypoints.flatMap(({ id, lat, lng, ...own }, i): LinkedPassage['marks'] => {
      const isBare = Object.values(own).every((value) => value === undefined);
      return isTurningPoint(id) && isBare
        ? []
        : [[i, { ...own, isTurning: isTurningPoint(id) || undefined }]];
    }),
    computed: {
      ...computed,
      way: hasComputedWay(route) ? undefined : way, // the sailor has changed the waypoints since
      waits: waits.map(({ waypointId, ...wait }) => [
        waypoints.findIndex(({ id }) => id === waypointId),
        wait,
      ]),
    },
  };
}

/** The route of a link as `linkedPassage` wrote it. Only its waypoints if the rest is invalid. */
export function withLinkedPassage(received: ImportedRoute, passage: LinkedPassage): ImportedRoute {
  const marks = new Map(passage.marks);
  const waypoints = received.waypoints.map(({ id, lat, lng }, i) => {
    const { isTurning, ...own } = marks.get(i) ?? { isTurning: true };
    return { ...own, id: isTurning ? TURNING_POINT_ID + id : id, lat, lng };
  });
  const { waits, way = waypoints.map(({ lat, lng }) => ({ lat, lng })), ...computed } = passage.computed;
  const computedPassage = {
    ...computed,
    way,
    waits: waits.map(([i, wait]) => ({ ...wait, waypointId: waypoints[i]?.id ?? '' })),
  };
  const { success, output } = v.safeParse(SharedRoute, { ...passage, waypoints, computedPassage });
  return success ? output : received;
}
