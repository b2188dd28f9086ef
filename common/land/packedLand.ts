import type { Ring } from './landRings';

/** The coastline's grid: 11 m from south to north. No multiple of ten, so that shores don't lie on the edges of the land mask's cells. */
export const UNITS_PER_DEG = 10_007;

/** A ring on the grid, as alternating longitudes and latitudes, without its first point again at the end. */
export type GridRing = readonly number[];

/**
 * Packs rings into bytes: their number, their lengths, then all longitudes, then all latitudes, each as its difference from the one
 * before. Numbers take seven bits a byte, the lowest first; the sign is the lowest bit.
 */
export function packLand(rings: readonly GridRing[]): Uint8Array {
  const bytes: number[] = [];
  const put = (value: number) => {
    let rest = value < 0 ? -2 * value - 1 : 2 * value;
    for (; rest > 127; rest = Math.floor(rest / 128)) bytes.push((rest % 128) + 128);
    bytes.push(rest);
  };
  put(rings.length);
  for (const ring of rings) put(ring.length / 2);
  for (const axis of [0, 1]) {
    let last = 0;
    for (const ring of rings)
      for (let i = axis; i < ring.length; i += 2) {
        put((ring[i] as number) - last);
        last = ring[i] as number;
      }
  }
  return Uint8Array.from(bytes);
}

/** Returns the rings that `packLand` has packed, closed and in degrees. They share one array, since they are many. */
export function unpackLand(bytes: Uint8Array): Ring[] {
  let at = 0;
  const next = () => {
    let byte = bytes[at++] as number;
    let value = byte & 127;
    for (let shift = 7; byte > 127; shift += 7) {
      byte = bytes[at++] as number;
      value |= (byte & 127) << shift;
    }
    return (value >>> 1) ^ -(value & 1);
  };
  const lengths = Array.from({ length: next() }, () => 2 * next() + 2);
  const points = new Float32Array(lengths.reduce((sum, length) => sum + length, 0));
  for (const axis of [0, 1]) {
    let last = 0;
    let start = axis;
    for (const length of lengths) {
      const end = start + length - 2;
      for (let i = start; i < end; i += 2) {
        last += next();
        points[i] = last / UNITS_PER_DEG;
      }
      points[end] = points[start] as number;
      start = end + 2;
    }
  }
  let end = 0;
  return lengths.map((length) => {
    end += length;
    return points.subarray(end - length, end);
  });
}
