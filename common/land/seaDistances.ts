import { type Box, haversineNm, type LatLng, longitudeDifference } from '../sphere';
import { blockAt, blockOf, cellKind, colOf, isLandIn, type LandMask, rowOf, SEA } from './landMask';
import { PriorityQueue } from './queue';
import { meetsShore } from './shoresNear';

/** A cell of 0.1° with water, or a one-degree block of open sea. */
interface Patch extends LatLng {
  /** Its south-western cell, and its number of rows and columns. */
  row: number;
  col: number;
  size: 1 | 10;
  /** Distance to the goal: straight to the last turn, and on from there. */
  nm: number;
  turn: Patch;
  /** The neighbour through which it was reached. */
  via: Patch;
  isDone: boolean;
}

/** Latitudes beyond which there is ice. Only routes that begin or end there go farther. */
const OPEN_SEAS = { south: -62, north: 72 };
/** The Northwest Passage, whose ice reaches farther south. */
const NORTHWEST_PASSAGE: Box = { south: 67, north: 90, west: -170, east: -80 };

/** A way through a corner of a block of open sea seems longer by up to this, because it is measured by way of the block's middle. */
const BLOCK_NM = 85;

const distance = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);

/**
 * Returns a function that estimates the distance by sea from any position to the goal, as a heuristic for `cheapestWay`. It
 * knows the land only cell by cell, so the estimate is some miles too short or too long; `Infinity` means unreachable, also
 * because of polar ice, or that a way by the place is longer than `atMostNm`. It searches from the goal towards the start, on demand.
 */
