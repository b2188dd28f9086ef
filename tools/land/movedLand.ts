import { RAD } from '../../common/angles';
import { UNITS_PER_DEG } from '../../common/land/packedLand';
import { type Box, METRES_PER_NM } from '../../common/sphere';
import { type Bounds, type Path, within } from './clipper';
import { joinedLand } from './joinedLand';
import { SHIFT_REACH_DEG, type ShiftAt, shiftsBetween } from './shifts';
import { areaKm2, type SharedShores, shoreAt, shoresIn } from './shores';

export interface Sources {
  /** A fine coastline, drawn from charts that were wrong by up to three miles. */
  older: SharedShores;
  /** All land in its true place, but coarse. Rivers and lagoons are land. */
  coast: SharedShores;
  /** Land in its true place without its inland waters. */
  dry: SharedShores;
}

/** The true coast has all islands from this size on. */
const ISLET_KM2 = 1;
/** Shores with fewer numbers are moved as a whole. */
const SHORT = 800;
/** Between the corners of squares of this side the shift of a long shore changes steadily. */
const SQUARE_DEG = 0.05;
/** South of this the older coastline is useless. */
export const ANTARCTIC = -60;
/**
 * Rivers and lagoons without a harbour, whose shores in the older coastline are up to a mile off and in the true one too coarse. There
 * all within the true coast is land.
 */
const WITHOUT_RIVERS: readonly Box[] = [
  { south: 65, west: 60, north: 80, east: 180 }, // Siberia
  { south: 65, west: -180, north: 75, east: -170 }, // Chukotka
  { south: 65, west: -80, north: 70, east: -70 }, // Baffin Island
  { south: -5, west: -70, north: 0, east: -48.95 }, // the Amazon above Macapá, the Pará above Vila do Conde
];

/** Land that lies beyond a tile is looked at up to here, since a river is only known as a whole. */
const AROUND_DEG = 0.3;
/** `joinedLand` looks a little beyond its box. */
const MARGIN_DEG = 0.02;
/** No shift is larger. */
const MAX_SHIFT_DEG = 0.06;

const METRES_PER_DEG = 60 * METRES_PER_NM;
/** A tile is computed on a plane with a grid of this width. */
const GRID_M = 5;

const NOWHERE = [0, 0] as const;

type Move = (lng: number, lat: number) => readonly [number, number];

function moved(shore: Float64Array, move: Move): Float64Array {
  const result = shore.slice();
  for (let i = 0; i < shore.length; i += 2) {
    const [lng, lat] = [shore[i] as number, shore[i + 1] as number];
    const [east, north] = move(lng, lat);
    result.set([lng + east, lat + north], i);
  }
  return result;
}

function steady(shiftAt: ShiftAt): Move {
  const corners = new Map<string, readonly [number, number]>();
  const cornerAt = (column: number, row: number) => {
    const key = `${column} ${row}`;
    const shift = corners.get(key) ?? shiftAt(column * SQUARE_DEG, row * SQUARE_DEG) ?? NOWHERE;
    corners.set(key, shift);
    return shift;
  };
  return (lng, lat) => {
    const [x, y] = [lng / SQUARE_DEG, lat / SQUARE_DEG];
    const [column, row] = [Math.floor(x), Math.floor(y)];
    const [right, up] = [x - column, y - row];
    const between = (axis: 0 | 1) =>
      (cornerAt(column, row)[axis] * (1 - right) + cornerAt(column + 1, row)[axis] * right) * (1 - up) +
      (cornerAt(column, row + 1)[axis] * (1 - right) + cornerAt(column + 1, row + 1)[axis] * right) * up;
    return [between(0), between(1)];
  };
}

function grown({ south, west, north, east }: Box, byDeg: number): Box {
  const wider = byDeg / Math.cos(Math.min(80, Math.max(Math.abs(south), Math.abs(north))) * RAD);
  return { south: south - byDeg, west: west - wider, north: north + byDeg, east: east + wider };
}

