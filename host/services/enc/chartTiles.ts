import { gzipSync } from 'node:zlib';
import { fromGeojsonVt } from '@maplibre/vt-pbf';
import type { Feature as GeoJsonFeature, LineString, Polygon, Position } from 'geojson';
import GeoJSONVT from 'geojson-vt';
import { RAD } from '../../../common/angles';
import { SAME_CELLS_UP_TO } from '../../../common/cellOrder';
import { drawnFromZoom, ENC_CLASSES, ENC_LAYER, HAS_SEAM } from '../../../common/encClasses';
import { edgesOf, rimOf } from '../../../common/rim';
import type { CellObject } from './cellFile';
import { type Box, boxIn, boxOf, middleOf, touch } from './shapes';
import { type ChartedCell, cellsShownAt, type ShownCell, shownObjects } from './shownCells';
import {
  type Place,
  placesAt,
  SMALLEST_LAND_PX,
  sizeInPx,
  type Tags,
  TILE_PX,
  type TileFeature,
  whatFits,
} from './tileContent';

export const LOWEST_ZOOM = 4;
export const DEEPEST_ZOOM = 16;

/** Of the cells of one piece so many are kept for the next: far out a piece has many, with little in each. */
const KEPT_CELLS = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY, 400, 120, 40];

/** Zooms that are cut together, because the same cells show at them. Each is cut piece by piece, to save memory. */
const STEPS = SAME_CELLS_UP_TO.map((to, i) => ({
  from: (SAME_CELLS_UP_TO[i - 1] ?? LOWEST_ZOOM - 1) + 1,
  to,
  kept: KEPT_CELLS[i] ?? 0,
}));

const EXTENT = 4096;

/** Symbols and soundings reach into the next tile, which has to draw them too. */
const SYMBOL_PX = 24;

const DETAIL_PX = 0.3;

/** Smaller areas can't be seen. */
const SMALLEST_AREA_PX = 1;

export interface ChartTile {
  z: number;
  x: number;
  /** Counted from the north. */
  y: number;
  /** A packed vector tile. */
  data: Uint8Array;
}

interface Shape {
  feature: GeoJsonFeature<LineString | Polygon, Tags>;
  box: Box;
  fromZoom: number;
  /** The longer side, as a share of the world. */
  size: number;
  isLand: boolean;
}

interface Piece {
  shapes: readonly Shape[];
  places: readonly Place[];
}

/** Cuts the cells into the tiles of one chart. */
export function* chartTiles(
  cells: readonly ChartedCell[],
  onProgress: (done: number, total: number) => void = () => {},
): Generator<ChartTile> {
  const steps = STEPS.map((step) => {
    const shown = cellsShownAt(step.to, cells);
    return { ...step, shown, squares: squaresOf(shown, step.from - 1) };
  });
  const total = steps.reduce((sum, { squares }) => sum + squares.length, 0);
  let done = 0;
  const shownBy: ShownBy = new Map();
  const edges = edgesOf(cells.map(({ coverage }) => ({ coverage: coverage.area })));
  for (const { from, to, kept, shown, squares } of steps) {
    const prepared = keepLast(kept, (cell: ShownCell) => prepare(cell, to, edges));
    for (const square of squares) {
      const margin = 1 / 2 ** from; // a tile: wide enough for all neighbours that decide what shows
      const near = shown.filter(({ cell }) =>
        touch(worldBox(cell.coverage.box), widened(square.box, margin)),
      );
      const pieces = near.map(prepared);
      const piece = { shapes: pieces.flatMap((p) => p.shapes), places: pieces.flatMap((p) => p.places) };
      yield* cut(piece, square, from, to, shownBy);
      onProgress(++done, total);
    }
  }
}

