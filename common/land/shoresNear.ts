import { foldLongitude, type LatLng, longitudeDifference, placeOnLeg } from '../sphere';
import { type Block, blockAt, firstIn, isLandIn, type LandMask } from './landMask';
import { HAIR, lngAt } from './shoresByBlock';

/** Fraction of a leg, from 0 to 1, at which it crosses the shore segment that begins at `corner`; -1 when it doesn't. */
export function crossingFraction(
  corners: Float32Array,
  corner: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
): number {
  const ax = corners[corner] as number;
  const ay = corners[corner + 1] as number;
  const bx = corners[corner + 2] as number;
  const by = corners[corner + 3] as number;
  const a = (x2 - x1) * (ay - y1) - (y2 - y1) * (ax - x1);
  const b = (x2 - x1) * (by - y1) - (y2 - y1) * (bx - x1);
  if (a > 0 === b > 0) return -1;
  const from = (bx - ax) * (y1 - ay) - (by - ay) * (x1 - ax);
  const to = (bx - ax) * (y2 - ay) - (by - ay) * (x2 - ax);
  return from > 0 === to > 0 ? -1 : from / (from - to);
}

/**
 * The callback of `eachShoreNear`. Gets a block with the range of segments in its `squares` to look at, from `first` up to `end`, and the leg's
 * longitudes unwrapped to theirs. Returning true ends the search.
 */
type Look = (block: Block, first: number, end: number, x1: number, x2: number) => boolean;

/**
 * Calls `look` for the shore segments in the squares that a leg crosses or passes within `withinLat` and `withinLng` degrees. The
 * leg is linear in latitude and longitude and goes the short way round.
 */
export function eachShoreNear(
  mask: LandMask,
  [lat1, lng1, lat2, lng2]: readonly [number, number, number, number],
  withinLat: number,
  withinLng: number,
  look: Look,
) {
  const x1 = foldLongitude(lng1) + HAIR;
  const x2 = x1 + longitudeDifference(lng1, lng2);
  // Plain variables in all loops: small arrays would be allocated by the million.
  const low = Math.min(lat1, lat2) - withinLat - HAIR;
  const high = Math.max(lat1, lat2) + withinLat + HAIR;
  const lastSouth = Math.min(89, Math.floor(high));
  for (let south = Math.max(-90, Math.floor(low)); south <= lastSouth; south++) {
    const a = lngAt(x1, lat1, x2, lat2, south - withinLat);
    const b = lngAt(x1, lat1, x2, lat2, south + 1 + withinLat);
    const lastWest = Math.floor(Math.max(a, b) + withinLng + HAIR);
    for (let west = Math.floor(Math.min(a, b) - withinLng - HAIR); west <= lastWest; west++) {
      const turn = Math.floor((west + 180) / 360) * 360;
      const block = blockAt(mask, (south + 90) * 360 + west + 180 - turn);
      if (block.corners.length === 0) continue;
      const { size, squares } = block;
      const lastRow = Math.min(size - 1, Math.floor((high - south) * size));
      for (let row = Math.max(0, Math.floor((low - south) * size)); row <= lastRow; row++) {
        const c = lngAt(x1, lat1, x2, lat2, south + row / size - withinLat);
        const d = lngAt(x1, lat1, x2, lat2, south + (row + 1) / size + withinLat);
        const firstCol = Math.max(0, Math.floor((Math.min(c, d) - withinLng - HAIR - west) * size));
        const lastCol = Math.min(size - 1, Math.floor((Math.max(c, d) + withinLng + HAIR - west) * size));
        if (firstCol > lastCol) continue;
        // Neighbouring squares of a row are contiguous, and so are their segments.
        const first = firstIn(squares[row * size + firstCol] as number);
        const end = firstIn(squares[row * size + lastCol + 1] as number);
        if (first < end && look(block, first, end, x1 - turn, x2 - turn)) return;
      }
    }
  }
}

/** Whether a leg crosses a shore. One that lies entirely on land doesn't. */
export function meetsShore(mask: LandMask, lat1: number, lng1: number, lat2: number, lng2: number): boolean {
  let met = false;
  eachShoreNear(mask, [lat1, lng1, lat2, lng2], 0, 0, ({ squares, corners }, first, end, x1, x2) => {
    for (let i = first; i < end && !met; i++)
      met = crossingFraction(corners, squares[i] as number, x1, lat1, x2, lat2) >= 0;
    return met;
  });
  return met;
}

/** The stretches of a leg that lie on land, as fractions of its length from 0 to 1. */
export function landStretches(mask: LandMask, from: LatLng, to: LatLng): { from: number; to: number }[] {
  const fractions = new Set([0, 1]);
  eachShoreNear(
    mask,
    [from.lat, from.lng, to.lat, to.lng],
    0,
    0,
    ({ squares, corners }, first, end, x1, x2) => {
      for (let i = first; i < end; i++) {
        const fraction = crossingFraction(corners, squares[i] as number, x1, from.lat, x2, to.lat);
        if (fraction >= 0) fractions.add(fraction);
      }
      return false;
    },
  );
  const shores = [...fractions].sort((a, b) => a - b);
  return shores.slice(1).flatMap((end, i) => {
    const start = shores[i] as number;
    const middle = placeOnLeg(from, to, (start + end) / 2);
    return end - start > 1e-9 && isLandIn(mask, middle.lat, middle.lng) ? [{ from: start, to: end }] : [];
  });
}
