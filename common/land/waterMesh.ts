import { type Box, foldLongitude } from '../sphere';
import {
  blockAt,
  blockOf,
  colOf,
  isLandIn,
  LAND,
  type LandMask,
  rowOf,
  SEA,
  segmentsInCell,
} from './landMask';
import { landAndDangers } from './landTest';
import { lngAt } from './shoresByBlock';

/** A convex piece of water: a trapezoid between two parallels. */
export interface Water {
  south: number;
  north: number;
  /** Longitudes of its corners. */
  southWest: number;
  southEast: number;
  northWest: number;
  northEast: number;
  /** Its connections to neighbouring pieces; null until `nextGates` first needs them. */
  gates: Gate[] | null;
}

/**
 * Connection between two pieces of water: the middle of their common border, or of the thin pieces between them. Or the middle of a
 * single piece.
 */
export interface Gate {
  lat: number;
  lng: number;
  waters: readonly Water[];
  /** Cache of `nextGates`. */
  next?: Gate[];
}

/**
 * Navigation mesh of the world's water: convex pieces, which a boat can cross in a straight line, and the gates between them. A
 * passage must be wider than `NARROWEST`. Pieces are made on demand.
 */
export interface WaterMesh {
  mask: LandMask;
  /** Cache of the pieces in each cell of 0.1°. A one-degree block of open sea is one piece, under a negative key. */
  watersByCell: Map<number, CellWaters>;
  /** Number of cached pieces. */
  pieces: number;
}

/** The pieces of water in a cell, and the same by their sides: archipelagos have hundreds in a cell. */
interface CellWaters {
  all: Water[];
  /** By the latitude of their southern or northern side. */
  south: Map<number, Water[]>;
  north: Map<number, Water[]>;
  /** Those with a side on the western or eastern edge of the cell. */
  west: Water[];
  east: Water[];
}

/** Between searches a mesh is emptied when it has more pieces than this, which take some 300 MB. */
const MAX_CACHED_PIECES = 250_000;
const cachedMeshes = new WeakMap<LandMask, WaterMesh>();

/** The mesh of the water that is open to yachts, or of all water that a mask has. */
export function waterMesh(mask = landAndDangers()): WaterMesh {
  const cached = cachedMeshes.get(mask);
  if (cached && cached.pieces <= MAX_CACHED_PIECES) return cached;
  const mesh = { mask, watersByCell: new Map(), pieces: 0 };
  cachedMeshes.set(mask, mesh);
  return mesh;
}

/** Minimum width of a passage in degrees: about ten metres. */
const NARROWEST = 1e-4;

/** Pieces of water that are lower than this are thin: about twenty metres. */
const THIN = 2e-4;

/** Tolerance in degrees when borders are compared. */
const SAME = 1e-7;

const box = (south: number, north: number, west: number, east: number): Water => ({
  south,
  north,
  southWest: west,
  southEast: east,
  northWest: west,
  northEast: east,
  gates: null,
});

/** The pieces of water in a cell. Rows count from 0 at the south pole, columns from 0 at 180° W. */
function cellWaters(mesh: WaterMesh, row: number, col: number): CellWaters {
  const { mask, watersByCell } = mesh;
  const blockIndex = blockOf(row, col);
  const block = blockAt(mask, blockIndex);
  if (block === LAND) return NO_WATERS;
  const key = block === SEA ? -1 - blockIndex : row * 3600 + col;
  let waters = watersByCell.get(key);
  if (!waters) {
    const [south, west] = [Math.floor(row / 10) - 90, Math.floor(col / 10) - 180];
    waters = sorted(block === SEA ? [box(south, south + 1, west, west + 1)] : cutCell(mask, row, col));
    watersByCell.set(key, waters);
    mesh.pieces += waters.all.length;
  }
  return waters;
}

export const watersInCell = (mesh: WaterMesh, row: number, col: number): readonly Water[] =>
  cellWaters(mesh, row, col).all;

/** Whether a side lies on the edge of its cell, at a whole tenth of a degree. There is water beyond it; all other sides are shores. */
const isOnMeridian = (a: number, b: number) => a === b && Number.isInteger(Math.round(a * 1e6) / 1e5);

