import * as v from 'valibot';
import { legTouches } from '../../../common/land/keepOut';
import { type LatLng, unwrapPath } from '../../../common/sphere';
import { storedList } from '../../core/store/storedValue';

/** A zone on the chart that no route may touch. Its outline closes from the last point to the first. */
export const RoutingBarrier = v.object({
  enabled: v.boolean(),
  points: v.array(v.object({ lat: v.number(), lng: v.number() })),
});
export type RoutingBarrier = v.InferOutput<typeof RoutingBarrier>;

export const BARRIERS_KEY = 'brivanta-barriers';
export const storedBarriers = storedList(BARRIERS_KEY, RoutingBarrier);

const unwrapped = (barrier: RoutingBarrier) => ({ ...barrier, points: unwrapPath(barrier.points) });

/** Those of the zones that routes must keep out of. */
export const activeOf = (barriers: readonly RoutingBarrier[]): RoutingBarrier[] =>
  barriers.filter(({ enabled, points }) => enabled && points.length >= 3).map(unwrapped);

export const activeBarriers = () => activeOf(storedBarriers.read());

/** The number of the zone, as the sailor sees it, in which a place lies; null for none. */
export function zoneAround({ lat, lng }: LatLng): number | null {
  const zone = storedBarriers
    .read()
    .findIndex((barrier) => barrier.enabled && segmentCrossesBarrier(lat, lng, lat, lng, unwrapped(barrier)));
  return zone < 0 ? null : zone + 1;
}

/** Whether a step enters or touches a zone whose points run on without a jump at 180 degrees. */
export function segmentCrossesBarrier(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  { points }: RoutingBarrier,
): boolean {
  return points.length >= 3 && legTouches(points, { lat: lat1, lng: lng1 }, { lat: lat2, lng: lng2 });
}

export function segmentCrossesAnyBarrier(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  barriers: readonly RoutingBarrier[],
): boolean {
  return barriers.some((barrier) => segmentCrossesBarrier(lat1, lng1, lat2, lng2, barrier));
}