/** The plane on which a tile is computed, with a grid of `GRID_M`. */
function planeOf({ south, north }: Box) {
  const y = METRES_PER_DEG / GRID_M;
  const x = y * Math.cos(((south + north) / 2) * RAD);
  return {
    pathOf: (shore: Float64Array): Path =>
      Array.from({ length: shore.length / 2 - 1 }, (_, i) => ({
        x: Math.round((shore[2 * i] as number) * x),
        y: Math.round((shore[2 * i + 1] as number) * y),
      })),
    boundsOf: ({ south, west, north, east }: Box): Bounds => ({
      left: Math.round(west * x),
      top: Math.round(south * y),
      right: Math.round(east * x),
      bottom: Math.round(north * y),
    }),
    onGrid: (path: Path): Path =>
      path.map((point) => ({
        x: Math.round((point.x / x) * UNITS_PER_DEG),
        y: Math.round((point.y / y) * UNITS_PER_DEG),
      })),
  };
}

/** Finds the shores of the older coastline around a tile and moves them to their true place, where that is known. */
function movedShores({ older, coast }: Sources, near: Box): { shore: Float64Array; isIslet: boolean }[] {
  const far = grown(near, SHIFT_REACH_DEG);
  const shiftAt = shiftsBetween(
    shoresIn(older, far).map(({ shore }) => shore),
    shoresIn(coast, far).map(({ shore }) => shore),
  );
  const steadyAt = steady(shiftAt);
  const box = grown(near, MAX_SHIFT_DEG);
  const steadyNear: Move = (lng, lat) =>
    steadyAt(Math.min(box.east, Math.max(box.west, lng)), Math.min(box.north, Math.max(box.south, lat)));
  return shoresIn(older, box).flatMap(({ index, shore }) => {
    const whole = shoreAt(older, index);
    const isIslet = areaKm2(whole) < ISLET_KM2;
    if (whole.length >= SHORT) return { shore: moved(shore, steadyNear), isIslet };
    const turn = Math.round(((shore[0] as number) - (whole[0] as number)) / 360) * 360;
    const middle = (whole.length >> 2) * 2;
    const mean = (axis: 0 | 1) => ((whole[axis] as number) + (whole[middle + axis] as number)) / 2;
    const shift = shiftAt(mean(0) + turn, mean(1));
    return { shore: moved(shore, () => shift ?? NOWHERE), isIslet };
  });
}

/** Finds the land in a tile: that of the true coast, with the detail and the islets of the older one. */
export function landIn(sources: Sources, tile: Box): Path[] {
  const near = grown(tile, AROUND_DEG);
  const { pathOf, boundsOf, onGrid } = planeOf(tile);
  const wider = grown(near, MARGIN_DEG);
  const pathsIn = (shores: SharedShores) => shoresIn(shores, wider).map(({ shore }) => pathOf(shore));
  const coast = pathsIn(sources.coast);
  const window = {
    left: tile.west * UNITS_PER_DEG,
    top: Math.round(tile.south * UNITS_PER_DEG),
    right: tile.east * UNITS_PER_DEG,
    bottom: tile.north * UNITS_PER_DEG,
  };
  const inTile = (land: readonly Path[]) => within(window, land.map(onGrid));
  if (tile.north <= ANTARCTIC) return inTile(coast);
  const older = movedShores(sources, near);
  const pathsOf = (islets: boolean) =>
    older.filter(({ isIslet }) => isIslet === islets).map(({ shore }) => pathOf(shore));
  const withoutRivers = WITHOUT_RIVERS.map(({ south, west, north, east }) =>
    pathOf(Float64Array.of(west, south, east, south, east, north, west, north, west, south)),
  );
  const layers = {
    coast,
    dry: pathsIn(sources.dry),
    fine: pathsOf(false),
    islets: pathsOf(true),
    withoutRivers,
  };
  return inTile(joinedLand(boundsOf(near), layers));
}