function byLatitude(waters: readonly Water[], side: 'south' | 'north'): Map<number, Water[]> {
  const groups = new Map<number, Water[]>();
  for (const water of waters) {
    const group = groups.get(water[side]);
    if (group) group.push(water);
    else groups.set(water[side], [water]);
  }
  return groups;
}

function sorted(all: Water[]): CellWaters {
  return {
    all,
    south: byLatitude(all, 'south'),
    north: byLatitude(all, 'north'),
    west: all.filter(({ southWest, northWest }) => isOnMeridian(southWest, northWest)),
    east: all.filter(({ southEast, northEast }) => isOnMeridian(southEast, northEast)),
  };
}

const NO_WATERS = sorted([]);

type Piece = [x1: number, y1: number, x2: number, y2: number];

/** Cuts a cell's water into trapezoids, along the parallels through every corner of its shores. */
function cutCell(mask: LandMask, row: number, col: number): Water[] {
  const [south, north, west, east] = [
    row / 10 - 90,
    (row + 1) / 10 - 90,
    col / 10 - 180,
    (col + 1) / 10 - 180,
  ];
  const block = blockAt(mask, blockOf(row, col));
  const pieces: Piece[] = [];
  const lats = [north];
  for (const segment of segmentsInCell(block, row, col)) {
    const piece = Array.from(block.corners.subarray(segment, segment + 4)) as Piece;
    const [x1, y1, x2, y2] = piece;
    pieces.push(piece);
    lats.push(y1, y2);
    for (const side of [west, east])
      if (x1 < side !== x2 < side) lats.push(y1 + ((y2 - y1) * (side - x1)) / (x2 - x1));
  }

  const waters: Water[] = [];
  let below: Gap[] = [];
  let from = south;
  for (const to of lats.filter((lat) => lat > south && lat <= north).sort((a, b) => a - b)) {
    if (to === from || (to - from < SAME && to !== north)) continue;
    const middle = (from + to) / 2;
    below = gapsAlong(pieces, middle, west, east).map(({ left, right }) => {
      const sideAt = (piece: Piece | null, lat: number, cellSide: number) =>
        piece ? Math.min(east, Math.max(west, lngAt(...piece, lat))) : cellSide;
      const [northWest, northEast] = [sideAt(left, to, west), sideAt(right, to, east)];
      // Between the same two shores, the gap continues the one below.
      const continued = below.find((gap) => gap.left === left && gap.right === right);
      if (continued) {
        if (continued.water) Object.assign(continued.water, { north: to, northWest, northEast });
        return continued;
      }
      const middleLng = (sideAt(left, middle, west) + sideAt(right, middle, east)) / 2;
      if (isLandIn(mask, middle, middleLng)) return { left, right, water: null };
      const [southWest, southEast] = [sideAt(left, from, west), sideAt(right, from, east)];
      const water = { south: from, north: to, southWest, southEast, northWest, northEast, gates: null };
      waters.push(water);
      return { left, right, water };
    });
    from = to;
  }
  return waters;
}

/** The land or water between two neighbouring shores of a cell, or between a shore and a side of the cell, which is null. */
interface Gap {
  left: Piece | null;
  right: Piece | null;
  /** Null for land. */
  water: Water | null;
}

/** The gaps along a parallel that are wide enough for a boat. */
function gapsAlong(pieces: readonly Piece[], lat: number, west: number, east: number): Omit<Gap, 'water'>[] {
  const shores: { piece: Piece | null; lng: number }[] = [{ piece: null, lng: west }];
  for (const piece of pieces) {
    if (piece[1] < lat === piece[3] < lat) continue;
    const lng = lngAt(...piece, lat);
    if (lng > west && lng < east) shores.push({ piece, lng });
  }
  shores.sort((a, b) => a.lng - b.lng);
  shores.push({ piece: null, lng: east });
  return shores.slice(1).flatMap(({ piece: right, lng }, i) => {
    const { piece: left, lng: leftLng } = shores[i] as (typeof shores)[number];
    return lng - leftLng < NARROWEST ? [] : [{ left, right }];
  });
}

/**
 * Calls `visit` once for each cell along a parallel or a meridian, given as a box without height or width. `turn` is the multiple of
 * 360 between the longitudes of the line and those of the cell.
 */
