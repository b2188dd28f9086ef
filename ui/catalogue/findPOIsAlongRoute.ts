import { boxAround, boxContains, type LatLng } from '../../common/sphere';
import { distanceToSegmentNm } from '../harbours/pilot/nearbyPois';

const ROUTE_POI_RADIUS_NM = 30;
const ROUTE_POI_LIMIT = 200;

/** A harbour, a marina or an anchorage near a path. */
export interface RoutePoi<T> {
  place: T;
  /** Distance from the nearest leg. */
  distanceNm: number;
}

/** Returns up to 200 places within 30 miles of any of the paths, the nearest first. */
export function findPOIsAlongRoute<T extends LatLng>(
  ways: readonly (readonly LatLng[])[],
  places: readonly T[],
): RoutePoi<T>[] {
  const legs = ways.flatMap((way) =>
    way.slice(1).flatMap((to, i) => {
      const from = way[i] as LatLng;
      // The margin in degrees of longitude is widest at the end nearer to the pole.
      const poleward = Math.min(80, Math.max(Math.abs(from.lat), Math.abs(to.lat)) + 1);
      const marginDeg = ROUTE_POI_RADIUS_NM / 60 / Math.cos((poleward * Math.PI) / 180);
      const box = boxAround([from, to], marginDeg);
      return box ? [{ from, to, box }] : [];
    }),
  );
  return places
    .flatMap((place) => {
      const { lat, lng } = place;
      // Latitudes first: this cheap test excludes most legs, and there can be tens of thousands of places.
      const nearLegs = legs.filter(
        ({ box }) => lat >= box.south && lat <= box.north && boxContains(box, lat, lng),
      );
      const distanceNm = Math.min(...nearLegs.map(({ from, to }) => distanceToSegmentNm(place, from, to)));
      return distanceNm <= ROUTE_POI_RADIUS_NM ? [{ place, distanceNm }] : [];
    })
    .sort((a, b) => a.distanceNm - b.distanceNm)
    .slice(0, ROUTE_POI_LIMIT);
}
