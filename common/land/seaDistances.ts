import { RAD } from '../angles';
import type { LatLng } from '../sphere';
import { blockOf, cellOf, colOf, LAND, type LandMask, rowOf, SEA } from './landMask';
import { Queue } from './queue';

/** Waters of one block that don't meet in it are told apart by numbers from 1. Hardly any block has more than eight. */
const WATERS = 8;

/** Each cell's number of its water in a block with a shore, 0 where there is only land. */
function numberWaters({ starts, inside }: LandMask, block: number): Uint8Array {
  const numbers = new Uint8Array(100);
  const isWater = (cell: number) => {
    const at = block * 100 + cell;
    return inside[at] === 0 || (starts[at] as number) < (starts[at + 1] as number);
  };
  let last = 0;
  for (let first = 0; first < 100; first++) {
    if (numbers[first] || !isWater(first)) continue;
    last = Math.min(WATERS - 1, last + 1);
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

/** From the middle of a block to its eight neighbours: the cells on this side of the border, as first and last row and column. */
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

/** Beyond lies ice. Nobody sails there who hasn't to. */
const OPEN_SEAS = { south: -62, north: 72 };

/**
 * Rough distances by sea to one place, in steps from degree to degree; at most some 8 % and 60 miles too long. They
 * tell early that a bay, or a whole sea, leads nowhere: infinitely far is also what lies beyond polar seas, unless a
 * voyage begins or ends in them. Each is found when it is first asked for.
 */
export function seaDistances(mask: LandMask, start: LatLng, goal: LatLng): (place: LatLng) => number {
  const isIcy = ({ lat }: LatLng, side: 1 | -1) => (side > 0 ? lat > OPEN_SEAS.north : lat < OPEN_SEAS.south);
  const southmost = isIcy(start, -1) || isIcy(goal, -1) ? 0 : rowOf(OPEN_SEAS.south);
  const northmost = isIcy(start, 1) || isIcy(goal, 1) ? 1799 : rowOf(OPEN_SEAS.north) - 1;
  const numbers = new Map<number, Uint8Array>();
  /** Stands for a water in a block; 0 for land. */
  const waterAt = (row: number, col: number): number => {
    if (row < southmost || row > northmost) return 0;
    const at = blockOf(row, col);
    const block = mask.blocks[at] as number;
    if (block === SEA) return at * WATERS + 1;
    if (block === LAND) return 0;
    let known = numbers.get(block);
    if (!known) {
      known = numberWaters(mask, block);
      numbers.set(block, known);
    }
    const number = known[cellOf(0, row, col)] as number;
    return number && at * WATERS + number;
  };

  const distances = new Float64Array(180 * 360 * WATERS).fill(Number.POSITIVE_INFINITY);
  const queue = new Queue<number>();
  const reach = (water: number, nm: number) => {
    if (water === 0 || nm >= (distances[water] as number)) return;
    distances[water] = nm;
    queue.push(water, nm);
  };
  const goOnFrom = (water: number, nm: number) => {
    const block = Math.floor(water / WATERS);
    const [row, col] = [Math.floor(block / 360) * 10, (block % 360) * 10];
    const milesEast = 60 * Math.cos((row / 10 - 89.5) * RAD);
    for (const { north, east, rows, cols } of BORDERS) {
      if (row + north * 10 < 0 || row + north * 10 > 1790) continue;
      const there = nm + Math.hypot(north * 60, east * milesEast);
      for (let r = row + rows[0]; r <= row + rows[1]; r++)
        for (let c = col + cols[0]; c <= col + cols[1]; c++)
          if (waterAt(r, c) === water) reach(waterAt(r + north, (c + east + 3600) % 3600), there);
    }
  };

  reach(waterAt(rowOf(goal.lat), colOf(goal.lng)), 0);
  return ({ lat, lng }) => {
    const asked = waterAt(rowOf(lat), colOf(lng));
    while (queue.next < (distances[asked] as number)) {
      const nm = queue.next;
      const water = queue.pop() as number;
      if (nm === distances[water]) goOnFrom(water, nm);
    }
    return distances[asked] as number;
  };
}
