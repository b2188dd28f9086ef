import { contours } from 'd3-contour';
import { SEASONAL_CONTOUR_LEVELS, type SeasonalVariable } from './seasonal';
import { type SeasonalField, WIDEST_STRIDE } from './seasonalField';

// Draws the contours of one month of the seasonal forecast in three steps:
// 1. `fillGaps` fills the nodes without a value with a smooth surface.
// 2. `samplesOf` interpolates the surface to closely spaced samples, which make contours round, and omits unknown waters.
// 3. `seasonalAnomalyContours` traces the contours between the samples.

/** The areas in which the anomaly reaches or exceeds a level. */
export interface SeasonalContour {
  /** Negative for less than usual. Level 0 covers all known data. */
  level: number;
  /** Outlines and holes, each as longitude, latitude, longitude, … Longitudes continue beyond 180°. */
  rings: readonly Float32Array<ArrayBuffer>[];
}

/** Reads a value of the grid. Columns go round the Earth. Beyond the first and the last row their values are repeated. */
type ValueAt = (row: number, column: number) => number;

const readerOf =
  (values: Float64Array, { width, height }: SeasonalField): ValueAt =>
  (row, column) =>
    values[Math.min(height - 1, Math.max(0, row)) * width + ((column + width) % width)] as number;

/** Mean of the surrounding nodes that belong to the next coarser grid, whose stride is twice as large. */
function coarserMean(valueAt: ValueAt, stride: number, row: number, column: number): number {
  const dy = row % (2 * stride);
  const dx = column % (2 * stride);
  const south = valueAt(row - dy, column - dx) + valueAt(row - dy, column + dx);
  const north = valueAt(row + dy, column - dx) + valueAt(row + dy, column + dx);
  return (south + north) / 4;
}

/** The value with which the surface has the least curvature at a node (discrete biharmonic equation). */
function smoothestValue(valueAt: ValueAt, s: number, y: number, x: number): number {
  const near = valueAt(y - s, x) + valueAt(y + s, x) + valueAt(y, x - s) + valueAt(y, x + s);
  const diagonal =
    valueAt(y - s, x - s) + valueAt(y - s, x + s) + valueAt(y + s, x - s) + valueAt(y + s, x + s);
  const far = valueAt(y - 2 * s, x) + valueAt(y + 2 * s, x) + valueAt(y, x - 2 * s) + valueAt(y, x + 2 * s);
  return (8 * near - 2 * diagonal - far) / 20;
}

/** Relaxation steps on each grid. */
const ITERATIONS = 40;
/** Factor of the successive over-relaxation: steps larger than 1 converge faster. */
const OVER_RELAXATION = 1.3;

/**
 * Fills the nodes without a value with the surface of least curvature, by relaxation from the coarsest grid to the finest.
 * Known values stay as they are, and filled ones never lie outside their range.
 */
