import type { Geometry, LineString, Polygon, Position } from 'geojson';
import clipping, { type MultiPolygon, type Pair } from 'polygon-clipping';
import { polygonContains } from '../../../common/polygonContains';

// Geometry of a chart's objects in degrees. Where charts overlap, the coarser one's objects are cut off at the finer one.

/** West, south, east, north. */
export type Box = [number, number, number, number];

export function boxOf(geometry: Geometry): Box {
  const box: Box = [Infinity, Infinity, -Infinity, -Infinity];
  const extend = (part: unknown): void => {
    const [x, y] = part as Position;
    if (typeof x !== 'number' || typeof y !== 'number') {
      for (const inner of part as unknown[]) extend(inner);
      return;
    }
    box[0] = Math.min(box[0], x);
    box[1] = Math.min(box[1], y);
    box[2] = Math.max(box[2], x);
    box[3] = Math.max(box[3], y);
  };
  if (geometry.type !== 'GeometryCollection' && geometry.coordinates.length > 0) extend(geometry.coordinates);
  return box;
}

/** Whether two boxes overlap or have an edge in common. */
export const boxesTouch = (a: Box, b: Box) => a[0] <= b[2] && b[0] <= a[2] && a[1] <= b[3] && b[1] <= a[3];

/** An area with its bounding box, which is computed once because many shapes are compared with it. */
export interface Cover {
  box: Box;
  area: MultiPolygon;
}

export const coverOf = (area: MultiPolygon): Cover => ({
  area,
  box: boxOf({ type: 'MultiPolygon', coordinates: area }),
});

const isCovered = ({ area }: Cover, place: Position) => area.some((rings) => polygonContains(rings, place));

/** Whether a shape contains a whole box. Null if one of its lines or edges crosses the box. */
export function containsBox(geometry: LineString | Polygon, box: Box): boolean | null {
  const [west, south, east, north] = box;
  const corners: Pair[] = [
    [west, south],
    [east, south],
    [east, north],
    [west, north],
  ];
  const isArea = geometry.type === 'Polygon';
  const lines = isArea ? geometry.coordinates : [geometry.coordinates];
  for (const line of lines) {
    for (let i = 1; i < line.length; i++) {
      const [ax, ay] = line[i - 1] as Pair;
      const [bx, by] = line[i] as Pair;
      if (Math.max(ax, bx) < west || Math.min(ax, bx) > east) continue;
      if (Math.max(ay, by) < south || Math.min(ay, by) > north) continue;
      // The side of the line on which each corner lies. If all are on the same side, the line misses the box.
      const sides = corners.map(([x, y]) => Math.sign((bx - ax) * (y - ay) - (by - ay) * (x - ax)));
      if (sides.some((side) => side !== sides[0]) || sides[0] === 0) return null;
    }
  }
  return isArea && polygonContains(lines, [(west + east) / 2, (south + north) / 2]);
}

/** The parts of a shape that lie outside the given areas. Lines and areas of several parts are split into single ones. */
export function partsOutside(geometry: Geometry, allCovers: readonly Cover[]): Geometry[] {
  const box = boxOf(geometry);
  const nearbyCovers = allCovers.filter((cover) => boxesTouch(cover.box, box));
  if (nearbyCovers.length === 0 && !geometry.type.startsWith('Multi')) return [geometry];
  switch (geometry.type) {
    case 'Point':
      return nearbyCovers.some((cover) => isCovered(cover, geometry.coordinates)) ? [] : [geometry];
    case 'LineString':
      return lineOutside(geometry.coordinates, nearbyCovers).map((coordinates) => ({
        type: 'LineString',
        coordinates,
      }));
    case 'MultiLineString':
      return geometry.coordinates.flatMap((coordinates) =>
        partsOutside({ type: 'LineString', coordinates }, nearbyCovers),
      );
    case 'Polygon':
      return areaOutside(geometry, nearbyCovers);
    case 'MultiPolygon':
      return geometry.coordinates.flatMap((coordinates) =>
        partsOutside({ type: 'Polygon', coordinates }, nearbyCovers),
      );
    default:
      return [geometry];
  }
}

function areaOutside(area: Polygon, near: readonly Cover[]): Polygon[] {
  const subtractCovers = (round: (n: number) => number) => {
    const rounded = (rings: readonly (readonly Position[])[]) =>
      rings.map((ring) => ring.map(([x = 0, y = 0]): Pair => [round(x), round(y)]));
    const uncovered = clipping.difference(
      rounded(area.coordinates),
      ...near.map((cover) => cover.area.map(rounded)),
    );
    return uncovered.map((coordinates): Polygon => ({ type: 'Polygon', coordinates }));
  };
  try {
    return subtractCovers((n) => n);
  } catch {
    // The library can fail on corners that nearly coincide. Rounding to a metre helps.
    try {
      return subtractCovers((n) => Math.round(n * 1e5) / 1e5);
    } catch {
      return near.some((cover) => isCovered(cover, middleOf(area))) ? [] : [area];
    }
  }
}

