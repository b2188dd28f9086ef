import type { Ring } from './landRings';

/** Puts rings into one array, each after its length, so that one thread can post them to another. */
export const joinedRings = (rings: readonly Ring[]): Float32Array =>
  Float32Array.from(rings.flatMap((ring) => [ring.length, ...ring]));

export function separateRings(joined: Float32Array): Ring[] {
  const rings: Ring[] = [];
  for (let start = 1; start < joined.length; ) {
    const end = start + (joined[start - 1] as number);
    rings.push(joined.subarray(start, end));
    start = end + 1;
  }
  return rings;
}
