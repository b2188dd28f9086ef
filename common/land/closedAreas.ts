import { type LatLng, unwrapLongitude } from '../sphere';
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
    const [south, west] = [Math.floor(index / 360) - 90, (index % 360) - 180];
    const areasHere = areas.filter((area) =>
      area.some(
        ({ lat, lng }) => Math.abs(lat - south) < 2 && Math.abs(unwrapLongitude(lng, west) - west) < 2,
      ),
    );
    for (const [i, edges] of edgesInCells.entries()) {
      const row = Math.floor(index / 360) * 10 + Math.floor(i / 10);
      const col = (index % 360) * 10 + (i % 10);
      const before = block * CELLS + i;
      const isLand = block < 0 ? block === LAND : coast.inside[before] === 1;
      const reference = { lat: (row + REFERENCE.y) / 10 - 90, lng: (col + REFERENCE.x) / 10 - 180 };
      const closed = areasHere.filter((area) => legTouches(area, reference, reference));
      inside[cell] = Number(isLand !== (closed.length % 2 === 1));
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
  const shore = new Float32Array(end);
  let at = 0;
  for (const part of shores) {
    shore.set(part, at);
    at += part.length;
  }
  return {
    ...coast,
    blocksWithDangers,
    starts,
    inside,
    shore,
    squares: lengthened(coast.squares, cellsAdded * 16),
  };
}
