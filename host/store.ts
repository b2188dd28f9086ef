import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { moveFile } from './moveFile.mjs';
import { replaceFile } from './replaceFile';

export interface WindowBounds {
  /** Absent until the window is first moved; the system then chooses the place. */
  x?: number;
  y?: number;
  width: number;
  height: number;
}

export const FIRST_BOUNDS: WindowBounds = { width: 1400, height: 900 };

/** For keys that the settings file doesn't have. */
const DEFAULTS = {
  windowBounds: FIRST_BOUNDS,
  llm: { modelPath: '', contextSize: 16384, gpuLayers: -1 },
  apiProxy: { port: 8082 },
};

type Settings = { [key: string]: unknown };

const isRecord = (value: unknown): value is Settings =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The host's own settings, kept in a file. Keys are paths with dots, such as `llm.contextSize`. */
export interface DesktopSettings {
  get(key: string, fallback?: unknown): unknown;
  /** Completes when the file is written. */
  set(key: string, value: unknown): Promise<void>;
}

export async function openSettings(userDataFolder: string): Promise<DesktopSettings> {
  const file = join(userDataFolder, 'brivanta-config.json');
  let stored = await readSettings(file);
  let written: Promise<void> = Promise.resolve();
  return {
    get: (key, fallback) => valueAt(laidOver(DEFAULTS, stored), key) ?? fallback,
    set(key, value) {
      stored = withValue(stored, key.split('.'), value);
      const text = `${JSON.stringify(stored, null, 2)}\n`;
      // One at a time.
      written = written
        .catch(() => {}) // whoever asked for that write has got its error
        .then(() => replaceFile(file, text));
      return written;
    },
  };
}

/** A damaged file is renamed, not overwritten, so that its contents can still be looked up. */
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

/** Records are joined field by field; any other value replaces the one below. */
function laidOver(below: unknown, above: unknown): unknown {
  if (!isRecord(below) || !isRecord(above)) return above;
  const joined = Object.entries(above).map(([name, value]) => [name, laidOver(below[name], value)]);
  return { ...below, ...Object.fromEntries(joined) };
}

function valueAt(settings: unknown, key: string): unknown {
  return key
    .split('.')
    .reduce<unknown>(
      (at, name) => (isRecord(at) && Object.hasOwn(at, name) ? at[name] : undefined),
      settings,
    );
}

function withValue(settings: Settings, [name = '', ...rest]: string[], value: unknown): Settings {
  const inner = Object.hasOwn(settings, name) ? settings[name] : undefined;
  const next = rest.length ? withValue(isRecord(inner) ? inner : {}, rest, value) : value;
  return Object.fromEntries([...Object.entries(settings), [name, next]]);
}
