/**
 * Builds the time zones of the chart from the boundaries in the package geo-tz (MIT; its data come from OpenStreetMap
 * under the ODbL), which keeps them cut into the cells of a quadtree. The package is large and needed only here:
 *
 *   npm install --no-save geo-tz && node tools/run.mjs tools/timeZones.ts
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { decode } from 'geobuf';
import type { Feature, FeatureCollection, Polygon as GeoPolygon, MultiPolygon } from 'geojson';
import { PbfReader } from 'pbf';
import clipping, { type Pair, type Polygon, type Ring } from 'polygon-clipping';
import type { Box } from '../common/sphere';

const SOURCE = process.argv[2] ?? 'node_modules/geo-tz/data/timezones-1970.geojson';
const RESULT = 'ui/page/public/timezones/timezones.json';

// The result is coarser than the source, which is far more detailed than a chart of time zones needs.
const GRID_DEG = 0.01;
const TOLERANCE_DEG = 0.02;

type Node = { pos: number; len: number } | number[] | { [quarter in 'a' | 'b' | 'c' | 'd']?: Node };
type Pieces = Map<string, Polygon[]>;

const index = JSON.parse(readFileSync(`${SOURCE}.index.json`, 'utf8')) as {
  timezones: string[];
  lookup: Node;
};
const boundaries = readFileSync(`${SOURCE}.geo.dat`);

const snap = (value: number) => Math.round(value / GRID_DEG) / Math.round(1 / GRID_DEG);

/** Rounds a ring to the grid, so that the edges of neighbouring quadtree cells match exactly and can be merged. */
function snapped(ring: readonly number[][]): Ring {
  const points = ring.map(([lng = 0, lat = 0]): Pair => [snap(lng), snap(lat)]);
  return points.filter((point, i) => i === 0 || point.some((value, axis) => value !== points[i - 1]?.[axis]));
}

function add(pieces: Pieces, zone: string, polygon: Polygon) {
  const rings = polygon.filter((ring) => ring.length > 3);
  if (rings.length > 0) pieces.set(zone, [...(pieces.get(zone) ?? []), rings]);
}

function quarters({ west, south, east, north }: Box): Record<'a' | 'b' | 'c' | 'd', Box> {
  const [lng, lat] = [(west + east) / 2, (south + north) / 2];
  return {
    a: { west: lng, south: lat, east, north },
    b: { west, south: lat, east: lng, north },
    c: { west, south, east: lng, north: lat },
    d: { west: lng, south, east, north: lat },
  };
}

/** Collects the polygons of each zone in a quadtree cell. They are merged at every level, which is faster than once at the end. */
function piecesIn(node: Node, box: Box): Pieces {
  const pieces: Pieces = new Map();
  if (Array.isArray(node)) {
    const { west, south, east, north } = box;
    const cell = [[west, south], [east, south], [east, north], [west, north], [west, south]]; // biome-ignore format: a row
    for (const zone of node) add(pieces, index.timezones[zone] ?? '', [snapped(cell)]);
  } else if ('pos' in node && typeof node.pos === 'number') {
    const { pos, len } = node as { pos: number; len: number };
    const { features } = decode(new PbfReader(boundaries.subarray(pos, pos + len))) as FeatureCollection<
      GeoPolygon | MultiPolygon
    >;
    for (const { geometry, properties } of features) {
      const polygons = geometry.type === 'Polygon' ? [geometry.coordinates] : geometry.coordinates;
      for (const polygon of polygons) add(pieces, properties?.tzid, polygon.map(snapped));
    }
  } else {
    const boxes = quarters(box);
    for (const quarter of ['a', 'b', 'c', 'd'] as const) {
      const child = (node as { [name: string]: Node })[quarter];
      if (!child) continue;
      for (const [zone, polygons] of piecesIn(child, boxes[quarter])) {
        for (const polygon of polygons) add(pieces, zone, polygon);
      }
    }
  }
  for (const [zone, [first, ...others]] of pieces) {
    if (first) pieces.set(zone, clipping.union([first], ...others.map((polygon) => [polygon])));
  }
  return pieces;
}

/** Simplifies a ring by the algorithm of Douglas and Peucker. */
function simplified(ring: Ring): Ring {
  const keep = new Set([0, ring.length - 1]);
  const farthest = (from: number, to: number) => {
    const [[x1, y1], [x2, y2]] = [ring[from] as Pair, ring[to] as Pair];
    const length = Math.hypot(x2 - x1, y2 - y1);
    let farthestPoint = { index: -1, distance: TOLERANCE_DEG };
    for (let i = from + 1; i < to; i++) {
      const [x, y] = ring[i] as Pair;
      const distance = length
        ? Math.abs((x2 - x1) * (y1 - y) - (x1 - x) * (y2 - y1)) / length
        : Math.hypot(x - x1, y - y1);
      if (distance > farthestPoint.distance) farthestPoint = { index: i, distance };
    }
    return farthestPoint.index;
  };
  const stretches: [number, number][] = [[0, ring.length - 1]];
  for (let stretch = stretches.pop(); stretch; stretch = stretches.pop()) {
    const middle = farthest(...stretch);
    if (middle < 0) continue;
    keep.add(middle);
    stretches.push([stretch[0], middle], [middle, stretch[1]]);
  }
  return ring.filter((_, i) => keep.has(i));
}

const world = { west: -180, south: -90, east: 180, north: 90 };
const features = [...piecesIn(index.lookup, world)]
  .sort(([a], [b]) => (a < b ? -1 : 1))
  .map(([tzid, polygons]): Feature<MultiPolygon> => {
    const coordinates = polygons
      .map((polygon) => polygon.map(simplified).filter((ring) => ring.length > 3))
      .filter((polygon) => polygon.length > 0);
    return { type: 'Feature', properties: { tzid }, geometry: { type: 'MultiPolygon', coordinates } };
  });
const lost = features.filter(({ geometry }) => geometry.coordinates.length === 0);
console.log(
  `${features.length} zones, ${lost.length} too small for the grid: ${lost.map((f) => f.properties?.tzid)}`,
);
mkdirSync('ui/page/public/timezones', { recursive: true });
writeFileSync(
  RESULT,
  `${JSON.stringify({ type: 'FeatureCollection', features: features.filter((f) => !lost.includes(f)) })}\n`,
);
