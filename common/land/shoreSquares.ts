import { foldLongitude, haversineNm, type LatLng } from '../sphere';
import { blockAt, blockOf, cellKind, colOf, type LandMask, rowOf } from './landMask';

const CELL_DEG = 0.1;
/** From a cell's middle to its corner, at the equator. */
const HALF_CELL_NM = 4.3;

/**
 * Finds the one-degree squares with a shore within some miles of any of the places. Returns their southwestern corners, in the
 * order of the places.
 */
export function shoreSquares(mask: LandMask, places: readonly LatLng[], withinNm: number): LatLng[] {
  const corners = new Map<string, LatLng>();
  const latMarginDeg = withinNm / 60;
  for (const place of places) {
    const lngMarginDeg = latMarginDeg / Math.max(0.05, Math.cos((place.lat * Math.PI) / 180));
    for (let lat = Math.floor(place.lat - latMarginDeg); lat <= place.lat + latMarginDeg; lat++)
      for (let lng = Math.floor(place.lng - lngMarginDeg); lng <= place.lng + lngMarginDeg; lng++) {
        const corner = { lat, lng: foldLongitude(lng) };
        const key = `${corner.lat},${corner.lng}`;
        if (!corners.has(key) && hasShoreNear(mask, corner, place, withinNm)) corners.set(key, corner);
      }
  }
  return [...corners.values()];
}

function hasShoreNear(mask: LandMask, corner: LatLng, place: LatLng, withinNm: number): boolean {
  if (corner.lat < -90 || corner.lat > 89) return false;
  const index = blockOf(rowOf(corner.lat + CELL_DEG / 2), colOf(corner.lng + CELL_DEG / 2));
  const block = blockAt(mask, index);
  for (let cell = 0; cell < 100; cell++) {
    if (cellKind(block, Math.floor(cell / 10), cell % 10) !== 'shore') continue;
    const lat = corner.lat + (Math.floor(cell / 10) + 0.5) * CELL_DEG;
    const lng = corner.lng + ((cell % 10) + 0.5) * CELL_DEG;
    if (haversineNm(lat, lng, place.lat, place.lng) <= withinNm + HALF_CELL_NM) return true;
  }
  return false;
}
