import { RAD } from '../../common/angles';
import { type Box, METRES_PER_NM } from '../../common/sphere';

const KM_PER_DEG = (60 * METRES_PER_NM) / 1000;

/** Positive for a closed shore that runs counter-clockwise. */
export function areaKm2(shore: Float64Array): number {
  const [x, y] = shore as unknown as [number, number];
  let area = 0;
  for (let i = 2; i < shore.length; i += 2)
    area +=
      ((shore[i - 2] as number) - x) * ((shore[i + 1] as number) - y) -
      ((shore[i] as number) - x) * ((shore[i - 1] as number) - y);
  return (area / 2) * KM_PER_DEG ** 2 * Math.cos(y * RAD);
}

/** The same shore with land to its left, which the whole of it encloses. */
export const landLeft = (shore: Float64Array) => (areaKm2(shore) > 0 ? shore : reversed(shore));

export const reversed = (shore: Float64Array) =>
  shore.map((_, i) => shore[shore.length - 2 - i + 2 * (i % 2)] as number);

/** Many shores in memory that all threads share. */
export interface SharedShores {
  points: Float64Array;
  /** Where each shore begins in `points`, and the end of the last one. */
  starts: Uint32Array;
  /** South, west, north and east of each shore. */
  bounds: Float64Array;
}

const shared = (length: number) => new Float64Array(new SharedArrayBuffer(8 * length));

export function shareShores(shores: readonly Float64Array[]): SharedShores {
  const starts = new Uint32Array(new SharedArrayBuffer(4 * (shores.length + 1)));
  for (const [i, { length }] of shores.entries()) starts[i + 1] = (starts[i] as number) + length;
  const [points, bounds] = [shared(starts.at(-1) as number), shared(4 * shores.length)];
  for (const [index, shore] of shores.entries()) {
    points.set(shore, starts[index]);
    let [south, west, north, east] = [90, 720, -90, -720];
    for (let i = 0; i < shore.length; i += 2) {
      const [lng, lat] = [shore[i] as number, shore[i + 1] as number];
      if (lng < west) west = lng;
      if (lng > east) east = lng;
      if (lat < south) south = lat;
      if (lat > north) north = lat;
    }
    bounds.set([south, west, north, east], 4 * index);
  }
  return { points, starts, bounds };
}

export const shoreAt = ({ points, starts }: SharedShores, index: number) =>
  points.subarray(starts[index], starts[index + 1]);

/** A shore that is the same within a box, but has few points beyond it: of those on one side of the box only the first and the last. */
function shortened(shore: Float64Array, turn: number, { south, west, north, east }: Box): Float64Array {
  const points: number[] = [];
  /** The sides of the box beyond which all points since the last one that counts lie, as bits. */
  let sides = 0;
  let isSkipping = false;
  for (let i = 0; i < shore.length; i += 2) {
    const [lng, lat] = [(shore[i] as number) + turn, shore[i + 1] as number];
    const beyond =
      (lng < west ? 1 : 0) | (lng > east ? 2 : 0) | (lat < south ? 4 : 0) | (lat > north ? 8 : 0);
    if (sides & beyond) {
      sides &= beyond;
      if (isSkipping) points.length -= 2;
      isSkipping = true;
    } else {
      sides = beyond;
      isSkipping = false;
    }
    points.push(lng, lat);
  }
  return Float64Array.from(points);
}

/** Finds the shores that reach into a box, whichever way their longitudes are counted. */
export function shoresIn(shores: SharedShores, box: Box): { index: number; shore: Float64Array }[] {
  const { bounds } = shores;
  const found: { index: number; shore: Float64Array }[] = [];
  for (let i = 0; i < bounds.length; i += 4) {
    if ((bounds[i] as number) > box.north || (bounds[i + 2] as number) < box.south) continue;
    for (const turn of [-360, 0, 360])
      if ((bounds[i + 1] as number) + turn <= box.east && (bounds[i + 3] as number) + turn >= box.west)
        found.push({ index: i / 4, shore: shortened(shoreAt(shores, i / 4), turn, box) });
  }
  return found;
}
