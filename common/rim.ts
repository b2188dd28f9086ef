import type { ChartCell } from './encObjects';

type Pair = readonly [lng: number, lat: number];
type Ring = readonly Pair[];

/** Some two decimetres: charts round their positions. */
const NEAR_DEG = 2e-6;

/** A straight part of a cell's limit, and the box that it lies in. */
interface Edge {
  from: Pair;
  to: Pair;
  west: number;
  south: number;
  east: number;
  north: number;
}

export const boxOf = (points: Ring) => {
  let [west, south, east, north] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const [lng, lat] of points) {
    if (lng < west) west = lng;
    if (lng > east) east = lng;
    if (lat < south) south = lat;
    if (lat > north) north = lat;
  }
  return { west: west - NEAR_DEG, south: south - NEAR_DEG, east: east + NEAR_DEG, north: north + NEAR_DEG };
};

type Box = ReturnType<typeof boxOf>;

export const touch = (a: Box, b: Box) =>
  a.west <= b.east && a.east >= b.west && a.south <= b.north && a.north >= b.south;

export const edgesOf = (cells: readonly Pick<ChartCell, 'coverage'>[]): Edge[] =>
  cells
    .flatMap(({ coverage }) => coverage.flat())
    .flatMap((ring) =>
      ring.slice(1).map((to, i) => {
        const from = ring[i] ?? to;
        return { from, to, ...boxOf([from, to]) };
      }),
    );

function isOn({ from: [ax, ay], to: [bx, by], west, south, east, north }: Edge, [x, y]: Pair): boolean {
  if (x < west || x > east || y < south || y > north) return false; // as nearly all do
  const [dx, dy] = [bx - ax, by - ay];
  const along = Math.max(0, Math.min(1, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy || 1)));
  return Math.hypot(ax + along * dx - x, ay + along * dy - y) < NEAR_DEG;
}

/**
 * Where an area ends because its cell does, it goes on in the next one, or nobody knows: a line there would read as its
 * limit. Answers the parts of its outline that are limits; null when all of it is.
 */
export function rimOf(area: readonly Ring[], cellEdges: readonly Edge[]): Pair[][] | null {
  const box = boxOf(area[0] ?? []);
  const near = cellEdges.filter((edge) => touch(edge, box));
  if (near.length === 0) return null;
  const parts: Pair[][] = [];
  let hasSeam = false;
  for (const ring of area) {
    let part: Pair[] | null = null;
    for (const [i, to] of ring.entries()) {
      const from = ring[i - 1];
      if (!from) continue;
      if (near.some((edge) => isOn(edge, from) && isOn(edge, to))) {
        hasSeam = true;
        part = null;
      } else if (part) part.push(to);
      else {
        part = [from, to];
        parts.push(part);
      }
    }
  }
  return hasSeam ? parts : null;
}
