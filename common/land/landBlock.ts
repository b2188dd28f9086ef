import { type Block, firstIn, LAND, type LandMask, SEA, squareOf } from './landMask';
import { BLOCK_REFERENCE, HAIR, lngAt, REFERENCE, type ShoresByBlock } from './shoresByBlock';

/** The squares of a block are made smaller while it has more shore segments than this for each of them. */
const SEGMENTS_PER_SQUARE = 1.5;
const MAX_SIZE = 80;

function sizeFor(segments: number): number {
  let size = 10;
  while (size < MAX_SIZE && segments > SEGMENTS_PER_SQUARE * size * size) size *= 2;
  return size;
}

/** Makes a block of the given shores. What lies in any of them is land. */
export function blockOfShores(shores: readonly ShoresByBlock[], index: number): Block {
  let depth = shores.reduce((sum, { depths }) => sum + (depths[index] as number), 0);
  if (!shores.some((some) => some.hasShore(index))) return depth === 0 ? SEA : LAND;

  const points: number[] = [];
  /** All segments, as in `Block`. */
  const all: number[] = [];
  for (const some of shores)
    some.eachSegment(index, (x1, y1, x2, y2) => {
      if (points.at(-2) !== x1 || points.at(-1) !== y1) points.push(x1, y1);
      all.push(points.length - 2);
      points.push(x2, y2);
    });

  const size = sizeFor(all.length);
  const count = size * size;
  /** The square of each segment, and the segment itself. One that touches several squares is there as often. */
  const pairs: number[] = [];
  /** For each square the number of its segments. */
  const counts = new Uint32Array(count);
  /** By how much each square's reference point is deeper than the one before: to the west, or in the first column the south. */
  const steps = new Int16Array(count);
  const deepen = (row: number, col: number, by: number) => {
    if (row < size && col < size) steps[row * size + col] = (steps[row * size + col] as number) + by;
  };
  const [south, west] = [Math.floor(index / 360) - 90, (index % 360) - 180];
  for (const segment of all) {
    const x1 = (points[segment] as number) - west;
    const y1 = (points[segment + 1] as number) - south;
    const x2 = (points[segment + 2] as number) - west;
    const y2 = (points[segment + 3] as number) - south;
    const [low, high] = [Math.min(y1, y2), Math.max(y1, y2)];
    const lastRow = Math.min(size - 1, Math.floor((high + HAIR) * size));
    for (let row = Math.max(0, Math.floor((low - HAIR) * size)); row <= lastRow; row++) {
      const a = lngAt(x1, y1, x2, y2, row / size - HAIR);
      const b = lngAt(x1, y1, x2, y2, (row + 1) / size + HAIR);
      const lastCol = Math.min(size - 1, Math.floor((Math.max(a, b) + HAIR) * size));
      for (let col = Math.max(0, Math.floor((Math.min(a, b) - HAIR) * size)); col <= lastCol; col++) {
        const square = row * size + col;
        counts[square] = (counts[square] as number) + 1;
        pairs.push(square, segment);
      }
    }
    const endRow = Math.min(size, Math.ceil((high - REFERENCE) * size));
    for (let row = Math.max(0, Math.ceil((low - REFERENCE) * size)); row < endRow; row++) {
      const lng = lngAt(x1, y1, x2, y2, row / size + REFERENCE);
      const col = Math.ceil((lng - REFERENCE) * size);
      const by = y1 > y2 ? 1 : -1;
      if (col > 0) deepen(row, col, by);
      if (col > 0 && row === 0 && lng < BLOCK_REFERENCE.lng) depth -= by;
    }
    if (x1 < REFERENCE !== x2 < REFERENCE) {
      const row = Math.ceil((lngAt(y1, x1, y2, x2, REFERENCE) - REFERENCE) * size);
      if (row > 0) deepen(row, 0, x1 < x2 ? 1 : -1);
    }
  }

  // Both arrays in one piece of memory, because a test for land mostly waits for that.
  const length = count + 1 + pairs.length / 2;
  const memory = new ArrayBuffer(4 * (length + points.length));
  const squares = new Int32Array(memory, 0, length);
  const corners = new Float32Array(memory, 4 * length);
  corners.set(points);
  let end = count + 1;
  for (let square = 0; square < count; square++) {
    const before = square % size > 0 ? square - 1 : square - size;
    if (before >= 0) steps[square] = (steps[square] as number) + (steps[before] as number);
    squares[square] = squareOf(end, depth + (steps[square] as number));
    end += counts[square] as number;
  }
  squares[count] = squareOf(end, 0);
  for (let i = 0; i < pairs.length; i += 2) {
    const square = pairs[i] as number;
    const left = counts[square] as number;
    counts[square] = left - 1;
    squares[firstIn(squares[square + 1] as number) - left] = pairs[i + 1] as number;
  }
  return { size, squares, corners };
}

export const noBlocks = () => new Array<Block | undefined>(180 * 360);

export const landMaskOf = (shores: ShoresByBlock, lakes: Float32Array = new Float32Array()): LandMask => ({
  blocks: noBlocks(),
  makeBlock: (index) => blockOfShores([shores], index),
  shores: [shores],
  lakes,
});
