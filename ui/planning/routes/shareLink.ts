import * as v from 'valibot';
import { DEFAULT_ROUTE_NAME, type NamedPosition } from '../gpx/gpxFile';
import type { UserWaypoint } from './userRoute';

/** A position, and its name and note when it has them. */
const SharedWaypoint = v.tuple([
  v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  v.optional(v.string()),
  v.optional(v.string()),
]);

const SharedRoute = v.object({
  name: v.pipe(v.string(), v.nonEmpty()),
  waypoints: v.array(SharedWaypoint),
});

const to4Decimals = (degrees: number) => Math.round(degrees * 10_000) / 10_000;

/** The route's name and waypoints as text for an address. A route without a name gets one: a link must have it. */
export function encodeRouteShare(name: string, waypoints: readonly NamedPosition[]): string {
  const shared = waypoints.map(({ lat, lng, name, note }) => {
    const position = [to4Decimals(lat), to4Decimals(lng)];
    if (note) return [...position, name ?? '', note];
    return name ? [...position, name] : position;
  });
  return btoa(encodeURIComponent(JSON.stringify({ name: name || DEFAULT_ROUTE_NAME, waypoints: shared })));
}

/** The address that opens with the route. */
export const buildRouteShareLink = (address: string, name: string, waypoints: readonly NamedPosition[]) =>
  `${address}?share=${encodeRouteShare(name, waypoints)}`;

/** The route in a share text; null when any part of it is invalid, so that no waypoint is silently missing. */
export function decodeSharedRoute(
  share: string,
  now = Date.now(),
): { name: string; waypoints: UserWaypoint[] } | null {
  const result = v.safeParse(SharedRoute, parse(share));
  if (!result.success) return null;
  const waypoints = result.output.waypoints.map(([lat, lng, name, note], i) => {
    return { id: `wp-share-${now}-${i}`, lat, lng, ...(name && { name }), ...(note && { note }) };
  });
  return { name: result.output.name, waypoints };
}

/** URL parameters have spaces in place of "+". */
function parse(share: string): unknown {
  try {
    return JSON.parse(decodeURIComponent(atob(share.replaceAll(' ', '+'))));
  } catch {
    return undefined;
  }
}
