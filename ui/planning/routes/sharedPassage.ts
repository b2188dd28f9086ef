import * as v from 'valibot';
import { type ImportedRoute, RouteRecord, type UserRoute } from './userRoute';

/** A computed route as its GPX file has it for this program, and older links. The names and notes beside it are for others. */
export const SharedRoute = v.pick(RouteRecord, ['name', 'waypoints', 'plan', 'computedPassage']);

/** Writes a computed route for a file. Undefined if none was computed. */
export const sharedPassage = ({ name, waypoints, plan, computedPassage }: UserRoute): string | undefined =>
  computedPassage && JSON.stringify({ name, waypoints, plan, computedPassage });

/** A route from a file or link as `sharedPassage` wrote it, if it did. */
export function withSharedPassage({
  passage,
  ...received
}: ImportedRoute & { passage?: string | undefined }): ImportedRoute {
  const { success, output } = v.safeParse(v.pipe(v.string(), v.parseJson(), SharedRoute), passage);
  return success ? output : received;
}
