import { greatCirclePoints, type LatLng, offLegNm, placeOnLeg } from '../../../common/sphere';
import type { NamedPosition } from '../gpx/pointNames';

/** Most miles that an exported leg may part from its great circle. */
const MAX_PARTING_NM = 0.5;

/** Parts of a great circle at whose ends its distance from the drawn leg is measured. */
const SAMPLES = 8;

const partsTooFar = (from: LatLng, to: LatLng) =>
  greatCirclePoints(from.lat, from.lng, to.lat, to.lng, SAMPLES).some(
    ([lat, lng]) => Math.abs(offLegNm({ lat, lng }, from, to)) > MAX_PARTING_NM,
  );

/** Points on a drawn leg between its ends, as few as keep a great circle from one to the next within half a mile of it. */
function pointsBetween(from: LatLng, to: LatLng): LatLng[] {
  for (let parts = 1; ; parts++) {
    const places = Array.from({ length: parts + 1 }, (_, i) => placeOnLeg(from, to, i / parts));
    if (!places.slice(1).some((end, i) => partsTooFar(places[i] as LatLng, end))) return places.slice(1, -1);
  }
}

/**
 * Adds points to long legs. Many plotters steer a great circle, which on an ocean leads over other waters than the leg that was
 * drawn and tested.
 */
export const alongDrawnLine = <T extends LatLng>(route: readonly T[]): (T | LatLng)[] =>
  route.flatMap((to, i) => {
    const from = route[i - 1];
    return from ? [...pointsBetween(from, to), to] : [to];
  });

/** Numbers the points without one after the mark before them: 1, 1.1, 1.2, 2. */
export function withNumbers(points: readonly NamedPosition[]): NamedPosition[] {
  let [mark, count] = ['0', 0];
  return points.map((point) => {
    count = point.number ? 0 : count + 1;
    mark = point.number ?? mark;
    return { ...point, number: point.number ?? `${mark}.${count}` };
  });
}
