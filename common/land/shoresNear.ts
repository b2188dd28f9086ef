import { foldLongitude, type LatLng, longitudeDifference, placeOnLeg } from '../sphere';
import { type Block, blockAt, cellOf, colOf, isLandIn, type LandMask, rowOf } from './landMask';
import { HAIR, lngAt } from './shoresByBlock';

/** Fraction of a leg, from 0 to 1, at which it crosses a shore segment; -1 when it doesn't. */
export function crossingFraction(
  shore: Float32Array,
  piece: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
): number {
  const ax = shore[piece * 4] as number;
  const ay = shore[piece * 4 + 1] as number;
  const bx = shore[piece * 4 + 2] as number;
  const by = shore[piece * 4 + 3] as number;
  const a = (x2 - x1) * (ay - y1) - (y2 - y1) * (ax - x1);
  const b = (x2 - x1) * (by - y1) - (y2 - y1) * (bx - x1);
  if (a > 0 === b > 0) return -1;
  const from = (bx - ax) * (y1 - ay) - (by - ay) * (x1 - ax);
  const to = (bx - ax) * (y2 - ay) - (by - ay) * (x2 - ax);
  return from > 0 === to > 0 ? -1 : from / (from - to);
}

/**
 * The callback of `eachShoreNear`. Gets an array of shore segments with the range to look at, from `first` up to `end`, and the
 * leg's longitudes unwrapped to theirs. Returning true ends the search.
 */
type Look = (shore: Float32Array, first: number, end: number, x1: number, x2: number) => boolean;

/** Cells with more pieces of shore than this are divided. */
const MANY_PIECES = 40;
/** Number of rows and columns that they are divided into. */
const PARTS = 8;

/** The shore of a cell of the land mask with many islets, sorted into 64 squares, by rows from the south-west. */
interface DividedCell {
  south: number;
  west: number;
  /** For each square the index of its first piece in `shore`, and at last the number of pieces. */
  starts: Uint32Array;
  /** As in `LandMask`. */
  shore: Float32Array;
}

const dividedCells = new WeakMap<Block, Map<number, DividedCell>>();

/** The row or column of squares in a cell, by the distance from its corner. */
const partOf = (degrees: number) => Math.max(0, Math.min(PARTS - 1, Math.floor(degrees * 10 * PARTS)));

function dividedCell(block: Block, cell: number, row: number, col: number): DividedCell {
  let cells = dividedCells.get(block);
  if (!cells) {
    cells = new Map();
    dividedCells.set(block, cells);
  }
  const known = cells.get(cell);
  if (known) return known;
  const [south, west] = [row / 10 - 90, col / 10 - 180];
  const squares = Array.from({ length: PARTS * PARTS }, (): number[] => []);
  for (let i = (block.starts[cell] as number) * 4; i < (block.starts[cell + 1] as number) * 4; i += 4) {
    const piece = Array.from(block.shore.subarray(i, i + 4)) as [number, number, number, number];
    const [x1, y1, x2, y2] = piece;
    const lastRow = partOf(Math.max(y1, y2) - south + HAIR);
    for (let row = partOf(Math.min(y1, y2) - south - HAIR); row <= lastRow; row++) {
      const a = lngAt(...piece, south + row / 10 / PARTS - HAIR);
      const b = lngAt(...piece, south + (row + 1) / 10 / PARTS + HAIR);
      const lastCol = partOf(Math.max(a, b) - west + HAIR);
      for (let col = partOf(Math.min(a, b) - west - HAIR); col <= lastCol; col++)
        squares[row * PARTS + col]?.push(x1, y1, x2, y2);
    }
  }
  const starts = new Uint32Array(squares.length + 1);
  for (const [square, { length }] of squares.entries())
    starts[square + 1] = (starts[square] as number) + length / 4;
  const divided = { south, west, starts, shore: Float32Array.from(squares.flat()) };
  cells.set(cell, divided);
  return divided;
}

/** Like `eachShoreNear`, in the squares of a cell. Returns whether the search has ended. */
function lookInSquares(
  { south, west, starts, shore }: DividedCell,
  [lat1, x1, lat2, x2]: readonly [number, number, number, number],
  withinLat: number,
  withinLng: number,
  look: Look,
): boolean {
  const lastRow = partOf(Math.max(lat1, lat2) + withinLat - south + HAIR);
  for (let row = partOf(Math.min(lat1, lat2) - withinLat - south - HAIR); row <= lastRow; row++) {
    const a = lngAt(x1, lat1, x2, lat2, south + row / 10 / PARTS - withinLat - HAIR);
    const b = lngAt(x1, lat1, x2, lat2, south + (row + 1) / 10 / PARTS + withinLat + HAIR);
    const firstSquare = row * PARTS + partOf(Math.min(a, b) - withinLng - west - HAIR);
    const lastSquare = row * PARTS + partOf(Math.max(a, b) + withinLng - west + HAIR);
    const first = starts[firstSquare] as number;
    const end = starts[lastSquare + 1] as number;
    if (first < end && look(shore, first, end, x1, x2)) return true;
  }
  return false;
}

