import * as v from 'valibot';
import { haversineNm } from '../../../common/sphere';
import { type ImportedRoute, RouteRecord, type UserRoute } from './userRoute';

/** A computed route as its GPX file or link has it for this program. The names and notes beside it are for others. */
const SharedRoute = v.object({
  ...v.pick(RouteRecord, ['name', 'waypoints', 'plan', 'computedPassage']).entries,
  pointCount: v.number(),
});

/** Writes a computed route for a file or link with so many points. Undefined if none was computed. */
export const sharedPassage = (
  { name, waypoints, plan, computedPassage }: UserRoute,
  pointCount: number,
): string | undefined =>
  computedPassage && JSON.stringify({ name, waypoints, plan, computedPassage, pointCount });

/** A route from a file or link as `sharedPassage` wrote it, unless another program has changed its points. */
export function withSharedPassage({
  passage,
  ...received
}: ImportedRoute & { passage?: string | undefined }): ImportedRoute {
  const { success, output } = v.safeParse(v.pipe(v.string(), v.parseJson(), SharedRoute), passage);
  if (!success || output.pointCount !== received.waypoints.length) return received;
  const { pointCount, ...route } = output;
  const isThere = ({ lat, lng }: UserRoute['waypoints'][0]) =>
    received.waypoints.some((point) => haversineNm(lat, lng, point.lat, point.lng) < 0.1);
  return route.waypoints.every(isThere) ? route : received;
}
