import { foldLongitude } from '../sphere';
import { lakeShores } from './lakes';
import type { Ring } from './landRings';

/**
 * Spatial index of the world's coastline for fast land tests. Blocks of one degree are all sea, all land, or divided into 100
 * cells of 0.1°, each with the few shore segments that run through it. It consists of typed arrays, so that one thread
 * can post it to another.
 */
export interface LandMask {
  /** For each block, by row from the south and column from 180° W: `SEA`, `LAND`, or the index of its group of 100 cells. */
  blocks: Int16Array;
  /** The same for the coast with all else that stops a yacht. See `landAndDangers`. */
  blocksWithDangers: Int16Array;
  /** For each cell, the index of its first segment in `shore`. The cells of a block are in ten rows of ten, from the south-west. */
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
  /** See `lakeShores`. */
  lakes: Float32Array;
}

/** The mask of the coastline alone. */
export type CoastMask = Omit<LandMask, 'blocksWithDangers'>;

const SQUARE = { unknown: 0, sea: 1, land: 2, mixed: 3 };

export const SEA = -1;
export const LAND = -2;

/**
 * Position of the reference point in its cell, as fractions of the cell's size. A point is on the same side of the shore as this
 * one if the line between them crosses an even number of segments. It lies far south, so that segments north of the point needn't
 * be tested, and off round numbers, so that no shore of the data runs through it.
 */
export const REFERENCE = { x: 0.5123, y: 0.0123 };

/** Offset in degrees that moves legs off the edges of cells and off 180°, where they would be ambiguous. */
export const HAIR = 1e-9;

/** The row and column of the 0.1° cell that contains a position, counted from the south pole and from 180° W. */
export const rowOf = (lat: number) => Math.min(1799, Math.max(0, Math.floor((lat + 90) * 10)));
export const colOf = (lng: number) => Math.floor((lng + 180) * 10);
/** The index in `blocks` for the cell in a row and column. */
export const blockOf = (row: number, col: number) => Math.floor(row / 10) * 360 + Math.floor(col / 10);
/** The index in `starts` and `inside` for a cell. `block` is the value in `blocks`. */
export const cellOf = (block: number, row: number, col: number) => block * 100 + (row % 10) * 10 + (col % 10);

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

/** Cells are divided into bands from south to north. */
const BANDS = 8;

/** The band in which a latitude lies. In a cell, the segments are sorted by the bands of their southern ends. */
export const bandOf = (lat: number, row: number) =>
  Math.min(BANDS - 1, Math.max(0, Math.floor(((lat + 90) * 10 - row) * BANDS)));

/**
 * Calls `visit` for each cell that a shore segment touches. `at` is the segment's place in its ring, `west` what its longitudes
 * have too much there: a multiple of 360°. Only whole numbers are passed, because others would each take fresh memory.
 */
export function eachPiece(
  rings: readonly Ring[],
  visit: (ring: Ring, at: number, row: number, col: number, west: number) => void,
) {
  for (const ring of rings)
    for (let at = 0; at < ring.length - 2; at += 2) {
      const x1 = ring[at] as number;
      const y1 = ring[at + 1] as number;
      const x2 = ring[at + 2] as number;
      const y2 = ring[at + 3] as number;
      const lastRow = rowOf(Math.max(y1, y2) + HAIR);
      for (let row = rowOf(Math.min(y1, y2) - HAIR); row <= lastRow; row++) {
        const a = lngAt(x1, y1, x2, y2, row / 10 - 90);
        const b = lngAt(x1, y1, x2, y2, (row + 1) / 10 - 90);
        const lastCol = colOf(Math.max(a, b) + HAIR);
        for (let col = colOf(Math.min(a, b) - HAIR); col <= lastCol; col++) {
          const turns = Math.floor(col / 3600);
          visit(ring, at, row, col - turns * 3600, turns * 360);
        }
      }
    }
}

/** For each row of cells, the longitudes at which the parallel through its reference points crosses a shore. */
function shoreCrossings(rings: readonly Ring[]): number[][] {
  const crossings = Array.from({ length: 1800 }, (): number[] => []);
  for (const ring of rings)
    for (let i = 0; i < ring.length - 2; i += 2) {
      const y1 = ring[i + 1] as number;
      const y2 = ring[i + 3] as number;
      const first = Math.max(0, Math.ceil((Math.min(y1, y2) + 90) * 10 - REFERENCE.y));
      const end = Math.min(1800, Math.ceil((Math.max(y1, y2) + 90) * 10 - REFERENCE.y));
      for (let row = first; row < end; row++) {
        const lat = (row + REFERENCE.y) / 10 - 90;
        crossings[row]?.push(lngAt(ring[i] as number, y1, ring[i + 2] as number, y2, lat));
      }
    }
  return crossings;
}

