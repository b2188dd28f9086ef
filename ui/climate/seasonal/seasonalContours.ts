import { contours } from 'd3-contour';
import { SEASONAL_CONTOUR_LEVELS, type SeasonalVariable } from './seasonal';
import { type SeasonalField, WIDEST_STRIDE } from './seasonalField';

/** The areas in which the anomaly reaches or exceeds a level. */
export interface SeasonalContour {
  /** Negative for less than usual. Level 0 covers all known data. */
  level: number;
  /** Outlines and holes, each as longitude, latitude, longitude, … Longitudes continue beyond 180°. */
  rings: readonly Float32Array<ArrayBuffer>[];
}

const ITERATIONS = 40;
/** Factor of the successive over-relaxation: steps larger than 1 converge faster. */
const OVER_RELAXATION = 1.3;

/**
 * Fills the gaps between the places with the surface of least curvature, by relaxation from the coarsest grid to the
 * finest. Given values stay as they are, and filled ones never lie outside their range.
 */
function fillGaps({ width, height, anomalies }: SeasonalField): Float64Array {
  const givenValues = anomalies.filter((value) => !Number.isNaN(value));
  const least = givenValues.reduce((a, b) => Math.min(a, b));
  const most = givenValues.reduce((a, b) => Math.max(a, b));
  const mean = givenValues.reduce((sum, value) => sum + value, 0) / givenValues.length;
  const values = anomalies.map((value) => (Number.isNaN(value) ? mean : value));
  const clampRow = (row: number) => Math.min(height - 1, Math.max(0, row));
  const valueAt = (row: number, column: number) =>
    values[clampRow(row) * width + ((column + width) % width)] as number;
  /** Sets each gap of a grid to `newValue`. */
  const updateGaps = (
    stride: number,
    newValue: (row: number, column: number, oldValue: number) => number,
  ) => {
    for (let row = 0; row < height; row += stride)
      for (let column = 0; column < width; column += stride) {
        const index = row * width + column;
        if (Number.isNaN(anomalies[index])) values[index] = newValue(row, column, values[index] as number);
      }
  };
  for (let stride = WIDEST_STRIDE; stride >= 1; stride /= 2) {
    if (width % stride !== 0) continue;
    // Starts each finer grid with the means of the coarser one's neighbours.
    if (stride < WIDEST_STRIDE && width % (2 * stride) === 0)
      updateGaps(stride, (row, column) => {
        const dy = row % (2 * stride);
        const dx = column % (2 * stride);
        const south = valueAt(row - dy, column - dx) + valueAt(row - dy, column + dx);
        const north = valueAt(row + dy, column - dx) + valueAt(row + dy, column + dx);
        return (south + north) / 4;
      });
    const s = stride;
    for (let i = 0; i < ITERATIONS; i++)
      updateGaps(stride, (y, x, oldValue) => {
        const near = valueAt(y - s, x) + valueAt(y + s, x) + valueAt(y, x - s) + valueAt(y, x + s);
        const diagonal =
          valueAt(y - s, x - s) + valueAt(y - s, x + s) + valueAt(y + s, x - s) + valueAt(y + s, x + s);
        const far =
          valueAt(y - 2 * s, x) + valueAt(y + 2 * s, x) + valueAt(y, x - 2 * s) + valueAt(y, x + 2 * s);
        const flattest = (8 * near - 2 * diagonal - far) / 20;
        return Math.min(most, Math.max(least, oldValue + OVER_RELAXATION * (flattest - oldValue)));
      });
  }
  return values;
}

/** Spacing of the samples from which contours are drawn. */
const SAMPLE_DEG = 0.625;

/** Catmull-Rom weights of four neighbours, for a place at `part` of the way from the second to the third. */
const weightsAt = (part: number) => [
  ((2 - part) * part - 1) * part * 0.5,
  ((3 * part - 5) * part * part + 2) * 0.5,
  ((4 - 3 * part) * part + 1) * part * 0.5,
  (part - 1) * part * part * 0.5,
];

/**
 * Resamples the field to `SAMPLE_DEG`, with NaN where nothing is known and as a border. The last column repeats the
 * first.
 */
function samplesOf(field: SeasonalField) {
  const { stepDeg, width, height, isCovered } = field;
  const values = fillGaps(field);
  const parts = Math.max(1, Math.round(stepDeg / SAMPLE_DEG));
  const weights = Array.from({ length: parts }, (_, i) => weightsAt(i / parts));
  const size = [width * parts + 3, (height - 1) * parts + 3] as const;
  const samples = new Float64Array(size[0] * size[1]).fill(Number.NaN);
  const isCoveredAt = (row: number, column: number) =>
    row >= 0 && isCovered[row * width + ((column + width) % width)] === 1;
  for (let y = 0; y <= (height - 1) * parts; y++)
    for (let x = 0; x <= width * parts; x++) {
      const row = Math.floor(y / parts);
      const column = Math.floor(x / parts);
      // A sample on the edge between two squares also belongs to the one before.
      const isOnRow = y % parts === 0;
      const isOnColumn = x % parts === 0;
      if (
        !isCoveredAt(row, column) &&
        !(isOnRow && isCoveredAt(row - 1, column)) &&
        !(isOnColumn && isCoveredAt(row, column - 1)) &&
        !(isOnRow && isOnColumn && isCoveredAt(row - 1, column - 1))
      )
        continue;
      let sum = 0;
      for (const [i, rowWeight] of (weights[y % parts] ?? []).entries()) {
        if (rowWeight === 0) continue;
        const from = Math.min(height - 1, Math.max(0, row + i - 1)) * width;
        for (const [j, columnWeight] of (weights[x % parts] ?? []).entries())
          sum += rowWeight * columnWeight * (values[from + ((column + j - 1 + width) % width)] as number);
      }
      samples[(y + 1) * size[0] + x + 1] = sum;
    }
  return { samples, size, sampleDeg: stepDeg / parts };
}

/** The contours of one month, the outermost first. They end at the edge of the known data. */
export function seasonalAnomalyContours(field: SeasonalField, variable: SeasonalVariable): SeasonalContour[] {
  const { samples, size, sampleDeg } = samplesOf(field);
  // d3 puts a sample in the middle of its cell, and the first samples are the border.
  const ringOf = (ring: number[][]) => {
    const places = new Float32Array(2 * ring.length);
    for (const [i, [x = 0, y = 0]] of ring.entries()) {
      places[2 * i] = field.west + (x - 1.5) * sampleDeg;
      places[2 * i + 1] = field.south + (y - 1.5) * sampleDeg;
    }
    return places;
  };
  const areas = (levels: readonly number[], toValue: (value: number) => number, sign: 1 | -1 = 1) =>
    contours()
      .size([...size])
      .thresholds([...levels])(Array.from(samples, toValue))
      .filter(({ coordinates }) => coordinates.length > 0)
      .map(({ value, coordinates }) => ({
        level: value === 0 ? 0 : sign * value,
        rings: coordinates.flatMap((polygon) => polygon.map(ringOf)),
      }));
  const levels = SEASONAL_CONTOUR_LEVELS[variable];
  return [
    // Level 0 is drawn as well, so that "as usual" looks different from "unknown".
    ...areas([0], (value) => (Number.isNaN(value) ? value : 1)),
    ...areas(levels, (value) => value),
    ...areas(levels, (value) => -value, -1),
  ];
}
