import { foldLongitude } from '../sphere';
import { HAIR, lngAt, REFERENCE, type ShoresByBlock } from './shoresByBlock';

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

/**
 * A block of 100 cells of 0.1°, each with the few shore segments that run through it. The cells are in ten rows of ten, from the
 * south-west.
 */
export interface Block {
  /** For each cell, the index of its first segment in `shore`; at last the number of segments. */
  starts: Uint32Array;
  /** For each cell, 1 when its reference point lies on land. */
  inside: Uint8Array;
  /** Shore segments, each as longitude and latitude of its start and of its end. Those of a cell are sorted by `bandOf`. */
  shore: Float32Array;
  /**
   * For each cell 16 bytes with two bits for each of its 64 squares: what is known of it (`SQUARE`). Filled in by `isLandIn`, which
   * then needn't look at the shore for most positions.
   */
  squares: Uint8Array;
}

const SQUARE = { unknown: 0, sea: 1, land: 2, mixed: 3 };

export const CELLS = 100;

const withoutShore = (inside: 0 | 1, square: number): Block => ({
  starts: new Uint32Array(CELLS + 1),
  inside: new Uint8Array(CELLS).fill(inside),
  shore: new Float32Array(),
  squares: new Uint8Array(CELLS * 16).fill(square * 0b01010101),
});

/** All blocks without a shore are one of these. */
export const SEA = withoutShore(0, SQUARE.sea);
export const LAND = withoutShore(1, SQUARE.land);

/** The row and column of the 0.1° cell that contains a position, counted from the south pole and from 180° W. */
export const rowOf = (lat: number) => Math.min(1799, Math.max(0, Math.floor((lat + 90) * 10)));
export const colOf = (lng: number) => Math.floor((lng + 180) * 10);
/** The index in `blocks` for the cell in a row and column. */
export const blockOf = (row: number, col: number) => Math.floor(row / 10) * 360 + Math.floor(col / 10);
/** The index of the cell in its block. */
export const cellOf = (row: number, col: number) => (row % 10) * 10 + (col % 10);

export function blockAt(mask: LandMask, index: number): Block {
  const known = mask.blocks[index];
  if (known) return known;
  const block = mask.makeBlock(index);
  mask.blocks[index] = block;
  return block;
}

/** Cells are divided into bands from south to north. */
export const BANDS = 8;

/** The band in which a latitude lies. In a cell, the segments are sorted by the bands of their southern ends. */
export const bandOf = (lat: number, row: number) =>
  Math.min(BANDS - 1, Math.max(0, Math.floor(((lat + 90) * 10 - row) * BANDS)));

/** Rows and columns of the squares in a cell. */
const SQUARES = 8;

/** A hair more than the errors of the shore's coordinates. */
const NEARLY = 1e-6;

/** Whether a shore runs through a square of a cell, or close by. */
function isMixed({ starts, shore }: Block, cell: number, south: number, west: number): boolean {
  const [from, to] = [south - NEARLY, south + 0.1 / SQUARES + NEARLY];
  for (let i = (starts[cell] as number) * 4; i < (starts[cell + 1] as number) * 4; i += 4) {
    const [x1, y1] = [shore[i] as number, shore[i + 1] as number];
    const [x2, y2] = [shore[i + 2] as number, shore[i + 3] as number];
    if (Math.max(y1, y2) < from || Math.min(y1, y2) > to) continue;
    const [a, b] = [lngAt(x1, y1, x2, y2, from), lngAt(x1, y1, x2, y2, to)];
    if (Math.max(a, b) >= west - NEARLY && Math.min(a, b) <= west + 0.1 / SQUARES + NEARLY) return true;
  }
  return false;
}

export function isLandIn(mask: LandMask, lat: number, lng: number): boolean {
  const x = foldLongitude(lng) + HAIR;
  const row = rowOf(lat);
  const col = Math.min(3599, colOf(x));
  const block = blockAt(mask, blockOf(row, col));
  const cell = cellOf(row, col);
  const squareRow = Math.max(0, Math.min(SQUARES - 1, Math.floor(((lat + 90) * 10 - row) * SQUARES)));
  const squareCol = Math.min(SQUARES - 1, Math.floor(((x + 180) * 10 - col) * SQUARES));
  const byte = cell * 16 + squareRow * 2 + (squareCol >> 2);
  const shift = (squareCol & 3) * 2;
  const known = ((block.squares[byte] as number) >> shift) & 3;
  if (known === SQUARE.sea || known === SQUARE.land) return known === SQUARE.land;
  const land = isLandInCell(block, cell, row, col, lat, x);
  if (known === SQUARE.unknown) {
    const [south, west] = [(row + squareRow / SQUARES) / 10 - 90, (col + squareCol / SQUARES) / 10 - 180];
    const found = isMixed(block, cell, south, west) ? SQUARE.mixed : land ? SQUARE.land : SQUARE.sea;
    block.squares[byte] = (block.squares[byte] as number) | (found << shift);
  }
  return land;
}

function isLandInCell(
  { starts, inside, shore }: Block,
  cell: number,
  row: number,
  col: number,
  lat: number,
  x: number,
): boolean {
  const x0 = (col + REFERENCE.x) / 10 - 180;
  const y0 = (row + REFERENCE.y) / 10 - 90;
  const [dx, dy] = [x - x0, lat - y0];
  // The northern edge of the band up to which segments can matter.
  const north = (bandOf(Math.max(lat, y0), row) + 1) / (10 * BANDS) - REFERENCE.y / 10;
  let land = inside[cell] as number;
  const end = (starts[cell + 1] as number) * 4;
  for (let i = (starts[cell] as number) * 4; i < end; i += 4) {
    // Like `crossingFraction` for legs, in coordinates from the reference point, which is faster.
    const ax = (shore[i] as number) - x0;
    const ay = (shore[i + 1] as number) - y0;
    const bx = (shore[i + 2] as number) - x0;
    const by = (shore[i + 3] as number) - y0;
    if (ay > north && by > north) break;
    const a = dx * ay - dy * ax;
    const b = dx * by - dy * bx;
    const from = bx * ay - by * ax;
    const to = from + b - a;
    // Without branches, whose outcome the processor would mostly guess wrong.
    land ^= (Number(a > 0) ^ Number(b > 0)) & (Number(from > 0) ^ Number(to > 0));
  }
  return land === 1;
}
