import { gzipSync } from 'node:zlib';
import { fromGeojsonVt } from '@maplibre/vt-pbf';
import type { Feature as GeoJsonFeature, LineString, Polygon, Position } from 'geojson';
import GeoJSONVT from 'geojson-vt';
import { RAD } from '../../../common/angles';
import { SAME_CELLS_UP_TO } from '../../../common/cellOrder';
import { edgesOf, outlineWithoutSeams } from '../../../common/cellSeams';
import { drawnFromZoom, ENC_CLASSES, ENC_LAYER, HAS_SEAM } from '../../../common/encClasses';
import type { CellObject } from './cellFile';
import { type Box, boxesTouch, boxOf, containsBox, middleOf } from './shapes';
import { type ChartedCell, cellsShownAt, type ShownCell, shownObjects } from './shownCells';
import {
  limitFeatures,
  type Place,
  placesAt,
  SMALLEST_LAND_PX,
  sizeInPx,
  type Tags,
  TILE_PX,
  type TileFeature,
} from './tileContent';

export const LOWEST_ZOOM = 4;
export const DEEPEST_ZOOM = 16;

/** Cache size in cells for each zoom range. At low zooms a square has many cells, with little in each. */
const CACHED_CELLS = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY, 400, 120, 40];

/** Zoom ranges in which the same cells are shown. Each is cut square by square, to save memory. */
const ZOOM_RANGES = SAME_CELLS_UP_TO.map((to, i) => ({
  from: (SAME_CELLS_UP_TO[i - 1] ?? LOWEST_ZOOM - 1) + 1,
  to,
  cachedCells: CACHED_CELLS[i] ?? 0,
}));

/** Units in a tile's side. */
const EXTENT = 4096;

/** Symbols and soundings reach this far into the next tile, which has to draw them too. */
const SYMBOL_PX = 24;

/** Detail limit: corners of a shape that are closer together than this are dropped. */
const DETAIL_PX = 0.3;

/** Minimum size of the areas and lines that are drawn, except land. Smaller ones can't be seen. */
const SMALLEST_AREA_PX = 1;

export interface ChartTile {
  z: number;
  x: number;
  /** Counted from the north. */
  y: number;
  /** A vector tile, compressed with gzip. */
  data: Uint8Array;
}

/** A line or area to draw. */
interface Shape {
  feature: GeoJsonFeature<LineString | Polygon, Tags>;
  /** As shares of the world map's width and height, like `size`. */
  box: Box;
  fromZoom: number;
  /** The longer side of the box. */
  size: number;
  isLand: boolean;
}

/** What is drawn in a part of the sea. */
interface Content {
  shapes: readonly Shape[];
  places: readonly Place[];
}

/** Cuts the cells into the tiles of one chart. */
export function* chartTiles(
  cells: readonly ChartedCell[],
  onProgress: (finished: number, total: number) => void = () => {},
): Generator<ChartTile> {
  const ranges = ZOOM_RANGES.map((range) => {
    const shownCells = cellsShownAt(range.to, cells);
    return { ...range, shownCells, squares: squaresOf(shownCells, range.from - 1) };
  });
  const total = ranges.reduce((sum, { squares }) => sum + squares.length, 0);
  let finishedSquares = 0;
  const uniformTiles: UniformTiles = new Map();
  const edges = edgesOf(cells.map(({ coverage }) => ({ coverage: coverage.area })));
  for (const { from, to, cachedCells, shownCells, squares } of ranges) {
    const contentOf = cached(cachedCells, (cell: ShownCell) => cellContent(cell, to, edges));
    for (const square of squares) {
      const margin = 1 / 2 ** from; // a tile's width: symbols of neighbouring cells can hide others here
      const nearCells = shownCells.filter(({ cell }) =>
        boxesTouch(worldBox(cell.coverage.box), enlarged(square.box, margin)),
      );
      const contents = nearCells.map(contentOf);
      const content = {
        shapes: contents.flatMap(({ shapes }) => shapes),
        places: contents.flatMap(({ places }) => places),
      };
      yield* cut(content, square, from, to, uniformTiles);
      finishedSquares++;
      onProgress(finishedSquares, total);
    }
  }
}

/** Wraps a function in an LRU cache of `size` entries. */
function cached<Key, Value>(size: number, work: (key: Key) => Value): (key: Key) => Value {
  const cache = new Map<Key, Value>();
  return (key) => {
    const value = cache.get(key) ?? work(key);
    cache.delete(key);
    cache.set(key, value);
    if (cache.size > size) cache.delete(cache.keys().next().value as Key);
    return value;
  };
}

/** A tile's address, and its box in shares of the world. */
interface Square {
  z: number;
  x: number;
  y: number;
  box: Box;
}