function cellsAlong(
  mesh: WaterMesh,
  { south, north, west, east }: Box,
  visit: (waters: CellWaters, turn: number) => void,
) {
  let last: CellWaters | null = null;
  for (let row = rowOf(south); row <= rowOf(north); row++)
    for (let col = colOf(west); col <= colOf(east); col++) {
      const turns = Math.floor(col / 3600);
      const waters = cellWaters(mesh, row, col - turns * 3600);
      if (waters !== last) visit(waters, turns * 360); // all cells of an open block are one
      last = waters;
    }
}

/** The gates of a piece of water, computed once. */
function gatesOf(mesh: WaterMesh, water: Water): Gate[] {
  if (water.gates) return water.gates;
  const gates: Gate[] = [];
  const open = (neighbour: Water, lat: number, lng: number) => {
    // Both pieces must share the same gate object, because searches compare places by identity.
    const gate: Gate = { lat, lng: foldLongitude(lng), waters: [water, neighbour] };
    const isSame = ({ lat, lng, waters }: Gate) =>
      waters.includes(water) && Math.abs(lat - gate.lat) < SAME && Math.abs(lng - gate.lng) < SAME;
    gates.push(neighbour.gates?.find(isSame) ?? gate);
  };
  const { south, north, southWest, southEast, northWest, northEast } = water;

  /** Number of gates to the north and south, by the side of the neighbour. */
  const gatesOn = { south: 0, north: 0 };
  const across = (lat: number, west: number, east: number, side: 'south' | 'north') => {
    const beyond = side === 'south' ? lat + SAME : lat - SAME;
    const line = { south: beyond, north: beyond, west: west + SAME, east: east - SAME };
    cellsAlong(mesh, line, (waters, turn) => {
      for (const neighbour of waters[side].get(lat) ?? []) {
        const from = Math.max(west, neighbour[`${side}West`] + turn);
        const to = Math.min(east, neighbour[`${side}East`] + turn);
        if (to - from <= NARROWEST) continue;
        // Half way across the thin pieces between them, so that it is the same gate from both sides.
        const middle = side === 'south' ? (north + neighbour.south) / 2 : (south + neighbour.north) / 2;
        open(neighbour, middle, (from + to) / 2);
        gatesOn[side]++;
        // No boat can turn within a thin piece, so there are also gates straight to those behind it.
        if (neighbour.north - neighbour.south >= THIN) continue;
        const farSide = side === 'south' ? 'north' : 'south';
        const [farWest, farEast] = [neighbour[`${farSide}West`] + turn, neighbour[`${farSide}East`] + turn];
        across(neighbour[farSide], Math.max(from, farWest), Math.min(to, farEast), side);
      }
    });
  };
  across(north, northWest, northEast, 'south');
  across(south, southWest, southEast, 'north');

  const along = (lng: number, side: 'west' | 'east') => {
    const beyond = side === 'west' ? lng + SAME : lng - SAME;
    const line = { south: south + SAME, north: north - SAME, west: beyond, east: beyond };
    cellsAlong(mesh, line, (waters) => {
      for (const neighbour of waters[side]) {
        const from = Math.max(south, neighbour.south);
        const to = Math.min(north, neighbour.north);
        if (to - from > NARROWEST) open(neighbour, (from + to) / 2, lng);
      }
    });
  };
  if (isOnMeridian(southEast, northEast)) along(southEast, 'west');
  if (isOnMeridian(southWest, northWest)) along(southWest, 'east');

  // A straight line between two gates of the same side can touch the land between them. The way leads through the middle.
  if (gatesOn.south > 1 || gatesOn.north > 1)
    gates.push({
      lat: (south + north) / 2,
      lng: foldLongitude((southWest + southEast + northWest + northEast) / 4),
      waters: [water],
    });

  water.gates = gates;
  return gates;
}

/** The gates that can be reached in a straight line from a place, within the pieces of water that it lies in. */
export function nextGates(mesh: WaterMesh, place: { waters: readonly Water[]; next?: Gate[] }): Gate[] {
  place.next ??= place.waters.flatMap((water) => gatesOf(mesh, water)).filter((gate) => gate !== place);
  return place.next;
}
