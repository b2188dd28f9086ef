import { type Box, foldLongitude } from '../sphere';
import { blockOf, cellOf, colOf, isLandIn, LAND, type LandMask, lngAt, rowOf } from './landMask';
import { landMask } from './landTest';

/** A convex piece of open water between two parallels. Its west and east sides may lean. */
export interface Water {
  south: number;
  north: number;
  /** Longitudes of its corners. */
  southWest: number;
  southEast: number;
  northWest: number;
  northEast: number;
  /** The ways out, from when somebody first asked for them. */
  gates: Gate[] | null;
}

/** The middle of where two waters touch. */
export interface Gate {
  lat: number;
  lng: number;
  waters: [Water, Water];
  /** The gates of both waters, once somebody has asked for them. */
  next?: Gate[];
}

/**
 * All water of the world as pieces that a boat can cross in a straight line, with the gates between them: whatever
 * is open to the sea can be reached, however narrow the way. Pieces are made when they are first needed.
 */
export interface WaterMesh {
  mask: LandMask;
  /** The waters of a cell of 0.1°; a block of open sea stands as a whole under a number below 0. */
  known: Map<number, Water[]>;
}

/** Cache size in cells, from one search to the next. */
const KEPT_CELLS = 30_000;
let kept: WaterMesh | null = null;

/** The waters of this thread's land. */
export function waterMesh(): WaterMesh {
  const mask = landMask();
  if (kept?.mask !== mask || kept.known.size > KEPT_CELLS) kept = { mask, known: new Map() };
  return kept;
}

/** Degrees, about ten metres. Nothing narrower counts as a way through. */
const NARROWEST = 1e-4;

/** Degrees. Borders that lie this close are the same. */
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

const isBox = (w: Water, { west, east }: Box) =>
  w.southWest === west && w.northWest === west && w.southEast === east && w.northEast === east;

/** A row from 0 at the south pole and a column from 0 at 180° W. */
export function watersInCell({ mask, known }: WaterMesh, row: number, col: number): Water[] {
  const blockAt = blockOf(row, col);
  const block = mask.blocks[blockAt] as number;
  if (block === LAND) return [];
  const key = block < 0 ? -1 - blockAt : row * 3600 + col;
  let waters = known.get(key);
  if (!waters) {
    const [south, west] = [Math.floor(row / 10) - 90, Math.floor(col / 10) - 180];
    waters = block < 0 ? [box(south, south + 1, west, west + 1)] : cutCell(mask, block, row, col);
    known.set(key, waters);
  }
  return waters;
}

type Piece = [x1: number, y1: number, x2: number, y2: number];

/** Cuts a cell's water along the parallels through every corner of its shores. */
function cutCell(mask: LandMask, block: number, row: number, col: number): Water[] {
  const [south, north, west, east] = [
    row / 10 - 90,
    (row + 1) / 10 - 90,
    col / 10 - 180,
    (col + 1) / 10 - 180,
  ];
  const cell = cellOf(block, row, col);
  const pieces: Piece[] = [];
  const lats = [north];
  for (let i = mask.starts[cell] as number; i < (mask.starts[cell + 1] as number); i++) {
    const piece = Array.from(mask.shore.subarray(i * 4, i * 4 + 4)) as Piece;
    const [x1, y1, x2, y2] = piece;
    pieces.push(piece);
    lats.push(y1, y2);
    for (const side of [west, east])
      if (x1 < side !== x2 < side) lats.push(y1 + ((y2 - y1) * (side - x1)) / (x2 - x1));
  }

  const waters: Water[] = [];
  let from = south;
  for (const to of lats.filter((lat) => lat > south && lat <= north).sort((a, b) => a - b)) {
    if (to === from || (to - from < SAME && to !== north)) continue;
    const slice = { south: from, north: to, west, east };
    const [first, ...others] = watersInSlice(mask, pieces, slice);
    const below = waters.at(-1);
    // Where no shore comes between, the slices are one piece.
    if (first && below?.north === from && isBox(first, slice) && isBox(below, slice)) below.north = to;
    else if (first) waters.push(first, ...others);
    from = to;
  }
  return waters;
}

