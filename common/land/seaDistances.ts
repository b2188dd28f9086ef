import { RAD } from '../angles';
import type { LatLng } from '../sphere';
import { blockOf, cellOf, colOf, LAND, type LandMask, rowOf, SEA } from './landMask';
import { PriorityQueue } from './queue';

/**
 * Number of values in `distances` for a one-degree block: one for land, and one for each separate water, such as those on both
 * sides of an isthmus. Where a block has more than seven waters, the others count as connected with the seventh.
 */
const MAX_WATERS = 8;

/** Labels the connected waters of a block by flood fill. Returns the number for each of its cells, 0 for land. */
function numberWaters({ starts, inside }: LandMask, block: number): Uint8Array {
  const numbers = new Uint8Array(100);
  const isWater = (cell: number) => {
    const cellIndex = block * 100 + cell;
    return inside[cellIndex] === 0 || (starts[cellIndex] as number) < (starts[cellIndex + 1] as number);
  };
  let last = 0;
  for (let first = 0; first < 100; first++) {
    if (numbers[first] || !isWater(first)) continue;
    last = Math.min(MAX_WATERS - 1, last + 1);
    numbers[first] = last;
    const joined = [first];
    for (const cell of joined)
      for (const next of [cell - 10, cell + 10, cell % 10 ? cell - 1 : -1, cell % 10 < 9 ? cell + 1 : -1]) {
        if (next < 0 || next > 99 || numbers[next] || !isWater(next)) continue;
        numbers[next] = last;
        joined.push(next);
      }
  }
  return numbers;
}

/** A block's eight neighbours, with the first and last row and column of its own cells that adjoin each. */
const BORDERS = [
  { north: 1, east: 0, rows: [9, 9], cols: [0, 9] },
  { north: -1, east: 0, rows: [0, 0], cols: [0, 9] },
  { north: 0, east: 1, rows: [0, 9], cols: [9, 9] },
  { north: 0, east: -1, rows: [0, 9], cols: [0, 0] },
  { north: 1, east: 1, rows: [9, 9], cols: [9, 9] },
  { north: 1, east: -1, rows: [9, 9], cols: [0, 0] },
  { north: -1, east: 1, rows: [0, 0], cols: [9, 9] },
  { north: -1, east: -1, rows: [0, 0], cols: [0, 0] },
] as const;

/** Latitudes beyond which there is ice. Only routes that begin or end there go farther. */
const OPEN_SEAS = { south: -62, north: 72 };

/**
 * Returns a function that estimates the distance by sea from any position to the goal, as a heuristic for `cheapestWay`. It
 * keeps the search out of bays and seas that lead nowhere. The estimate goes from block to block and is at most about 8 % and
 * 60 miles too long; `Infinity` means unreachable, also because of polar ice. Blocks are searched on demand.
 */
export function seaDistances(mask: LandMask, start: LatLng, goal: LatLng): (place: LatLng) => number {
  const isIcy = ({ lat }: LatLng, side: 1 | -1) => (side > 0 ? lat > OPEN_SEAS.north : lat < OPEN_SEAS.south);
  const southmost = isIcy(start, -1) || isIcy(goal, -1) ? 0 : rowOf(OPEN_SEAS.south);
  const northmost = isIcy(start, 1) || isIcy(goal, 1) ? 1799 : rowOf(OPEN_SEAS.north) - 1;
  const watersOfBlocks = new Map<number, Uint8Array>();
  /** Index in `distances` of the water at a cell; 0 for land. */
  const waterAt = (row: number, col: number): number => {
    if (row < southmost || row > northmost) return 0;
    const blockIndex = blockOf(row, col);
    const block = mask.blocks[blockIndex] as number;
    if (block === SEA) return blockIndex * MAX_WATERS + 1;
    if (block === LAND) return 0;
    let cellWaters = watersOfBlocks.get(block);
    if (!cellWaters) {
      cellWaters = numberWaters(mask, block);
      watersOfBlocks.set(block, cellWaters);
    }
    const number = cellWaters[cellOf(0, row, col)] as number;
    return number && blockIndex * MAX_WATERS + number;
  };

  const distances = new Float64Array(180 * 360 * MAX_WATERS).fill(Number.POSITIVE_INFINITY);
  const queue = new PriorityQueue<number>();
  const reach = (water: number, nm: number) => {
    if (water === 0 || nm >= (distances[water] as number)) return;
    distances[water] = nm;
    queue.push(water, nm);
  };
  const expand = (water: number, nm: number) => {
    const block = Math.floor(water / MAX_WATERS);
    const [row, col] = [Math.floor(block / 360) * 10, (block % 360) * 10];
    const milesEast = 60 * Math.cos((row / 10 - 89.5) * RAD);
    for (const { north, east, rows, cols } of BORDERS) {
      if (row + north * 10 < 0 || row + north * 10 > 1790) continue;
      const neighbourNm = nm + Math.hypot(north * 60, east * milesEast);
      for (let r = row + rows[0]; r <= row + rows[1]; r++)
        for (let c = col + cols[0]; c <= col + cols[1]; c++)
          if (waterAt(r, c) === water) reach(waterAt(r + north, (c + east + 3600) % 3600), neighbourNm);
    }
  };

  reach(waterAt(rowOf(goal.lat), colOf(goal.lng)), 0);
  return ({ lat, lng }) => {
    const placeWater = waterAt(rowOf(lat), colOf(lng));
    while (queue.nextPriority < (distances[placeWater] as number)) {
      const nm = queue.nextPriority;
      const water = queue.pop() as number;
      if (nm === distances[water]) expand(water, nm);
    }
    return distances[placeWater] as number;
  };
}
