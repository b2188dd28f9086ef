/*
 * Loads TensorFlow's WebAssembly backend and the model once, from the folders in `workerData`, and
 * announces 'ready' only after that. For each request it then runs the model on one view of the
 * image after another and merges their ships into a single reply. The reply carries no id, so the
 * sender has to tell by itself which image it belongs to.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { parentPort, workerData } from 'node:worker_threads';
import {
  type FoundShip,
  INPUT_SIDE,
  isInsideView,
  modelInput,
  shipsInOutput,
  withoutDuplicates,
} from './nanodet';
import { loadPackage, type PackageFolders, type Tensor } from './packages';
import { type RgbImage, type View, viewsOf } from './view';

// The worker thread that runs the detector. It receives a `SearchRequest`, and replies with the ships in the image.

export interface SearchRequest {
  image: RgbImage;
  heelDeg: number;
  /** Distance of the horizon below the image's middle, in pixels, once the image is turned so that the horizon is level. */
  horizonY: number;
  /** Minimal confidence for a ship, from 0 to 1. */
  confidence: number;
}

const { packages, model: modelFolder } = workerData as PackageFolders;
const tf = loadPackage(packages, '@tensorflow/tfjs-core');
const wasmFolder = join(packages, 'node_modules/@tensorflow/tfjs-backend-wasm/dist/');
// Loading this package registers the backend. The path must be set before `setBackend`, which
// loads the .wasm file from it.
loadPackage(packages, '@tensorflow/tfjs-backend-wasm').setWasmPaths(wasmFolder);
await tf.setBackend('wasm');
const model = await loadPackage(packages, '@tensorflow/tfjs-converter').loadGraphModel({
  async load() {
    const description = JSON.parse(await readFile(join(modelFolder, 'nanodet.json'), 'utf8'));
    const weights = await readFile(join(modelFolder, 'nanodet.bin'));
    // A Node buffer can be a window on larger memory, so `slice` below cuts out the file's own
    // bytes: offset 64 and length 100 give bytes 64 to 163.
    return {
      modelTopology: description.modelTopology,
      weightSpecs: description.weightsManifest.flatMap((group: { weights: unknown[] }) => group.weights),
      weightData: weights.buffer.slice(weights.byteOffset, weights.byteOffset + weights.length),
    };
  },
});

parentPort?.on('message', async ({ image, heelDeg, horizonY, confidence }: SearchRequest) => {
  const ships: FoundShip[] = [];
  for (const view of viewsOf(image, horizonY)) {
    ships.push(...(await searchView(image, view, heelDeg, confidence)));
  }
  parentPort?.postMessage(withoutDuplicates(ships));
});
parentPort?.postMessage('ready');

async function searchView(image: RgbImage, view: View, heelDeg: number, confidence: number) {
  // One image with its three colour channels one after the other, so `modelInput` must give 3 ×
  // INPUT_SIDE × INPUT_SIDE values.
  const input = tf.tensor(modelInput(image, view, heelDeg), [1, 3, INPUT_SIDE, INPUT_SIDE]);
  const outputs = model.execute(input);
  try {
    const readOutputs = await Promise.all(outputs.map(readOutput));
    const ships = shipsInOutput(readOutputs, view, confidence);
    // In an image 1920 pixels wide, a view of side 640 is filtered, but one of side 1920 keeps all
    // its ships.
    return view.side < image.width ? ships.filter((ship) => isInsideView(ship, view)) : ships;
  } finally {
    // The backend's memory isn't garbage-collected, so it is freed here even when reading the
    // outputs fails.
    for (const tensor of [input, ...outputs]) tensor.dispose();
  }
}

async function readOutput(output: Tensor) {
  // The last two dimensions count, so a shape of [1, 1600, 33] gives 1600 cells of 33 columns.
  const [cells = 0, columns = 0] = output.shape.slice(-2);
  return { cells, columns, values: await output.data() };
}
