import type { LatLngPair } from '../../../common/sphere';
import type { PressureGrid } from './pressureGrid';

const SPACING_HPA = 4;

export interface Isobar {
  hPa: number;
  /** Every second isobar, drawn thicker and with its number. */
  isMajor: boolean;
  /** A closed line ends with its first point. */
  lines: LatLngPair[][];
}

/** The point where an isobar crosses the edge between two cells. Both cells know the edge by the same number. */
interface Crossing {
  edge: number;
  position: LatLngPair;
}
type Segment = readonly [Crossing, Crossing];

/** Position of an isobar between the ends of an edge, from their values: 0 at the first end, 1 at the second. */
export const isobarCrossingFraction = (from: number, to: number, level: number) =>
  Math.abs(to - from) < 0.001 ? 0.5 : (level - from) / (to - from);

type Side = 'left' | 'right' | 'top' | 'bottom';

/**
 * Marching squares: the sides that a line joins in a cell. The key is the sum of the corners at or above the level: 8 for NW,
 * 4 for NE, 2 for SE, 1 for SW.
 */
const SIDES: Record<number, readonly (readonly [Side, Side])[]> = {
  1: [['left', 'bottom']],
  2: [['bottom', 'right']],
  3: [['left', 'right']],
  4: [['top', 'right']],
  5: [
    ['left', 'top'],
    ['bottom', 'right'],
  ],
  6: [['top', 'bottom']],
  7: [['left', 'top']],
  8: [['left', 'top']],
  9: [['top', 'bottom']],
  10: [
    ['top', 'right'],
    ['left', 'bottom'],
  ],
  11: [['top', 'right']],
  12: [['left', 'right']],
  13: [['bottom', 'right']],
  14: [['left', 'bottom']],
};

/** All isobars of a field, lowest first. Cells with an unknown corner have none. */
export function isobarsOf(grid: PressureGrid): Isobar[] {
  const { rows, columns, values } = grid;
  const segments = new Map<number, Segment[]>();
  for (let row = 0; row < rows - 1; row++) {
    for (let column = 0; column < columns - 1; column++) {
      const node = row * columns + column;
      const sw = values[node] as number;
      const se = values[node + 1] as number;
      const nw = values[node + columns] as number;
      const ne = values[node + columns + 1] as number;
      const lowest = Math.min(sw, se, nw, ne);
      const highest = Math.max(sw, se, nw, ne);
      if (Number.isNaN(lowest)) continue;
      for (let hPa = Math.ceil(lowest / SPACING_HPA) * SPACING_HPA; hPa <= highest; hPa += SPACING_HPA) {
        const cellSegments = marchingSquaresIsobar(grid, row, column, hPa);
        const isobarSegments = segments.get(hPa);
        if (isobarSegments) isobarSegments.push(...cellSegments);
        else if (cellSegments.length > 0) segments.set(hPa, cellSegments);
      }
    }
  }
  return [...segments]
    .sort(([a], [b]) => a - b)
    .map(([hPa, pieces]) => ({
      hPa,
      isMajor: hPa % (2 * SPACING_HPA) === 0,
      lines: joinContourSegments(pieces),
    }));
}

/** The segments of one isobar in a cell, which is given by its south-west node. */
function marchingSquaresIsobar(grid: PressureGrid, row: number, column: number, level: number): Segment[] {
  const { columns, values, bounds, latStep, lngStep } = grid;
  const node = row * columns + column;
  const sw = values[node] as number;
  const se = values[node + 1] as number;
  const nw = values[node + columns] as number;
  const ne = values[node + columns + 1] as number;
  const corners =
    (nw >= level ? 8 : 0) + (ne >= level ? 4 : 0) + (se >= level ? 2 : 0) + (sw >= level ? 1 : 0);
  const fraction = (from: number, to: number) => isobarCrossingFraction(from, to, level);
  const crossing = (edge: number, up: number, right: number): Crossing => ({
    edge,
    position: [bounds.south + (row + up) * latStep, bounds.west + (column + right) * lngStep],
  });
  // Edges are numbered by node: 2n is the edge to the east of node n, 2n + 1 the edge to its north.
  const crossings: Record<Side, () => Crossing> = {
    bottom: () => crossing(2 * node, 0, fraction(sw, se)),
    top: () => crossing(2 * (node + columns), 1, fraction(nw, ne)),
    left: () => crossing(2 * node + 1, fraction(sw, nw), 0),
    right: () => crossing(2 * (node + 1) + 1, fraction(se, ne), 1),
  };
  return (SIDES[corners] ?? []).map(([from, to]) => [crossings[from](), crossings[to]()]);
}

/** Joins segments that share a crossing to lines. */
function joinContourSegments(segments: readonly Segment[]): LatLngPair[][] {
  const ends = new Map<number, Segment[]>();
  for (const segment of segments) {
    for (const { edge } of segment) {
      const segmentsAtEdge = ends.get(edge);
      if (segmentsAtEdge) segmentsAtEdge.push(segment);
      else ends.set(edge, [segment]);
    }
  }
  const used = new Set<Segment>();
  /** Collects the points of a line from a crossing on. */
  const follow = (from: Crossing): LatLngPair[] => {
    const line: LatLngPair[] = [];
    for (let { edge } = from; ; ) {
      const next = ends.get(edge)?.find((segment) => !used.has(segment));
      if (!next) return line;
      used.add(next);
      const end = next[0].edge === edge ? next[1] : next[0];
      edge = end.edge;
      line.push(end.position);
    }
  };
  return segments.flatMap((segment) => {
    if (used.has(segment)) return [];
    used.add(segment);
    const [a, b] = segment;
    const onward = follow(b);
    return [[...follow(a).reverse(), a.position, b.position, ...onward]];
  });
}
