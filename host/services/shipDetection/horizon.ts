import { type Picture, tilted } from './view';

export interface Horizon {
  /** How far the picture is tilted, as by a heel to starboard. */
  heelDeg: number;
  /** How far it lies below the middle of the levelled picture, as a part of the picture's width. */
  y: number;
}

/** The picture is made this wide before, which takes the noise out of it. */
export const SMALL_WIDTH = 320;
const COLUMNS = 40;
/** How many rows above and below an edge are compared. */
const BAND = 8;
/** Of 255. A weaker edge is no horizon. */
const FAINT = 4;
/** A clear horizon has this part of the step from sky to sea within three rows. Fog and a fogged lens spread it. */
const CLEAR = 0.75;
/** It is looked for between these parts of the picture's height. Below, the boat's own deck has the clearest edge. */
const HIGHEST = 1 / 6;
const LOWEST = 0.7;
const STEEPEST_DEG = 40;
/** An instrument is late when the boat rolls, and the camera may be mounted askew. */
const INSTRUMENT_OFF_DEG = 8;
const HEEL_STEP_DEG = 2;

/** The horizon in a small picture, which also tells the heel that no instrument knows. Null when none is to be seen. */
export function findHorizon(picture: Picture, heelDeg: number | null): Horizon | null {
  const { width, height } = picture;
  const light = lightOf(picture);
  const off = heelDeg === null ? STEEPEST_DEG : INSTRUMENT_OFF_DEG;
  let found = { heelDeg: 0, row: 0, columns: [] as Float32Array[], edge: FAINT };
  for (let turn = -off; turn <= off; turn += HEEL_STEP_DEG) {
    const heel = (heelDeg ?? 0) + turn;
    const columns = levelledColumns(light, picture, heel);
    for (let row = Math.round(height * HIGHEST); row <= height * LOWEST; row += 2) {
      const edge = median(columns.map((column) => stepAt(column, row)));
      if (edge > found.edge) found = { heelDeg: heel, row, columns, edge };
    }
  }
  const isClear = median(found.columns.map((column) => clearness(column, found.row))) > CLEAR;
  return isClear ? { heelDeg: found.heelDeg, y: (found.row - height / 2) / width } : null;
}

const lightOf = ({ width, height, rgb }: Picture) =>
  Float32Array.from({ length: width * height }, (_, i) => {
    const [red, green, blue] = [rgb[3 * i], rgb[3 * i + 1], rgb[3 * i + 2]] as [number, number, number];
    return 0.3 * red + 0.59 * green + 0.11 * blue;
  });

/** From above down; NaN outside the picture. */
function levelledColumns(light: Float32Array, { width, height }: Picture, heelDeg: number): Float32Array[] {
  const [downX, downY] = tilted(0, 1, heelDeg);
  return Array.from({ length: COLUMNS }, (_, i) => {
    const [topX, topY] = tilted(((i + 0.5) / COLUMNS - 0.5) * width, (1 - height) / 2, heelDeg);
    const column = new Float32Array(height);
    for (let row = 0; row < height; row++) {
      const x = Math.floor(width / 2 + topX + row * downX);
      const y = Math.floor(height / 2 + topY + row * downY);
      const isInside = x >= 0 && y >= 0 && x < width && y < height;
      column[row] = isInside ? (light[y * width + x] as number) : Number.NaN;
    }
    return column;
  });
}

/** What most columns show, because a ship covers only a few of them; 0 when too few reach there. */
function median(values: number[]): number {
  const known = Float32Array.from(values.filter((value) => !Number.isNaN(value))).sort();
  return known.length < COLUMNS / 2 ? 0 : (known[known.length >> 1] as number);
}

function mean(column: Float32Array, from: number, to: number): number {
  let sum = 0;
  for (let row = from; row < to; row++) sum += column[row] ?? Number.NaN;
  return sum / (to - from);
}

const stepAt = (column: Float32Array, row: number) =>
  Math.abs(mean(column, row - BAND, row) - mean(column, row, row + BAND));

/** Which part of the step from sky to sea comes at once. */
function clearness(column: Float32Array, row: number): number {
  const all = mean(column, row - 2 * BAND, row - BAND) - mean(column, row + BAND, row + 2 * BAND);
  let steepest = 0;
  for (let at = row - BAND; at < row + BAND; at++) {
    steepest = Math.max(steepest, Math.abs(mean(column, at - 1, at) - mean(column, at + 2, at + 3)));
  }
  return steepest / Math.abs(all);
}
