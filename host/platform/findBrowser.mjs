// Plain JavaScript, because the set-up script needs it before any package is installed.
import { accessSync, constants } from 'node:fs';
import { delimiter, isAbsolute, join } from 'node:path';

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
 * Finds the Chromium-based browser that draws the window: the one that BRIVANTA_BROWSER names, else one on PATH or in
 * the usual places.
 * @param {Record<string, string | undefined>} [env]
 * @param {string[]} [preferred] programs to try before the usual ones
 * @returns {string | null} the program's path, or null when there is none
 */
export function findBrowser(env = process.env, preferred = []) {
  const names = env.BRIVANTA_BROWSER ? [env.BRIVANTA_BROWSER] : [...preferred, ...usualPlaces(env)];
  const folders = (env.PATH ?? '').split(delimiter).filter(Boolean);
  const paths = names.flatMap((name) =>
    isAbsolute(name) ? [name] : folders.map((folder) => join(folder, name)),
  );
  return paths.find(canRun) ?? null;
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
