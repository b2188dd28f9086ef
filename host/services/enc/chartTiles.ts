import { gzipSync } from 'node:zlib';
import { fromGeojsonVt } from '@maplibre/vt-pbf';
import type { Feature as GeoJsonFeature, LineString, Polygon, Position } from 'geojson';
import GeoJSONVT from 'geojson-vt';
import { drawnFromZoom, ENC_CLASSES, ENC_LAYER } from '../../../common/encClasses';
import type { CellObject } from './cellFile';
import { type Box, boxOf, middleOf, touch } from './shapes';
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

/**
 * Zooms that are cut together, because the same cells show at them. Each is cut piece by piece, to save memory, and so many
 * cells are `kept` for the next piece: far out a piece has many, with little in each.
 */
const STEPS = [
  { from: LOWEST_ZOOM, to: 6, kept: Number.POSITIVE_INFINITY },
  { from: 7, to: 8, kept: Number.POSITIVE_INFINITY },
  { from: 9, to: 10, kept: 400 },
  { from: 11, to: 12, kept: 120 },
  { from: 13, to: DEEPEST_ZOOM, kept: 40 },
];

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
  for (const { from, to, kept, shown, squares } of steps) {
    const prepared = keepLast(kept, (cell: ShownCell) => prepare(cell, to));
    for (const square of squares) {
      const margin = 1 / 2 ** from; // a tile: wide enough for all neighbours that decide what shows
      const near = shown.filter(({ cell }) =>
        touch(worldBox(cell.coverage.box), widened(square.box, margin)),
      );
      const pieces = near.map(prepared);
      const piece = { shapes: pieces.flatMap((p) => p.shapes), places: pieces.flatMap((p) => p.places) };
      yield* cut(piece, square, from, to);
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
        const box: Box = [x / count, y / count, (x + 1) / count, (y + 1) / count];
        found.set(y * count + x, { z, x, y, box });
      }
    }
  }
  return [...found.entries()].sort(([a], [b]) => a - b).map(([, square]) => square);
}

const worldX = (lon: number) => lon / 360 + 0.5;
const worldY = (lat: number) => {
  const sine = Math.sin((lat * Math.PI) / 180);
  return Math.min(1, Math.max(0, 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)));
};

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

function prepare(cell: ShownCell, toZoom: number): Piece {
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
      if (DANGERS.has(s57))
        addPlace(); // its symbol, in the middle
      else if (isLand && sizeInPx(size, LOWEST_ZOOM) < SMALLEST_LAND_PX) addPlace({ size });
      if (sizeInPx(size, toZoom) < SMALLEST_AREA_PX) continue;
      const drawn =
        toZoom === DEEPEST_ZOOM ? geometry : coarser(geometry, DETAIL_PX / sizeInPx(1 / 360, toZoom));
      shapes.push({
        feature: { type: 'Feature', properties: tags, geometry: drawn },
        box,
        fromZoom,
        size,
        isLand,
      });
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

function* cut({ shapes, places }: Piece, square: Square, from: number, to: number): Generator<ChartTile> {
  const drawn = new Map<unknown, Shape>();
  for (const shape of shapes)
    if (touch(shape.box, widened(square.box, 0.1 / 2 ** from))) drawn.set(shape.feature.properties, shape);
  const features = [...drawn.values()].map(({ feature }) => feature);
  // At its deepest zoom the index doesn't simplify, as it should at the chart's own.
  const index = new GeoJSONVT(
    { type: 'FeatureCollection', features },
    { maxZoom: to === DEEPEST_ZOOM ? to : to + 1, indexMaxZoom: 0, extent: EXTENT, tolerance: 6 },
  );
  for (let z = from; z <= to; z++) {
    const spread = placesByTile(placesAt(z, places, DEEPEST_ZOOM), z);
    const across = 2 ** (z - square.z);
    for (let y = square.y * across; y < (square.y + 1) * across; y++) {
      for (let x = square.x * across; x < (square.x + 1) * across; x++) {
        const cutShapes = (features.length > 0 && index.getTile(z, x, y)?.features) || [];
        const visible = cutShapes.filter(({ tags }) => isVisible(drawn.get(tags), z)) as TileFeature[];
        const points = (spread.get(`${x},${y}`) ?? []).map((place): TileFeature => pointIn(place, z, x, y));
        const fitting = whatFits([...visible, ...points], z);
        if (fitting.length === 0) continue;
        const tile = fromGeojsonVt({ [ENC_LAYER]: { features: fitting } }, { version: 2, extent: EXTENT });
        yield { z, x, y, data: gzipSync(tile) };
      }
    }
  }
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
