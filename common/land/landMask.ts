import { foldLongitude } from '../sphere';
import { HAIR, REFERENCE, type ShoresByBlock } from './shoresByBlock';

/**
 * Spatial index of shores for fast land tests: blocks of one degree, each made when it is first needed. Every thread has its own.
 */
export interface LandMask {
  /** By row from the south and column from 180° W. Read with `blockAt`. */
  blocks: (Block | undefined)[];
  makeBlock(index: number): Block;
  /** All that the mask is made of: a coastline, and areas that are closed. */
  shores: readonly ShoresByBlock[];
  /** See `lakeAt`. */
  lakes: Float32Array;
}

/** A block, divided into squares. The more shore it has the smaller they are, so that each has only a few segments. */
export interface Block {
  /** The number of rows of squares, and of columns: a multiple of ten. They are numbered by rows from the south-west. */
  size: number;
  /**
   * For each square, `squareOf` the index in this array of its first segment, and the depth of its reference point. Then the same of the
   * array's length, and the segments. A segment is the index in `corners` at which it begins. It ends at the next corner.
   */
  squares: Int32Array;
  /** The shores, as alternating longitudes and latitudes. */
  corners: Float32Array;
}

// The depth of a position is how often the shores run around it, counter-clockwise: 0 in open water, 1 on land, and more where land and
// dangers overlap.
/** Leaves room for eight million segments in a block. */
const DEPTH_BITS = 8;
const MAX_DEPTH = 2 ** (DEPTH_BITS - 1) - 1;
export const squareOf = (first: number, depth: number) =>
  (first << DEPTH_BITS) | (Math.min(depth, MAX_DEPTH) & (2 ** DEPTH_BITS - 1));
export const firstIn = (square: number) => square >> DEPTH_BITS;
const depthIn = (square: number) => (square << (32 - DEPTH_BITS)) >> (32 - DEPTH_BITS);

const withoutShore = (depth: 0 | 1): Block => ({
  size: 10,
  squares: new Int32Array(101).fill(squareOf(101, depth)),
  corners: new Float32Array(),
});

/** All blocks without a shore are one of these. */
export const SEA = withoutShore(0);
export const LAND = withoutShore(1);

/** The row and column of the 0.1° cell that contains a position, counted from the south pole and from 180° W. */
export const rowOf = (lat: number) => Math.min(1799, Math.max(0, Math.floor((lat + 90) * 10)));
export const colOf = (lng: number) => Math.floor((lng + 180) * 10);
/** The index in `blocks` for the cell in a row and column. */
export const blockOf = (row: number, col: number) => Math.floor(row / 10) * 360 + Math.floor(col / 10);

export function blockAt(mask: LandMask, index: number): Block {
  const known = mask.blocks[index];
  if (known) return known;
  const block = mask.makeBlock(index);
  mask.blocks[index] = block;
  return block;
}

/** The shore segments that touch the cell in a row and column, as `Block` has them. */
export function segmentsInCell({ size, squares }: Block, row: number, col: number): Set<number> {
  const segments = new Set<number>();
  const width = size / 10;
  const corner = ((row % 10) * size + (col % 10)) * width;
  for (let square = corner; square < corner + width * size; square += size) {
    const end = firstIn(squares[square + width] as number);
    for (let i = firstIn(squares[square] as number); i < end; i++) segments.add(squares[i] as number);
  }
  return segments;
}

/** What there is in the cell in a row and column. */
export function cellKind({ size, squares }: Block, row: number, col: number): 'sea' | 'land' | 'shore' {
  const width = size / 10;
  const corner = ((row % 10) * size + (col % 10)) * width;
  for (let square = corner; square < corner + width * size; square += size)
    if (firstIn(squares[square] as number) < firstIn(squares[square + width] as number)) return 'shore';
  return depthIn(squares[corner] as number) === 0 ? 'sea' : 'land';
}

export function isLandIn(mask: LandMask, lat: number, lng: number): boolean {
  const x = foldLongitude(lng) + HAIR;
  const y = Math.min(90, Math.max(-90, lat));
  const south = Math.min(89, Math.floor(y));
  const west = Math.min(179, Math.floor(x));
  const { size, squares, corners } = blockAt(mask, (south + 90) * 360 + west + 180);
  const row = Math.min(size - 1, Math.floor((y - south) * size));
  const col = Math.min(size - 1, Math.floor((x - west) * size));
  const square = squares[row * size + col] as number;
  const end = firstIn(squares[row * size + col + 1] as number);
  let depth = depthIn(square);
  const x0 = west + col / size + REFERENCE;
  const y0 = south + row / size + REFERENCE;
  const [dx, dy] = [x - x0, lat - y0];
  for (let i = firstIn(square); i < end; i++) {
    // Like `crossingFraction` for legs, in coordinates from the reference point, which is faster.
    const corner = squares[i] as number;
    const ax = (corners[corner] as number) - x0;
    const ay = (corners[corner + 1] as number) - y0;
    const bx = (corners[corner + 2] as number) - x0;
    const by = (corners[corner + 3] as number) - y0;
    const a = dx * ay - dy * ax;
    const b = dx * by - dy * bx;
    const from = bx * ay - by * ax;
    const to = from + b - a;
    // Without branches, whose outcome the processor would mostly guess wrong.
    depth += (Number(a > 0) - Number(b > 0)) * (Number(from > 0) ^ Number(to > 0));
  }
  return depth !== 0;
}
