import { contours } from 'd3-contour';
import { SEASONAL_CONTOUR_LEVELS, type SeasonalVariable } from './seasonal';
import { type SeasonalField, WIDEST_STRIDE } from './seasonalField';

/** The areas in which the anomaly reaches a level. */
export interface SeasonalContour {
  /** Below 0 where less than usual is expected; 0 for all that is known. */
  level: number;
  /** Their outlines and the holes in them, as longitude, latitude, and so on. Longitudes go on beyond 180°. */
  rings: readonly Float32Array<ArrayBuffer>[];
}

const ROUNDS = 40;
/** Each step goes a little further than it should, and so arrives sooner (successive over-relaxation). */
const HASTE = 1.3;

/**
 * Fills the gaps between the places with the surface that bends least: the wide grid first, then finer ones. What was told
 * stays as it is, and nothing swings beyond it.
 */
function withoutGaps({ width, height, anomalies }: SeasonalField): Float64Array {
  const told = anomalies.filter((value) => !Number.isNaN(value));
  const least = told.reduce((a, b) => Math.min(a, b));
  const most = told.reduce((a, b) => Math.max(a, b));
  const mean = told.reduce((sum, value) => sum + value, 0) / told.length;
  const values = anomalies.map((value) => (Number.isNaN(value) ? mean : value));
  const inside = (row: number) => Math.min(height - 1, Math.max(0, row));
  const at = (row: number, column: number) =>
    values[inside(row) * width + ((column + width) % width)] as number;
  const eachGap = (stride: number, value: (row: number, column: number, now: number) => number) => {
    for (let row = 0; row < height; row += stride)
      for (let column = 0; column < width; column += stride) {
        const index = row * width + column;
        if (Number.isNaN(anomalies[index])) values[index] = value(row, column, values[index] as number);
      }
  };
  for (let stride = WIDEST_STRIDE; stride >= 1; stride /= 2) {
    if (width % stride !== 0) continue;
    if (stride < WIDEST_STRIDE && width % (2 * stride) === 0)
      eachGap(stride, (row, column) => {
        const [up, aside] = [row % (2 * stride), column % (2 * stride)];
        return (
          (at(row - up, column - aside) +
            at(row - up, column + aside) +
            at(row + up, column - aside) +
            at(row + up, column + aside)) /
          4
        );
      });
    const s = stride;
    for (let round = 0; round < ROUNDS; round++)
      eachGap(stride, (y, x, now) => {
        const near = at(y - s, x) + at(y + s, x) + at(y, x - s) + at(y, x + s);
        const across = at(y - s, x - s) + at(y - s, x + s) + at(y + s, x - s) + at(y + s, x + s);
        const far = at(y - 2 * s, x) + at(y + 2 * s, x) + at(y, x - 2 * s) + at(y, x + 2 * s);
        const flattest = (8 * near - 2 * across - far) / 20;
        return Math.min(most, Math.max(least, now + HASTE * (flattest - now)));
      });
  }
  return values;
}

/** Degrees between the samples of which contours are drawn. */
const SAMPLE_DEG = 0.625;

/** How much each of four neighbours counts at a part of the way from the second to the third (Catmull-Rom). */
const weightsAt = (part: number) => [
  ((2 - part) * part - 1) * part * 0.5,
  ((3 * part - 5) * part * part + 2) * 0.5,
  ((4 - 3 * part) * part + 1) * part * 0.5,
  (part - 1) * part * part * 0.5,
];

/** Samples between the places, NaN where nothing is known and all around. The last column is the first one again. */
function samplesOf(field: SeasonalField) {
  const { stepDeg, width, height, isCovered } = field;
  const known = withoutGaps(field);
  const parts = Math.max(1, Math.round(stepDeg / SAMPLE_DEG));
  const weights = Array.from({ length: parts }, (_, i) => weightsAt(i / parts));
  const size = [width * parts + 3, (height - 1) * parts + 3] as const;
  const samples = new Float64Array(size[0] * size[1]).fill(Number.NaN);
  const isIn = (row: number, column: number) =>
    row >= 0 && isCovered[row * width + ((column + width) % width)] === 1;
  for (let y = 0; y <= (height - 1) * parts; y++)
    for (let x = 0; x <= width * parts; x++) {
      const [row, column] = [Math.floor(y / parts), Math.floor(x / parts)];
      const [isOnRow, isOnColumn] = [y % parts === 0, x % parts === 0];
      if (
        !isIn(row, column) &&
        !(isOnRow && isIn(row - 1, column)) &&
        !(isOnColumn && isIn(row, column - 1)) &&
        !(isOnRow && isOnColumn && isIn(row - 1, column - 1))
      )
        continue;
      let sum = 0;
      for (const [i, up] of (weights[y % parts] ?? []).entries()) {
        if (up === 0) continue;
        const from = Math.min(height - 1, Math.max(0, row + i - 1)) * width;
        for (const [j, aside] of (weights[x % parts] ?? []).entries())
          sum += up * aside * (known[from + ((column + j - 1 + width) % width)] as number);
      }
      samples[(y + 1) * size[0] + x + 1] = sum;
    }
  return { samples, size, sampleDeg: stepDeg / parts };
}

/** The contours of a month, the outermost first. They end where nothing is known. */
export function seasonalAnomalyContours(field: SeasonalField, variable: SeasonalVariable): SeasonalContour[] {
  const { samples, size, sampleDeg } = samplesOf(field);
  // A sample lies in the middle of its cell, and the first ones are the unknown border.
  const ringOf = (ring: number[][]) => {
    const places = new Float32Array(2 * ring.length);
    for (const [i, [x = 0, y = 0]] of ring.entries()) {
      places[2 * i] = field.west + (x - 1.5) * sampleDeg;
      places[2 * i + 1] = field.south + (y - 1.5) * sampleDeg;
    }
    return places;
  };
  const areas = (levels: readonly number[], of: (value: number) => number, sign: 1 | -1 = 1) =>
    contours()
      .size([...size])
      .thresholds([...levels])(Array.from(samples, of))
      .filter(({ coordinates }) => coordinates.length > 0)
      .map(({ value, coordinates }) => ({
        level: value === 0 ? 0 : sign * value,
        rings: coordinates.flatMap((polygon) => polygon.map(ringOf)),
      }));
  const levels = SEASONAL_CONTOUR_LEVELS[variable];
  return [
    // Without it what is as usual would look like what nobody knows.
    ...areas([0], (value) => (Number.isNaN(value) ? value : 1)),
    ...areas(levels, (value) => value),
    ...areas(levels, (value) => -value, -1),
  ];
}