function fillGaps(field: SeasonalField): Float64Array {
  const { width, height, anomalies } = field;
  const knownValues = anomalies.filter((value) => !Number.isNaN(value));
  const lowest = knownValues.reduce((a, b) => Math.min(a, b));
  const highest = knownValues.reduce((a, b) => Math.max(a, b));
  const mean = knownValues.reduce((sum, value) => sum + value, 0) / knownValues.length;
  const values = anomalies.map((value) => (Number.isNaN(value) ? mean : value));
  const valueAt = readerOf(values, field);
  /** Sets each gap on the grid of every `stride`th node to `newValue`. */
  const updateGaps = (stride: number, newValue: ValueAt) => {
    for (let row = 0; row < height; row += stride)
      for (let column = 0; column < width; column += stride) {
        const index = row * width + column;
        if (Number.isNaN(anomalies[index])) values[index] = newValue(row, column);
      }
  };
  for (let stride = WIDEST_STRIDE; stride >= 1; stride /= 2) {
    if (width % stride !== 0) continue;
    const hasCoarserGrid = stride < WIDEST_STRIDE && width % (2 * stride) === 0;
    if (hasCoarserGrid) updateGaps(stride, (row, column) => coarserMean(valueAt, stride, row, column));
    for (let i = 0; i < ITERATIONS; i++)
      updateGaps(stride, (row, column) => {
        const oldValue = valueAt(row, column);
        const change = OVER_RELAXATION * (smoothestValue(valueAt, stride, row, column) - oldValue);
        return Math.min(highest, Math.max(lowest, oldValue + change));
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
 * Whether a sample lies in a square with enough data, or on the edge of one. `parts` is the number of samples along a square's
 * side.
 */
function isSampleCovered({ width, isCovered }: SeasonalField, parts: number, y: number, x: number): boolean {
  const row = Math.floor(y / parts);
  const column = Math.floor(x / parts);
  const rows = y % parts === 0 && row > 0 ? [row, row - 1] : [row];
  const columns = x % parts === 0 ? [column, column - 1] : [column];
  return rows.some((r) => columns.some((c) => isCovered[r * width + ((c + width) % width)] === 1));
}

/**
 * Resamples the field to `SAMPLE_DEG`, with NaN in unknown waters and in a border of one sample, which closes the contours. The
 * last column repeats the first.
 */
function samplesOf(field: SeasonalField) {
  const { stepDeg, width, height } = field;
  const valueAt = readerOf(fillGaps(field), field);
  const parts = Math.max(1, Math.round(stepDeg / SAMPLE_DEG));
  const weights = Array.from({ length: parts }, (_, i) => weightsAt(i / parts));
  const interpolate = (y: number, x: number) => {
    const row = Math.floor(y / parts);
    const column = Math.floor(x / parts);
    let sum = 0;
    for (const [i, rowWeight] of (weights[y % parts] ?? []).entries()) {
      if (rowWeight === 0) continue;
      for (const [j, columnWeight] of (weights[x % parts] ?? []).entries())
        sum += rowWeight * columnWeight * valueAt(row + i - 1, column + j - 1);
    }
    return sum;
  };
  const columnCount = width * parts + 3;
  const rowCount = (height - 1) * parts + 3;
  const samples = new Float64Array(columnCount * rowCount).fill(Number.NaN);
  for (let y = 0; y <= (height - 1) * parts; y++)
    for (let x = 0; x <= width * parts; x++)
      if (isSampleCovered(field, parts, y, x)) samples[(y + 1) * columnCount + x + 1] = interpolate(y, x);
  return { samples, columnCount, rowCount, sampleDeg: stepDeg / parts };
}

/** The contours of one month, the outermost first. They end at the edge of the known data. */
export function seasonalAnomalyContours(field: SeasonalField, variable: SeasonalVariable): SeasonalContour[] {
  const { samples, columnCount, rowCount, sampleDeg } = samplesOf(field);
  // d3 puts a sample in the middle of its cell, and the first samples are the border.
  const ringOf = (ring: number[][]) => {
    const places = new Float32Array(2 * ring.length);
    for (const [i, [x = 0, y = 0]] of ring.entries()) {
      places[2 * i] = field.west + (x - 1.5) * sampleDeg;
      places[2 * i + 1] = field.south + (y - 1.5) * sampleDeg;
    }
    return places;
  };
  /** Contours of the areas where `toValue` of the anomaly reaches a level. `sign` is that of their level in the result. */
  const contoursOf = (levels: readonly number[], toValue: (anomaly: number) => number, sign: 1 | -1 = 1) =>
    contours()
      .size([columnCount, rowCount])
      .thresholds([...levels])(Array.from(samples, toValue))
      .filter(({ coordinates }) => coordinates.length > 0)
      .map(({ value, coordinates }) => ({
        level: value === 0 ? 0 : sign * value,
        rings: coordinates.flatMap((polygon) => polygon.map(ringOf)),
      }));
  const levels = SEASONAL_CONTOUR_LEVELS[variable];
  return [
    // Level 0 is drawn as well, so that "as usual" looks different from "unknown".
    ...contoursOf([0], (anomaly) => (Number.isNaN(anomaly) ? anomaly : 1)),
    ...contoursOf(levels, (anomaly) => anomaly),
    ...contoursOf(levels, (anomaly) => -anomaly, -1),
  ];
}
