import { foldLongitude } from '../../../../common/sphere';
import type { GribGrid } from './gribFile';

/** The nearest index along one axis; null if the position is more than `outside` steps beyond its ends. */
function nearestIndex(position: number, count: number, outside: number): number | null {
  if (!(position >= -outside && position <= count - 1 + outside)) return null;
  return Math.min(count - 1, Math.max(0, Math.round(position)));
}

/** The nearest row; null if the latitude is more than `outside` rows beyond the grid. */
export function nearestGribRow(grid: GribGrid, lat: number, outside = 1): number | null {
  return nearestIndex((lat - grid.firstLat) / grid.latStep, grid.rows, outside);
}

/**
 * The nearest column; null if the longitude is more than `outside` columns beyond the grid. In a grid round the whole Earth the
 * first column follows the last.
 */
export function nearestGribColumn(grid: GribGrid, lng: number, outside = 1): number | null {
  const around = 360 / grid.lngStep;
  /** Number of steps eastward from the first column, so never negative. */
  const position = (foldLongitude(lng - grid.firstLng - 180) + 180) / grid.lngStep;
  const beyondEast = position - (grid.columns - 1);
  const beforeWest = around - position;
  // A place east of the last column can be nearer to the first column, on its western side. Its index is then negative.
  const along = beyondEast > 0 && beforeWest < beyondEast ? -beforeWest : position;
  return nearestIndex(along, grid.columns, outside);
}

/** For each node of `to`, the index of the nearest node of `from`; -1 for a node more than `outside` steps beyond `from`. */
export function nearestGribNodes(from: GribGrid, to: GribGrid, outside = 1): Int32Array {
  const columns = Array.from({ length: to.columns }, (_, c) =>
    nearestGribColumn(from, to.firstLng + c * to.lngStep, outside),
  );
  const nodes = new Int32Array(to.rows * to.columns).fill(-1);
  for (let r = 0, node = 0; r < to.rows; r++) {
    const row = nearestGribRow(from, to.firstLat + r * to.latStep, outside);
    for (const column of columns) {
      if (row !== null && column !== null) nodes[node] = row * from.columns + column;
      node++;
    }
  }
  return nodes;
}

/** The grid section of a GRIB message of edition 1 or 2, in degrees. */
export interface StoredGrid {
  /** Number of columns, `ni`, and of rows, `nj`. */
  ni: number;
  nj: number;
  /** Positions of the first node in the file, `lat1` and `lng1`, and of the last. */
  lat1: number;
  lng1: number;
  lat2: number;
  lng2: number;
  /** Distance between rows; NaN if the file doesn't have it. */
  dLat: number;
  /** Distance between columns; NaN if the file doesn't have it. */
  dLng: number;
  scanningMode: number;
}

/** Bits of `scanningMode`. */
const FROM_EAST = 0x80;
const COLUMN_BY_COLUMN = 0x20;
const TO_AND_FRO = 0x10;
const SHIFTED_ROWS = 0x0f;

/** A limit against damaged files: ten times a global grid of 0.1 degree. */
const MAX_NODES = 2 ** 26;

/** Converts the grid section to a `GribGrid`. Throws for an impossible grid. */
export function gribGridFrom(stored: StoredGrid): GribGrid {
  const { ni, nj, lat1, lat2, lng1, lng2, dLat, dLng, scanningMode } = stored;
  if (!(ni > 0 && nj > 0 && ni * nj <= MAX_NODES)) throw new RangeError(`A grid of ${ni} by ${nj} nodes`);
  const isOnEarth =
    [lat1, lat2].every((lat) => Math.abs(lat) <= 90) && [lng1, lng2].every((lng) => Math.abs(lng) <= 360);
  if (!isOnEarth) throw new RangeError('A grid beyond the Earth');
  if (scanningMode & SHIFTED_ROWS) throw new RangeError('A grid with shifted rows');
  const [west, east] = scanningMode & FROM_EAST ? [stored.lng2, stored.lng1] : [stored.lng1, stored.lng2];
  // The step is computed from the first and last longitude, since the stored one can be rounded, as 0.083333. The stored one is
  // used only if the two disagree, because some programs write a wrong last longitude.
  const span = east > west ? east - west : east - west + 360 * Math.ceil((west - east + 1e-9) / 360);
  const fromEnds = span / (ni - 1);
  const endsAgree = ni > 1 && !(Math.abs(span - dLng * (ni - 1)) > dLng / 2);
  const lngStep = endsAgree ? fromEnds : dLng > 0 ? dLng : 1;
  return {
    rows: nj,
    columns: ni,
    firstLat: lat1,
    firstLng: foldLongitude(west),
    latStep: nj > 1 ? (lat2 - lat1) / (nj - 1) : dLat > 0 ? dLat : 1,
    lngStep,
  };
}

/** Reorders the values from the file's scanning order to row by row and eastward. */
export function arrangeGribValues(values: Float32Array, stored: StoredGrid): Float32Array {
  const { ni, nj, scanningMode } = stored;
  if (!(scanningMode & (FROM_EAST | COLUMN_BY_COLUMN | TO_AND_FRO))) return values;
  const arranged = new Float32Array(values.length);
  const [lines, lineLength] = scanningMode & COLUMN_BY_COLUMN ? [ni, nj] : [nj, ni];
  for (let line = 0, index = 0; line < lines; line++) {
    const isReversed = scanningMode & TO_AND_FRO && line % 2 === 1;
    for (let k = 0; k < lineLength; k++, index++) {
      const alongLine = isReversed ? lineLength - 1 - k : k;
      const [row, along] = scanningMode & COLUMN_BY_COLUMN ? [alongLine, line] : [line, alongLine];
      const column = scanningMode & FROM_EAST ? ni - 1 - along : along;
      arranged[row * ni + column] = values[index] as number;
    }
  }
  return arranged;
}

/** A bit for each node, 1 where it has a value. `present` is the number of ones. */
export interface GribBitMap {
  bytes: Uint8Array;
  present: number;
}

/** Reads a bit-map and counts its values. */
export function readGribBitMap(bytes: Uint8Array, nodes: number): GribBitMap {
  if (bytes.length * 8 < nodes) throw new RangeError('The bit-map is shorter than the grid');
  let present = 0;
  for (let i = 0; i < nodes; i++) present += ((bytes[i >>> 3] as number) >>> (7 - (i & 7))) & 1;
  return { bytes, present };
}

/** Distributes values to the nodes that have one; the others get NaN. */
export function spreadGribValues(values: Float32Array, bitMap: GribBitMap, nodes: number): Float32Array {
  const spread = new Float32Array(nodes).fill(Number.NaN);
  for (let i = 0, next = 0; i < nodes; i++) {
    if (((bitMap.bytes[i >>> 3] as number) >>> (7 - (i & 7))) & 1) spread[i] = values[next++] as number;
  }
  return spread;
}
