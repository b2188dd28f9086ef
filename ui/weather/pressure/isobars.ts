import type { LatLngPair } from '../../../common/sphere';
import type { PressureGrid } from './pressureGrid';

const SPACING_HPA = 4;

export interface Isobar {
  hPa: number;
  /** Every second one: drawn stronger, with its number. */
  isMajor: boolean;
  /** Closed where the last point is the first. */
  lines: LatLngPair[][];
}

type Segment = readonly [LatLngPair, LatLngPair];

/** Where along an edge from one value to another a level lies. */
export const isobarCrossingFraction = (from: number, to: number, level: number) =>
  Math.abs(to - from) < 0.001 ? 0.5 : (level - from) / (to - from);

/** Which sides of a cell a line joins, by its corners at or above the level: 8 NW, 4 NE, 2 SE, 1 SW. */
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
type Side = 'left' | 'right' | 'top' | 'bottom';

/** The pieces of one isobar, cell by cell. A cell with an unknown corner has none. */
export function marchingSquaresIsobar(grid: PressureGrid, level: number): Segment[] {
  const { rows, columns, values, bounds, latStep, lngStep } = grid;
  const found: Segment[] = [];
  const part = (from: number, to: number) => isobarCrossingFraction(from, to, level);
  for (let row = 0; row < rows - 1; row++) {
    for (let column = 0; column < columns - 1; column++) {
      const node = row * columns + column;
      const [sw, se] = [values[node] as number, values[node + 1] as number];
      const [nw, ne] = [values[node + columns] as number, values[node + columns + 1] as number];
      if (Number.isNaN(sw + se + nw + ne)) continue;
      const corners =
        (nw >= level ? 8 : 0) + (ne >= level ? 4 : 0) + (se >= level ? 2 : 0) + (sw >= level ? 1 : 0);
      const sides = SIDES[corners];
      if (!sides) continue;
      // Counted from the grid's corner in both cells, so that the pieces of two neighbours meet to the last digit.
      const place = (up: number, right: number): LatLngPair => [
        bounds.south + (row + up) * latStep,
        bounds.west + (column + right) * lngStep,
      ];
      const on: Record<Side, () => LatLngPair> = {
        bottom: () => place(0, part(sw, se)),
        top: () => place(1, part(nw, ne)),
        left: () => place(part(sw, nw), 0),
        right: () => place(part(se, ne), 1),
      };
      for (const [from, to] of sides) found.push([on[from](), on[to]()]);
    }
  }
  return found;
}

const keyOf = ([lat, lng]: LatLngPair) => `${Math.round(lat * 1e5)},${Math.round(lng * 1e5)}`;

/** Pieces that meet become one line. */
export function joinContourSegments(segments: readonly Segment[]): LatLngPair[][] {
  const ends = new Map<string, number[]>();
  for (const [i, segment] of segments.entries()) {
    for (const end of segment) {
      const key = keyOf(end);
      const others = ends.get(key);
      if (others) others.push(i);
      else ends.set(key, [i]);
    }
  }
  const used = new Set<number>();
  /** What follows on a point, piece by piece. */
  const follow = (from: LatLngPair): LatLngPair[] => {
    const line: LatLngPair[] = [];
    for (let at = from; ; ) {
      const key = keyOf(at);
      const next = ends.get(key)?.find((i) => !used.has(i));
      if (next === undefined) return line;
      used.add(next);
      const [a, b] = segments[next] as Segment;
      at = keyOf(a) === key ? b : a;
      line.push(at);
    }
  };
  return segments.flatMap(([a, b], i) => {
    if (used.has(i)) return [];
    used.add(i);
    const onward = follow(b);
    return [[...follow(a).reverse(), a, b, ...onward]];
  });
}

/** Every isobar of a field, from its lowest pressure to its highest. */
export function isobarsOf(grid: PressureGrid): Isobar[] {
  const known = grid.values.filter((hPa) => !Number.isNaN(hPa));
  const lowest = known.reduce((least, hPa) => Math.min(least, hPa), Number.POSITIVE_INFINITY);
  const highest = known.reduce((most, hPa) => Math.max(most, hPa), Number.NEGATIVE_INFINITY);
  const isobars: Isobar[] = [];
  for (let hPa = Math.ceil(lowest / SPACING_HPA) * SPACING_HPA; hPa <= highest; hPa += SPACING_HPA) {
    const lines = joinContourSegments(marchingSquaresIsobar(grid, hPa));
    if (lines.length > 0) isobars.push({ hPa, isMajor: hPa % (2 * SPACING_HPA) === 0, lines });
  }
  return isobars;
}
