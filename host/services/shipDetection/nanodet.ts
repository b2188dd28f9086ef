import { type Picture, tilted, type View } from './view';

/** What the model NanoDet takes and gives. It was trained on the 80 kinds of things of the COCO pictures. */
export const INPUT_SIDE = 416;
const KINDS = 80;
const BOAT = 8;
/** A box has four sides, each as far from its cell's middle as these many bins say. */
const BINS = 11;
/** The means and spreads of blue, green and red that it was trained with. */
const MEANS = [103.53, 116.28, 123.675] as const;
const SPREADS = [57.375, 57.12, 58.395] as const;

/** A ship in the levelled picture. The place of its middle counts from the picture's middle, in pixels. */
export interface FoundShip {
  x: number;
  y: number;
  width: number;
  height: number;
  /** From 0 to 1. */
  confidence: number;
}

/** One view as the model wants it: levelled, square, blue first. What lies outside the picture is black. */
export function modelInput({ width, height, rgb }: Picture, view: View, heelDeg: number): Float32Array {
  const size = INPUT_SIDE ** 2;
  const input = new Float32Array(3 * size);
  // Each pixel is the mean of several samples, so that no detail falls between the pixels.
  const samples = Math.max(1, Math.round(view.side / INPUT_SIDE));
  const step = view.side / INPUT_SIDE / samples;
  const [rightX, rightY] = tilted(step, 0, heelDeg);
  const [downX, downY] = tilted(0, step, heelDeg);
  const corner = (step - view.side) / 2;
  const [cornerX, cornerY] = tilted(view.x + corner, view.y + corner, heelDeg);
  for (let pixel = 0; pixel < size; pixel++) {
    const column = samples * (pixel % INPUT_SIDE);
    const row = samples * Math.floor(pixel / INPUT_SIDE);
    let red = 0;
    let green = 0;
    let blue = 0;
    for (let i = column; i < column + samples; i++) {
      for (let j = row; j < row + samples; j++) {
        const x = Math.floor(width / 2 + cornerX + i * rightX + j * downX);
        const y = Math.floor(height / 2 + cornerY + i * rightY + j * downY);
        if (x < 0 || y < 0 || x >= width || y >= height) continue;
        const at = 3 * (y * width + x);
        red += rgb[at] as number;
        green += rgb[at + 1] as number;
        blue += rgb[at + 2] as number;
      }
    }
    input[pixel] = (blue / samples ** 2 - MEANS[0]) / SPREADS[0];
    input[size + pixel] = (green / samples ** 2 - MEANS[1]) / SPREADS[1];
    input[2 * size + pixel] = (red / samples ** 2 - MEANS[2]) / SPREADS[2];
  }
  return input;
}

/** One output of the model: a row for each cell of a square grid. */
export interface ModelOutput {
  cells: number;
  columns: number;
  values: ArrayLike<number>;
}

/** The ships that the model's answer names in one view, several boxes for each. */
export function shipsInOutput(outputs: ModelOutput[], view: View, confidence: number): FoundShip[] {
  const scale = view.side / INPUT_SIDE;
  return outputs.flatMap(({ cells, columns, values: scores }) => {
    if (columns !== KINDS) return [];
    const sides = outputs.find((output) => output.cells === cells && output.columns === 4 * BINS);
    const across = Math.sqrt(cells);
    const stride = INPUT_SIDE / across;
    return Array.from({ length: cells }, (_, cell) => cell).flatMap((cell): FoundShip[] => {
      const score = scores[cell * KINDS + BOAT] as number;
      if (!sides || score < confidence) return [];
      const [left, top, right, bottom] = [0, 1, 2, 3].map(
        (side) => stride * meanBin(sides.values, (4 * cell + side) * BINS),
      ) as [number, number, number, number];
      const x = ((cell % across) + 0.5) * stride + (right - left) / 2 - INPUT_SIDE / 2;
      const y = (Math.floor(cell / across) + 0.5) * stride + (bottom - top) / 2 - INPUT_SIDE / 2;
      return [
        {
          x: view.x + x * scale,
          y: view.y + y * scale,
          width: (left + right) * scale,
          height: (top + bottom) * scale,
          confidence: score,
        },
      ];
    });
  });
}

function meanBin(values: ArrayLike<number>, from: number): number {
  let sum = 0;
  let weighted = 0;
  for (let bin = 0; bin < BINS; bin++) {
    const weight = Math.exp(values[from + bin] as number);
    sum += weight;
    weighted += weight * bin;
  }
  return weighted / sum;
}

/** Boxes that share more than this part of what they cover together show the same ship. */
const SAME_SHIP = 0.4;

/** One box for each ship: the surest. */
export function withoutRepeats(ships: readonly FoundShip[]): FoundShip[] {
  const kept: FoundShip[] = [];
  for (const ship of [...ships].sort((a, b) => b.confidence - a.confidence)) {
    if (kept.every((other) => sharedPart(ship, other) < SAME_SHIP)) kept.push(ship);
  }
  return kept;
}

function sharedPart(one: FoundShip, other: FoundShip): number {
  const overlap = (at: 'x' | 'y', size: 'width' | 'height') =>
    Math.max(
      0,
      Math.min(one[at] + one[size] / 2, other[at] + other[size] / 2) -
        Math.max(one[at] - one[size] / 2, other[at] - other[size] / 2),
    );
  const shared = overlap('x', 'width') * overlap('y', 'height');
  return shared / (one.width * one.height + other.width * other.height - shared);
}

/** A ship that a view's edge cuts is whole in the next view, or large enough for the whole picture. */
export function isWhole(ship: FoundShip, view: View): boolean {
  const room = 0.49 * view.side;
  return (
    Math.abs(ship.x - view.x) + ship.width / 2 < room && Math.abs(ship.y - view.y) + ship.height / 2 < room
  );
}
