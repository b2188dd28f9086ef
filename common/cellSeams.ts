import type { ChartCell } from './encObjects';

// Removes the parts of an outline that aren't real limits: the area was only cut off at the edge of its chart cell. The host uses
// this for the outlines in vector tiles, the page for the regulated areas of several cells.

type Pair = readonly [lng: number, lat: number];
type Ring = readonly Pair[];

/** Tolerance for the rounded positions of charts: about two decimetres. */
const ROUNDING_DEG = 2e-6;

/** A straight piece of a cell's outline with its bounding box. */
interface Edge {
  from: Pair;
  to: Pair;
  west: number;
  south: number;
  east: number;
  north: number;
}

/** Bounding box of some positions, widened by the rounding error. */
export const boxOf = (points: Ring) => {
  let [west, south, east, north] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const [lng, lat] of points) {
    if (lng < west) west = lng;
    if (lng > east) east = lng;
    if (lat < south) south = lat;
    if (lat > north) north = lat;
  }
  return {
    west: west - ROUNDING_DEG,
    south: south - ROUNDING_DEG,
    east: east + ROUNDING_DEG,
    north: north + ROUNDING_DEG,
  };
};

type Box = ReturnType<typeof boxOf>;

export const boxesTouch = (a: Box, b: Box) =>
  a.west <= b.east && a.east >= b.west && a.south <= b.north && a.north >= b.south;

/** All edges of the cells' coverage, for `outlineWithoutSeams`. */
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
  if (x < west || x > east || y < south || y > north) return false; // outside the bounding box, as nearly all points are
  const [dx, dy] = [bx - ax, by - ay];
  const along = Math.max(0, Math.min(1, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy || 1)));
  return Math.hypot(ax + along * dx - x, ay + along * dy - y) < ROUNDING_DEG;
}

/**
 * Returns the parts of an area's outline that are real limits, without those where it is only cut at its cell's edge: a line
 * there would look like the area's limit. Null when the whole outline is real.
 */
export function outlineWithoutSeams(area: readonly Ring[], cellEdges: readonly Edge[]): Pair[][] | null {
  const box = boxOf(area[0] ?? []);
  const nearEdges = cellEdges.filter((edge) => boxesTouch(edge, box));
  if (nearEdges.length === 0) return null;
  const parts: Pair[][] = [];
  let hasSeam = false;
  for (const ring of area) {
    let part: Pair[] | null = null;
    for (const [i, to] of ring.entries()) {
      const from = ring[i - 1];
      if (!from) continue;
      if (nearEdges.some((edge) => isOn(edge, from) && isOn(edge, to))) {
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