/**
 * Calls `look` for the shore segments in the cells that a leg crosses or passes within `withinLat` and `withinLng` degrees. The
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
  const firstRow = rowOf(Math.min(lat1, lat2) - withinLat - HAIR);
  const lastRow = rowOf(Math.max(lat1, lat2) + withinLat + HAIR);
  for (let blockRow = Math.floor(firstRow / 10); blockRow * 10 <= lastRow; blockRow++) {
    const a = lngAt(x1, lat1, x2, lat2, blockRow - 90 - withinLat);
    const b = lngAt(x1, lat1, x2, lat2, blockRow - 89 + withinLat);
    const west = Math.min(a, b) - withinLng - HAIR;
    const east = Math.max(a, b) + withinLng + HAIR;
    for (let blockCol = Math.floor(west + 180); blockCol <= east + 180; blockCol++) {
      const turn = Math.floor(blockCol / 360) * 360;
      const block = blockAt(mask, blockRow * 360 + blockCol - turn);
      const { starts, shore } = block;
      if (shore.length === 0) continue;
      const endRow = Math.min(blockRow * 10 + 9, lastRow);
      for (let row = Math.max(blockRow * 10, firstRow); row <= endRow; row++) {
        const c = lngAt(x1, lat1, x2, lat2, row / 10 - 90 - withinLat);
        const d = lngAt(x1, lat1, x2, lat2, (row + 1) / 10 - 90 + withinLat);
        const firstCol = Math.max(blockCol * 10, colOf(Math.min(c, d) - withinLng - HAIR));
        const lastCol = Math.min(blockCol * 10 + 9, colOf(Math.max(c, d) + withinLng + HAIR));
        if (firstCol > lastCol) continue;
        // Neighbouring cells of a row are contiguous in `starts`, and so are their segments in `shore`.
        const cell = cellOf(row, firstCol - turn * 10);
        const first = starts[cell] as number;
        const end = starts[cell + lastCol - firstCol + 1] as number;
        if (first === end) continue;
        // Legs that are only tested for a crossing lie all over the world: dividing their cells would take longer.
        if (withinLat === 0 || end - first <= MANY_PIECES) {
          if (look(shore, first, end, x1 - turn, x2 - turn)) return;
          continue;
        }
        for (let col = firstCol; col <= lastCol; col++) {
          const divided = dividedCell(block, cell + col - firstCol, row, col - turn * 10);
          if (lookInSquares(divided, [lat1, x1 - turn, lat2, x2 - turn], withinLat, withinLng, look)) return;
        }
      }
    }
  }
}

/** Whether a leg crosses a shore. One that lies entirely on land doesn't. */
export function meetsShore(mask: LandMask, lat1: number, lng1: number, lat2: number, lng2: number): boolean {
  let met = false;
  eachShoreNear(mask, [lat1, lng1, lat2, lng2], 0, 0, (shore, first, end, x1, x2) => {
    for (let piece = first; piece < end && !met; piece++)
      met = crossingFraction(shore, piece, x1, lat1, x2, lat2) >= 0;
    return met;
  });
  return met;
}

/** The stretches of a leg that lie on land, as fractions of its length from 0 to 1. */
export function landStretches(mask: LandMask, from: LatLng, to: LatLng): { from: number; to: number }[] {
  const fractions = new Set([0, 1]);
  eachShoreNear(mask, [from.lat, from.lng, to.lat, to.lng], 0, 0, (shore, first, end, x1, x2) => {
    for (let piece = first; piece < end; piece++) {
      const fraction = crossingFraction(shore, piece, x1, from.lat, x2, to.lat);
      if (fraction >= 0) fractions.add(fraction);
    }
    return false;
  });
  const shores = [...fractions].sort((a, b) => a - b);
  return shores.slice(1).flatMap((end, i) => {
    const start = shores[i] as number;
    const middle = placeOnLeg(from, to, (start + end) / 2);
    return end - start > 1e-9 && isLandIn(mask, middle.lat, middle.lng) ? [{ from: start, to: end }] : [];
  });
}
