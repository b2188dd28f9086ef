import * as v from 'valibot';
import { legTouches } from '../../../common/land/keepOut';
import { type LatLng, unwrapPath } from '../../../common/sphere';
import { storedList } from '../../core/store/storedValue';

/** A forbidden zone: while it is enabled, no computed route touches this polygon. */
export const RoutingBarrier = v.object({
  enabled: v.boolean(),
  points: v.array(v.object({ lat: v.number(), lng: v.number() })),
});
export type RoutingBarrier = v.InferOutput<typeof RoutingBarrier>;

export const BARRIERS_KEY = 'brivanta-barriers';
export const storedBarriers = storedList(BARRIERS_KEY, RoutingBarrier);

/** The zone with continuous longitudes across the date line. */
const unwrapped = (barrier: RoutingBarrier) => ({ ...barrier, points: unwrapPath(barrier.points) });

/** The enabled zones, unwrapped for `segmentCrossesBarrier`. */
export const activeOf = (barriers: readonly RoutingBarrier[]): RoutingBarrier[] =>
  barriers.filter(({ enabled, points }) => enabled && points.length >= 3).map(unwrapped);

/** The stored zones that are enabled, unwrapped. */
export const activeBarriers = () => activeOf(storedBarriers.read());

/** The number, counted from 1, of the active zone that contains a place; null if there is none. */
export function zoneAround({ lat, lng }: LatLng): number | null {
  const zone = storedBarriers
    .read()
    .findIndex((barrier) => barrier.enabled && segmentCrossesBarrier(lat, lng, lat, lng, unwrapped(barrier)));
  return zone < 0 ? null : zone + 1;
}

/** The number, counted from 1, of the first active zone that a way enters or touches; null if there is none. */
export function zoneOn(way: readonly LatLng[], barriers: readonly RoutingBarrier[]): number | null {
  const zone = barriers.findIndex((barrier) => {
    const [active] = activeOf([barrier]);
    return active && way.some((to, i) => legTouches(active.points, way[i - 1] ?? to, to));
  });
  return zone < 0 ? null : zone + 1;
}

/** Whether a leg enters or touches a zone. The zone must be unwrapped. */
export function segmentCrossesBarrier(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  { points }: RoutingBarrier,
): boolean {
  return points.length >= 3 && legTouches(points, { lat: lat1, lng: lng1 }, { lat: lat2, lng: lng2 });
}

/** Whether a leg enters or touches any of the zones, which must be unwrapped. */
export function segmentCrossesAnyBarrier(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  barriers: readonly RoutingBarrier[],
): boolean {
  return barriers.some((barrier) => segmentCrossesBarrier(lat1, lng1, lat2, lng2, barrier));
}