/** Scans each row eastwards and marks the cells, and the blocks without a shore, that lie on land. */
function fillLand({ blocks, inside }: Pick<LandMask, 'blocks' | 'inside'>, rings: readonly Ring[]) {
  for (const [row, lngs] of shoreCrossings(rings).entries()) {
    // Rings may run on beyond 180°. An odd number of crossings there means that the row starts on land.
    let land = lngs.filter((lng) => Math.floor((lng + 180) / 360) % 2 !== 0).length % 2 === 1;
    const eastwards = Float64Array.from(lngs, foldLongitude).sort();
    let next = 0;
    for (let col = 0; col < 3600; col++) {
      for (; (eastwards[next] as number) < (col + REFERENCE.x) / 10 - 180; next++) land = !land;
      const block = blocks[blockOf(row, col)] as number;
      if (block >= 0) inside[cellOf(block, row, col)] = land ? 1 : 0;
      else if (land) blocks[blockOf(row, col)] = LAND;
    }
  }
}

/**
 * Builds the index, which takes most of a second for the whole world. It goes through the shores three times, because that takes less
 * time than the memory to remember their cells. `roomIn` says how many segments `shore` gets room for after those of the coast.
 */
export function buildLandMask(
  rings: readonly Ring[],
  roomIn: (coast: Pick<CoastMask, 'blocks' | 'starts'>) => number = () => 0,
): CoastMask {
  const blocks = new Int16Array(180 * 360).fill(SEA);
  let mixed = 0;
  eachPiece(rings, (_ring, _at, row, col) => {
    const block = blockOf(row, col);
    if (blocks[block] === SEA) blocks[block] = mixed++;
  });

  // Counting sort: `ends` first holds each band's number of segments, then the index after its last one. Storing a
  // segment lowers that index by one, so in the end it is the index of the first segment.
  const ends = new Uint32Array(mixed * 100 * BANDS);
  const bandIn = (ring: Ring, at: number, row: number, col: number) => {
    const south = Math.min(ring[at + 1] as number, ring[at + 3] as number);
    return cellOf(blocks[blockOf(row, col)] as number, row, col) * BANDS + bandOf(south, row);
  };
  eachPiece(rings, (ring, at, row, col) => {
    const band = bandIn(ring, at, row, col);
    ends[band] = (ends[band] as number) + 1;
  });
  for (let band = 1; band < ends.length; band++)
    ends[band] = (ends[band] as number) + (ends[band - 1] as number);
  const starts = new Uint32Array(mixed * 100 + 1);
  for (let cell = 1; cell < starts.length; cell++) starts[cell] = ends[cell * BANDS - 1] as number;
  const shore = new Float32Array(((starts.at(-1) as number) + roomIn({ blocks, starts })) * 4);
  eachPiece(rings, (ring, at, row, col, west) => {
    const band = bandIn(ring, at, row, col);
    const piece = (ends[band] as number) - 1;
    ends[band] = piece;
    shore[piece * 4] = (ring[at] as number) - west;
    shore[piece * 4 + 1] = ring[at + 1] as number;
    shore[piece * 4 + 2] = (ring[at + 2] as number) - west;
    shore[piece * 4 + 3] = ring[at + 3] as number;
  });

  const inside = new Uint8Array(mixed * 100);
  const squares = new Uint8Array(inside.length * 16);
  const mask = { blocks, starts, shore, inside, squares, lakes: lakeShores(rings) };
  fillLand(mask, rings);
  return mask;
}

/** Rows and columns of the squares in a cell. */
const SQUARES = 8;

/** A hair more than the errors of the shore's coordinates. */
const NEARLY = 1e-6;

/** Whether a shore runs through a square of a cell, or close by. */
function isMixed({ starts, shore }: LandMask, cell: number, south: number, west: number): boolean {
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
  const block = mask.blocks[blockOf(row, col)] as number;
  if (block < 0) return block === LAND;
  const cell = cellOf(block, row, col);
  const squareRow = Math.max(0, Math.min(SQUARES - 1, Math.floor(((lat + 90) * 10 - row) * SQUARES)));
  const squareCol = Math.min(SQUARES - 1, Math.floor(((x + 180) * 10 - col) * SQUARES));
  const byte = cell * 16 + squareRow * 2 + (squareCol >> 2);
  const shift = (squareCol & 3) * 2;
  const known = ((mask.squares[byte] as number) >> shift) & 3;
  if (known === SQUARE.sea || known === SQUARE.land) return known === SQUARE.land;
  const land = isLandInCell(mask, cell, row, col, lat, x);
  if (known === SQUARE.unknown) {
    const [south, west] = [(row + squareRow / SQUARES) / 10 - 90, (col + squareCol / SQUARES) / 10 - 180];
    const found = isMixed(mask, cell, south, west) ? SQUARE.mixed : land ? SQUARE.land : SQUARE.sea;
    mask.squares[byte] = (mask.squares[byte] as number) | (found << shift);
  }
  return land;
}

function isLandInCell(
  mask: LandMask,
  cell: number,
  row: number,
  col: number,
  lat: number,
  x: number,
): boolean {
  const x0 = (col + REFERENCE.x) / 10 - 180;
  const y0 = (row + REFERENCE.y) / 10 - 90;
  const { shore } = mask;
  const [dx, dy] = [x - x0, lat - y0];
  // The northern edge of the band up to which segments can matter.
  const north = (bandOf(Math.max(lat, y0), row) + 1) / (10 * BANDS) - REFERENCE.y / 10;
  let land = mask.inside[cell] as number;
  const end = (mask.starts[cell + 1] as number) * 4;
  for (let i = (mask.starts[cell] as number) * 4; i < end; i += 4) {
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