/** The water between two parallels, between which no shore has a corner. */
function watersInSlice(mask: LandMask, pieces: readonly Piece[], slice: Box): Water[] {
  const { south, north, west, east } = slice;
  const middle = (south + north) / 2;
  const shores = pieces
    .filter(([, y1, , y2]) => y1 < middle !== y2 < middle)
    .map((piece) => ({ piece, at: lngAt(...piece, middle) }))
    .filter(({ at }) => at > west && at < east)
    .sort((a, b) => a.at - b.at);
  const held = (lng: number) => Math.min(east, Math.max(west, lng));
  const sides = [
    { at: west, south: west, north: west },
    ...shores.map(({ piece, at }) => ({
      at,
      south: held(lngAt(...piece, south)),
      north: held(lngAt(...piece, north)),
    })),
    { at: east, south: east, north: east },
  ];
  const waters: Water[] = [];
  for (const [i, left] of sides.entries()) {
    const right = sides[i + 1];
    if (!right || right.at - left.at < NARROWEST || isLandIn(mask, middle, (left.at + right.at) / 2))
      continue;
    waters.push({
      south,
      north,
      southWest: left.south,
      southEast: right.south,
      northWest: left.north,
      northEast: right.north,
      gates: null,
    });
  }
  return waters;
}

/** Calls back for each water that a line along a parallel or a meridian runs through, at that line's longitudes. */
function watersAlong(
  mesh: WaterMesh,
  { south, north, west, east }: Box,
  visit: (water: Water, turn: number) => void,
) {
  const seen = new Set<Water>();
  for (let row = rowOf(south); row <= rowOf(north); row++)
    for (let col = colOf(west); col <= colOf(east); col++) {
      const turns = Math.floor(col / 3600);
      for (const water of watersInCell(mesh, row, col - turns * 3600)) {
        if (seen.has(water)) continue;
        seen.add(water);
        visit(water, turns * 360);
      }
    }
}

/** Where one can leave a water. */
function gatesOf(mesh: WaterMesh, water: Water): Gate[] {
  if (water.gates) return water.gates;
  const gates: Gate[] = [];
  const open = (other: Water, lat: number, lng: number) => {
    // Both sides must know the same gate.
    const known = other.gates?.find(({ waters }) => waters.includes(water));
    gates.push(known ?? { lat, lng: foldLongitude(lng), waters: [water, other] });
  };
  const { south, north, southWest, southEast, northWest, northEast } = water;

  const across = (lat: number, west: number, east: number, side: 'south' | 'north') => {
    const beyond = side === 'south' ? lat + SAME : lat - SAME;
    watersAlong(
      mesh,
      { south: beyond, north: beyond, west: west + SAME, east: east - SAME },
      (other, turn) => {
        if (Math.abs(other[side] - lat) > SAME) return;
        const from = Math.max(west, other[`${side}West`] + turn);
        const to = Math.min(east, other[`${side}East`] + turn);
        if (to - from > NARROWEST) open(other, lat, (from + to) / 2);
      },
    );
  };
  across(north, northWest, northEast, 'south');
  across(south, southWest, southEast, 'north');

  const along = (lng: number, side: 'West' | 'East') => {
    const beyond = side === 'West' ? lng + SAME : lng - SAME;
    watersAlong(
      mesh,
      { south: south + SAME, north: north - SAME, west: beyond, east: beyond },
      (other, turn) => {
        const isOpen = (corner: number) => Math.abs(corner + turn - lng) < SAME;
        if (!isOpen(other[`south${side}`]) || !isOpen(other[`north${side}`])) return;
        const from = Math.max(south, other.south);
        const to = Math.min(north, other.north);
        if (to - from > NARROWEST) open(other, (from + to) / 2, lng);
      },
    );
  };
  const onMeridian = (a: number, b: number) => a === b && Number.isInteger(Math.round(a * 1e6) / 1e5);
  if (onMeridian(southEast, northEast)) along(southEast, 'West');
  if (onMeridian(southWest, northWest)) along(southWest, 'East');

  water.gates = gates;
  return gates;
}

/** The gates that one can sail to in a straight line from a place in some waters. */
export function nextGates(mesh: WaterMesh, place: { waters: readonly Water[]; next?: Gate[] }): Gate[] {
  place.next ??= place.waters.flatMap((water) => gatesOf(mesh, water)).filter((gate) => gate !== place);
  return place.next;
}
