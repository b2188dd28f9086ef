import { RAD } from '../../common/angles';
import { UNITS_PER_DEG } from '../../common/land/packedLand';
import { type Box, METRES_PER_NM } from '../../common/sphere';
import { type Bounds, type Path, within } from './clipper';
import { islandsMissingIn, onlyOlder } from './islands';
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

/** The true coast lacks most smaller islands. */
const ISLET_KM2 = 1;
/** No larger island is missing in it. */
const MAX_LOST_KM2 = 1000;
/** For an island that has no true shore itself a larger shift is a mere guess. */
const MAX_GUESS_DEG = 0.6 / 60;
/** Shores with fewer numbers are moved as a whole. */
const SHORT = 800;
/** Between the corners of squares of this side the shift of a long shore changes steadily. */
const SQUARE_DEG = 0.05;
/** South of this the older coastline is useless. */
const ANTARCTIC = -60;
/**
 * Rivers and lagoons without a harbour, whose shores in the older coastline are up to a mile off and in the true one too coarse. There
 * all within the true coast is land.
 */
const WITHOUT_RIVERS: readonly Box[] = [
  { south: 65, west: 60, north: 80, east: 180 }, // Siberia
  { south: 65, west: -180, north: 75, east: -170 }, // Chukotka
  { south: 65, west: -80, north: 70, east: -70 }, // Baffin Island
  { south: -5, west: -70, north: 0, east: -48.95 }, // the Amazon above Macapá, the Pará above Vila do Conde
  { south: -42.96, west: -72.79, north: -42.9, east: -72.66 }, // Chaitén, whose delta is as new as its eruption of 2008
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

/**
 * Finds the shores of the older coastline around a tile and moves them to their true place, where that is known. The islands among them
 * that the true coast lacks count as islets, and stand where they were charted, too.
 */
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
  const shores = shoresIn(older, box).map(({ index, shore: charted }) => {
    const whole = shoreAt(older, index);
    const km2 = areaKm2(whole);
    if (whole.length >= SHORT) return { km2, charted, shore: moved(charted, steadyNear) };
    const turn = Math.round(((charted[0] as number) - (whole[0] as number)) / 360) * 360;
    const middle = (whole.length >> 2) * 2;
    const mean = (axis: 0 | 1) => ((whole[axis] as number) + (whole[middle + axis] as number)) / 2;
    const shift = shiftAt(mean(0) + turn, mean(1));
    return { km2, charted, shore: moved(charted, () => shift ?? NOWHERE) };
  });
  const coastNear = shoresIn(coast, box).map(({ shore }) => shore);
  const likelyPlaces = shores.map(({ charted, shore }) => (isGuess(charted, shore) ? charted : shore));
  const islands = likelyPlaces.filter((_, i) => {
    const { km2 } = shores[i] as (typeof shores)[number];
    return km2 >= ISLET_KM2 && km2 < MAX_LOST_KM2;
  });
  const lost = new Set(onlyOlder(islandsMissingIn(coastNear, islands), likelyPlaces, coastNear));
  return shores.flatMap(({ km2, charted, shore }, i) => {
    const place = likelyPlaces[i] as Float64Array;
    if (!lost.has(place)) return [{ shore, isIslet: km2 < ISLET_KM2 }];
    return [charted, place].map((shore) => ({ shore, isIslet: true }));
  });
}

/** Whether a shore was moved so far that its charted place may be as true. */
function isGuess([fromLng = 0, fromLat = 0]: Float64Array, [lng = 0, lat = 0]: Float64Array): boolean {
  return Math.hypot(lat - fromLat, (lng - fromLng) * Math.cos(lat * RAD)) > MAX_GUESS_DEG;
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
