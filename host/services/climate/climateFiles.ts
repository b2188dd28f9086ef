import { once } from 'node:events';
import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import * as v from 'valibot';

// Paths of single files in the folder of climate data.
export const MANIFEST = 'seasonal/manifest.json';
/** Marine heatwaves. */
export const HEATWAVES = 'mhw/current.json';
export const INDICES = 'climate-indices/current.json';

/** Valid paths: a folder of climate data, and one or two plain names below it. */
const CLIMATE_PATH = /^(seasonal|mhw|climate-indices)(\/(?!\.\.?(\/|$))[\w.-]+){1,2}$/;

/** The list of seasonal forecasts. A new one, called an issue, is published each month. */
export const SeasonalManifest = v.object({
  /** The month of the newest issue, such as "2026-05". */
  latest: v.string(),
  /** The newest first. */
  issues: v.array(v.string()),
  /** "sst" is the temperature of the sea's surface, "mslp" the pressure at sea level. */
  variables: v.fallback(v.array(v.string()), ['wind', 'sst', 'mslp']),
  updatedAt: v.fallback(v.string(), ''),
});
export type SeasonalManifest = v.InferOutput<typeof SeasonalManifest>;

const text = v.fallback(v.nullable(v.string()), null);
const Meta = v.fallback(v.object({ generatedAt: text, date: text }), { generatedAt: null, date: null });
/** The dates in a file's header. */
export type ClimateMeta = v.InferOutput<typeof Meta>;

const READ_META = `
  const { parentPort, workerData } = require('node:worker_threads');
  const { meta } = JSON.parse(require('node:fs').readFileSync(workerData, 'utf8'));
  parentPort.postMessage(meta);`;

/** Parses a whole file and returns its header; rejects if it isn't valid JSON. Uses a worker, because it can be very large. */
export async function readMeta(file: string): Promise<ClimateMeta> {
  const [meta] = await once(new Worker(READ_META, { eval: true, workerData: file }), 'message');
  return v.parse(Meta, meta);
}

export type ClimateFiles = ReturnType<typeof climateFiles>;

/** The climate data on board: downloaded files in `folder`, and as a fallback the shipped ones in `installedFolder`. */
export function climateFiles(folder: string, installedFolder: string) {
  /** The file for a path; null when there is none, or the path isn't one of climate data. */
  async function find(path: string): Promise<string | null> {
    if (!CLIMATE_PATH.test(path)) return null;
    for (const file of [join(folder, path), join(installedFolder, path)]) {
      if ((await stat(file).catch(() => null))?.isFile()) return file;
    }
    return null;
  }
  return {
    folder,
    find,
    async manifest(): Promise<SeasonalManifest | null> {
      const file = await find(MANIFEST);
      try {
        return file ? v.parse(SeasonalManifest, JSON.parse(await readFile(file, 'utf8'))) : null;
      } catch {
        return null;
      }
    },
    async meta(path: string): Promise<ClimateMeta | null> {
      const file = await find(path);
      return file ? readMeta(file).catch(() => null) : null;
    },
  };
}
