import { RAD } from '../../common/angles';
import { UNITS_PER_DEG } from '../../common/land/packedLand';
import { foldLongitude, METRES_PER_NM } from '../../common/sphere';
import type { Outline } from './gshhg';

const METRES_PER_DEG = 60 * METRES_PER_NM;

/** The most by which simplified land may reach into the water, in metres. So small bays and creeks are filled. */
const MAX_GROWTH_M = 600;
/** The most that is cut off a headland. */
const MAX_LOSS_M = 4;
/** Everywhere, also in the narrowest sounds. */
const MIN_TOLERANCE_M = 20;
/** The corners of a box may lie so far off the islet that it stands for, also beside the narrowest sounds. */
const BESIDE_BOX_M = 90;
/** The most that a box may measure. */
const MAX_BOX_M = 600;
/** Part of the distance to the land opposite by which either shore may move, so that each sound stays open. */
const PART_OF_SOUND = 0.3;

/** Farthest distance to the land opposite that matters. */
const REACH_DEG = MAX_GROWTH_M / PART_OF_SOUND / METRES_PER_DEG;

/** A prime number. */
const LISTS = 8_000_009;

/** Distance along a shore from which on it lies opposite itself: the banks of a river or a fjord half as long. */
const OPPOSITE_KM = 20;

/** Returns, for each point of a shore, the distance in metres to the nearest point of land opposite. */
function widthsOfWater(shores: readonly Float64Array[]): (shore: number) => Float32Array {
  const points = shores.reduce((sum, { length }) => sum + length / 2, 0);
  const [lngs, lats] = [new Float32Array(points), new Float32Array(points)];
  const owners = new Uint32Array(points);
  /** Distance along the shore to each point, in kilometres, and the index of each shore's first point. */
  const along = new Float32Array(points);
  const starts: number[] = [];
  /** The points of a cell are a linked list. Cells far apart may share one. */
  const firstInCell = new Int32Array(LISTS).fill(-1);
  const nextInCell = new Int32Array(points);
  const rowAt = (lat: number) => Math.floor((lat + 90) / REACH_DEG);
  const columnsIn = (row: number) =>
    Math.max(3, Math.floor((360 * Math.cos((row * REACH_DEG - 90) * RAD)) / REACH_DEG));
  const columnAt = (row: number, lng: number) =>
    Math.floor(((foldLongitude(lng) + 180) / 360) * columnsIn(row));
  const keyOf = (row: number, column: number) =>
    (row * 5_003 + ((column + columnsIn(row)) % columnsIn(row))) % LISTS;

  let point = 0;
  for (const [owner, shore] of shores.entries()) {
    starts.push(point);
    for (let i = 0; i < shore.length; i += 2, point++) {
      const [lng, lat] = [foldLongitude(shore[i] as number), shore[i + 1] as number];
      const key = keyOf(rowAt(lat), columnAt(rowAt(lat), lng));
      lngs[point] = lng;
      lats[point] = lat;
      owners[point] = owner;
      if (i > 0) {
        const east = foldLongitude(lng - (lngs[point - 1] as number)) * Math.cos(lat * RAD);
        const km = (Math.hypot(east, lat - (lats[point - 1] as number)) * METRES_PER_DEG) / 1000;
        along[point] = (along[point - 1] as number) + km;
      }
      nextInCell[point] = firstInCell[key] as number;
      firstInCell[key] = point;
    }
  }

  const widthAt = (point: number, lengthKm: number) => {
    const [lng, lat] = [lngs[point] as number, lats[point] as number];
    const shrink = Math.cos(lat * RAD);
    let nearest = REACH_DEG ** 2;
    for (let row = rowAt(lat) - 1; row <= rowAt(lat) + 1; row++)
      for (let column = columnAt(row, lng) - 1; column <= columnAt(row, lng) + 1; column++)
        for (let i = firstInCell[keyOf(row, column)] as number; i >= 0; i = nextInCell[i] as number) {
          const east = foldLongitude((lngs[i] as number) - lng) * shrink;
          const north = (lats[i] as number) - lat;
          const square = east * east + north * north;
          if (square >= nearest) continue;
          const apartKm = Math.abs((along[i] as number) - (along[point] as number));
          const isOpposite =
            owners[i] !== owners[point] || Math.min(apartKm, lengthKm - apartKm) > OPPOSITE_KM;
          if (isOpposite) nearest = square;
        }
    return Math.sqrt(nearest) * METRES_PER_DEG;
  };
  return (shore) => {
    const first = starts[shore] as number;
    const count = (shores[shore] as Float64Array).length / 2;
    const lengthKm = along[first + count - 1] as number;
    return Float32Array.from({ length: count }, (_, i) => widthAt(first + i, lengthKm));
  };
}

function isCounterClockwise(shore: Float64Array): boolean {
  const [x0, y0] = shore as unknown as [number, number];
  let area = 0;
  for (let i = 2; i < shore.length; i += 2) {
    const [x1, y1] = [(shore[i - 2] as number) - x0, (shore[i - 1] as number) - y0];
    area += x1 * ((shore[i + 1] as number) - y0) - ((shore[i] as number) - x0) * y1;
  }
  return area > 0;
}