/** Remembers the last answers only. */
function keepLast<Key, Value>(count: number, work: (key: Key) => Value): (key: Key) => Value {
  const kept = new Map<Key, Value>();
  return (key) => {
    const value = kept.get(key) ?? work(key);
    kept.delete(key);
    kept.set(key, value);
    if (kept.size > count) kept.delete(kept.keys().next().value as Key);
    return value;
  };
}

interface Square {
  z: number;
  x: number;
  y: number;
  box: Box;
}

/** The tiles of a zoom that the cells touch, neighbours together. */
function squaresOf(shown: readonly ShownCell[], z: number): Square[] {
  const count = 2 ** z;
  const found = new Map<number, Square>();
  for (const { cell } of shown) {
    const [west, north, east, south] = worldBox(cell.coverage.box);
    for (let y = Math.floor(north * count); y <= Math.min(count - 1, Math.floor(south * count)); y++) {
      for (let x = Math.floor(west * count); x <= Math.min(count - 1, Math.floor(east * count)); x++) {
        found.set(y * count + x, squareAt(z, x, y));
      }
    }
  }
  return [...found.entries()].sort(([a], [b]) => a - b).map(([, square]) => square);
}

const worldX = (lon: number) => lon / 360 + 0.5;
const worldY = (lat: number) => {
  const sine = Math.sin(lat * RAD);
  return Math.min(1, Math.max(0, 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)));
};

const lonAt = (x: number) => (x - 0.5) * 360;
const latAt = (y: number) => Math.atan(Math.sinh((0.5 - y) * 2 * Math.PI)) / RAD;

/** From degrees to shares of the world, with y counted from the north. */
const worldBox = ([west, south, east, north]: Box): Box => [
  worldX(west),
  worldY(north),
  worldX(east),
  worldY(south),
];

const widened = ([west, north, east, south]: Box, by: number): Box => [
  west - by,
  north - by,
  east + by,
  south + by,
];

const DANGERS = new Set(['WRECKS', 'OBSTRN', 'UWTROC']);

/** Charted as a line or an area, they have their symbol in its middle, too. */
const WITH_SYMBOL = new Set([...DANGERS, 'OFSPLF', 'PYLONS', 'FSHFAC', 'MARCUL', 'CTNARE']);

/** Their outline says where a rule or a warning holds. */
const LIMITED = new Set(['RESARE', 'ACHARE', 'TSSLPT', 'CTNARE', 'DMPGRD', 'MARCUL']);

function prepare(cell: ShownCell, toZoom: number, edges: ReturnType<typeof edgesOf>): Piece {
  const shapes: Shape[] = [];
  const places: Place[] = [];
  const classes = new Set([...ENC_CLASSES].filter((s57) => drawnFromZoom(s57) <= toZoom));
  for (const object of shownObjects(cell, classes)) {
    const { s57, geometry } = object;
    const fromZoom = drawnFromZoom(s57, Number(object.attributes.VALNMR));
    if (fromZoom > toZoom) continue;
    const tags: Tags = { _layer: s57, ...object.attributes };
    const addPlace = (more: Partial<Place> = {}) => {
      const [lon = 0, lat = 0] = middleOf(geometry);
      places.push({ x: worldX(lon), y: worldY(lat), tags, fromZoom, depth: depthOf(object), ...more });
    };
    if (geometry.type === 'Point') {
      addPlace(s57 === 'LNDARE' ? { size: 0 } : {});
    } else if (geometry.type === 'LineString' || geometry.type === 'Polygon') {
      const box = worldBox(boxOf(geometry));
      const size = Math.max(box[2] - box[0], box[3] - box[1]);
      const isLand = s57 === 'LNDARE';
      if (WITH_SYMBOL.has(s57)) addPlace();
      else if (isLand && sizeInPx(size, LOWEST_ZOOM) < SMALLEST_LAND_PX) addPlace({ size });
      if (sizeInPx(size, toZoom) < SMALLEST_AREA_PX) continue;
      const add = (part: LineString | Polygon, properties: Tags) =>
        shapes.push({
          feature: {
            type: 'Feature',
            properties,
            geometry: toZoom === DEEPEST_ZOOM ? part : coarser(part, DETAIL_PX / sizeInPx(1 / 360, toZoom)),
          },
          box,
          fromZoom,
          size,
          isLand,
        });
      // Where a cell ends, its areas don't: a line there would read as their limit.
      const rim =
        geometry.type === 'Polygon' && LIMITED.has(s57)
          ? rimOf(geometry.coordinates as [number, number][][], edges)
          : null;
      add(geometry, rim ? { ...tags, [HAS_SEAM]: 1 } : tags);
      for (const line of rim ?? []) {
        add({ type: 'LineString', coordinates: line.map(([lon, lat]) => [lon, lat]) }, { ...tags });
      }
    }
  }
  return { shapes, places };
}