/** The tiles of a zoom that the cells touch, row by row: neighbouring tiles need the same cells, which are then still cached. */
function squaresOf(shownCells: readonly ShownCell[], z: number): Square[] {
  const count = 2 ** z;
  const squares = new Map<number, Square>();
  for (const { cell } of shownCells) {
    const [west, north, east, south] = worldBox(cell.coverage.box);
    for (let y = Math.floor(north * count); y <= Math.min(count - 1, Math.floor(south * count)); y++) {
      for (let x = Math.floor(west * count); x <= Math.min(count - 1, Math.floor(east * count)); x++) {
        squares.set(y * count + x, squareAt(z, x, y));
      }
    }
  }
  return [...squares.entries()].sort(([a], [b]) => a - b).map(([, square]) => square);
}

// Positions in the Web Mercator projection, as shares of the world's width and height. y is counted from the north.
const worldX = (lon: number) => lon / 360 + 0.5;
const worldY = (lat: number) => {
  const sine = Math.sin(lat * RAD);
  return Math.min(1, Math.max(0, 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)));
};

const lonAt = (x: number) => (x - 0.5) * 360;
const latAt = (y: number) => Math.atan(Math.sinh((0.5 - y) * 2 * Math.PI)) / RAD;

/** Converts a box from degrees to shares of the world. */
const worldBox = ([west, south, east, north]: Box): Box => [
  worldX(west),
  worldY(north),
  worldX(east),
  worldY(south),
];

const enlarged = ([west, north, east, south]: Box, by: number): Box => [
  west - by,
  north - by,
  east + by,
  south + by,
];

const DANGERS = new Set(['WRECKS', 'OBSTRN', 'UWTROC']);

/** Classes that also have a symbol in the middle when they are charted as a line or an area. */
const WITH_SYMBOL = new Set([...DANGERS, 'OFSPLF', 'PYLONS', 'FSHFAC', 'MARCUL', 'CTNARE']);

/** Classes whose outline is the limit of a rule or a warning. */
const WITH_LIMIT = new Set(['RESARE', 'ACHARE', 'TSSLPT', 'CTNARE', 'DMPGRD', 'MARCUL']);

/** What a cell shows at zooms up to `toZoom`. */
function cellContent(cell: ShownCell, toZoom: number, edges: ReturnType<typeof edgesOf>): Content {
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
            geometry:
              toZoom === DEEPEST_ZOOM ? part : simplified(part, DETAIL_PX / sizeInPx(1 / 360, toZoom)),
          },
          box,
          fromZoom,
          size,
          isLand,
        });
      // The outline is drawn as lines of its own that leave out the cell's edge: a line there would look like a limit.
      const rim =
        geometry.type === 'Polygon' && WITH_LIMIT.has(s57)
          ? outlineWithoutSeams(geometry.coordinates as [number, number][][], edges)
          : null;
      add(geometry, rim ? { ...tags, [HAS_SEAM]: 1 } : tags);
      for (const line of rim ?? []) {
        add({ type: 'LineString', coordinates: line.map(([lon, lat]) => [lon, lat]) }, { ...tags });
      }
    }
  }
  return { shapes, places };
}

/** Drops corners that are too close together to be seen: a hundred cells have millions. */
function simplified<T extends LineString | Polygon>(geometry: T, gapDeg: number): T {
  const thin = (line: readonly Position[]) => {
    let lastKept = line[0] as Position;
    const keptCorners = line.filter((corner, i) => {
      const [x = 0, y = 0] = corner;
      const isKept =
        i === 0 ||
        i === line.length - 1 ||
        Math.max(Math.abs(x - (lastKept[0] ?? 0)), Math.abs(y - (lastKept[1] ?? 0))) > gapDeg;
      if (isKept) lastKept = corner;
      return isKept;
    });
    return keptCorners.length < 4 ? [...line] : keptCorners; // a ring needs four, the first one repeated at the end
  };
  const coordinates =
    geometry.type === 'LineString' ? thin(geometry.coordinates) : geometry.coordinates.map(thin);
  return { ...geometry, coordinates };
}

/** The depth of a sounding or danger, for `Place.depth`. A danger of unknown depth counts as shallower than all others. */
function depthOf({ s57, attributes }: CellObject): number | null {
  if (s57 === 'SOUNDG') return Number(attributes.DEPTH);
  return DANGERS.has(s57) ? Number(attributes.VALSOU ?? -1000) : null;
}

/** The `uniformContent` of the tiles so far, by their address. */
type UniformTiles = Map<string, string | null>;

const keyOf = ({ z, x, y }: Omit<Square, 'box'>) => `${z}/${x}/${y}`;

/**
 * Makes the tiles of a square for a range of zooms. A tile is left out if the same areas cover all of it and of the less detailed
 * tile that contains it: the page then enlarges that one. Otherwise open water would have millions of tiles.
 */
