import { RAD } from '../angles';
import { type LatLng, unwrapLongitude } from '../sphere';

/** Whether a closed shore surrounds water: it runs clockwise. */
export function isLakeShore(ring: ArrayLike<number>): boolean {
  let area = 0;
  for (let i = 3; i < ring.length; i += 2)
    area += (ring[i - 3] as number) * (ring[i] as number) - (ring[i - 1] as number) * (ring[i - 2] as number);
  return area < 0;
}

/**
 * The lake that a position on the water lies on: the index of its shore in `lakes`, or null at sea. No way leads from one water
 * to another.
 */
export function lakeAt({ lakes }: { lakes: Float32Array }, { lat, lng }: LatLng): number | null {
  for (let start = 1; start < lakes.length; ) {
    const end = start + (lakes[start - 1] as number);
    const x = unwrapLongitude(lng, lakes[start] as number);
    let inside = false;
    for (let i = start + 2; i < end; i += 2) {
      const y1 = lakes[i - 1] as number;
      const y2 = lakes[i + 1] as number;
      if (y1 > lat === y2 > lat) continue;
      const x1 = lakes[i - 2] as number;
      const x2 = lakes[i] as number;
      if (x < x1 + ((x2 - x1) * (lat - y1)) / (y2 - y1)) inside = !inside;
    }
    if (inside) return start;
    start = end + 1;
  }
  return null;
}

/** The lakes with a shore within `nm` miles of a position, as `lakeAt` names them. */
export function lakesNear({ lakes }: { lakes: Float32Array }, { lat, lng }: LatLng, nm: number): number[] {
  const [high, wide] = [nm / 60, nm / 60 / Math.cos(lat * RAD)];
  const near: number[] = [];
  for (let start = 1; start < lakes.length; ) {
    const end = start + (lakes[start - 1] as number);
    const x = unwrapLongitude(lng, lakes[start] as number);
    for (let i = start; i < end; i += 2)
      if (Math.abs((lakes[i + 1] as number) - lat) < high && Math.abs((lakes[i] as number) - x) < wide) {
        near.push(start);
        break;
      }
    start = end + 1;
  }
  return near;
}
