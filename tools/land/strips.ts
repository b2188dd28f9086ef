import { UNITS_PER_DEG } from '../../common/land/packedLand';
import { type Path, within } from './clipper';

/** Tiles and strips end at multiples of this, in both directions. */
const SEAM = 5 * UNITS_PER_DEG;
const MARGIN = UNITS_PER_DEG / 5;
const HALF_WORLD = 180 * UNITS_PER_DEG;

type Point = Path[number];
const isOnSeam = (a: Point, b: Point) =>
  (a.x === b.x && a.x % SEAM === 0) || (a.y === b.y && a.y % SEAM === 0);
const keyOf = ({ x, y }: Point) => (y + HALF_WORLD) * 4 * HALF_WORLD + x + HALF_WORLD;

/** What is left of edges along seams where land lies on one side only. */
function openEdges(edges: readonly (readonly [Point, Point])[]): Path[] {
  /** For each seam, how many edges more lead up than down from a coordinate on. */
  const seams = new Map<string, Map<number, number>>();
  for (const [from, to] of edges) {
    const isUpright = from.x === to.x;
    const key = isUpright ? `x${from.x}` : `y${from.y}`;
    const changes = seams.get(key) ?? new Map<number, number>();
    seams.set(key, changes);
    const [start, end] = isUpright ? [from.y, to.y] : [from.x, to.x];
    changes.set(start, (changes.get(start) ?? 0) + 1);
    changes.set(end, (changes.get(end) ?? 0) - 1);
  }
  return [...seams].flatMap(([key, changes]) => {
    const at = Number(key.slice(1));
    const pointAt = (along: number) => (key.startsWith('x') ? { x: at, y: along } : { x: along, y: at });
    const stops = [...changes.keys()].sort((a, b) => a - b);
    let count = 0;
    return stops.flatMap((stop, i): Path[] => {
      count += changes.get(stop) as number;
      const edge = [pointAt(stop), pointAt(stops[i + 1] ?? stop)];
      return Array.from({ length: Math.abs(count) }, () => (count > 0 ? edge : edge.toReversed()));
    });
  });
}

/** Joins land that was cut at seams. Far quicker than a union. */
export function joinedAtSeams(land: readonly Path[]): Path[] {
  const whole: Path[] = [];
  const pieces: Path[] = [];
  const edges: [Point, Point][] = [];
  for (const path of land) {
    const next = (i: number) => path[(i + 1) % path.length] as Point;
    const first = path.findIndex((point, i) => isOnSeam(point, next(i)));
    if (first < 0) {
      whole.push(path);
      continue;
    }
    let piece: Path = [];
    for (let step = 0; step < path.length; step++) {
      const i = (first + step) % path.length;
      const point = path[i] as Point;
      if (!isOnSeam(point, next(i))) {
        if (piece.length === 0) piece.push(point);
        piece.push(next(i));
        continue;
      }
      edges.push([point, next(i)]);
      if (piece.length > 0) pieces.push(piece);
      piece = [];
    }
    if (piece.length > 0) pieces.push(piece);
  }

  const byStart = new Map<number, Path[]>();
  for (const piece of [...pieces, ...openEdges(edges)]) {
    const key = keyOf(piece[0] as Point);
    byStart.set(key, [...(byStart.get(key) ?? []), piece]);
  }
  for (const [start, pieces] of byStart)
    while (pieces.length > 0) {
      const ring: Path = [];
      let key = start;
      for (let piece = pieces.pop(); piece; piece = byStart.get(key)?.pop()) {
        for (const point of piece.slice(1)) ring.push(point);
        key = keyOf(piece.at(-1) as Point);
        if (key === start) break;
      }
      if (key !== start) throw new Error('Land is not closed at a seam');
      whole.push(ring);
    }
  return whole;
}

/**
 * Computes something from layers of land, strip by strip from pole to pole. The whole world at once would take ten times as long.
 */
export function inStrips(
  layers: readonly (readonly Path[])[],
  compute: (...layers: Path[][]) => Path[],
): Path[] {
  const land: Path[] = [];
  for (let left = -HALF_WORLD; left < HALF_WORLD; left += SEAM) {
    const strip = { left, right: left + SEAM, top: -HALF_WORLD, bottom: HALF_WORLD };
    // So small pieces of land are whole in one of the strips.
    const wider = { ...strip, left: left - MARGIN, right: left + SEAM + MARGIN };
    const result = compute(...layers.map((paths) => within(wider, paths)));
    for (const path of within(strip, result)) land.push(path);
  }
  return joinedAtSeams(land);
}
