import type { LatLng } from '../sphere';

/**
 * A position up to this far from open water can be a harbour's: many are those of their towns. Farther inland it is on land, unless it
 * is a known harbour's.
 */
export const TOWN_NM = 1.1;

/** Lines are drawn to a harbour up to this far from open water, because the coastline is coarse; else to the nearest water. */
export const QUAY_NM = 0.5;

/** The points of a way without its ends on land: there it begins or ends at the nearest water. */
export function pointsAfloat(way: {
  points: LatLng[];
  inlandNm: readonly [start: number, end: number];
}): LatLng[] {
  const [start, end] = way.inlandNm;
  return way.points.slice(start > QUAY_NM ? 1 : 0, end > QUAY_NM ? -1 : undefined);
}