/**
 * The parts of a line that lie outside the given areas. Cuts the line at the edges of the areas, and keeps the pieces whose
 * middle is in none.
 */
function lineOutside(line: readonly Position[], nearbyCovers: readonly Cover[]): Position[][] {
  const pieces: Position[][] = [];
  let piece: Position[] = [];
  const endPiece = () => {
    if (piece.length > 1) pieces.push(piece);
    piece = [];
  };
  for (let i = 1; i < line.length; i++) {
    const from = line[i - 1] as Position;
    const to = line[i] as Position;
    const positionAt = (share: number): Position => interpolate(from, to, share);
    const cuts = [
      0,
      ...nearbyCovers.flatMap(({ area }) => crossings(from, to, area)).sort((a, b) => a - b),
      1,
    ];
    for (let k = 1; k < cuts.length; k++) {
      const start = cuts[k - 1] ?? 0;
      const stop = cuts[k] ?? 1;
      if (stop - start < 1e-9) continue;
      const middle = positionAt((start + stop) / 2);
      if (nearbyCovers.some((cover) => isCovered(cover, middle))) endPiece();
      else piece.push(...(piece.length === 0 ? [positionAt(start)] : []), positionAt(stop));
    }
  }
  endPiece();
  return pieces;
}

const interpolate = ([ax = 0, ay = 0]: Position, [bx = 0, by = 0]: Position, share: number): Position => [
  ax + (bx - ax) * share,
  ay + (by - ay) * share,
];

/** Where a leg crosses the edges of an area, as shares of the leg's length. */
function crossings([ax = 0, ay = 0]: Position, [bx = 0, by = 0]: Position, area: MultiPolygon): number[] {
  const shares: number[] = [];
  for (const ring of area.flat()) {
    for (let i = 1; i < ring.length; i++) {
      const [cx, cy] = ring[i - 1] as Pair;
      const [dx, dy] = ring[i] as Pair;
      const crossProduct = (bx - ax) * (dy - cy) - (by - ay) * (dx - cx);
      if (crossProduct === 0) continue;
      const share = ((cx - ax) * (dy - cy) - (cy - ay) * (dx - cx)) / crossProduct;
      const along = ((cx - ax) * (by - ay) - (cy - ay) * (bx - ax)) / crossProduct;
      if (share > 0 && share < 1 && along >= 0 && along <= 1) shares.push(share);
    }
  }
  return shares;
}

/** A position on the shape near its middle, for a symbol. */
export function middleOf(geometry: Geometry): Position {
  switch (geometry.type) {
    case 'Point':
      return geometry.coordinates;
    case 'LineString':
      return middleOfLine(geometry.coordinates);
    case 'Polygon':
      return middleOfArea(geometry.coordinates);
    case 'GeometryCollection':
      return [0, 0];
    case 'MultiPoint':
      return geometry.coordinates[0] ?? [0, 0];
    case 'MultiLineString':
      return middleOfLine(geometry.coordinates[0] ?? []);
    case 'MultiPolygon':
      return middleOfArea(geometry.coordinates[0] ?? []);
  }
}

function middleOfLine(line: readonly Position[]): Position {
  const lengths = line.slice(1).map(([x = 0, y = 0], i) => {
    const [fromX = 0, fromY = 0] = line[i] as Position;
    return Math.hypot(x - fromX, y - fromY);
  });
  let remaining = lengths.reduce((sum, length) => sum + length, 0) / 2;
  for (const [i, length] of lengths.entries()) {
    if (remaining <= length && length > 0)
      return interpolate(line[i] as Position, line[i + 1] as Position, remaining / length);
    remaining -= length;
  }
  return line[0] ?? [0, 0];
}

/** Cuts the area with a horizontal line at half its height. Returns the middle of the line's longest piece inside the area. */
function middleOfArea(rings: readonly (readonly Position[])[]): Position {
  const [, south, , north] = boxOf({ type: 'Polygon', coordinates: rings as Position[][] });
  const y = south + (north - south) * 0.500003; // not exactly half, where a corner is more likely
  const crossingXs: number[] = [];
  for (const ring of rings) {
    for (let i = 1; i < ring.length; i++) {
      const [ax = 0, ay = 0] = ring[i - 1] as Position;
      const [bx = 0, by = 0] = ring[i] as Position;
      if (ay > y !== by > y) crossingXs.push(ax + ((y - ay) / (by - ay)) * (bx - ax));
    }
  }
  crossingXs.sort((a, b) => a - b);
  let widest: { middle: number; width: number } | null = null;
  for (let i = 0; i + 1 < crossingXs.length; i += 2) {
    const west = crossingXs[i] as number;
    const east = crossingXs[i + 1] as number;
    if (!widest || east - west > widest.width) widest = { middle: (west + east) / 2, width: east - west };
  }
  return widest ? [widest.middle, y] : (rings[0]?.[0] ?? [0, 0]);
}
