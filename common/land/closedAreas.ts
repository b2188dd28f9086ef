import { type Box, type LatLng, unwrapPath } from '../sphere';
import { legTouches } from './keepOut';
import {
  bandOf,
  blockOf,
  type CoastMask,
  cellOf,
  LAND,
  type LandMask,
  piecesInCells,
  REFERENCE,
} from './landMask';

/** Cells in a block. */
const CELLS = 100;

const ringOf = (area: readonly LatLng[]) =>
  Float32Array.from([...area, ...area.slice(0, 1)].flatMap(({ lat, lng }) => [lng, lat]));

/** The edges of areas as pieces of shore, by block and cell. */
function edgesInBlocks(areas: readonly (readonly LatLng[])[]): Map<number, number[][]> {
  const { count, cells, shore } = piecesInCells(areas.map(ringOf));
  const blocks = new Map<number, number[][]>();
  for (let i = 0; i < count; i++) {
    const row = Math.floor((cells[i] as number) / 3600);
    const col = (cells[i] as number) % 3600;
    const edges = blocks.get(blockOf(row, col)) ?? Array.from({ length: CELLS }, (): number[] => []);
    blocks.set(blockOf(row, col), edges);
    edges[cellOf(0, row, col)]?.push(...shore.subarray(i * 4, i * 4 + 4));
  }
  return blocks;
}

/** The cells whose reference points lie in an odd number of areas, as row · 3600 + column. */
function closedReferences(areas: readonly (readonly LatLng[])[]): Set<number> {
  const closed = new Set<number>();
  for (const area of areas) {
    const corners = unwrapPath(area);
    const lats = corners.map(({ lat }) => (lat + 90) * 10 - REFERENCE.y);
    const lngs = corners.map(({ lng }) => (lng + 180) * 10 - REFERENCE.x);
    for (let row = Math.ceil(Math.min(...lats)); row <= Math.max(...lats); row++)
      for (let col = Math.ceil(Math.min(...lngs)); col <= Math.max(...lngs); col++) {
        const reference = { lat: (row + REFERENCE.y) / 10 - 90, lng: (col + REFERENCE.x) / 10 - 180 };
        if (!legTouches(corners, reference, reference)) continue;
        const cell = row * 3600 + ((col + 3600) % 3600);
        if (!closed.delete(cell)) closed.add(cell);
      }
  }
  return closed;
}

/** Sorts pieces of shore as a cell has them. */
function sortedByBand(pieces: readonly number[], row: number): number[] {
  const bands = Array.from({ length: pieces.length / 4 }, (_, i) => ({
    at: i * 4,
    band: bandOf(Math.min(pieces[i * 4 + 1] as number, pieces[i * 4 + 3] as number), row),
  }));
  return bands.sort((a, b) => a.band - b.band).flatMap(({ at }) => pieces.slice(at, at + 4));
}

function lengthened<Values extends Uint8Array | Uint32Array | Float32Array>(
  values: Values,
  by: number,
): Values {
  const all = new (values.constructor as new (length: number) => Values)(values.length + by);
  all.set(values);
  return all;
}

/**
 * Adds areas that are closed to yachts to the mask of the coastline, in `blocksWithDangers`. Only the blocks that an area's edge runs
 * through are copied. What lies in an area and on land, too, counts as water, but no way leads out of it.
 */
export function withClosedAreas(coast: CoastMask, areas: readonly (readonly LatLng[])[]): LandMask {
  const edgesByBlock = edgesInBlocks(areas);
  const closed = closedReferences(areas);
  const blocksWithDangers = coast.blocks.slice();
  const cellsAdded = edgesByBlock.size * CELLS;
  const starts = lengthened(coast.starts, cellsAdded);
  const inside = lengthened(coast.inside, cellsAdded);
  const shores = [coast.shore];
  let end = coast.shore.length;
  let cell = coast.inside.length;
  for (const [index, edgesInCells] of edgesByBlock) {
    const block = coast.blocks[index] as number;
    blocksWithDangers[index] = cell / CELLS;
    for (const [i, edges] of edgesInCells.entries()) {
      const row = Math.floor(index / 360) * 10 + Math.floor(i / 10);
      const col = (index % 360) * 10 + (i % 10);
      const before = block * CELLS + i;
      const isLand = block < 0 ? block === LAND : coast.inside[before] === 1;
      inside[cell] = Number(isLand !== closed.has(row * 3600 + col));
      const ofCoast =
        block < 0
          ? new Float32Array()
          : coast.shore.subarray(
              (coast.starts[before] as number) * 4,
              (coast.starts[before + 1] as number) * 4,
            );
      const shore = edges.length > 0 ? Float32Array.from(sortedByBand([...ofCoast, ...edges], row)) : ofCoast;
      shores.push(shore);
      end += shore.length;
      starts[++cell] = end / 4;
    }
  }
  return {
    ...coast,
    blocksWithDangers,
    starts,
    inside,
    shore: joined(shores, end),
    squares: lengthened(coast.squares, cellsAdded * 16),
  };
}

function joined(parts: readonly Float32Array[], length: number): Float32Array {
  const all = new Float32Array(length);
  let at = 0;
  for (const part of parts) {
    all.set(part, at);
    at += part.length;
  }
  return all;
}

/**
 * Copies the part of a mask that lies in a box, so that areas can be added to it in no time. Beyond the box only the open sea stays
 * open: all blocks with a shore are land.
 */
export function partOf(mask: LandMask, { south, north, west, east }: Box): CoastMask {
  const blocks = mask.blocks.map((block) => (block < 0 ? block : LAND));
  const shores: Float32Array[] = [];
  const starts = [0];
  const inside: number[] = [];
  let end = 0;
  for (let lat = Math.floor(south); lat < north; lat++)
    for (let lng = Math.floor(west); lng < east; lng++) {
      const index = (lat + 90) * 360 + ((lng + 540) % 360);
      const first = (mask.blocks[index] ?? LAND) * CELLS;
      if (first < 0) continue;
      blocks[index] = inside.length / CELLS;
      const from = mask.starts[first] as number;
      for (let cell = first; cell < first + CELLS; cell++) {
        inside.push(mask.inside[cell] as number);
        starts.push(end + (mask.starts[cell + 1] as number) - from);
      }
      const shore = mask.shore.subarray(from * 4, (mask.starts[first + CELLS] as number) * 4);
      shores.push(shore);
      end += shore.length / 4;
    }
  return {
    blocks,
    starts: Uint32Array.from(starts),
    inside: Uint8Array.from(inside),
    shore: joined(shores, end * 4),
    squares: new Uint8Array(inside.length * 16),
    lakes: mask.lakes,
  };
}
