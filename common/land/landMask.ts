import { foldLongitude } from '../sphere';

/**
 * Spatial index of the world's coastline for fast land tests. Blocks of one degree are all sea, all land, or divided into 100
 * cells of 0.1°, each with the few shore segments that run through it. It consists of typed arrays, so that one thread
 * can post it to another.
 */
export interface LandMask {
  /** For each block, by row from the south and column from 180° W: `SEA`, `LAND`, or the index of its group of 100 cells. */
  blocks: Int16Array;
  /** For each cell, the index of its first segment in `shore`. The cells of a block are in ten rows of ten, from the south-west. */
  starts: Uint32Array;
  /** For each cell, 1 when its reference point lies on land. */
  inside: Uint8Array;
  /** Shore segments, each as longitude and latitude of its start and of its end. Those of a cell are sorted by `bandOf`. */
  shore: Float32Array;
  /** See `lakeShores`. */
  lakes: Float32Array;
}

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
export const BANDS = 8;

/** The band in which a latitude lies. In a cell, the segments are sorted by the bands of their southern ends. */
export const bandOf = (lat: number, row: number) =>
  Math.min(BANDS - 1, Math.max(0, Math.floor(((lat + 90) * 10 - row) * BANDS)));

export function isLandIn(mask: LandMask, lat: number, lng: number): boolean {
  const x = foldLongitude(lng) + HAIR;
  const row = rowOf(lat);
  const col = Math.min(3599, colOf(x));
  const block = mask.blocks[blockOf(row, col)] as number;
  if (block < 0) return block === LAND;
  const cell = cellOf(block, row, col);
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