export function seaDistances(
  mask: LandMask,
  start: LatLng,
  goal: LatLng,
  atMostNm = Number.POSITIVE_INFINITY,
): (place: LatLng) => number {
  const isInPassage = ({ lat, lng }: LatLng) =>
    lat > NORTHWEST_PASSAGE.south && lng > NORTHWEST_PASSAGE.west && lng < NORTHWEST_PASSAGE.east;
  const isIcy = (place: LatLng, side: 1 | -1) =>
    side > 0 ? place.lat > OPEN_SEAS.north || isInPassage(place) : place.lat < OPEN_SEAS.south;
  const southmost = isIcy(start, -1) || isIcy(goal, -1) ? 0 : rowOf(OPEN_SEAS.south);
  const isArctic = isIcy(start, 1) || isIcy(goal, 1);
  const northmost = isArctic ? 1799 : rowOf(OPEN_SEAS.north) - 1;

  const isOpenSea = (row: number, col: number) => blockAt(mask, blockOf(row, col)) === SEA;
  const isWater = (row: number, col: number) => {
    if (row < southmost || row > northmost) return false;
    if (!isArctic && isInPassage({ lat: (row + 0.5) / 10 - 90, lng: (col + 0.5) / 10 - 180 })) return false;
    return cellKind(blockAt(mask, blockOf(row, col)), row, col) !== 'land';
  };

  /** Whether there is water on the north or the east side of a cell. Cached under the cell's number. */
  const openSides = { north: new Map<number, boolean>(), east: new Map<number, boolean>() };
  const isSideOpen = (row: number, col: number, side: 'north' | 'east') => {
    const cached = openSides[side].get(row * 3600 + col);
    if (cached !== undefined) return cached;
    const [north, east] = [(row + 1) / 10 - 90, (col + 1) / 10 - 180];
    const [lat, lng] = side === 'north' ? [north, east - 0.1] : [north - 0.1, east];
    const isOpen = !isLandIn(mask, lat, lng) || meetsShore(mask, lat, lng, north, east);
    openSides[side].set(row * 3600 + col, isOpen);
    return isOpen;
  };
  /** Whether water leads from one cell to a neighbour, which can also be the diagonal one. */
  const leadsTo = (row: number, col: number, toRow: number, toCol: number): boolean => {
    if (!isWater(toRow, toCol)) return false;
    if (isOpenSea(row, col) || isOpenSea(toRow, toCol) || (row === toRow && col === toCol)) return true;
    if (col === toCol) return isSideOpen(Math.min(row, toRow), col, 'north');
    if (row === toRow) return isSideOpen(row, (col + 1) % 3600 === toCol ? col : toCol, 'east');
    return (
      (leadsTo(row, col, row, toCol) && leadsTo(row, toCol, toRow, toCol)) ||
      (leadsTo(row, col, toRow, col) && leadsTo(toRow, col, toRow, toCol))
    );
  };
  /** Whether water leads along the straight line between two patches. */
  const isClear = (from: LatLng, to: LatLng) => {
    const [northwards, eastwards] = [to.lat - from.lat, longitudeDifference(from.lng, to.lng)];
    const steps = Math.ceil(Math.max(Math.abs(eastwards), Math.abs(northwards)) * 10);
    let [row, col] = [rowOf(from.lat), colOf(from.lng)];
    for (let i = 1; i <= steps; i += isOpenSea(row, col) ? 8 : 1) {
      const nextRow = rowOf(from.lat + (northwards * i) / steps);
      const nextCol = (colOf(from.lng + (eastwards * i) / steps) + 3600) % 3600;
      if (!leadsTo(row, col, nextRow, nextCol)) return false;
      [row, col] = [nextRow, nextCol];
    }
    return true;
  };

  const patches = new Map<number, Patch>();
  const queue = new PriorityQueue<Patch>();
  const keyOf = (row: number, col: number) =>
    isOpenSea(row, col) ? -1 - blockOf(row, col) : row * 3600 + col;
  const put = (patch: Patch, turn: Patch) => {
    patch.turn = turn;
    patch.nm = turn.nm + distance(turn, patch);
    queue.push(patch, patch.nm + distance(patch, start));
  };
  const reach = (cellRow: number, cellCol: number, via: Patch) => {
    const key = keyOf(cellRow, cellCol);
    let patch = patches.get(key);
    if (!patch) {
      const size = key < 0 ? 10 : 1;
      const [row, col] = [cellRow - (cellRow % size), cellCol - (cellCol % size)];
      const [lat, lng] = [(row + size / 2) / 10 - 90, (col + size / 2) / 10 - 180];
      patch = { lat, lng, row, col, size, nm: Number.POSITIVE_INFINITY, turn: via, via, isDone: false };
      patches.set(key, patch);
    }
    if (patch.isDone || via.turn.nm + distance(via.turn, patch) >= patch.nm) return;
    patch.via = via;
    put(patch, via.turn);
  };
  const expand = (patch: Patch) => {
    patch.isDone = true;
    const { row, col, size } = patch;
    for (let r = Math.max(0, row - 1); r <= Math.min(1799, row + size); r++)
      for (let c = col - 1; c <= col + size; c += r < row || r === row + size ? 1 : size + 1) {
        const toCol = (c + 3600) % 3600;
        if (size > 1 ? isWater(r, toCol) : leadsTo(row, col, r, toCol)) reach(r, toCol, patch);
      }
  };

  const [row, col] = [rowOf(goal.lat), colOf(goal.lng)];
  const size = isOpenSea(row, col) ? 10 : 1;
  const corner = { row: row - (row % size), col: col - (col % size), size } as const;
  const first = { ...corner, lat: goal.lat, lng: goal.lng, nm: 0 } as Patch;
  first.turn = first;
  first.via = first;
  patches.set(keyOf(row, col), first);
  expand(first);

  return (place) => {
    const key = keyOf(rowOf(place.lat), colOf(place.lng));
    for (;;) {
      const patch = patches.get(key);
      if (patch?.isDone) return patch.turn.nm + distance(patch.turn, place);
      const next = queue.nextPriority < atMostNm + BLOCK_NM ? queue.pop() : null;
      if (!next) return Number.POSITIVE_INFINITY;
      if (next.isDone) continue;
      if (next.turn === next.via || isClear(next.turn, next)) expand(next);
      else put(next, next.via);
    }
  };
}
