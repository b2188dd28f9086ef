import { foldLongitude } from '../sphere';
import type { Ring } from './landRings';

/** Shores sorted into blocks of one degree. Blocks are numbered by rows from the south pole, and in each row from 180° W. */
export interface ShoresByBlock {
  /** For each block, 1 when its reference point lies on land. */
  inside: Uint8Array;
  /** Whether any shore touches a block. Otherwise it is all land or all sea. */
  hasShore(block: number): boolean;
  /** Calls `visit` for each segment of shore that touches a block. */
  eachSegment(block: number, visit: (x1: number, y1: number, x2: number, y2: number) => void): void;
}

export const BLOCK_ROWS = 180;
export const BLOCK_COLS = 360;
export const BLOCKS = BLOCK_ROWS * BLOCK_COLS;

/** Offset in degrees that moves legs off the edges of cells and off 180°, where they would be ambiguous. */
export const HAIR = 1e-9;

/**
 * How far the reference point of a square of the land mask lies north and east of the square's corner, in degrees. A point in the square
 * is on the same side of the shore as this one if the line between them crosses an even number of segments. Off round numbers, so that
 * no shore of the data runs through it.
 */
export const REFERENCE = 0.00123;

/** The same for a block, as `ShoresByBlock` has it. */
export const BLOCK_REFERENCE = { lat: REFERENCE, lng: 0.05123 };

/** Longitude at which a segment crosses a latitude, or that of its nearer end if it doesn't. The same in both directions. */
export function lngAt(x1: number, y1: number, x2: number, y2: number, lat: number): number {
  const isNorthwards = y1 <= y2;
  const south = isNorthwards ? y1 : y2;
  const north = isNorthwards ? y2 : y1;
  const from = isNorthwards ? x1 : x2;
  const to = isNorthwards ? x2 : x1;
  if (lat <= south) return from;
  if (lat >= north) return to;
  return from + ((to - from) * (lat - south)) / (north - south);
}

/**
 * Calls `visit` for each block that a segment touches. `west` is what its longitudes have too much there: a multiple of 360°.
 */
export function eachBlockOn(
  [x1, y1, x2, y2]: readonly [number, number, number, number],
  visit: (block: number, west: number) => void,
) {
  const lastRow = Math.min(BLOCK_ROWS - 1, Math.floor(Math.max(y1, y2) + 90 + HAIR));
  for (let row = Math.max(0, Math.floor(Math.min(y1, y2) + 90 - HAIR)); row <= lastRow; row++) {
    const [a, b] = [lngAt(x1, y1, x2, y2, row - 90), lngAt(x1, y1, x2, y2, row - 89)];
    const lastCol = Math.floor(Math.max(a, b) + 180 + HAIR);
    for (let col = Math.floor(Math.min(a, b) + 180 - HAIR); col <= lastCol; col++) {
      const west = Math.floor(col / BLOCK_COLS) * BLOCK_COLS;
      visit(row * BLOCK_COLS + col - west, west);
    }
  }
}

/** The blocks on land. `crossings` has for each row the longitudes at which the parallel of its reference points crosses a shore. */
function blocksOnLand(crossings: readonly (readonly number[])[]): Uint8Array {
  const inside = new Uint8Array(BLOCKS);
  for (const [row, lngs] of crossings.entries()) {
    // Rings may run on beyond 180°. An odd number of crossings there means that the row starts on land.
    let land = lngs.filter((lng) => Math.floor((lng + 180) / 360) % 2 !== 0).length % 2;
    const eastwards = Float64Array.from(lngs, foldLongitude).sort();
    let next = 0;
    for (let col = 0; col < BLOCK_COLS; col++) {
      for (; (eastwards[next] as number) < col - 180 + BLOCK_REFERENCE.lng; next++) land = 1 - land;
      inside[row * BLOCK_COLS + col] = land;
    }
  }
  return inside;
}

/** Sorts shores. Those of the coast come sorted, from `openLand`. */
export function sortShores(rings: readonly Ring[]): ShoresByBlock {
  const segments = new Map<number, number[]>();
  const crossings = Array.from({ length: BLOCK_ROWS }, (): number[] => []);
  for (const ring of rings)
    for (let i = 0; i < ring.length - 2; i += 2) {
      const segment = Array.from(ring.subarray(i, i + 4)) as [number, number, number, number];
      const [x1, y1, x2, y2] = segment;
      eachBlockOn(segment, (block, west) => {
        const others = segments.get(block);
        if (others) others.push(x1 - west, y1, x2 - west, y2);
        else segments.set(block, [x1 - west, y1, x2 - west, y2]);
      });
      const end = Math.ceil(Math.max(y1, y2) + 90 - BLOCK_REFERENCE.lat);
      for (let row = Math.ceil(Math.min(y1, y2) + 90 - BLOCK_REFERENCE.lat); row < end; row++)
        crossings[row]?.push(lngAt(x1, y1, x2, y2, row - 90 + BLOCK_REFERENCE.lat));
    }
  return {
    inside: blocksOnLand(crossings),
    hasShore: (block) => segments.has(block),
    eachSegment(block, visit) {
      const inBlock = segments.get(block) ?? [];
      for (let i = 0; i < inBlock.length; i += 4)
        visit(...(inBlock.slice(i, i + 4) as [number, number, number, number]));
    },
  };
}
