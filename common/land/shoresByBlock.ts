import type { Ring } from './landRings';

/** Shores sorted into blocks of one degree. Blocks are numbered by rows from the south pole, and in each row from 180° W. */
export interface ShoresByBlock {
  /** For each block, the depth of its reference point (`Block`): 1 on land. */
  depths: Int16Array;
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
 * How far the reference point of a square of the land mask lies north and east of the square's corner, in degrees. The depth of
 * a point in the square is that of this one, plus or minus 1 for each segment between them. Off round numbers, so that no shore of the data
 * runs through it.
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

/** Sorts shores. Those of the coast come sorted, from `openLand`. */
export function sortShores(rings: readonly Ring[]): ShoresByBlock {
  const segments = new Map<number, number[]>();
  // At first only by how much a block is deeper than the one to its west.
  const depths = new Int16Array(BLOCKS);
  const deepen = (row: number, col: number, by: number) => {
    if (col < BLOCK_COLS) depths[row * BLOCK_COLS + col] = (depths[row * BLOCK_COLS + col] as number) + by;
  };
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
      for (let row = Math.ceil(Math.min(y1, y2) + 90 - BLOCK_REFERENCE.lat); row < end; row++) {
        const east = lngAt(x1, y1, x2, y2, row - 90 + BLOCK_REFERENCE.lat) + 180;
        const turn = Math.floor(east / 360);
        const by = y1 > y2 ? 1 : -1;
        deepen(row, Math.floor(east - turn * 360 - BLOCK_REFERENCE.lng) + 1, by);
        // Rings may run on beyond 180°: then the row starts within them.
        deepen(row, 0, -by * turn);
      }
    }
  for (let block = 0; block < BLOCKS; block++)
    if (block % BLOCK_COLS > 0) depths[block] = (depths[block] as number) + (depths[block - 1] as number);
  return {
    depths,
    hasShore: (block) => segments.has(block),
    eachSegment(block, visit) {
      const inBlock = segments.get(block) ?? [];
      for (let i = 0; i < inBlock.length; i += 4)
        visit(...(inBlock.slice(i, i + 4) as [number, number, number, number]));
    },
  };
}
