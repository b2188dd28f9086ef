import { RAD } from '../../common/angles';
import { METRES_PER_NM } from '../../common/sphere';

/**
 * Where an older coastline lies off the true one. It was drawn from charts that were wrong by up to three miles, each along a stretch of
 * coast. So the shift is found square by square: first for large squares among all shifts, then for small ones among those around.
 */
interface Pass {
  squareDeg: number;
  /** Half the side of the stretch of coast that is compared. */
  halfM: number;
  pixelM: number;
}
const ROUGH: Pass = { squareDeg: 0.4, halfM: 18_000, pixelM: 200 };
const FINE: Pass = { squareDeg: 0.1, halfM: 7000, pixelM: 100 };

const REACH_M = 5600;
/** Shores farther apart than this have nothing to do with each other. */
const FAR_M = 600;
/** Shifts that differ by less than this agree. */
const AGREE_M = 300;
/** The shift is unknown where the shores stay farther apart than this on average. */
const MAX_OFF_M = 300;
const MAX_POINTS = 400;
const METRES_PER_DEG = 60 * METRES_PER_NM;

/** So far beyond a position lies what decides about its shift, in degrees of latitude. */
export const SHIFT_REACH_DEG = 1.3;

interface Shift {
  lat: number;
  lng: number;
  /** In metres, from the older coastline to the true one. */
  east: number;
  north: number;
  /** Mean distance of the shores after the shift, in metres. */
  off: number;
  points: number;
}

/** The shift at a position, in degrees of longitude and latitude. Null where it is unknown. */
export type ShiftAt = (lng: number, lat: number) => readonly [number, number] | null;

/** Numbers in squares of some degrees. */
class Squares {
  private readonly squares = new Map<number, number[]>();
  readonly sideDeg: number;
  constructor(sideDeg: number) {
    this.sideDeg = sideDeg;
  }
  private indexOf = (degrees: number) => Math.floor(degrees / this.sideDeg);
  at = (column: number, row: number) => this.squares.get(row * 100_000 + column);

  /** Adds numbers to all squares that the box of two positions touches. */
  add(values: readonly number[], x0: number, y0: number, x1 = x0, y1 = y0) {
    for (let row = this.indexOf(Math.min(y0, y1)); row <= this.indexOf(Math.max(y0, y1)); row++)
      for (let column = this.indexOf(Math.min(x0, x1)); column <= this.indexOf(Math.max(x0, x1)); column++) {
        const key = row * 100_000 + column;
        const square = this.squares.get(key);
        if (square) square.push(...values);
        else this.squares.set(key, [...values]);
      }
  }
  /** The columns and rows of the squares around a position that hold something. */
  around(lng: number, lat: number, reachM: number): [column: number, row: number][] {
    const reach = reachM / METRES_PER_DEG / this.sideDeg - 0.5;
    const [rows, columns] = [Math.ceil(reach), Math.ceil(reach / Math.cos(lat * RAD))];
    const found: [number, number][] = [];
    for (let row = this.indexOf(lat) - rows; row <= this.indexOf(lat) + rows; row++)
      for (let column = this.indexOf(lng) - columns; column <= this.indexOf(lng) + columns; column++)
        if (this.at(column, row)) found.push([column, row]);
    return found;
  }
}

/** For each pixel the distance from the nearest that is 0, at most that given. */
function spread(distances: Float32Array, size: number) {
  const pass = (from: number, to: number, step: 1 | -1) => {
    for (let i = from; i !== to; i += step)
      distances[i] = Math.min(
        distances[i] as number,
        (distances[i - step] as number) + 1,
        (distances[i - step * size] as number) + 1,
        (distances[i - step * (size + 1)] as number) + Math.SQRT2,
        (distances[i - step * (size - 1)] as number) + Math.SQRT2,
      );
  };
  pass(size + 1, size * size, 1);
  pass(size * size - size - 2, -1, -1);
}