/** Without the corners that lie closer together than can be seen: a hundred cells have millions. */
function coarser<T extends LineString | Polygon>(geometry: T, gapDeg: number): T {
  const thin = (line: readonly Position[]) => {
    let last = line[0] as Position;
    const kept = line.filter((corner, i) => {
      const [x = 0, y = 0] = corner;
      const isKept =
        i === 0 ||
        i === line.length - 1 ||
        Math.max(Math.abs(x - (last[0] ?? 0)), Math.abs(y - (last[1] ?? 0))) > gapDeg;
      if (isKept) last = corner;
      return isKept;
    });
    return kept.length < 4 ? [...line] : kept;
  };
  const coordinates =
    geometry.type === 'LineString' ? thin(geometry.coordinates) : geometry.coordinates.map(thin);
  return { ...geometry, coordinates };
}

/** A danger of unknown depth counts as the worst. */
function depthOf({ s57, attributes }: CellObject): number | null {
  if (s57 === 'SOUNDG') return Number(attributes.DEPTH);
  return DANGERS.has(s57) ? Number(attributes.VALSOU ?? -1000) : null;
}

/** What the tiles show that are the same all over, by their address; null for all others. */
type ShownBy = Map<string, string | null>;

const keyOf = ({ z, x, y }: Omit<Square, 'box'>) => `${z}/${x}/${y}`;

/**
 * Cuts a square from one zoom to another. Open water is cut no further than it changes, or an ocean would have millions of
 * tiles: where the chart has none, the page draws from the next one further out.
 */
function* cut(
  piece: Piece,
  square: Square,
  from: number,
  to: number,
  shownBy: ShownBy,
): Generator<ChartTile> {
  const near = inSquare(piece, square);
  const drawn = new Map(near.shapes.map((shape) => [shape.feature.properties as unknown, shape]));
  let index: GeoJSONVT | undefined;
  const shapesIn = ({ z, x, y }: Square) => {
    // At its deepest zoom the index doesn't simplify, as it should at the chart's own.
    index ??= new GeoJSONVT(
      { type: 'FeatureCollection', features: near.shapes.map(({ feature }) => feature) },
      { maxZoom: to === DEEPEST_ZOOM ? to : to + 1, indexMaxZoom: 0, extent: EXTENT, tolerance: 6 },
    );
    const features = (near.shapes.length > 0 && index.getTile(z, x, y)?.features) || [];
    return features.filter(({ tags }) => isVisible(drawn.get(tags), z)) as TileFeature[];
  };
  const spread = new Map<number, Map<string, Place[]>>();
  const placesIn = ({ z, x, y }: Square) => {
    const tiles = spread.get(z) ?? placesByTile(placesAt(z, piece.places, DEEPEST_ZOOM), z);
    spread.set(z, tiles);
    return (tiles.get(`${x},${y}`) ?? []).map((place): TileFeature => pointIn(place, z, x, y));
  };

  /** `above` is the same all over the next tile further out, if it is. */
  function* tilesOf(here: Square, around: Piece, above: string | null): Generator<ChartTile> {
    const inside = inSquare(around, here);
    const same = sameAllOver(inside, here);
    if (same !== null && same === above) return;
    const isCut = here.z >= from;
    if (isCut) {
      const fitting = whatFits([...shapesIn(here), ...placesIn(here)], same === null ? here.z : DEEPEST_ZOOM);
      const tile = fromGeojsonVt({ [ENC_LAYER]: { features: fitting } }, { version: 2, extent: EXTENT });
      yield { z: here.z, x: here.x, y: here.y, data: gzipSync(tile) };
      if (to < DEEPEST_ZOOM) shownBy.set(keyOf(here), same);
      if (same !== null) return;
    }
    if (here.z < to)
      for (const quarter of quartersOf(here)) yield* tilesOf(quarter, inside, isCut ? null : above);
  }
  yield* tilesOf(square, near, shownAround(square, shownBy));
}

