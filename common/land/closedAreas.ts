import { type Box, type LatLng, unwrapPath } from '../sphere';
import { legTouches } from './keepOut';
import {
  bandOf,
  blockOf,
  buildLandMask,
  type CoastMask,
  cellOf,
  eachPiece,
  LAND,
  type LandMask,
  REFERENCE,
} from './landMask';
import type { Ring } from './landRings';

/** Cells in a block. */
const CELLS = 100;

const ringOf = (area: readonly LatLng[]) =>
  Float32Array.from([...area, ...area.slice(0, 1)].flatMap(({ lat, lng }) => [lng, lat]));

/** Pieces of shore by block, and in it by cell. */
type Edges = ReadonlyMap<number, readonly number[][]>;

function edgesOf(areas: readonly (readonly LatLng[])[]): Edges {
  const blocks = new Map<number, number[][]>();
  eachPiece(areas.map(ringOf), (ring, at, row, col, west) => {
    const edges = blocks.get(blockOf(row, col)) ?? Array.from({ length: CELLS }, (): number[] => []);
    blocks.set(blockOf(row, col), edges);
    const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = ring.subarray(at, at + 4);
    edges[cellOf(0, row, col)]?.push(x1 - west, y1, x2 - west, y2);
  });
  return blocks;
}

/** How many segments the blocks that edges run through have, with these. */
function segmentsIn({ blocks, starts }: Pick<CoastMask, 'blocks' | 'starts'>, edges: Edges): number {
  let segments = 0;
  for (const [index, edgesInCells] of edges) {
    const first = (blocks[index] as number) * CELLS;
    if (first >= 0) segments += (starts[first + CELLS] as number) - (starts[first] as number);
    for (const { length } of edgesInCells) segments += length / 4;
  }
  return segments;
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

/** Adds areas with these edges to a mask whose `shore` has room for them. */
function addAreas(coast: CoastMask, areas: readonly (readonly LatLng[])[], edgesByBlock: Edges): LandMask {
  const closed = closedReferences(areas);
  const blocksWithDangers = coast.blocks.slice();
  const cellsAdded = edgesByBlock.size * CELLS;
  const starts = lengthened(coast.starts, cellsAdded);
  const inside = lengthened(coast.inside, cellsAdded);
  const { shore } = coast;
  let cell = coast.inside.length;
  let end = (coast.starts[cell] as number) * 4;
  for (const [index, edgesInCells] of edgesByBlock) {
    const block = coast.blocks[index] as number;
    blocksWithDangers[index] = cell / CELLS;
    for (const [i, edges] of edgesInCells.entries()) {
      const row = Math.floor(index / 360) * 10 + Math.floor(i / 10);
      const col = (index % 360) * 10 + (i % 10);
      const before = block * CELLS + i;
      const isLand = block < 0 ? block === LAND : coast.inside[before] === 1;
      inside[cell] = Number(isLand !== closed.has(row * 3600 + col));
      const from = block < 0 ? 0 : (coast.starts[before] as number) * 4;
      const to = block < 0 ? 0 : (coast.starts[before + 1] as number) * 4;
      if (edges.length > 0) shore.set(sortedByBand([...shore.subarray(from, to), ...edges], row), end);
      else shore.copyWithin(end, from, to);
      end += to - from + edges.length;
      starts[++cell] = end / 4;
    }
  }
  return { ...coast, blocksWithDangers, starts, inside, squares: new Uint8Array(inside.length * 16) };
}

/**
 * Adds areas that are closed to yachts to the mask of the coastline, in `blocksWithDangers`. Only the blocks that an area's edge runs
 * through are copied. What lies in an area and on land, too, counts as water, but no way leads out of it.
 */
export function withClosedAreas(coast: CoastMask, areas: readonly (readonly LatLng[])[]): LandMask {
  const edges = edgesOf(areas);
  return addAreas({ ...coast, shore: lengthened(coast.shore, segmentsIn(coast, edges) * 4) }, areas, edges);
}

/** Builds the mask of a coastline with closed areas. Saves the copy of its shore that `withClosedAreas` makes. */
export function buildWithClosedAreas(
  coast: readonly Ring[],
  areas: readonly (readonly LatLng[])[],
): LandMask {
  const edges = edgesOf(areas);
  const mask = buildLandMask(coast, (built) => segmentsIn(built, edges));
  return addAreas(mask, areas, edges);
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