/** Finds the shifts of the squares around a position. Each is computed when it is needed first. */
function shiftFinder(
  older: readonly Float64Array[],
  trueShores: readonly Float64Array[],
  { squareDeg, halfM, pixelM }: Pass,
  candidatesAt?: (lng: number, lat: number) => readonly Shift[],
): (lng: number, lat: number) => Shift[] {
  // Only the corners of the true shores lie on the real shore. The lines between them are simplified.
  const [points, lines] = [new Squares(squareDeg), new Squares(squareDeg)];
  for (const shore of trueShores)
    for (let i = 2; i < shore.length; i += 2) {
      const [x, y] = [shore[i] as number, shore[i + 1] as number];
      points.add([x, y], x, y);
    }
  for (const shore of older)
    for (let i = 2; i < shore.length; i += 2) {
      const [x0, y0, x1, y1] = [...shore.subarray(i - 2, i + 2)] as [number, number, number, number];
      // Longer ones lie beyond the box for which the shore was shortened.
      if (Math.abs(x1 - x0) + Math.abs(y1 - y0) < 1) lines.add([x0, y0, x1, y1], x0, y0, x1, y1);
    }
  const size = Math.ceil((2 * (halfM + REACH_M)) / pixelM) + 8;
  const distances = new Float32Array(size * size);
  const reach = REACH_M / pixelM;

  function shiftOf(column: number, row: number): Shift | null {
    const [lng, lat] = [(column + 0.5) * squareDeg, (row + 0.5) * squareDeg];
    const shrink = Math.cos(lat * RAD);
    const pixelOf = (x: number, y: number) =>
      [
        ((x - lng) * shrink * METRES_PER_DEG) / pixelM + size / 2,
        ((y - lat) * METRES_PER_DEG) / pixelM + size / 2,
      ] as const;
    let sample: (readonly [number, number])[] = [];
    for (const place of points.around(lng, lat, halfM)) {
      const square = points.at(...place) as number[];
      for (let i = 0; i < square.length; i += 2) {
        const [x, y] = pixelOf(square[i] as number, square[i + 1] as number);
        if (Math.max(Math.abs(x - size / 2), Math.abs(y - size / 2)) < halfM / pixelM) sample.push([x, y]);
      }
    }
    const every = Math.ceil(sample.length / MAX_POINTS);
    sample = sample.filter((_, i) => i % every === 0);
    if (sample.length < 4) return null;

    distances.fill(FAR_M / pixelM);
    for (const place of lines.around(lng, lat, halfM + REACH_M)) {
      const square = lines.at(...place) as number[];
      for (let i = 0; i < square.length; i += 4) {
        const [x0, y0] = pixelOf(square[i] as number, square[i + 1] as number);
        const [x1, y1] = pixelOf(square[i + 2] as number, square[i + 3] as number);
        const steps = Math.ceil(Math.max(Math.abs(x1 - x0), Math.abs(y1 - y0), 1));
        for (let step = 0; step <= steps; step++) {
          const x = Math.floor(x0 + ((x1 - x0) * step) / steps);
          const y = Math.floor(y0 + ((y1 - y0) * step) / steps);
          if (x >= 0 && y >= 0 && x < size && y < size) distances[y * size + x] = 0;
        }
      }
    }
    spread(distances, size);

    /** Mean distance after a shift of the true points, between the middles of four pixels. */
    const offAfter = (east: number, north: number) => {
      let sum = 0;
      for (const [px, py] of sample) {
        const [x, y] = [px + east - 0.5, py + north - 0.5];
        const at = Math.floor(y) * size + Math.floor(x);
        const [right, up] = [x - Math.floor(x), y - Math.floor(y)];
        sum +=
          ((distances[at] as number) * (1 - right) + (distances[at + 1] as number) * right) * (1 - up) +
          ((distances[at + size] as number) * (1 - right) + (distances[at + size + 1] as number) * right) *
            up;
      }
      return sum / sample.length;
    };
    let best = { east: 0, north: 0, off: offAfter(0, 0) };
    const attempt = (east: number, north: number) => {
      const far = Math.hypot(east, north);
      if (far > reach) return;
      // Of two shifts that fit as well, the smaller, above all where few points tell.
      const off = offAfter(east, north) + (0.003 + 1.5 / sample.length) * far;
      if (off < best.off) best = { east, north, off };
    };
    if (candidatesAt)
      for (const { east, north } of candidatesAt(lng, lat))
        for (let x = -3; x <= 3; x++)
          for (let y = -3; y <= 3; y++) attempt(-east / pixelM + x, -north / pixelM + y);
    else
      for (let east = -reach; east <= reach; east += 2)
        for (let north = -reach; north <= reach; north += 2) attempt(east, north);
    for (let step = 1; step > 0.1; step /= 2)
      for (let last = Number.POSITIVE_INFINITY; best.off < last; ) {
        last = best.off;
        const { east, north } = best;
        for (const x of [-step, 0, step]) for (const y of [-step, 0, step]) attempt(east + x, north + y);
      }
    const { east, north } = best;
    return {
      lat,
      lng,
      east: -east * pixelM,
      north: -north * pixelM,
      off: offAfter(east, north) * pixelM,
      points: sample.length,
    };
  }

  const shifts = new Map<string, Shift | null>();
  return (lng, lat) =>
    points.around(lng, lat, squareDeg * METRES_PER_DEG).flatMap(([column, row]) => {
      const key = `${column} ${row}`;
      const shift = shifts.has(key) ? shifts.get(key) : shiftOf(column, row);
      shifts.set(key, shift ?? null);
      return shift ?? [];
    });
}

/** Compares two coastlines and returns how far the older one has to be moved at a position: as most squares around agree. */
export function shiftsBetween(older: readonly Float64Array[], trueShores: readonly Float64Array[]): ShiftAt {
  const roughAt = shiftFinder(older, trueShores, ROUGH);
  const fineAt = shiftFinder(older, trueShores, FINE, roughAt);
  return (lng, lat) => {
    const shrink = Math.cos(lat * RAD);
    const around = fineAt(lng, lat)
      .filter(({ off }) => off <= MAX_OFF_M)
      .map((shift) => {
        const far = Math.hypot((shift.lng - lng) * shrink, shift.lat - lat) / FINE.squareDeg;
        const weight = (Math.exp(-far * far) * Math.min(1, shift.points / 50)) / (50 + shift.off);
        return { ...shift, weight };
      });
    const weightOf = (shifts: readonly { weight: number }[]) =>
      shifts.reduce((sum, { weight }) => sum + weight, 0);
    let agreeing: typeof around = [];
    for (const { east, north } of around) {
      const same = around.filter((other) => Math.hypot(other.east - east, other.north - north) < AGREE_M);
      if (weightOf(same) > weightOf(agreeing)) agreeing = same;
    }
    const weight = weightOf(agreeing);
    if (weight === 0 || weight < weightOf(around) / 2) return null;
    const mean = (axis: 'east' | 'north') =>
      agreeing.reduce((sum, shift) => sum + shift.weight * shift[axis], 0) / weight / METRES_PER_DEG;
    return [mean('east') / shrink, mean('north')];
  };
}
