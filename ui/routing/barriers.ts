import * as v from 'valibot';
import { type LatLng, unwrapLongitude, unwrapPath } from '../../common/sphere';
import { storedList } from '../core/store/storedValue';

/** A zone on the chart that no route may touch. Its outline closes from the last point to the first. */
export const RoutingBarrier = v.object({
  enabled: v.boolean(),
  points: v.array(v.object({ lat: v.number(), lng: v.number() })),
});
export type RoutingBarrier = v.InferOutput<typeof RoutingBarrier>;

export const storedBarriers = storedList('brivanta-barriers', RoutingBarrier);

/** The stored zones that routes must keep out of. */
export function activeBarriers(): RoutingBarrier[] {
  return storedBarriers
    .read()
    .filter(({ enabled, points }) => enabled && points.length >= 3)
    .map((barrier) => ({ ...barrier, points: unwrapPath(barrier.points) }));
}

function isInside(lat: number, lng: number, points: readonly LatLng[]): boolean {
  let inside = false;
  let before = points[points.length - 1] as LatLng;
  for (const point of points) {
    if (point.lat > lat !== before.lat > lat) {
      const crossing = ((before.lng - point.lng) * (lat - point.lat)) / (before.lat - point.lat) + point.lng;
      if (lng < crossing) inside = !inside;
    }
    before = point;
  }
  return inside;
}

/** Positive when c lies to the left of the way from a to b, 0 on its line. */
function side(a: LatLng, b: LatLng, c: LatLng): number {
  return (b.lng - a.lng) * (c.lat - a.lat) - (b.lat - a.lat) * (c.lng - a.lng);
}

const isWithin = (value: number, a: number, b: number) => value >= Math.min(a, b) && value <= Math.max(a, b);

const isBetween = (point: LatLng, a: LatLng, b: LatLng) =>
  isWithin(point.lng, a.lng, b.lng) && isWithin(point.lat, a.lat, b.lat);

/** Whether two segments cross or touch. */
function segmentsMeet(p1: LatLng, p2: LatLng, q1: LatLng, q2: LatLng): boolean {
  const [p1Side, p2Side] = [side(q1, q2, p1), side(q1, q2, p2)];
  const [q1Side, q2Side] = [side(p1, p2, q1), side(p1, p2, q2)];
  if (p1Side * p2Side < 0 && q1Side * q2Side < 0) return true;
  return (
    (p1Side === 0 && isBetween(p1, q1, q2)) ||
    (p2Side === 0 && isBetween(p2, q1, q2)) ||
    (q1Side === 0 && isBetween(q1, p1, p2)) ||
    (q2Side === 0 && isBetween(q2, p1, p2))
  );
}

/** Whether a step enters or touches a zone whose points run on without a jump at 180 degrees. */
export function segmentCrossesBarrier(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  { points }: RoutingBarrier,
): boolean {
  let before = points[points.length - 1];
  if (points.length < 3 || !before) return false;
  const from = { lat: lat1, lng: unwrapLongitude(lng1, before.lng) };
  const to = { lat: lat2, lng: unwrapLongitude(lng2, from.lng) };
  if (isInside(from.lat, from.lng, points) || isInside(to.lat, to.lng, points)) return true;
  for (const point of points) {
    if (segmentsMeet(from, to, before, point)) return true;
    before = point;
  }
  return false;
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
