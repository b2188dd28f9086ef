import { haversineNm, type LatLng, placeOnLeg, shiftsIntoView } from '../../common/sphere';

/** West, south, east, north in degrees. */
export type Bounds = readonly [number, number, number, number];

/** No chart worth having is smaller. */
const STEP_NM = 3;

/** Places along a way, so close that none of its charts lies between two of them. */
export function placesAlong(way: readonly LatLng[]): LatLng[] {
  return way.flatMap((to, i) => {
    const from = way[i - 1];
    if (!from) return [to];
    const steps = Math.max(1, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / STEP_NM));
    return Array.from({ length: steps }, (_, step) => placeOnLeg(from, to, (step + 1) / steps));
  });
}

/** Whether a chart has the place, or comes so near to it. */
export function isOnChart([west, south, east, north]: Bounds, { lat, lng }: LatLng, marginDeg = 0): boolean {
  const view = { west: west - marginDeg, east: (east < west ? east + 360 : east) + marginDeg };
  return lat >= south - marginDeg && lat <= north + marginDeg && shiftsIntoView(view, lng).length > 0;
}
