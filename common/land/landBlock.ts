import { type Block, LAND, type LandMask, SEA } from './landMask';
import { BLOCK_REFERENCE, HAIR, lngAt, REFERENCE, type ShoresByBlock } from './shoresByBlock';

/** The squares of a block are made smaller while it has more shore segments than this for each of them. */
const SEGMENTS_PER_SQUARE = 2;
const MAX_SIZE = 80;

function sizeFor(segments: number): number {
  let size = 10;
  while (size < MAX_SIZE && segments > SEGMENTS_PER_SQUARE * size * size) size *= 2;
  return size;
}

/** Makes a block of the given shores. What lies in an odd number of them is land. */
export function blockOfShores(shores: readonly ShoresByBlock[], index: number): Block {
  let isLand = shores.reduce((land, { inside }) => land ^ (inside[index] as number), 0);
  if (!shores.some((some) => some.hasShore(index))) return isLand ? LAND : SEA;

  // From the block's south-western corner: the squares are found by it.
  const [south, west] = [Math.floor(index / 360) - 90, (index % 360) - 180];
  const corners: number[] = [];
  /** All segments, as in `Block`. */
  const all: number[] = [];
  for (const some of shores)
    some.eachSegment(index, (x1, y1, x2, y2) => {
      if (corners.at(-2) !== x1 || corners.at(-1) !== y1) corners.push(x1, y1);
      all.push(corners.length - 2);
      corners.push(x2, y2);
    });

  const size = sizeFor(all.length);
  /** The squares of each segment, and the segments themselves. */
  const squares: number[] = [];
  const segments: number[] = [];
  /** At first for each square the number of its segments. */
  const starts = new Uint32Array(size * size + 1);
  /** At first 1 for each square whose reference point has a shore between it and the one before: to the west, or in the south. */
  const inside = new Uint8Array(size * size);
  const turn = (row: number, col: number) => {
    if (row < size && col < size) inside[row * size + col] = 1 - (inside[row * size + col] as number);
  };
  for (const segment of all) {
    const x1 = (corners[segment] as number) - west;
    const y1 = (corners[segment + 1] as number) - south;
    const x2 = (corners[segment + 2] as number) - west;
    const y2 = (corners[segment + 3] as number) - south;
    const [low, high] = [Math.min(y1, y2), Math.max(y1, y2)];
    const lastRow = Math.min(size - 1, Math.floor((high + HAIR) * size));
    for (let row = Math.max(0, Math.floor((low - HAIR) * size)); row <= lastRow; row++) {
      const a = lngAt(x1, y1, x2, y2, row / size - HAIR);
      const b = lngAt(x1, y1, x2, y2, (row + 1) / size + HAIR);
      const lastCol = Math.min(size - 1, Math.floor((Math.max(a, b) + HAIR) * size));
      for (let col = Math.max(0, Math.floor((Math.min(a, b) - HAIR) * size)); col <= lastCol; col++) {
        const square = row * size + col;
        starts[square] = (starts[square] as number) + 1;
        squares.push(square);
        segments.push(segment);
      }
    }
    const endRow = Math.min(size, Math.ceil((high - REFERENCE) * size));
    for (let row = Math.max(0, Math.ceil((low - REFERENCE) * size)); row < endRow; row++) {
      const lng = lngAt(x1, y1, x2, y2, row / size + REFERENCE);
      const col = Math.ceil((lng - REFERENCE) * size);
      if (col > 0) turn(row, col);
      if (col > 0 && row === 0 && lng < BLOCK_REFERENCE.lng) isLand = 1 - isLand;
    }
    if (x1 < REFERENCE !== x2 < REFERENCE) {
      const row = Math.ceil((lngAt(y1, x1, y2, x2, REFERENCE) - REFERENCE) * size);
      if (row > 0) turn(row, 0);
    }
  }

  for (let square = 0; square < inside.length; square++) {
    const before = square % size > 0 ? square - 1 : square - size;
    inside[square] = (before < 0 ? isLand : (inside[before] as number)) ^ (inside[square] as number);
  }
  // Counting sort: `starts` now becomes the index after each square's last segment. Storing a segment lowers it by one.
  for (let square = 1; square < starts.length; square++)
    starts[square] = (starts[square] as number) + (starts[square - 1] as number);
  const sorted = new Uint32Array(segments.length);
  for (let i = segments.length - 1; i >= 0; i--) {
    const square = squares[i] as number;
    const place = (starts[square] as number) - 1;
    starts[square] = place;
    sorted[place] = segments[i] as number;
  }
  return { size, inside, starts, segments: sorted, corners: Float32Array.from(corners) };
}

export const noBlocks = () => new Array<Block | undefined>(180 * 360);

export const landMaskOf = (shores: ShoresByBlock, lakes: Float32Array = new Float32Array()): LandMask => ({
  blocks: noBlocks(),
  makeBlock: (index) => blockOfShores([shores], index),
  shores: [shores],
  lakes,
});
