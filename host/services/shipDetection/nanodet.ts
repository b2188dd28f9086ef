import { type RgbImage, tilted, type View } from './view';

// Input and output of the object detection model NanoDet, which was trained on the 80 classes of the COCO data set.

/** Width and height of the input in pixels. */
export const INPUT_SIDE = 416;
const CLASSES = 80;
/** Index of the class "boat". */
const BOAT = 8;
/**
 * Number of possible distances from the middle of a grid cell to a side of the ship's bounding box. The model gives a
 * probability for each of them.
 */
const BINS = 11;
/** Mean of blue, green and red in the training data. */
const MEANS = [103.53, 116.28, 123.675] as const;
/** Standard deviation of blue, green and red in the training data. */
const DEVIATIONS = [57.375, 57.12, 58.395] as const;

/** A detected ship. `x` and `y` are the distance of its middle from that of the levelled image, in pixels. */
export interface FoundShip {
  x: number;
  y: number;
  width: number;
  height: number;
  /** From 0 to 1. */
  confidence: number;
}

/** Cuts a view out of the image as input for the model: levelled, with blue first, and black outside the image. */
export function modelInput({ width, height, rgb }: RgbImage, view: View, heelDeg: number): Float32Array {
  const size = INPUT_SIDE ** 2;
  const input = new Float32Array(3 * size);
  // Each pixel is the mean of several samples, so that small ships aren't lost between the pixels.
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
        const index = 3 * (y * width + x);
        red += rgb[index] as number;
        green += rgb[index + 1] as number;
        blue += rgb[index + 2] as number;
      }
    }
    input[pixel] = (blue / samples ** 2 - MEANS[0]) / DEVIATIONS[0];
    input[size + pixel] = (green / samples ** 2 - MEANS[1]) / DEVIATIONS[1];
    input[2 * size + pixel] = (red / samples ** 2 - MEANS[2]) / DEVIATIONS[2];
  }
  return input;
}

/**
 * One output of the model: a row for each cell of a square grid. Each grid has two outputs. One has a score for each class, the
 * other the distances from the cell's middle to the four sides of the bounding box.
 */
export interface ModelOutput {
  cells: number;
  columns: number;
  values: ArrayLike<number>;
}

/** The ships that the model has found in a view, with several boxes for each. */
export function shipsInOutput(outputs: ModelOutput[], view: View, confidence: number): FoundShip[] {
  const scale = view.side / INPUT_SIDE;
  return outputs.flatMap(({ cells, columns, values: scores }) => {
    if (columns !== CLASSES) return [];
    const distances = outputs.find((output) => output.cells === cells && output.columns === 4 * BINS);
    const gridSide = Math.sqrt(cells);
    const cellSide = INPUT_SIDE / gridSide;
    return Array.from({ length: cells }, (_, cell) => cell).flatMap((cell): FoundShip[] => {
      const score = scores[cell * CLASSES + BOAT] as number;
      if (!distances || score < confidence) return [];
      const distanceTo = (side: number) => cellSide * expectedBin(distances.values, (4 * cell + side) * BINS);
      const left = distanceTo(0);
      const top = distanceTo(1);
      const right = distanceTo(2);
      const bottom = distanceTo(3);
      const x = ((cell % gridSide) + 0.5) * cellSide + (right - left) / 2 - INPUT_SIDE / 2;
      const y = (Math.floor(cell / gridSide) + 0.5) * cellSide + (bottom - top) / 2 - INPUT_SIDE / 2;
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

/** The expected value of a distribution, whose probabilities are given by softmax. */
function expectedBin(values: ArrayLike<number>, from: number): number {
  let sum = 0;
  let weighted = 0;
  for (let bin = 0; bin < BINS; bin++) {
    const weight = Math.exp(values[from + bin] as number);
    sum += weight;
    weighted += weight * bin;
  }
  return weighted / sum;
}

/** Boxes whose intersection over union is larger belong to the same ship. */
const SAME_SHIP_OVERLAP = 0.4;

/** Non-maximum suppression: keeps only the box with the highest confidence for each ship. */
export function withoutDuplicates(ships: readonly FoundShip[]): FoundShip[] {
  const bestBoxes: FoundShip[] = [];
  for (const ship of [...ships].sort((a, b) => b.confidence - a.confidence)) {
    if (bestBoxes.every((better) => overlapOf(ship, better) < SAME_SHIP_OVERLAP)) bestBoxes.push(ship);
  }
  return bestBoxes;
}

/** Intersection over union of two boxes. */
function overlapOf(a: FoundShip, b: FoundShip): number {
  const overlap = (axis: 'x' | 'y', size: 'width' | 'height') =>
    Math.max(
      0,
      Math.min(a[axis] + a[size] / 2, b[axis] + b[size] / 2) -
        Math.max(a[axis] - a[size] / 2, b[axis] - b[size] / 2),
    );
  const intersection = overlap('x', 'width') * overlap('y', 'height');
  return intersection / (a.width * a.height + b.width * b.height - intersection);
}

/** Whether a ship lies inside a view. A ship that is cut off at the view's edge is complete in another view. */
export function isInsideView(ship: FoundShip, view: View): boolean {
  const limit = 0.49 * view.side;
  return (
    Math.abs(ship.x - view.x) + ship.width / 2 < limit && Math.abs(ship.y - view.y) + ship.height / 2 < limit
  );
}
