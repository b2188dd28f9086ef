import { foldLongitude } from '../sphere';
import { lakeShores } from './lakes';
import {
  BANDS,
  bandOf,
  blockOf,
  cellOf,
  colOf,
  HAIR,
  LAND,
  type LandMask,
  lngAt,
  REFERENCE,
  rowOf,
  SEA,
} from './landMask';
import type { Ring } from './landRings';

/** The shore segments, each once for every cell that it touches. */
interface CellPieces {
  count: number;
  /** For each segment its cell: row · 3600 + column. */
  cells: Uint32Array;
  /** As in `LandMask`, with longitudes unwrapped to the cell's. */
  shore: Float32Array;
}

/** One plain loop: with a callback for each segment it takes twice as long. */
function piecesInCells(rings: readonly Ring[]): CellPieces {
  const points = rings.reduce((sum, { length }) => sum + length / 2, 0);
  // Most segments touch only one cell.
  const room = Math.ceil(points * 1.1);
  let cells = new Uint32Array(room);
  let shore = new Float32Array(room * 4);
  let count = 0;
  for (const ring of rings)
    for (let i = 3; i < ring.length; i += 2) {
      const x1 = ring[i - 3] as number;
      const y1 = ring[i - 2] as number;
      const x2 = ring[i - 1] as number;
      const y2 = ring[i] as number;
      const lastRow = rowOf(Math.max(y1, y2) + HAIR);
      for (let row = rowOf(Math.min(y1, y2) - HAIR); row <= lastRow; row++) {
        const a = lngAt(x1, y1, x2, y2, row / 10 - 90);
        const b = lngAt(x1, y1, x2, y2, (row + 1) / 10 - 90);
        const lastCol = colOf(Math.max(a, b) + HAIR);
        for (let col = colOf(Math.min(a, b) - HAIR); col <= lastCol; col++, count++) {
          if (count === cells.length) {
            const [fullCells, fullShore] = [cells, shore];
            cells = new Uint32Array(count * 2);
            shore = new Float32Array(count * 8);
            cells.set(fullCells);
            shore.set(fullShore);
          }
          const turns = Math.floor(col / 3600);
          cells[count] = row * 3600 + col - turns * 3600;
          shore[count * 4] = x1 - turns * 360;
          shore[count * 4 + 1] = y1;
          shore[count * 4 + 2] = x2 - turns * 360;
          shore[count * 4 + 3] = y2;
        }
      }
    }
  return { count, cells, shore };
}

/** For each row of cells, the longitudes at which the parallel through its reference points crosses a shore. */
function shoreCrossings(rings: readonly Ring[]): number[][] {
  const crossings = Array.from({ length: 1800 }, (): number[] => []);
  for (const ring of rings)
    for (let i = 0; i < ring.length - 2; i += 2) {
      const [y1, y2] = [ring[i + 1] as number, ring[i + 3] as number];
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

/** Builds the index, which takes most of a second for the whole world. */
export function buildLandMask(rings: readonly Ring[]): LandMask {
  const pieces = piecesInCells(rings);
  const blocks = new Int16Array(180 * 360).fill(SEA);
  let mixed = 0;
  /** For each segment the index of its band: those of all cells, one after the other. */
  const bands = pieces.cells.subarray(0, pieces.count);
  for (let i = 0; i < pieces.count; i++) {
    const row = Math.floor((bands[i] as number) / 3600);
    const col = (bands[i] as number) % 3600;
    const block = blockOf(row, col);
    if (blocks[block] === SEA) blocks[block] = mixed++;
    const south = Math.min(pieces.shore[i * 4 + 1] as number, pieces.shore[i * 4 + 3] as number);
    bands[i] = cellOf(blocks[block] as number, row, col) * BANDS + bandOf(south, row);
  }

  // Counting sort: `ends` first holds each band's number of segments, then the index after its last one. Storing a
  // segment lowers that index by one, so in the end it is the index of the first segment.
  const ends = new Uint32Array(mixed * 100 * BANDS + 1);
  for (const band of bands) ends[band] = (ends[band] as number) + 1;
  for (let band = 1; band < ends.length; band++)
    ends[band] = (ends[band] as number) + (ends[band - 1] as number);
  const shore = new Float32Array(pieces.count * 4);
  for (let from = 0; from < shore.length; from += 4) {
    const band = bands[from / 4] as number;
    const piece = (ends[band] as number) - 1;
    ends[band] = piece;
    // Value by value, because copying a part takes as long as everything else together.
    for (let value = 0; value < 4; value++) shore[piece * 4 + value] = pieces.shore[from + value] as number;
  }
  const starts = new Uint32Array(mixed * 100 + 1);
  for (let cell = 0; cell < starts.length; cell++) starts[cell] = ends[cell * BANDS] as number;

  const inside = new Uint8Array(mixed * 100);
  const mask = { blocks, starts, shore, inside, lakes: lakeShores(rings) };
  fillLand(mask, rings);
  return mask;
}
