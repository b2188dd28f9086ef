import { type RgbImage, tilted } from './view';

export interface Horizon {
  /** The image's tilt, positive for a heel to starboard. */
  heelDeg: number;
  /** Distance below the middle of the levelled image, as a share of the image's width. */
  y: number;
}

/** The width to which the caller reduces an image, to remove its noise. */
export const SMALL_WIDTH = 320;
const COLUMNS = 40;
/** Number of rows above and below an edge whose brightness is compared. */
const BAND = 8;
/** Minimal difference in brightness, of 255, between sky and sea. */
const MIN_CONTRAST = 4;
/**
 * The share of the difference in brightness that must lie within three rows. Fog, or a fogged lens, spreads it over more rows.
 */
const MIN_SHARPNESS = 0.75;
/** Limits of the search, as shares of the image's height. Farther down, the boat's own deck has the sharpest edge. */
const HIGHEST = 1 / 6;
const LOWEST = 0.7;
const MAX_HEEL_DEG = 40;
/** Error of the measured heel: the sensor lags when the boat rolls, and the camera may be mounted at an angle. */
const SENSOR_ERROR_DEG = 8;
const HEEL_STEP_DEG = 2;

/**
 * Finds the horizon in an image of `SMALL_WIDTH`, and by it a more exact heel. `heelDeg` is the measured heel, null when unknown.
 * Returns null when there is no horizon to be seen.
 */
export function findHorizon(image: RgbImage, heelDeg: number | null): Horizon | null {
  const { width, height } = image;
  const brightness = brightnessOf(image);
  const rangeDeg = heelDeg === null ? MAX_HEEL_DEG : SENSOR_ERROR_DEG;
  let best = { heelDeg: 0, row: 0, columns: [] as Float32Array[], contrast: MIN_CONTRAST };
  for (let offsetDeg = -rangeDeg; offsetDeg <= rangeDeg; offsetDeg += HEEL_STEP_DEG) {
    const heel = (heelDeg ?? 0) + offsetDeg;
    const columns = levelledColumns(brightness, image, heel);
    for (let row = Math.round(height * HIGHEST); row <= height * LOWEST; row += 2) {
      const contrast = median(columns.map((column) => contrastAt(column, row)));
      if (contrast > best.contrast) best = { heelDeg: heel, row, columns, contrast };
    }
  }
  const isSharp = median(best.columns.map((column) => sharpnessAt(column, best.row))) > MIN_SHARPNESS;
  return isSharp ? { heelDeg: best.heelDeg, y: (best.row - height / 2) / width } : null;
}

const brightnessOf = ({ width, height, rgb }: RgbImage) =>
  Float32Array.from({ length: width * height }, (_, i) => {
    const [red, green, blue] = [rgb[3 * i], rgb[3 * i + 1], rgb[3 * i + 2]] as [number, number, number];
    return 0.3 * red + 0.59 * green + 0.11 * blue;
  });

/** The brightness along some columns of the levelled image, from the top down. NaN outside the image. */
function levelledColumns(
  brightness: Float32Array,
  { width, height }: RgbImage,
  heelDeg: number,
): Float32Array[] {
  const [downX, downY] = tilted(0, 1, heelDeg);
  return Array.from({ length: COLUMNS }, (_, i) => {
    const [topX, topY] = tilted(((i + 0.5) / COLUMNS - 0.5) * width, (1 - height) / 2, heelDeg);
    const column = new Float32Array(height);
    for (let row = 0; row < height; row++) {
      const x = Math.floor(width / 2 + topX + row * downX);
      const y = Math.floor(height / 2 + topY + row * downY);
      const isInside = x >= 0 && y >= 0 && x < width && y < height;
      column[row] = isInside ? (brightness[y * width + x] as number) : Number.NaN;
    }
    return column;
  });
}

/** The median of the columns, which a ship in a few of them doesn't change. 0 when too few have a value. */
function median(values: number[]): number {
  const sorted = Float32Array.from(values.filter((value) => !Number.isNaN(value))).sort();
  return sorted.length < COLUMNS / 2 ? 0 : (sorted[sorted.length >> 1] as number);
}

function mean(column: Float32Array, from: number, to: number): number {
  let sum = 0;
  for (let row = from; row < to; row++) sum += column[row] ?? Number.NaN;
  return sum / (to - from);
}

/** Difference in brightness between the rows above and below an edge. */
const contrastAt = (column: Float32Array, row: number) =>
  Math.abs(mean(column, row - BAND, row) - mean(column, row, row + BAND));

/** The share of the contrast that lies within three rows. */
function sharpnessAt(column: Float32Array, edgeRow: number): number {
  const contrast =
    mean(column, edgeRow - 2 * BAND, edgeRow - BAND) - mean(column, edgeRow + BAND, edgeRow + 2 * BAND);
  let steepest = 0;
  for (let row = edgeRow - BAND; row < edgeRow + BAND; row++) {
    steepest = Math.max(steepest, Math.abs(mean(column, row - 1, row) - mean(column, row + 2, row + 3)));
  }
  return steepest / Math.abs(contrast);
}
