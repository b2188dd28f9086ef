import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { serialQueue } from '../common/serialQueue';
import { moveFile } from './moveFile.mjs';
import { replaceFile } from './replaceFile';

export interface WindowBounds {
  /** Absent until the window is first moved or resized: the system chooses its first place. */
  x?: number;
  y?: number;
  width: number;
  height: number;
}

/** Size of the window at the program's first start. */
export const FIRST_BOUNDS: WindowBounds = { width: 1400, height: 900 };

/** Values of keys that the settings file doesn't have. */
const DEFAULTS = {
  windowBounds: FIRST_BOUNDS,
  llm: { modelPath: '', contextSize: 16384, gpuLayers: -1 },
  apiProxy: { port: 8082 },
};

type Settings = { [key: string]: unknown };

const isRecord = (value: unknown): value is Settings =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The host's own settings, saved in a file. Keys are dotted paths, such as `llm.contextSize`. */
export interface DesktopSettings {
  get(key: string, fallback?: unknown): unknown;
  /** Resolves when the file is written. */
  set(key: string, value: unknown): Promise<void>;
}

/** Opens the settings file in the data folder. */
export async function openSettings(userDataFolder: string): Promise<DesktopSettings> {
  const file = join(userDataFolder, 'brivanta-config.json');
  let stored = await readSettings(file);
  const writeInTurn = serialQueue();
  return {
    get: (key, fallback) => valueAt(merged(DEFAULTS, stored), key) ?? fallback,
    set(key, value) {
      stored = withValue(stored, key.split('.'), value);
      const text = `${JSON.stringify(stored, null, 2)}\n`;
      return writeInTurn(() => replaceFile(file, text));
    },
  };
}

/** Reads the settings file. A damaged one is renamed, not overwritten, so that its contents can still be recovered. */
async function readSettings(file: string): Promise<Settings> {
  const text = await readFile(file, 'utf8').catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') throw error;
    return '{}';
  });
  try {
    const settings: unknown = JSON.parse(text);
    if (isRecord(settings)) return settings;
  } catch {}
  console.error(`[main] ${file} is damaged; it now ends in .damaged, and the defaults are used`);
  await moveFile(file, `${file}.damaged`);
  return {};
}

/** Deep merge of records; any other value of `overrides` replaces the default. */
function merged(defaults: unknown, overrides: unknown): unknown {
  if (!isRecord(defaults) || !isRecord(overrides)) return overrides;
  const fields = Object.entries(overrides).map(([name, value]) => [name, merged(defaults[name], value)]);
  return { ...defaults, ...Object.fromEntries(fields) };
}

function valueAt(settings: unknown, key: string): unknown {
  const fieldOf = (record: unknown, name: string) =>
    isRecord(record) && Object.hasOwn(record, name) ? record[name] : undefined;
  return key.split('.').reduce(fieldOf, settings);
}

/** A copy of the settings with a new value for the key, whose path is given in parts. */
function withValue(settings: Settings, [name = '', ...innerKeys]: string[], value: unknown): Settings {
  const stored = Object.hasOwn(settings, name) ? settings[name] : undefined;
  const innerSettings = isRecord(stored) ? stored : {};
  const next = innerKeys.length > 0 ? withValue(innerSettings, innerKeys, value) : value;
  return Object.fromEntries([...Object.entries(settings), [name, next]]);
}