function* cut(
  content: Content,
  square: Square,
  from: number,
  to: number,
  uniformTiles: UniformTiles,
): Generator<ChartTile> {
  const squareContent = inSquare(content, square);
  const shapeByTags = new Map(
    squareContent.shapes.map((shape) => [shape.feature.properties as unknown, shape]),
  );
  let index: GeoJSONVT | undefined;
  const shapesIn = ({ z, x, y }: Square) => {
    // The index doesn't simplify shapes at its own deepest zoom. So it goes one zoom deeper than is needed, except where the
    // chart needs all details.
    index ??= new GeoJSONVT(
      { type: 'FeatureCollection', features: squareContent.shapes.map(({ feature }) => feature) },
      { maxZoom: to === DEEPEST_ZOOM ? to : to + 1, indexMaxZoom: 0, extent: EXTENT, tolerance: 6 },
    );
    const features = (squareContent.shapes.length > 0 && index.getTile(z, x, y)?.features) || [];
    return features.filter(({ tags }) => isVisible(shapeByTags.get(tags), z)) as TileFeature[];
  };
  const placesByZoom = new Map<number, Map<string, Place[]>>();
  const placesIn = ({ z, x, y }: Square) => {
    const tiles = placesByZoom.get(z) ?? placesByTile(placesAt(z, content.places, DEEPEST_ZOOM), z);
    placesByZoom.set(z, tiles);
    return (tiles.get(`${x},${y}`) ?? []).map((place): TileFeature => pointIn(place, z, x, y));
  };

  /**
   * Makes a tile and the more detailed ones below it. `uniformAbove` is the `uniformContent` of the less detailed tile that
   * contains it.
   */
  function* tilesFrom(
    tile: Square,
    contentAround: Content,
    uniformAbove: string | null,
  ): Generator<ChartTile> {
    const tileContent = inSquare(contentAround, tile);
    const uniform = uniformContent(tileContent, tile);
    if (uniform !== null && uniform === uniformAbove) return;
    const isInRange = tile.z >= from;
    if (isInRange) {
      const features = limitFeatures(
        [...shapesIn(tile), ...placesIn(tile)],
        uniform === null ? tile.z : DEEPEST_ZOOM,
      );
      const data = fromGeojsonVt({ [ENC_LAYER]: { features } }, { version: 2, extent: EXTENT });
      yield { z: tile.z, x: tile.x, y: tile.y, data: gzipSync(data) };
      if (to < DEEPEST_ZOOM) uniformTiles.set(keyOf(tile), uniform);
      if (uniform !== null) return;
    }
    if (tile.z < to) {
      for (const quarter of quartersOf(tile)) {
        yield* tilesFrom(quarter, tileContent, isInRange ? null : uniformAbove);
      }
    }
  }
  yield* tilesFrom(square, squareContent, uniformContentAbove(square, uniformTiles));
}

/** The `uniformContent` of the most detailed tile so far that contains a square. */
function uniformContentAbove({ z, x, y }: Square, uniformTiles: UniformTiles): string | null {
  for (let up = 0; up <= z; up++) {
    const uniform = uniformTiles.get(keyOf({ z: z - up, x: x >> up, y: y >> up }));
    if (uniform !== undefined) return uniform;
  }
  return null;
}

const squareAt = (z: number, x: number, y: number): Square => {
  const count = 2 ** z;
  return { z, x, y, box: [x / count, y / count, (x + 1) / count, (y + 1) / count] };
};

const quartersOf = ({ z, x, y }: Square) =>
  [0, 1, 2, 3].map((i) => squareAt(z + 1, 2 * x + (i % 2), 2 * y + (i >> 1)));

/** The content to draw in a tile, including symbols that reach into it from outside. */
function inSquare({ shapes, places }: Content, { z, box }: Square): Content {
  const reach = enlarged(box, SYMBOL_PX / TILE_PX / 2 ** z);
  return {
    shapes: shapes.filter((shape) => boxesTouch(shape.box, reach)),
    places: places.filter(({ x, y }) => boxesTouch([x, y, x, y], reach)),
  };
}

/**
 * A text that identifies the areas in a tile, if each of them covers all of it. Null if the tile has anything else at any zoom.
 */
function uniformContent({ shapes, places }: Content, { z, box }: Square): string | null {
  if (places.length > 0) return null;
  const degrees: Box = [lonAt(box[0]), latAt(box[3]), lonAt(box[2]), latAt(box[1])];
  const coveringAreas: string[] = [];
  for (const shape of shapes) {
    const coversTile = containsBox(shape.feature.geometry, degrees);
    if (coversTile === null || (coversTile && !isVisible(shape, z))) return null;
    if (coversTile) coveringAreas.push(JSON.stringify(shape.feature.properties));
  }
  return coveringAreas.sort().join();
}

const isVisible = (shape: Shape | undefined, zoom: number) =>
  shape !== undefined &&
  shape.fromZoom <= zoom &&
  sizeInPx(shape.size, zoom) >= (shape.isLand ? SMALLEST_LAND_PX : SMALLEST_AREA_PX);

function placesByTile(places: readonly Place[], zoom: number): Map<string, Place[]> {
  const tiles = new Map<string, Place[]>();
  const reach = SYMBOL_PX / TILE_PX;
  for (const place of places) {
    const column = place.x * 2 ** zoom;
    const row = place.y * 2 ** zoom;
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
  const unitsInTile = (share: number, tile: number) => Math.round((share * 2 ** zoom - tile) * EXTENT);
  return { type: 1, tags, geometry: [[unitsInTile(x, column), unitsInTile(y, row)]] };
}
