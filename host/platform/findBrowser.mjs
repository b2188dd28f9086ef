// Plain JavaScript, because the set-up script needs it before any package is installed.
import { accessSync, constants, existsSync, readFileSync, realpathSync, statSync } from 'node:fs';
import { basename, delimiter, dirname, isAbsolute, join, sep } from 'node:path';

const LINUX = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
];
const MAC = ['Google Chrome', 'Microsoft Edge', 'Chromium'];
const WINDOWS = ['Chromium', 'Google\\Chrome', 'Microsoft\\Edge'];

/**
 * Finds the Chromium-based browsers that can draw the window: the one that BRIVANTA_BROWSER names, else those on PATH and in the
 * usual places. Snaps come last, because they may not write to the data folder.
 * @param {Record<string, string | undefined>} [env]
 * @param {string[]} [preferred] programs to try before the usual ones
 * @returns {string[]} the programs' paths, the best one first
 */
export function findBrowsers(env = process.env, preferred = []) {
  const folders = (env.PATH ?? '').split(delimiter).filter(Boolean);
  /** @param {string[]} names */
  const installed = (names) =>
    names
      .flatMap((name) => (isAbsolute(name) ? [name] : folders.map((folder) => join(folder, name))))
      .filter(canRun);
  if (env.BRIVANTA_BROWSER) return installed([env.BRIVANTA_BROWSER]).slice(0, 1);
  const usual = installed(usualPlaces(env));
  const snapsLast = [...usual.filter((path) => !isSnap(path)), ...usual.filter(isSnap)];
  const programs = new Map();
  for (const path of [...installed(preferred), ...snapsLast]) {
    const program = programOf(path);
    if (!programs.has(program)) programs.set(program, path);
  }
  return [...programs.values()];
}

/**
 * Identifies a browser by its real path: "/bin/chromium" and "/usr/bin/chromium" are often the same program. All snaps link to one
 * starter, which looks at the link's name.
 * @param {string} path
 */
export function programOf(path) {
  try {
    return isSnap(path) ? join(realpathSync(dirname(path)), basename(path)) : realpathSync(path);
  } catch {
    return path; // removed since
  }
}

/**
 * The best browser to draw the window; null when there is none.
 * @param {Record<string, string | undefined>} [env]
 */
export const findBrowser = (env = process.env) => findBrowsers(env)[0] ?? null;

/**
 * Whether a program is a snap, as Chromium is on Ubuntu. Snaps may not write to hidden folders of the home.
 * @param {string} path
 */
export function isSnap(path) {
  if (process.platform !== 'linux') return false;
  try {
    const program = realpathSync(path);
    if (program === '/usr/bin/snap' || program.split(sep).slice(0, -1).includes('snap')) return true;
    // Ubuntu's package "chromium-browser" contains only a script that starts the snap.
    return statSync(program).size < 10_000 && readFileSync(program, 'utf8').includes('/snap/bin/');
  } catch {
    return false;
  }
}

/**
 * The name of a Chromium-based browser that was installed by Flatpak. Its sandbox doesn't let Brivanta control it.
 * @param {Record<string, string | undefined>} [env]
 */
export function flatpakBrowser(env = process.env) {
  const folders = ['/var/lib/flatpak', join(env.HOME ?? '/', '.local/share/flatpak')];
  const programs = ['org.chromium.Chromium', 'com.google.Chrome', 'com.microsoft.Edge'];
  const found = programs.find((name) =>
    folders.some((folder) => existsSync(join(folder, 'exports/bin', name))),
  );
  return found ? basename(found).split('.').at(-1) : null;
}

/**
 * The possible paths of an application's program on a Mac.
 * @param {string} name
 * @param {Record<string, string | undefined>} [env]
 */
export function macPrograms(name, env = process.env) {
  const folders = ['/Applications', join(env.HOME ?? '/', 'Applications')];
  return folders.map((folder) => `${folder}/${name}.app/Contents/MacOS/${name}`);
}

/** @param {Record<string, string | undefined>} env */
function usualPlaces(env) {
  if (process.platform === 'darwin') return MAC.flatMap((name) => macPrograms(name, env));
  if (process.platform === 'win32') {
    const folders = [env.ProgramFiles, env['ProgramFiles(x86)'], env.LocalAppData].filter(
      (folder) => !!folder,
    );
    return WINDOWS.flatMap((name) =>
      folders.map(
        (folder) => `${folder}\\${name}\\Application\\${name.endsWith('Edge') ? 'msedge' : 'chrome'}.exe`,
      ),
    );
  }
  return LINUX;
}

/** @param {string} path */
function canRun(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
