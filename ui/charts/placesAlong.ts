import { haversineNm, type LatLng, placeOnLeg, shiftsIntoView } from '../../common/sphere';

/** West, south, east, north in degrees. */
export type Bounds = readonly [number, number, number, number];

/** Distance between the places. Shorter than the sides of any useful chart, so that no chart fits between two places. */
const STEP_NM = 3;

/** Returns evenly spaced places along a route, to check which charts cover it. */
export function placesAlong(route: readonly LatLng[]): LatLng[] {
  return route.flatMap((to, i) => {
    const from = route[i - 1];
    if (!from) return [to];
    const steps = Math.max(1, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / STEP_NM));
    return Array.from({ length: steps }, (_, step) => placeOnLeg(from, to, (step + 1) / steps));
  });
}

/** Whether a place lies within a chart's bounds, widened by a margin. */
export function isOnChart([west, south, east, north]: Bounds, { lat, lng }: LatLng, marginDeg = 0): boolean {
  const view = { west: west - marginDeg, east: (east < west ? east + 360 : east) + marginDeg };
  return lat >= south - marginDeg && lat <= north + marginDeg && shiftsIntoView(view, lng).length > 0;
}