/** The points of a shore that lie farthest west, east, south and north. */
function outermostPoints(shore: Float64Array): number[] {
  const outermost = [0, 0, 0, 0];
  for (let i = 1; i < shore.length / 2; i++)
    for (const side of [0, 1, 2, 3]) {
      const axis = side >> 1;
      const beyond =
        (shore[2 * i + axis] as number) - (shore[2 * (outermost[side] as number) + axis] as number);
      if (side % 2 ? beyond > 0 : beyond < 0) outermost[side] = i;
    }
  return outermost;
}

/**
 * The box on the coastline's grid around an islet, if no corner lies far off its shore; else null. Most islets become boxes: they
 * take the fewest pieces of the water mesh, and none gets lost on the grid.
 */
function boxAround(shore: Float64Array, widths: Float32Array): number[] | null {
  const [west = 0, east = 0, south = 0, north = 0] = outermostPoints(shore).map(
    (point, side) =>
      (side % 2 ? Math.ceil : Math.floor)((shore[2 * point + (side >> 1)] as number) * UNITS_PER_DEG) /
      UNITS_PER_DEG,
  );
  if ((north - south) * METRES_PER_DEG > MAX_BOX_M) return null;
  const shrink = Math.cos(south * RAD);
  const corners = [
    [west, south],
    [east, south],
    [east, north],
    [west, north],
  ] as const;
  const isNear = ([x, y]: (typeof corners)[number]) => {
    for (let i = 0; i < shore.length; i += 2) {
      const off = Math.hypot(((shore[i] as number) - x) * shrink, (shore[i + 1] as number) - y);
      const beside = Math.max(BESIDE_BOX_M, PART_OF_SOUND * (widths[i / 2] as number));
      if (off * METRES_PER_DEG <= beside) return true;
    }
    return false;
  };
  return corners.every(isNear) ? corners.flat() : null;
}

/**
 * Prepares the simplification of shores by the algorithm of Douglas and Peucker. The result keeps a boat off the real land: it
 * rather fills a bay than cuts off a headland. Returns a function that simplifies the outline with an index, least where `isFine` says
 * so.
 */
export function shoreSimplifier(
  outlines: readonly Outline[],
): (index: number, isFine: (lng: number, lat: number) => boolean) => number[] {
  const widthsOf = widthsOfWater(outlines.map(({ shore }) => shore));
  const widths = outlines.map((_, i) => widthsOf(i));
  /** The results for shores without a fine stretch. */
  const plain = new Map<number, number[]>();
  return (index, isFine) => {
    const { shore, level } = outlines[index] as Outline;
    let hasFine = false;
    for (let i = 0; i < shore.length && !hasFine; i += 2)
      hasFine = isFine(shore[i] as number, shore[i + 1] as number);
    const known = hasFine ? undefined : plain.get(index);
    if (known) return known;
    const box = boxAround(shore, widths[index] as Float32Array);
    if (box) {
      plain.set(index, box);
      return box;
    }
    const last = shore.length / 2 - 1;
    const landLeft = isCounterClockwise(shore) === (level !== 'lake');
    const tolerances = new Float32Array(last + 1);
    for (let i = 0; i <= last; i++) {
      const [lng, lat] = [shore[2 * i] as number, shore[2 * i + 1] as number];
      tolerances[i] = isFine(lng, lat)
        ? MIN_TOLERANCE_M
        : Math.max(MIN_TOLERANCE_M, PART_OF_SOUND * (widths[index]?.[i] as number));
    }

    const kept = new Set([0, last, ...outermostPoints(shore)]);
    /** The point farthest off the line between two others, in parts of its tolerance; null when all are within. */
    const farthest = (from: number, to: number): number | null => {
      const [x, y] = [shore[2 * from] as number, shore[2 * from + 1] as number];
      const shrink = Math.cos(((y + (shore[2 * to + 1] as number)) / 2) * RAD);
      const [dx, dy] = [((shore[2 * to] as number) - x) * shrink, (shore[2 * to + 1] as number) - y];
      const length = dx * dx + dy * dy;
      let [most, point]: [number, number | null] = [1, null];
      for (let i = from + 1; i < to; i++) {
        const [px, py] = [((shore[2 * i] as number) - x) * shrink, (shore[2 * i + 1] as number) - y];
        const along = length ? Math.max(0, Math.min(1, (px * dx + py * dy) / length)) : 0;
        const off = Math.hypot(px - along * dx, py - along * dy) * METRES_PER_DEG;
        const isHeadland = dx * py - dy * px < 0 === landLeft;
        const tolerance = Math.min(tolerances[i] as number, isHeadland ? MAX_LOSS_M : MAX_GROWTH_M);
        if (off <= most * tolerance) continue;
        most = off / tolerance;
        point = i;
      }
      return point;
    };
    const fixed = [...kept].sort((a, b) => a - b);
    const stretches = fixed.slice(1).map((point, i): [number, number] => [fixed[i] as number, point]);
    for (let stretch = stretches.pop(); stretch; stretch = stretches.pop()) {
      const point = farthest(...stretch);
      if (point === null) continue;
      kept.add(point);
      stretches.push([stretch[0], point], [point, stretch[1]]);
    }
    const result = [...kept]
      .sort((a, b) => a - b)
      .flatMap((i) => [shore[2 * i] as number, shore[2 * i + 1] as number]);
    if (!hasFine) plain.set(index, result);
    return result;
  };
}
