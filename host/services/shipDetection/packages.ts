import { createRequire } from 'node:module';
import { join } from 'node:path';

/**
 * Where the detector's packages and model are installed: in the sailor's data folder, because they are large and only needed
 * with a camera. The types in this file are the parts of those packages that are used.
 */
export interface PackageFolders {
  packages: string;
  model: string;
}

export const packageFolders = (folder: string): PackageFolders => ({
  packages: join(folder, 'packages'),
  model: join(folder, 'model'),
});

export interface Tensor {
  shape: number[];
  data(): Promise<Float32Array>;
  dispose(): void;
}

interface TensorFlow {
  setBackend(name: 'wasm'): Promise<boolean>;
  tensor(values: Float32Array, shape: number[]): Tensor;
}

interface ModelParts {
  modelTopology: unknown;
  weightSpecs: unknown[];
  weightData: ArrayBufferLike;
}

interface Converter {
  loadGraphModel(source: { load(): Promise<ModelParts> }): Promise<{ execute(input: Tensor): Tensor[] }>;
}

export interface SharpImage {
  composite(layers: { input: Buffer }[]): SharpImage;
  removeAlpha(): SharpImage;
  resize(width: number): SharpImage;
  jpeg(options?: { quality: number }): SharpImage;
  raw(): SharpImage;
  metadata(): Promise<{ width: number; height: number }>;
  toBuffer(): Promise<Buffer>;
  toBuffer(options: {
    resolveWithObject: true;
  }): Promise<{ data: Buffer; info: { width: number; height: number } }>;
}

interface Entry {
  getPassword(): Promise<string | null>;
  setPassword(password: string): Promise<void>;
}

interface Keyring {
  AsyncEntry: new (service: string, user: string, options: { linux: { store: 'secret-service' } }) => Entry;
}

interface Packages {
  '@tensorflow/tfjs-core': TensorFlow;
  '@tensorflow/tfjs-converter': Converter;
  '@tensorflow/tfjs-backend-wasm': { setWasmPaths(folder: string): void };
  sharp: (image: Buffer) => SharpImage;
  '@napi-rs/keyring': Keyring;
}

/** Loads one of the detector's packages from the folder in which they are installed. */
export function loadPackage<Name extends keyof Packages>(folder: string, name: Name): Packages[Name] {
  return createRequire(join(folder, 'package.json'))(name);
}