/** What the nearest tile shows that holds a square. */
function shownAround({ z, x, y }: Square, shownBy: ShownBy): string | null {
  for (let up = 0; up <= z; up++) {
    const known = shownBy.get(keyOf({ z: z - up, x: x >> up, y: y >> up }));
    if (known !== undefined) return known;
  }
  return null;
}

const squareAt = (z: number, x: number, y: number): Square => {
  const count = 2 ** z;
  return { z, x, y, box: [x / count, y / count, (x + 1) / count, (y + 1) / count] };
};

const quartersOf = ({ z, x, y }: Square) =>
  [0, 1, 2, 3].map((i) => squareAt(z + 1, 2 * x + (i % 2), 2 * y + (i >> 1)));

/** What reaches into a tile: symbols stand out from their place. */
function inSquare({ shapes, places }: Piece, { z, box }: Square): Piece {
  const reach = widened(box, SYMBOL_PX / TILE_PX / 2 ** z);
  return {
    shapes: shapes.filter((shape) => touch(shape.box, reach)),
    places: places.filter(({ x, y }) => touch([x, y, x, y], reach)),
  };
}

/** The objects that cover all of a tile, where nothing else shows, however close one looks. Otherwise null. */
function sameAllOver({ shapes, places }: Piece, { z, box }: Square): string | null {
  if (places.length > 0) return null;
  const degrees: Box = [lonAt(box[0]), latAt(box[3]), lonAt(box[2]), latAt(box[1])];
  const covering: string[] = [];
  for (const shape of shapes) {
    const held = boxIn(shape.feature.geometry, degrees);
    if (held === null || (held && !isVisible(shape, z))) return null;
    if (held) covering.push(JSON.stringify(shape.feature.properties));
  }
  return covering.sort().join();
}

const isVisible = (shape: Shape | undefined, zoom: number) =>
  shape !== undefined &&
  shape.fromZoom <= zoom &&
  sizeInPx(shape.size, zoom) >= (shape.isLand ? SMALLEST_LAND_PX : SMALLEST_AREA_PX);

function placesByTile(places: readonly Place[], zoom: number): Map<string, Place[]> {
  const tiles = new Map<string, Place[]>();
  const reach = SYMBOL_PX / TILE_PX;
  for (const place of places) {
    const [column, row] = [place.x * 2 ** zoom, place.y * 2 ** zoom];
    for (let x = Math.floor(column - reach); x <= Math.floor(column + reach); x++) {
      for (let y = Math.floor(row - reach); y <= Math.floor(row + reach); y++) {
        const tile = tiles.get(`${x},${y}`);
        if (tile) tile.push(place);
        else tiles.set(`${x},${y}`, [place]);
      }
    }
  }
  return tiles;
}

function pointIn({ x, y, tags }: Place, zoom: number, column: number, row: number): TileFeature {
  const at = (share: number, tile: number) => Math.round((share * 2 ** zoom - tile) * EXTENT);
  return { type: 1, tags, geometry: [[at(x, column), at(y, row)]] };
}
