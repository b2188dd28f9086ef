import type { Ring } from './landRings';

/** The coastline's grid: 44 m from south to north. No multiple of ten, so that shores don't lie on the edges of the land mask's cells. */
export const UNITS_PER_DEG = 2503;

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

/** Returns the rings that `packLand` has packed, closed and in degrees. */
export function unpackLand(bytes: Uint8Array): Ring[] {
  let at = 0;
  const next = () => {
    let [value, scale] = [0, 1];
    for (; (bytes[at] as number) > 127; at++) {
      value += ((bytes[at] as number) - 128) * scale;
      scale *= 128;
    }
    value += (bytes[at++] as number) * scale;
    return value % 2 ? -(value + 1) / 2 : value / 2;
  };
  const rings = Array.from({ length: next() }, () => new Float32Array(2 * next() + 2));
  for (const axis of [0, 1]) {
    let last = 0;
    for (const ring of rings) {
      for (let i = axis; i < ring.length - 2; i += 2) {
        last += next();
        ring[i] = last / UNITS_PER_DEG;
      }
      ring[ring.length - 2 + axis] = ring[axis] as number;
    }
  }
  return rings;
}
